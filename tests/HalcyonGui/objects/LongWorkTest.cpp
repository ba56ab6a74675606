// Long chains of everyday work in the real windows. A model that knows nothing of how the program
// does it says what each step may change.
#include "HalcyonGui/map/Win2D.h"
#include "core/CoordManager.h"
#include "gps/window/WinGPS.h"
#include "tests/support/Events.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QRegularExpression>
#include <QSpinBox>
#include <QTest>
#include <gtest/gtest.h>
#include <random>

namespace {

using Ids = std::set<GvGUID>;

/// An object as the project holds it.
struct Content
{
    // Name and settings run together, good for comparing but not for taking apart again.
    QString look;
    QStringList points;
    bool operator==(const Content &other) const
    {
        return look == other.look && points == other.points;
    }
};

/// The objects when an undo step was left, and how many live positions had come by then.
struct Project
{
    std::map<GvGUID, Content> objects;
    // Also the index in livePoints of the first position that this state does not know.
    size_t liveCount = 0;
};

/// What the user sees of the selection.
struct Selection
{
    Ids selected;
    // 0 means that no object is current.
    GvGUID current = 0;
    bool operator==(const Selection &other) const
    {
        return selected == other.selected && current == other.current;
    }
};

QString textOf(const P2D &place)
{
    // Two decimals hide the small differences that coordinate conversions leave.
    return QString::asprintf("%.2f/%.2f", place.x, place.y);
}

/// Numbers that the registry adds to a name are not part of the content.
QString withoutNumber(QString name)
{
    // "Weg (2)" becomes "Weg". The number depends on which other names exist at the time, so it
    // may differ after undo and redo.
    return name.remove(QRegularExpression(" \\(\\d+\\)"));
}

Content contentOf(const GvGeoObject &object)
{
    if (const auto *line = dynamic_cast<const Path *>(&object)) {
        Content content{withoutNumber(line->getName()) + QString::number(line->getKind())
                            + QString::number(line->getTransparency(Which::Only2D)),
                        {}};
        for (const auto &point : line->getPoints())
            content.points += textOf(point->getPosition());
        return content;
    }
    // Whatever is no Path is taken for a POI without a check, so a further kind of object needs
    // its own branch before this line.
    const auto &sign = static_cast<const POI &>(object);
    return {withoutNumber(sign.getName()) + sign.getText(Which::Only2D)
                + QString::number(sign.getBackAlpha(Which::Only2D)),
            {textOf(sign.getGridPosition())}};
}

} // namespace

// Holds the model beside the real window. A deed works the window as a user would and returns
// which run of edits it belongs to; doAndCheck records the state before it and compares the state
// after it with what the model allows. The members below use window in their initialisers, which
// works because the base MainWindow is built first.
struct LongWorkTest : testing::TestWithParam<int>, MainWindow, MapObjects
{
    // The test parameter is the seed, so a failing chain can be repeated. Drawing a number more or
    // less in any deed changes the rest of the chain.
    std::mt19937 random{unsigned(GetParam())};
    WinGPS &gps = *window.findChild<WinGPS *>();
    QComboBox &recordedLine = Panel{gps}.get<QComboBox>("combo_TrackingPath");

    // steps[i] is the project as last seen at index i. After each check there is one entry more
    // than the undo stack has commands, the first being the state before any of them.
    std::vector<Project> steps = {{}}; ///< by the index of the undo stack
    // In order of arrival and never shortened, because undo does not take back received positions.
    std::vector<std::pair<GvGUID, QString>> livePoints;
    QString run; ///< the edits that are one step so far
    // The id of the line chosen in recordedLine, or 0 for none. It may outlive the line itself.
    GvGUID recorded = 0;
    int nameCount = 0;

    void SetUp() override
    {
        const V3D camera = g_view2D->getCameraPosition();
        g_view2D->moveCamera({camera.x, camera.y, g_view2D->height() / 2.0}); // a metre a pixel
        // Without an active window there is no focus widget, and the keys would miss their fields.
        QApplication::setActiveWindow(&window);
        Panel{gps}.get<QCheckBox>("check_AddTrackPoints").setChecked(true);
    }

    // From 0 to count - 1; count has to be above 0.
    int below(int count) { return int(random() % count); }

    // What there is

