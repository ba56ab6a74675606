/*
 * Drives the object manager as a user would, with row clicks, keys, actions and clicks on the
 * maps, and compares what the list, the registry, the edit page and the undo history say
 * afterwards. Selection, pick mode and history belong to the whole window, so the steps of a test
 * build on one another and their order matters. Expected lists are strings such as "*d c b a":
 * names from the top row down, a star before a selected one. Several expectations are German texts
 * of the user interface and hold only in that language.
 */
#include "HalcyonGui/objects/WinObject.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/objects/WinConvertDialog.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "core/ProjectManager.h"
#include "engine/DispOpenGL.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/Screen.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"
#include "views/WAerolux.h"

#include <QAbstractItemView>
#include <QDockWidget>
#include <QSpinBox>
#include <QTest>
#include <gtest/gtest.h>

struct WinObjectTest : testing::Test, MainWindow, MapObjects
{
    // One point per character, so "abcd" makes four objects. The registry keeps them in this
    // order, while the unsorted list shows the newest on top: row 0 is then d and registry index 0
    // is a.
    void addPoints(const QString &names)
    {
        for (const QChar &name : names)
            addPoint(name);
    }
    // Reads the field on the page and not the object, so a test can tell whether the page has
    // followed the selection.
    std::string shownName() const
    {
        return control<QLineEdit>("nameLineEdit").text().toStdString();
    }
    void convertTo(const QString &kind)
    {
        // The expectation must stand before the action is triggered, because the dialog opens from
        // within it. A combo box that isn't editable ignores setCurrentText with a text it doesn't
        // offer; the comparison then fails and the dialog is rejected, so asking for a kind that
        // isn't offered ends like a cancel.
        Dialogs::expect<WinConvertDialog>([kind](WinConvertDialog &dialog) {
            auto *targets = dialog.findChild<QComboBox *>();
            targets->setCurrentText(kind);
            dialog.done(targets->currentText() == kind ? QDialog::Accepted : QDialog::Rejected);
        });
        manager.fileConvertPOIAction->trigger();
    }
};

TEST_F(WinObjectTest, eachObjectIsShownOnThePageOfItsKind)
{
    // The 3D kind decides the page where there is one, otherwise the 2D kind: Text2D with
    // Picture3D belongs to the picture page, Marker2D with None3D to the marker page.
    const struct
    {
        int kind2D, kind3D;
        QWidget *page;
    } cases[] = {
        {POI::Text2D, POI::Picture3D, manager.winPicPOI},
        {POI::None2D, POI::Text3D, manager.winTextPOI},
        {POI::Marker2D, POI::None3D, manager.winMarkerPOI},
        {POI::Annotation2D, POI::None3D, manager.winAnnotationsPOI},
    };
    for (const auto &c : cases) {
        addPoint("a", {}, c.kind2D, c.kind3D);
        EXPECT_EQ(page(), c.page) << c.kind2D;
    }
    // Flying is for lines. A point disables the action, and so does an area, although it is a Path
    // too.
    EXPECT_FALSE(window.getWin3D()->AFlight->isEnabled());
    addLine("line", {{10, 10}, {50, 50}});
    EXPECT_EQ(page(), manager.winNewPath);
    EXPECT_TRUE(window.getWin3D()->AFlight->isEnabled());
    addLine("area", {{10, 10}, {50, 50}, {10, 50}}, Path::Area);
    EXPECT_EQ(page(), manager.winPolygon);
    EXPECT_FALSE(window.getWin3D()->AFlight->isEnabled());
}

TEST_F(WinObjectTest, rowsObjectsAndPageShareOneSelection)
{
    addPoints("abcd");
    EXPECT_EQ(rows(), "*d c b a");
    // The range from row 1 to row 3 covers c, b and a; the registry reports them in its own order,
    // as a, b, c. The page follows the row clicked last, which is a.
    clickRow(1);
    clickRow(3, Qt::ShiftModifier);
    EXPECT_EQ(registry.getSelectedObjects(),
              std::vector({registry.getObject(0), registry.getObject(1), registry.getObject(2)}));
    EXPECT_EQ(shownName(), "a");

    // Taking the current row out of the selection leaves c and b selected but no current object,
    // so there is no page and nothing to copy.
    clickRow(3, Qt::ControlModifier);
    EXPECT_FALSE(page() || manager.getCurrentObject() || registry.getObject(0)->isSelected());
    EXPECT_FALSE(manager.editCopyObjectAction->isEnabled());

    // Selecting on the object alone isn't enough: the list and the page follow on the signal. c
    // and b are still selected from before, so d joins them.
    registry.getObject(3)->setSelected(true);
    registry.sendSigSelectionChanged();
    EXPECT_EQ(rows(), "*d *c *b a");
    EXPECT_EQ(shownName(), "d");

    // With Shift added the key must not count as "select all", so the three selected objects stay
    // three.
    Input::key(&list, Qt::Key_A, Qt::ControlModifier | Qt::ShiftModifier);
    EXPECT_EQ(registry.getSelectedObjects().size(), 3u);
    Input::key(&list, Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(rows(), "*d *c *b *a");
}

TEST_F(WinObjectTest, thePageNeverEditsAnotherObjectThanTheSelectedOne)
{
    // A point without a sign in either view, needed at the end for a row that has no page.
    addPoint("none", {}, POI::None2D, POI::None3D);
    addPoints("ab");
    const auto rename = [&](const char *name) {
        control<QLineEdit>("nameLineEdit").setText(name);
        Input::key(&control<QLineEdit>("nameLineEdit"), Qt::Key_Return);
    };
    // The current object is b, so b becomes x. Undoing that while a is selected must leave the
    // page with a, or the next name would land on b.
    rename("x");
    clickRow(1);
    history.undo();
    rename("y");
    EXPECT_EQ(rows(), "b *y none");
    history.undo();
    EXPECT_EQ(shownName(), "a");
    clickRow(2);
    EXPECT_FALSE(page());
}

TEST_F(WinObjectTest, anItemOfAListCountsOnlyWhenItIsChosen)
{
    for (const int kind : {POI::Picture2D, POI::Text2D, POI::Marker2D}) {
        addPoint("a", {}, kind, kind); // a marker has no sign in 3D
        // Clears the flag after the point is set up, so that it can be set only by what happens in
        // the popups.
        registry.clearModified();
        page()->tabs()->setCurrentIndex(1);
        for (QComboBox *box : page()->findChildren<QComboBox *>()) {
            // Home and End move the highlight through the open popup and Escape leaves it without
            // a choice. A page that acted on the highlight would mark the project as modified
            // here.
            box->showPopup();
            for (const int key : {Qt::Key_Home, Qt::Key_End, Qt::Key_Escape})
                QTest::keyClick(box->view(), Qt::Key(key));
            box->hidePopup();
            EXPECT_FALSE(registry.isModified()) << kind << qPrintable(box->objectName());
        }
    }
}

TEST_F(WinObjectTest, aCreationButtonCreatesAsLongAsItIsPressed)
{
    Win2D &map = *window.getWin2D();
    // Work on the page leaves the creation button pressed; another tool that wants the clicks on
    // the map releases it.
    const struct
    {
        const char *name;
        std::function<void()> meanwhile;
        bool staysPressed;
    } cases[] = {
        {"another tab", [&] { page()->tabs()->setCurrentIndex(1); }, true},
        {"converted", [&] { convertTo("Fläche"); }, true},
        {"the map is moved", [&] { map.APan->trigger(); }, false},
        {"a distance is measured", [&] { map.ADistance->trigger(); }, false},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        // Every round gets a fresh line, since one of them turns it into an area; it has three
        // points for that reason.
        addLine("line", {{10, 10}, {50, 50}, {10, 50}});
        manager.createMarkerPointAction->trigger();
        // Selecting an object while the button is pressed must not release it.
        clickRow(0);
        c.meanwhile();
        EXPECT_EQ(manager.createMarkerPointAction->isChecked(), c.staysPressed);
        // Counted after the interruption, so the difference is due to the click on the map alone:
        // 1 if the button is still pressed, else 0.
        const int before = registry.getObjectCount();
        Input::click(g_view2D, {200, 200});
        EXPECT_EQ(registry.getObjectCount() - before, int(c.staysPressed));
    }
    // The last click went to the measuring tool, which therefore stays switched on.
    EXPECT_TRUE(map.ADistance->isChecked());
}

TEST_F(WinObjectTest, aWindowThatComesBackShowsTheObjectsOfNow)
{
    QWidget &frame = *window.getWin3D()->parentWidget();
    CoordManager::instance()->setMapBox(installation.box(0));
    POI *sign = addPoint("a", {200, 300}, POI::Text2D, POI::Text3D);
    // Magenta makes the sign easy to find: the check below looks for pixels of this colour in the
    // 3D view on the screen.
    sign->setFrameColor(Which::Both, {1, 0, 1});
    manager.editFocus3DAction->trigger();
    window.findChild<QWidget *>("SmartMap")->hide(); // it would cover the sign
    // Drawing happens through the event loop, so this polls until the picture agrees or the
    // default time of qWaitFor runs out.
    const auto shows = [](bool hasSign) {
        return QTest::qWaitFor(
            [=] { return (shareOf(onScreen(*g_view3D), isMagenta) > 0) == hasSign; });
    };
    ASSERT_TRUE(shows(true));
    for (const bool isClosed : {true, false}) {
        // The sign first has to vanish from the picture. It is then switched on again while the
        // window is closed or minimised, so a window that came back with its last picture would
        // still lack it.
        manager.hideAllAction->trigger();
        ASSERT_TRUE(shows(false));
        // One branch yields a bool and the other nothing; the cast gives both the type void, as
        // the conditional operator demands.
        isClosed ? void(frame.close()) : frame.showMinimized();
        deliverEvents();
        manager.showAllAction->trigger();
        window.slot3D(true);
        EXPECT_TRUE(shows(true)) << isClosed;
    }
}

TEST_F(WinObjectTest, aPickCreatesOnePointOrInTheMultipleModeOneEach)
{
    // The second creation action releases the first, so the first click makes an annotation. That
    // uses the pick up, and the second click creates nothing.
    manager.createTextPointAction->trigger();
    manager.createAnnotationAction->trigger();
    EXPECT_FALSE(manager.createTextPointAction->isChecked());
    Input::click(g_view2D, {100, 100});
    Input::click(g_view2D, {200, 200});
    ASSERT_EQ(registry.getObjectCount(), 1);
    const auto &point = static_cast<POI &>(*registry.getObject(0));
    EXPECT_LT(distance(point.getGridPosition(), gridAt({100, 100})), 2);
    // An annotation has no sign in 3D.
    EXPECT_FALSE(point.getDrawable3D() || window.isPickingActive());

    // In the multiple mode the marker button stays pressed after a pick, even when another row is
    // clicked in between. Escape ends it.
    manager.usePointDigiModusAction->trigger();
    manager.createMarkerPointAction->trigger();
    Input::click(g_view2D, {200, 200});
    clickRow(1);
    Input::click(g_view2D, {250, 200});
    Input::key(g_view2D, Qt::Key_Escape);
    EXPECT_EQ(rows(), "*Markierung (1) Markierung Beschriftung");
    EXPECT_FALSE(manager.createMarkerPointAction->isChecked() || window.isPickingActive());
    // The annotation and the two markers are one step each.
    EXPECT_EQ(history.count(), 3);
}

TEST_F(WinObjectTest, pagesAndCreationHandThePicksOverToEachOther)
{
    Path *line = addLine("line", {{10, 10}});
    // The creation waits for a click when the page asks for one too. The page asked last and gets
    // it: the line grows from one point to two and no text point appears.
    manager.createTextPointAction->trigger();
    clickRow(0);
    control("bExtendPathEnd").click();
    Input::click(g_view2D, {100, 100});
    EXPECT_EQ(line->getNumPoints(), 2);
    EXPECT_EQ(rows(), "*line");
    EXPECT_TRUE(window.getWin3D()->AFlight->isEnabled());

    // Now the other way round: the creation asks last, so the click makes a text point and the
    // line keeps its two points.
    manager.createTextPointAction->trigger();
    Input::click(g_view2D, {200, 100});
    EXPECT_EQ(line->getNumPoints(), 2);
    EXPECT_EQ(rows(), "*Textpunkt line");
}

TEST_F(WinObjectTest, deletedObjectsComeBackInOneStep)
{
    addPoints("abcd");
    // Selects c and a. In the list a plain Delete leaves them alone; it takes Shift to delete
    // objects.
    clickRow(1);
    clickRow(3, Qt::ControlModifier);
    Input::key(&list, Qt::Key_Delete);
    EXPECT_EQ(rows(), "d *c b *a");
    Input::key(&list, Qt::Key_Delete, Qt::ShiftModifier);
    EXPECT_EQ(rows(), "*d b");
    EXPECT_EQ(shownName(), "d");
    EXPECT_EQ(history.undoText(), "2 Objekt(e) gelöscht");
    // One undo brings both objects back, but selects only c.
    manager.editUndoAction->trigger();
    EXPECT_EQ(rows(), "d *c b a") << "the first that has come back";

    manager.slotSelectAll();
    manager.editDeleteObjectAction->trigger();
    EXPECT_FALSE(page() || manager.lockAllAction->isEnabled());
    Input::key(g_view3D, Qt::Key_Delete); // and it does not go round in circles
}

TEST_F(WinObjectTest, theDeleteKeyTakesThePointOfALineThatIsNotLocked)
{
    // On a map a plain Delete means the selected point of the line, unlike in the list. The first
    // press takes the line from three points to two, the second meets a locked line and changes
    // nothing.
    Path *line = addLine("line", {{10, 10}, {50, 50}, {90, 10}});
    line->setSelectedPoint(1);
    Input::key(g_view3D, Qt::Key_Delete);
    EXPECT_EQ(line->getNumPoints(), 2);
    manager.lockAllAction->trigger();
    Input::key(g_view2D, Qt::Key_Delete);
    EXPECT_EQ(line->getNumPoints(), 2);
}

TEST_F(WinObjectTest, theKeysForAnObjectAlsoWorkWhileItsPanelFloatsOrIsClosed)
{
    addPoint("a");
    QApplication::setActiveWindow(&window);
    auto &panel = *window.findChild<QDockWidget *>("Objekt-Manager");
    // A floating dock is a window of its own, and Qt doesn't fire the shortcuts of hidden widgets.
    // The keys are therefore tried from the 2D map in each of these states.
    const std::pair<const char *, std::function<void()>> states[] = {
        {"docked", [] {}},
        {"floating", [&] { panel.setFloating(true); }},
        {"closed", [&] { panel.hide(); }},
    };
    for (const auto &[name, enter] : states) {
        SCOPED_TRACE(name);
        enter();
        // Shortcuts need an active window, and moving the panel may have taken that from the main
        // window.
        QApplication::setActiveWindow(&window);
        window.getWin2D()->setFocus();
        const auto press = [&](int key) {
            QTest::keyClick(window.getWin2D(), Qt::Key(key), Qt::ControlModifier);
        };
        const int before = registry.getObjectCount();
        // Exactly one copy proves that the key is bound once: Qt triggers nothing when a shortcut
        // is ambiguous.
        press(Qt::Key_D);
        EXPECT_EQ(registry.getObjectCount(), before + 1);
        for (const int key : {Qt::Key_2, Qt::Key_3}) {
            QAction &map = action(key == Qt::Key_2 ? "A2D" : "A3D");
            // Unchecked first, so the check below shows that the key has done it.
            map.setChecked(false);
            press(key);
            EXPECT_TRUE(map.isChecked());
        }
    }
}

TEST_F(WinObjectTest, oneKeyPressUndoesOneStepWhereverTheFocusIs)
{
    addPoint("a");
    // Makes five objects with four steps in the history. The three undos below leave 4, 3 and 2,
    // one step per key press, whether the focus is in the list or the map and whether the panel is
    // open or closed.
    for (int i = 0; i < 4; ++i)
        manager.editCopyObjectAction->trigger();
    EXPECT_EQ(registry.getObject(1)->getName(), "Kopie von a");
    QApplication::setActiveWindow(&window);
    const auto undoIn = [&](QWidget *widget) {
        widget->setFocus();
        QTest::keyClick(widget, Qt::Key_Z, Qt::ControlModifier);
        return registry.getObjectCount();
    };
    EXPECT_EQ(undoIn(&list), 4);
    EXPECT_EQ(undoIn(window.getWin2D()), 3);
    manager.fileCloseObjectManagerAction->trigger();
    EXPECT_FALSE(action("AObject").isChecked());
    EXPECT_EQ(undoIn(window.getWin2D()), 2);
}

TEST_F(WinObjectTest, aFieldKeepsTheProgramsKeysOnlyWhileItHasUseForThem)
{
    QApplication::setActiveWindow(&window);
    // Keys go to whichever widget has the focus at that moment, so the test also depends on where
    // the program puts it.
    const auto press = [](int key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key(key), modifiers);
    };
    const auto undo = [&] { press(Qt::Key_Z, Qt::ControlModifier); };
    const auto placeSign = [&] {
        manager.createTextPointAction->trigger();
        Input::click(g_view2D, {200, 200});
    };
    addPoint("a", {}, POI::Text2D, POI::Text3D);

    // After placing a sign the focus is in its text. Undo removes the sign, and the focus must not
    // slip into a field of a, where the next key would change the wrong object.
    placeSign();
    undo();
    EXPECT_EQ(rows(), "a");
    EXPECT_EQ(QApplication::focusWidget(), &manager) << "no field of another sign";
    placeSign();
    press(Qt::Key_Delete, Qt::ShiftModifier);
    EXPECT_EQ(rows(), "*a") << "the default text is untouched";

    placeSign();
    const auto &sign = static_cast<POI &>(*manager.getCurrentObject());
    // Typing makes the field claim the editing keys: Shift+Delete now cuts the text instead of
    // deleting the sign, and one undo brings back the default text.
    press(Qt::Key_X);
    press(Qt::Key_A, Qt::ControlModifier);
    press(Qt::Key_Delete, Qt::ShiftModifier);
    EXPECT_EQ(sign.getText(Which::Only2D), "") << "now it cuts";
    undo();
    EXPECT_EQ(sign.getText(Which::Only2D), "Textpunkt");

    auto &transparency = control<QSpinBox>("transparencySpinBox");
    const int before = transparency.value();
    // The arrow key changes a value through the page; undo from within the same field takes
    // exactly that change back.
    transparency.setFocus();
    press(Qt::Key_Up);
    EXPECT_EQ(transparency.value(), before + 1);
    undo();
    EXPECT_EQ(transparency.value(), before);

    page()->tabs()->setCurrentIndex(0);
    auto &name = control<QLineEdit>("nameLineEdit");
    QWidget *button = manager.editToolBar->widgetForAction(manager.editUndoAction);
    // The name is typed but not yet entered, so there is no step for it. Undo has to empty the
    // field of the typing and leave the history where it is, by key as well as by button.
    const int steps = history.index();
    for (const bool isKey : {true, false}) {
        name.setFocus();
        press(Qt::Key_X);
        isKey ? undo() : QTest::mouseClick(button, Qt::LeftButton);
        EXPECT_EQ(name.text(), "Textpunkt") << isKey;
        EXPECT_EQ(history.index(), steps);
    }
    name.setFocus();
    press(Qt::Key_X);
    undo();
    // The field's redo restores the typed x. Duplicating then has to store the unfinished name
    // first, which is why both the sign and its copy carry it.
    press(Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier); // the field's own
    press(Qt::Key_D, Qt::ControlModifier);
    EXPECT_EQ(rows(), "*Kopie von xTextpunkt xTextpunkt a") << "no typing is lost";
}