    Project project() const
    {
        Project now{{}, livePoints.size()};
        for (const GvGeoObject *object : registry.getObjects())
            now.objects[object->getId()] = contentOf(*object);
        return now;
    }
    Selection selection() const
    {
        Selection now;
        for (GvGeoObject *object : list.selectedObjects())
            now.selected.insert(object->getId());
        if (manager.getCurrentObject())
            now.current = manager.getCurrentObject()->getId();
        return now;
    }
    // The topmost row of the list whose object is among the ids, or 0 if there is none.
    GvGUID firstRow(const Ids &ids) const
    {
        for (int i = 0; i < list.countItems(); ++i) {
            const GvGUID id = list.objectOf(list.topLevelItem(i))->getId();
            if (ids.count(id))
                return id;
        }
        return 0;
    }
    bool isDrawing() const
    {
        // The type is tested first, because the two buttons are looked up only when a line is
        // current. Picking alone is not enough.
        const auto *line = dynamic_cast<const Path *>(manager.getCurrentObject());
        return line && window.isPickingActive()
               && control(line->getKind() == Path::Line ? "bExtendPathEnd" : "bInsertAfter")
                      .isChecked();
    }
    bool isInPage(const QWidget *widget) const { return manager.widgetStack->isAncestorOf(widget); }

    // What the user does

    /// So near to a point of a line, but for \a spared, that a click or a drag could mean it.
    bool isAtLine(QPoint place, const Path *spared = nullptr) const
    {
        for (const GvGeoObject *object : registry.getObjects()) {
            const auto *line = dynamic_cast<const Path *>(object);
            if (!line || line == spared)
                continue;
            for (const auto &point : line->getPoints()) {
                // 15 grid units are 15 pixels at the scale set in SetUp. Signs are not looked at,
                // so dragPoint has to check what its click has hit.
                if (distance(point->getPosition(), gridAt(place)) < 15)
                    return true;
            }
        }
        return false;
    }
    QPoint freePlace()
    {
        QPoint place;
        do {
            // Keeps 30 pixels from each edge: a width of 400 gives x from 30 to 369. The loop ends
            // only when it finds a place away from all lines.
            place = {30 + below(g_view2D->width() - 60), 30 + below(g_view2D->height() - 60)};
        } while (isAtLine(place));
        return place;
    }
    static QPoint pixelOf(const P2D &grid)
    {
        // Grid y grows upwards and pixel y downwards, hence the swapped difference. With the
        // corner at (1000, 5000), the place (1030, 4980) is pixel (30, 20). This holds only at one
        // metre a pixel.
        const P2D corner = gridAt({0, 0});
        return {qRound(grid.x - corner.x), qRound(corner.y - grid.y)};
    }
    static void clickMap(QPoint place) { QTest::mouseClick(g_view2D, Qt::LeftButton, {}, place); }
    /// Wherever the focus is.
    static void press(int key, Qt::KeyboardModifiers modifiers = {})
    {
        QWidget *focus = QApplication::focusWidget();
        QTest::keyClick(focus ? focus : g_view2D, Qt::Key(key), modifiers);
    }
    template <class Field>
    Field &clickInto(const char *name, int tab)
    {
        // The tab has to be in front before the click, since a hidden field cannot take the focus.
        // The caller makes sure that there is a page.
        page()->tabs()->setCurrentIndex(tab);
        auto &field = control<Field>(name);
        QTest::mouseClick(&field, Qt::LeftButton);
        return field;
    }
    QString runOf(const QString &edit) const
    {
        // The id is part of the run, so typing into another object starts a new step.
        return edit + QString::number(manager.getCurrentObject()->getId());
    }

    /// Each does one thing, and says which run of edits that belongs to. Empty: it is no undo step,
    /// for example because there is nothing to do it with.
    using Deed = QString (LongWorkTest::*)();