TEST_F(WinObjectTest, aHeldKeyAndADoubleClickDoOneThing)
{
    QApplication::setActiveWindow(&window);
    // Plays a key held down on a widget and returns the number of objects left.
    const auto hold = [&](QWidget *widget, Qt::Key key, Qt::KeyboardModifiers modifiers) {
        widget->setFocus();
        // The first press, and two repeats: X11 tells only of some that they are repeats.
        const std::pair<ulong, bool> presses[] = {{1000, false}, {1500, true}, {1541, false}};
        // The third press isn't marked as a repeat. What gives it away is the time: the release
        // before it comes at 1500 + 40 = 1540, the press 1 ms later.
        for (const auto &[time, isRepeat] : presses) {
            QKeyEvent press(QEvent::KeyPress, key, modifiers, {}, isRepeat);
            press.setTimestamp(time);
            // As in Qt itself, the shortcuts are asked first, and the widget gets the key press
            // only if none of them took it.
            if (!qt_sendShortcutOverrideEvent(widget, time, key, modifiers, {}, isRepeat))
                QApplication::sendEvent(widget, &press);
            QKeyEvent release(QEvent::KeyRelease, key, modifiers, {}, isRepeat);
            release.setTimestamp(time + 40);
            QApplication::sendEvent(widget, &release);
        }
        // The fingers leave the keys one after the other.
        QKeyEvent last(QEvent::KeyPress, key, {}, {}, true);
        QApplication::sendEvent(widget, &last);
        return registry.getObjectCount();
    };
    addPoints("abcde");
    // Deleting an object hands the selection on. Should it reach this line, the trailing Delete
    // without Shift would take its point 1, so the line must still have two points afterwards.
    Path *next = addLine("next", {{10, 10}, {50, 50}});
    next->setSelectedPoint(1);
    clickRow(1);
    // Six objects at the start; each held key deletes or copies just one, giving 5, 4 and 5.
    EXPECT_EQ(hold(&list, Qt::Key_Delete, Qt::ShiftModifier), 5);
    EXPECT_EQ(next->getNumPoints(), 2);
    EXPECT_EQ(hold(window.getWin2D(), Qt::Key_Delete, Qt::ShiftModifier), 4);
    EXPECT_EQ(hold(&list, Qt::Key_D, Qt::ControlModifier), 5);
    // Undo is allowed to repeat. Its three presses take back the copy and then the two deletions:
    // 5, 4, 5, 6.
    EXPECT_EQ(hold(&list, Qt::Key_Z, Qt::ControlModifier), 6) << "undo goes on";

    // Qt reports a double click as press, release, double click, release. The second press must
    // not count as another click for these buttons, except for undo.
    const auto doubleClick = [&](QToolBar *bar, QAction *action) {
        for (const QEvent::Type press : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick}) {
            Input::mouse(bar->widgetForAction(action), press, {5, 5});
            Input::mouse(bar->widgetForAction(action), QEvent::MouseButtonRelease, {5, 5});
        }
        return registry.getObjectCount();
    };
    EXPECT_EQ(doubleClick(manager.createToolBar, manager.createLineAction), 7);
    EXPECT_EQ(doubleClick(manager.createToolBar, manager.createPolygonAction), 8);
    EXPECT_EQ(doubleClick(manager.editToolBar, manager.editCopyObjectAction), 9);
    EXPECT_EQ(doubleClick(manager.editToolBar, manager.editDeleteObjectAction), 8);
    // The first undo brings the deleted object back, 8 to 9, the second removes the copy, 9 to 8.
    EXPECT_EQ(doubleClick(manager.editToolBar, manager.editUndoAction), 8) << "two steps";
    doubleClick(manager.createToolBar, manager.createTextPointAction);
    // A second click would have released the button again.
    EXPECT_TRUE(manager.createTextPointAction->isChecked());
}

TEST_F(WinObjectTest, aTypedPositionCountsAsSoonAsTheFocusLeavesIt)
{
    CoordManager::instance()->setDisplaySystem(CoordSystem::GaussKrueger, 0);
    // Gives the project a file name before the cases below save it.
    ASSERT_TRUE(ProjectManager::instance()->saveProjectAs("Weg.lft"));
    const POI *sign = addPoint("a", {200, 200});
    auto &x = control<QLineEdit>("txtX"), &y = control<QLineEdit>("txtY");
    QWidget otherWindow;
    otherWindow.show();
    const auto press = [](QToolBar *bar, QAction *action) {
        QTest::mouseClick(bar->widgetForAction(action), Qt::LeftButton);
    };
    // The ways to leave the field and the steps each one adds. Both numbers form one position, so
    // going from one to the other stores nothing yet. The last case has two steps, the position
    // and the new line.
    const struct
    {
        const char *name;
        QString end; ///< typed in the place of the last digits
        std::function<void()> goesOn;
        int steps;
    } cases[] = {
        {"nothing typed", {}, [&] { list.setFocus(); }, 0},
        {"another control", "111", [&] { list.setFocus(); }, 1},
        {"the other number", "222", [&] { x.setFocus(); }, 0},
        {"another window", "333", [&] { QApplication::setActiveWindow(&otherWindow); }, 1},
        {"a menu", "444", [&] { manager.editMenu->popup({}), manager.editMenu->hide(); }, 1},
        {"another spelling, twice", "555.0",
         [&] { list.setFocus(), y.setFocus(), list.setFocus(); }, 1},
        {"saved by key", "666", [&] { window.saveProject(); }, 1},
        {"to and fro, then saved", "999",
         [&] { x.setFocus(), y.setFocus(), x.setFocus(), window.saveProject(); }, 1},
        {"no number", "x", [&] { list.setFocus(); }, 0},
        {"a new line", "777", [&] { press(manager.createToolBar, manager.createLineAction); }, 2},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        QApplication::setActiveWindow(&window);
        manager.slotUndoOccured(sign->getId()); // shows where it is
        y.setFocus();
        // Replaces as many digits as stand before the dot: "555.0" takes the place of the last
        // three, and its ".0" merely spells the same number differently. An empty end leaves the
        // text as it is.
        const QString typed = y.text().chopped(c.end.section('.', 0, 0).size()) + c.end;
        y.setText(typed);
        const int steps = history.count();
        c.goesOn();
        EXPECT_EQ(history.count() - steps, c.steps);
        EXPECT_EQ(y.text(), typed) << "he may go on";
    }

    history.undo();
    clickRow(0);
    const P2D before = sign->getPosition();
    const auto type = [&] {
        y.setFocus();
        y.setText(y.text().chopped(3) + "888");
    };
    // Clicking the button ends the typing, which makes it a step, and the undo takes back that
    // step and no earlier one.
    type();
    press(manager.editToolBar, manager.editUndoAction);
    EXPECT_EQ(sign->getPosition(), before) << "only the typing is taken back";

    addLine("b", {{10, 10}});
    clickRow(1);
    // Leaves an undone copy in the history, so there is something to redo while a position is half
    // typed.
    manager.editCopyObjectAction->trigger();
    history.undo();
    clickRow(1);
    type();
    // The count includes undone steps. Redo must not store the typing while it runs, as a new step
    // would also discard what is still to be redone.
    const int steps = history.count();
    history.redo();
    EXPECT_EQ(history.count(), steps) << "no step within another";

    y.setFocus();
    // For a moment the field held the number 5. Once it reads "5x", that 5 must not be stored,
    // neither on leaving the field nor after the change to another coordinate system.
    y.setText("5");
    y.setText("5x");
    list.setFocus();
    ConfigManager::instance()->coordSystem = CoordSystem::Geographic;
    window.slotApplyOptions();
    y.setFocus();
    list.setFocus();
    EXPECT_EQ(history.count(), steps) << "half a number is forgotten";
}