    QString makeLine()
    {
        (below(2) ? manager.createLineAction : manager.createPolygonAction)->trigger();
        EXPECT_TRUE(isDrawing());
        return ownStep;
    }
    QString drawPoint()
    {
        // The cast is unchecked, but line is used only after isDrawing has found that the current
        // object is a Path. A line that has points but no selected one gives no place to go on
        // from.
        const auto *line = static_cast<Path *>(manager.getCurrentObject());
        if (!isDrawing() || (line->getNumPoints() > 0 && line->getSelectedPoint() < 0))
            return {};
        clickMap(freePlace());
        return ownStep;
    }
    QString makeSign()
    {
        manager.createTextPointAction->trigger();
        clickMap(freePlace());
        // typeText works only while this field has the focus, so letters can follow at once.
        EXPECT_EQ(QApplication::focusWidget(), &control<QWidget>("textLineEdit"));
        return ownStep;
    }
    QString typeText()
    {
        const QWidget *focus = QApplication::focusWidget();
        if (!focus || focus->objectName() != "textLineEdit")
            return {};
        press(Qt::Key_A + below(26));
        return runOf("text");
    }
    QString rename()
    {
        if (!page())
            return {};
        clickInto<QLineEdit>("nameLineEdit", 0).selectAll();
        // The counter gives a new name each time, so the edit is a real change and makes a step.
        QTest::keyClicks(QApplication::focusWidget(), "n" + QString::number(++nameCount));
        press(Qt::Key_Return);
        return ownStep;
    }
    QString typeAndRegret()
    {
        if (!page())
            return {};
        const QLineEdit &field = clickInto<QLineEdit>("nameLineEdit", 0);
        press(Qt::Key_X);
        // Ctrl+Z in a field takes back the typing there and must not reach the undo stack, hence
        // the empty result.
        press(Qt::Key_Z, Qt::ControlModifier);
        EXPECT_EQ(field.text(), manager.getCurrentObject()->getName());
        return {};
    }
    QString makeTransparent()
    {
        // At 100 the key could change nothing and no step would follow. The click has moved the
        // focus by then all the same.
        if (!page() || clickInto<QSpinBox>("transparencySpinBox", 1).value() == 100)
            return {};
        press(Qt::Key_Up);
        return runOf("transparency");
    }
    QString dragPoint()
    {
        auto *line = dynamic_cast<Path *>(manager.getCurrentObject());
        // While picking is active, a click would add a point instead of selecting one.
        if (!line || line->getNumPoints() == 0 || window.isPickingActive())
            return {};
        const int index = below(line->getNumPoints());
        const QPoint place = pixelOf(line->getPoint(index)->getPosition());
        if (isAtLine(place, line))
            return {};
        g_view2D->renderNow();
        // The click selects the point before the drag moves it. It may hit another object and
        // change the selection without any step, which is why doAndCheck makes an exception for
        // this deed.
        clickMap(place);
        if (manager.getCurrentObject() != line || line->getSelectedPoint() != index)
            return {}; // another object lies there
        Input::drag(g_view2D, place, freePlace());
        return ownStep;
    }
    QString split()
    {
        const auto *line = dynamic_cast<Path *>(manager.getCurrentObject());
        // Both halves need a line of their own, so an end point will not do: of four points, only
        // 1 and 2 can be split at.
        if (!line || line->getKind() != Path::Line || line->getSelectedPoint() < 1
            || line->getSelectedPoint() > line->getNumPoints() - 2)
            return {};
        control("bSplitPath").click();
        return ownStep;
    }
    QString duplicate()
    {
        if (!dynamic_cast<POI *>(manager.getCurrentObject()))
            return {};
        manager.editCopyObjectAction->trigger();
        return ownStep;
    }
    QString deleteObjects()
    {
        list.setFocus();
        // Asked before the key is pressed, as the deletion changes the selection. With nothing
        // selected the key must do nothing.
        const bool hasSelection = !list.selectedObjects().empty();
        press(Qt::Key_Delete, Qt::ShiftModifier);
        return hasSelection ? ownStep : QString();
    }
    QString lockAndUnlock()
    {
        manager.lockAllAction->trigger();
        // A position that arrives while everything is locked still has to reach the recorded line.
        receivePosition();
        manager.unlockAllAction->trigger();
        return {};
    }
    QString selectRow()
    {
        if (list.isEmpty())
            return {};
        const QModelIndex cell = list.model()->index(below(list.countItems()), 3);
        // Only a row that is not yet selected is clicked with Ctrl, since Ctrl would take a
        // selected one out.
        const bool adds = below(3) == 0 && !list.selectionModel()->isSelected(cell);
        list.scrollTo(cell);
        QTest::mouseClick(list.viewport(), Qt::LeftButton,
                          adds ? Qt::ControlModifier : Qt::NoModifier,
                          list.visualRect(cell).center());
        return {};
    }
    QString chooseRecordedLine()
    {
        recordedLine.setCurrentIndex(below(recordedLine.count()));
        // setCurrentIndex does not emit activated, which Qt keeps for choices of the user.
        emit recordedLine.activated(recordedLine.currentIndex()); // also for the entry that it had
        recorded = recordedLine.currentData().toULongLong();
        return {};
    }
    QString receivePosition()
    {
        const P2D place = CoordManager::instance()->gridToGeographic(gridAt(freePlace()));
        gps.slotTracking(place.x, place.y);
        if (const auto *line = dynamic_cast<Path *>(registry.findObjectById(recorded))) {
            const auto &point = *line->getPoint(line->getNumPoints() - 1);
            // The point is read back from the line instead of taken from the place sent, because
            // the way through geographic coordinates may shift it a little. If the line is gone,
            // nothing is noted.
            livePoints.emplace_back(recorded, textOf(point.getPosition()));
        }
        return {};
    }
    QString undo()
    {
        press(Qt::Key_Z, Qt::ControlModifier);
        return {};
    }
    QString undoInToolBar()
    {
        manager.editUndoAction->trigger();
        return {};
    }
    QString redo()
    {
        history.redo();
        return {};
    }