TEST_F(WinObjectTest, drawingGoesOnUntilTheLineItselfIsTakenBack)
{
    for (QAction *create : {manager.createLineAction, manager.createPolygonAction}) {
        // The line exists from the moment the action is triggered, before the first click, and is
        // a step of its own.
        create->trigger();
        const auto &line = static_cast<Path &>(*manager.getCurrentObject());
        Input::click(g_view2D, {100, 100});
        Input::click(g_view2D, {200, 100});
        // Takes back the second point and not the drawing, so the next two clicks make three
        // points in all.
        history.undo();
        Input::click(g_view2D, {200, 200});
        Input::click(g_view2D, {100, 200});
        ASSERT_EQ(line.getNumPoints(), 3);
        // Index 1 is the middle of three points and hence the second one drawn, even where an area
        // stores its points in reverse.
        EXPECT_LT(distance(line.getPoint(1)->getPosition(), gridAt({200, 200})), 10);
        // Takes back the line itself. Picking must end with it, or the next click would have no
        // line to go to.
        history.setIndex(0);
        EXPECT_FALSE(window.isPickingActive());
        Input::click(g_view2D, {100, 200});
        EXPECT_EQ(rows(), "");
    }
}

TEST_F(WinObjectTest, aPickThatWasMeantForOneSignNeverMovesAnother)
{
    // Both points get the same default position, so one remembered place serves for both checks.
    // Start, added last, is the one that asks for the pick.
    POI *goal = addPoint("Ziel"), *start = addPoint("Start");
    const P2D place = goal->getGridPosition();
    control("choosePositionButton").click();
    clickRow(1);
    Input::click(g_view2D, {300, 300});
    EXPECT_EQ(goal->getGridPosition(), place);
    EXPECT_EQ(start->getGridPosition(), place);
}