    // What he expects

    /// Live points that have come since stay, and so do the lines that they have come to.
    Project returnedTo(const Project &earlier, const Project &now) const
    {
        Project expected{earlier.objects, livePoints.size()};
        for (size_t i = earlier.liveCount; i < livePoints.size(); ++i) {
            const auto &[id, point] = livePoints[i];
            if (earlier.objects.count(id))
                expected.objects[id].points += point;
            else if (now.objects.count(id))
                expected.objects[id] = now.objects.at(id);
        }
        return expected;
    }

    /// New objects take the selection over. Else it stays with what is left of it.
    Selection settled(const Selection &before, const Project &earlier, bool isDeletion) const
    {
        Ids all, added, kept;
        for (const auto &[id, content] : project().objects) {
            all.insert(id);
            if (!earlier.objects.count(id))
                added.insert(id);
            if (before.selected.count(id))
                kept.insert(id);
        }
        // Nothing new, and something is left or nothing was deleted: the selection shrinks to what
        // still exists. With 4 and 7 selected and 7 current, losing 7 leaves 4 selected and
        // current.
        if (added.empty() && (!kept.empty() || !isDeletion))
            return {kept, kept.count(before.current) ? before.current : firstRow(kept)};
        // New objects hand the selection to the topmost of them. After a deletion that took all
        // that was selected, the topmost row of the whole list follows, or nothing if the list is
        // empty.
        const GvGUID first = firstRow(added.empty() ? all : added);
        return {first ? Ids{first} : Ids(), first};
    }

    void expectAllAgree() const
    {
        Ids flagged;
        QSet<QString> names;
        for (const GvGeoObject *object : registry.getObjects()) {
            names += object->getName();
            if (object->isSelected())
                flagged.insert(object->getId());
        }
        // Equal sizes mean that no name occurs twice.
        EXPECT_EQ(names.size(), registry.getObjectCount());
        EXPECT_EQ(flagged, selection().selected);

        const GvGeoObject *current = manager.getCurrentObject();
        // An assertion that returns, because the checks below use the page.
        ASSERT_EQ(page() != nullptr, current != nullptr);
        if (current) {
            EXPECT_TRUE(page()->isShowing(current));
            EXPECT_EQ(control<QLineEdit>("nameLineEdit").text(), current->getName());
        }
        const GvGeoObject *line = registry.findObjectById(recorded);
        EXPECT_EQ(recordedLine.currentText(), line ? line->getName() : "-");
    }