TEST_F(WinObjectTest, theMapsShowWhoHasLeftTheSelection)
{
    addPoints("abc");
    // Clicking b before and after "select all" means that the change lies in a and c leaving the
    // selection. The maps have to be redrawn for that too, to drop their marks.
    clickRow(1);
    manager.slotSelectAll();
    int redrawn = 0;
    QObject::connect(&manager, &WinObject::sigUpdate2D, [&] { ++redrawn; });
    clickRow(1);
    EXPECT_EQ(rows(), "c *b a");
    EXPECT_GT(redrawn, 0);
}

TEST_F(WinObjectTest, theSelectionStaysWithTheWork)
{
    addPoints("cab");
    // Sorting by name sets the rows, a b c, apart from the registry order, c a b.
    list.header()->setSortIndicator(ObjectListViewItem::NameColumn, Qt::AscendingOrder);
    clickRow(1);
    // Each case goes on from the state the one before has left. Locking adds no step to the
    // history, so the undo after it removes the copy, while c stays selected. Deleting c selects
    // a, which follows it in the registry.
    const struct
    {
        const char *name;
        std::function<void()> happens;
        const char *rows;
    } cases[] = {
        {"duplicated", [&] { manager.editCopyObjectAction->trigger(); }, "*Kopie von b a b c"},
        {"undone", [&] { history.undo(); }, "a b c"},
        {"redone", [&] { history.redo(); }, "*Kopie von b a b c"},
        {"locked", [&] { clickRow(3), manager.lockAllAction->trigger(); }, "Kopie von b a b *c"},
        {"undone beside it", [&] { history.undo(); }, "a b *c"},
        {"deleted", [&] { manager.editDeleteObjectAction->trigger(); }, "*a b"},
        {"come back", [&] { history.undo(); }, "a b *c"},
    };
    for (const auto &c : cases) {
        c.happens();
        EXPECT_EQ(rows(), c.rows) << c.name;
    }
}

TEST_F(WinObjectTest, aConvertedObjectKeepsNameAndTextAndGetsItsNewPage)
{
    POI *point = addPoint("Rast", {}, POI::Text2D, POI::Text3D);
    point->setText(Which::Both, "Hütte");
    convertTo("Linie"); // not offered
    // The point was added without a step of its own, so index 0 further down means the text point
    // before any conversion.
    EXPECT_EQ(history.count(), 0);

    // A marker has no sign in 3D, so that one is dropped. The text must survive the detour and
    // still be there on the picture point.
    convertTo("Markierung");
    EXPECT_EQ(page(), manager.winMarkerPOI);
    EXPECT_EQ(shownName(), "Rast");
    EXPECT_FALSE(point->getDrawable3D());
    convertTo("Bildpunkt");
    EXPECT_EQ(point->get3DDrawType(), POI::Picture3D);
    EXPECT_EQ(point->getText(Which::Only2D), "Hütte");
    history.setIndex(0);
    EXPECT_EQ(page(), manager.winTextPOI);

    const Path *area = addLine("Wiese", {{10, 10}, {50, 50}, {10, 50}}, Path::Area);
    convertTo("Linie");
    EXPECT_EQ(page(), manager.winNewPath);
    EXPECT_EQ(area->getNumPoints(), 3);
    EXPECT_EQ(rows(), "*Wiese Rast");

    const POI *only3D = addPoint("Gipfel", {}, POI::None2D, POI::Picture3D);
    // No dialog is announced here: a point shown in 3D alone keeps its kind.
    manager.fileConvertPOIAction->trigger();
    EXPECT_EQ(only3D->get3DDrawType(), POI::Picture3D);
}

TEST_F(WinObjectTest, theButtonsMoveTheCurrentObjectWhileTheListIsSortedByPriority)
{
    addPoints("abcdefghijkl");
    // Row 3 is i. The fast buttons move by five rows and stop at the ends: from row 3 up to row 0,
    // later from row 1 down to row 6.
    clickRow(3);
    const std::pair<QAbstractButton *, const char *> steps[] = {
        {manager.button_PrioFastUp, "*i l k j h g f e d c b a"},
        {manager.button_PrioUp, "*i l k j h g f e d c b a"},
        {manager.button_PrioDown, "l *i k j h g f e d c b a"},
        {manager.button_PrioFastDown, "l k j h g f *i e d c b a"},
        {manager.button_PrioBottom, "l k j h g f e d c b a *i"},
        {manager.button_PrioUp, "l k j h g f e d c b *i a"},
        {manager.button_PrioTop, "*i l k j h g f e d c b a"},
    };
    for (const auto &[button, expected] : steps) {
        button->click();
        EXPECT_EQ(rows(), expected);
    }
    // The top row is the last object in the registry.
    EXPECT_EQ(registry.getObject(11)->getName(), "i");

    // The capital Z sorts before a, since case counts. In this order a row says nothing about
    // priority, so the buttons are disabled.
    registry.getObject(1)->setName("Z");
    list.header()->setSortIndicator(ObjectListViewItem::NameColumn, Qt::AscendingOrder);
    EXPECT_EQ(rows(), "Z a c d e f g h *i j k l");
    EXPECT_FALSE(manager.button_PrioUp->isEnabled());
}