    void doAndCheck(Deed deed)
    {
        const bool isReturn = deed == &LongWorkTest::undo || deed == &LongWorkTest::undoInToolBar
                              || deed == &LongWorkTest::redo;
        // These two may change the selection in ways that settled does not foresee.
        const bool selects = deed == &LongWorkTest::selectRow || deed == &LongWorkTest::dragPoint;
        const int index = history.index();
        // Taken before the deed, so that the step is stored as it is left, with merged edits and
        // live points included.
        const Project before = steps[index] = project();
        const Selection selectedBefore = selection();
        const QWidget *focus = QApplication::focusWidget();
        const bool wasDrawing = isDrawing();

        const QString newRun = (this->*deed)();
        const bool deletes = deed == &LongWorkTest::deleteObjects && !newRun.isEmpty();
        // Updates that wait in the event queue have to arrive before the comparison.
        deliverEvents();
        const Project now = project();
        const Selection selected = selection();

        if (isReturn) {
            const int direction = deed == &LongWorkTest::redo ? 1 : -1;
            // Undo at index 0 and redo at the end of the stack must leave the index alone.
            const int target = qBound(0, index + direction, history.count());
            ASSERT_EQ(history.index(), target);
            if (target != index) {
                EXPECT_TRUE(now.objects == returnedTo(steps[target], before).objects);
                // Edits after an undo or redo start a new step, even if they are of the same kind
                // as before.
                run.clear();
            }
        } else {
            // A deed adds no step if it reports none or continues the current run. At index 3, a
            // letter typed into the same sign keeps 3, while a rename leads to 4. ownStep never
            // continues, not even after itself.
            const bool goesOn = newRun.isEmpty() || (newRun != ownStep && newRun == run);
            ASSERT_EQ(history.index(), index + !goesOn);
            for (const auto &[id, content] : before.objects) {
                // Only the object that was current and the recorded line may change. Others may
                // vanish but not differ.
                const bool isWorkedOn = id == selectedBefore.current || id == recorded;
                EXPECT_TRUE(isWorkedOn || !now.objects.count(id) || now.objects.at(id) == content);
            }
            if (!newRun.isEmpty())
                run = newRun;
        }
        EXPECT_TRUE(selects || selected == settled(selectedBefore, before, deletes));
        if (!(selected == selectedBefore))
            run = newRun; // what was selected before is left
        // A new step after an undo cuts off the steps that could be redone, and their states go
        // with them. The entry for the new index is filled when the next deed starts.
        steps.resize(history.count() + 1);

        const bool isSamePage = selected.current == selectedBefore.current;
        if (isReturn || deed == &LongWorkTest::receivePosition) {
            const QWidget *focusNow = QApplication::focusWidget();
            // While the same object stays current, the focus must not move, so that typing can go
            // on. If the page changes, the focus must not land in the new one.
            EXPECT_TRUE(isSamePage ? focusNow == focus : !isInPage(focusNow));
            EXPECT_EQ(isDrawing(), wasDrawing && isSamePage);
        }
        expectAllAgree();
    }

    const QString ownStep = "a step of its own";
};

TEST_P(LongWorkTest, changesOnlyWhatTheUserIsWorkingOn)
{
    using Test = LongWorkTest;
    const struct
    {
        const char *name;
        Deed deed;
        // A weight, not a percentage: the shares add up to 42, so a point is drawn in 12 of 42
        // cases on average.
        int share;
    } deeds[] = {
        {"make a line", &Test::makeLine, 2},
        {"draw a point", &Test::drawPoint, 12},
        {"make a sign", &Test::makeSign, 1},
        {"type its text", &Test::typeText, 3},
        {"rename", &Test::rename, 1},
        {"type and regret", &Test::typeAndRegret, 1},
        {"make transparent", &Test::makeTransparent, 1},
        {"drag a point", &Test::dragPoint, 4},
        {"split", &Test::split, 2},
        {"duplicate", &Test::duplicate, 1},
        {"delete", &Test::deleteObjects, 1},
        {"lock and unlock", &Test::lockAndUnlock, 1},
        {"select a row", &Test::selectRow, 2},
        {"choose the line to record to", &Test::chooseRecordedLine, 1},
        {"receive a position", &Test::receivePosition, 2},
        {"undo", &Test::undo, 4},
        {"undo in the tool bar", &Test::undoInToolBar, 1},
        {"redo", &Test::redo, 2},
    };
    std::vector<int> shares;
    // Each index goes in as often as its share says: 0 twice, then 1 twelve times, and so on. The
    // loop needs the reference, since the index comes from the address of the element.
    for (const auto &each : deeds)
        shares.insert(shares.end(), each.share, int(&each - deeds));

    std::string done;
    // A failed ASSERT leaves only doAndCheck, so the loop itself has to stop. Later deeds would be
    // compared with a model that no longer fits.
    for (int i = 0; i < 120 && !HasFailure(); ++i) {
        const auto &next = deeds[shares[below(int(shares.size()))]];
        // The trace prints the whole chain up to the failing deed.
        done += std::string(next.name) + ", ";
        SCOPED_TRACE(done);
        doAndCheck(next.deed);
    }
}

// The end of the range is not included, so the seeds are 1 to 4.
INSTANTIATE_TEST_SUITE_P(Chains, LongWorkTest, testing::Range(1, 5));