TEST_F(WinObjectTest, aClickThatEndsTheTypingOfANameSelectsTheRowUnderIt)
{
    addPoints("bcd");
    list.header()->setSortIndicator(ObjectListViewItem::NameColumn, Qt::AscendingOrder);
    // Selects d, whose new name a will move it from the last row to the first.
    clickRow(2);
    QApplication::setActiveWindow(&window);
    QLineEdit &name = control<QLineEdit>("nameLineEdit");
    name.setFocus();
    name.setText("a");
    // setText clears the modified flag; setting it again makes the text look typed.
    name.setModified(true);
    const QPoint place = list.visualRect(list.model()->index(1, 0)).center();
    // Sent to the native window and not to the list, so the click also moves the focus as a real
    // one does, which ends the typing.
    QTest::mousePress(window.windowHandle(), Qt::LeftButton, {},
                      list.viewport()->mapTo(&window, place));
    // The name has changed, but the rows keep their places while the button is down. Sorted at
    // once, row 1 would hold b and the click would select the wrong object.
    EXPECT_EQ(rows(), "b *c a");
    QTest::mouseRelease(window.windowHandle(), Qt::LeftButton, {},
                        list.viewport()->mapTo(&window, place));
    EXPECT_TRUE(QTest::qWaitFor([&] { return rows() == "a b *c"; })) << rows();
}

TEST_F(WinObjectTest, theBulbHidesOneObjectAndTheMenuAll)
{
    const GvGeoObject *line = addLine("line", {{10, 10}, {50, 50}}), *point = addPoint("a");
    registry.clearModified();
    // The bulb of row 1 hides the line without marking the project as modified, and a plain click
    // on row 0 leaves the visibility of a alone. Hiding through the menu does count as a change.
    clickRow(1, {}, ObjectListViewItem::VisibleColumn);
    clickRow(0);
    EXPECT_TRUE(!line->isVisible() && point->isVisible() && !registry.isModified());
    manager.hideAllAction->trigger();
    EXPECT_TRUE(!point->isVisible() && registry.isModified());
    manager.showAllAction->trigger();
    EXPECT_TRUE(line->isVisible() && point->isVisible());
}

TEST_F(WinObjectTest, theViewsGoToTheFirstSelectedObject)
{
    POI *point = addPoint("a", {200, 300}, POI::Text2D, POI::Text3D);
    // The fraction is dropped, 12.7 to 12, so the camera aims at 12 plus half the height of the
    // sign.
    point->setDistance(Which::Only3D, 12.7);
    const double middle = 12 + point->getSignHeight(Which::Only3D) / 2;
    manager.editFocus3DAction->trigger();
    const V3D eye = g_display3D->getCamera()->getEye();
    // The eye stands 500 south of that middle and 750 above it.
    EXPECT_LT(distance(P3D(eye), point->get3DPosition() + V3D(0, -500, 750 + middle)), 0.01);
    manager.editFocus2DAction->trigger();
    EXPECT_LT(distance(gridAt(g_view2D->rect().center()), point->getGridPosition()), 10);
}

TEST_F(WinObjectTest, flightActionAndButtonSwitchEachOtherUntilTheLineIsLeft)
{
    addPoint("a");
    addLine("line", {{10, 10}, {200, 200}});
    QAction &flight = *window.getWin3D()->AFlight;
    QAbstractButton &button = control("flyButton");
    // Action and button mirror each other in both directions; selecting the point ends the flight
    // and disables the action.
    flight.trigger();
    EXPECT_TRUE(flight.isChecked() && button.isChecked() && button.isVisible());
    button.click();
    EXPECT_FALSE(flight.isChecked());
    button.click();
    EXPECT_TRUE(flight.isChecked());
    clickRow(1);
    EXPECT_FALSE(flight.isChecked() || flight.isEnabled());
}

TEST_F(WinObjectTest, objectsKeepTheirPlaceOnAnotherTerrain)
{
    // The 3D position counts from the corner of the loaded terrain, so 500 from the corner of the
    // second one must come out as x = y = 500 there. The grid position itself stays, hence no
    // modification.
    const P2D place = installation.box(1).min + V2D(500, 500); // where both data sets overlap
    POI *point = addPoint("a", {}, POI::Text2D, POI::Text3D);
    point->setGridPosition(place);
    registry.clearModified();
    window.getWin3D()->slotSelectDatabasis(1);
    EXPECT_LT(distance(point->get3DPosition(), P3D(500, 500, installation.heightAt(place.x))), 1);
    EXPECT_FALSE(registry.isModified());
}

TEST_F(WinObjectTest, aNewExaggerationChangesHeightsAndNothingElse)
{
    const POI *near = addPoint("near", {100, 100}, POI::Text2D, POI::Text3D);
    // A point far outside the map, whose stored position must not change either.
    addPoint("far")->setWgs84Position({-74, 40.7});
    registry.clearModified();
    const QString saved = ProjectManager::instance()->toXmlString();
    const double height = near->get3DPosition().z;

    // The new scale takes effect when the options are applied. Heights in 3D grow with it, but the
    // saved project must come out the same to the letter.
    ConfigManager::instance()->scaleZ *= 2;
    window.slotApplyOptions();
    EXPECT_GT(near->get3DPosition().z, 1.2 * height);
    EXPECT_EQ(ProjectManager::instance()->toXmlString(), saved);
    EXPECT_EQ(history.count(), 0);
    EXPECT_FALSE(registry.isModified());
}
