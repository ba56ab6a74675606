/*
 * Sends made-up mouse, key and drop events to the 2D map and checks what becomes of signs and
 * lines: selection, dragging, joining, links, dropped data and measuring. SetUp fixes the scale
 * first, so that pixel distances in the tests can be read as metres and liesAt can compare a grid
 * position with a pixel. Objects come from the helpers of the fixture's bases, and a test draws
 * them with renderNow before it aims at them anew. The results are read from the object itself,
 * from the rows of the list and from the number of undo steps.
 */
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/objects/ObjectDrag.h"
#include "tests/support/Dialogs.h"
#include "tests/support/OpenedUrls.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"
#include "views/WAerolux.h"

#include <QMenu>
#include <QMimeData>
#include <QToolTip>
#include <gtest/gtest.h>

/// The 2D view shows one metre a pixel.
struct MapObjectToolTest : testing::Test, MainWindow, MapObjects
{
    // Bases are constructed before members, so the global is read only once MainWindow has been
    // built.
    Viewer2D *view = g_view2D;

    void SetUp() override
    {
        const V3D camera = view->getCameraPosition();
        // Half the widget's height gives the scale: a view 600 pixels high puts the camera at 300.
        // x and y stay as they were.
        view->moveCamera({camera.x, camera.y, view->height() / 2.0});
        view->renderNow();
    }
    // The limit of 2 is narrow enough to tell a kept grip from a jump to the pointer. A sign
    // gripped at (102, 102) and expected at (200, 150) would otherwise end at (202, 152), which is
    // 2.8 away.
    static bool liesAt(const P2D &grid, QPoint pixel) { return distance(grid, gridAt(pixel)) < 2; }
    void drop(QMimeData &data)
    {
        // The events go to the Win2D widget and not to the view inside it, so the pixel has to be
        // translated into its coordinates.
        const QPoint place = view->mapTo(window.getWin2D(), {120, 80});
        QDragEnterEvent enter(place, Qt::CopyAction, &data, Qt::LeftButton, {});
        QDropEvent event(place, Qt::CopyAction, &data, Qt::LeftButton, {});
        QCoreApplication::sendEvent(window.getWin2D(), &enter);
        // As in a real drag, the drop follows only if the entering was accepted. Refused data
        // therefore shows up as an object that is not there.
        if (enter.isAccepted())
            QCoreApplication::sendEvent(window.getWin2D(), &event);
    }
};

TEST_F(MapObjectToolTest, aClickSelectsAndWithControlAdds)
{
    addPoint("a", {100, 100});
    addPoint("b", {200, 200});
    addLine("c", {{50, 300}, {250, 300}});
    view->renderNow();
    Input::mouse(view, QEvent::MouseMove, {200, 200});
    EXPECT_EQ(QToolTip::text(), "b");
    for (const QWidget *bubble : QApplication::topLevelWidgets()) {
        if (bubble->isVisible() && bubble->windowType() == Qt::ToolTip) {
            // widgetAt has to find a widget of the main window at the middle of the tooltip. A
            // bubble that caught the mouse itself would be found instead and fail here.
            const QWidget *below = QApplication::widgetAt(bubble->geometry().center());
            EXPECT_TRUE(below && below->window() == &window);
        }
    }

    Input::click(view, {100, 100});
    // rows() lists the newest object first and marks the selected ones with a star.
    EXPECT_EQ(rows(), "c b *a");
    Input::click(view, {50, 300}, Qt::ControlModifier);
    // There is nothing at this place. With Control held, such a click keeps the selection, while
    // the plain click further down clears it.
    Input::click(view, {20, 20}, Qt::ControlModifier);
    EXPECT_EQ(rows(), "*c b *a");
    EXPECT_EQ(page(), manager.winNewPath);
    Input::click(view, {20, 20});
    EXPECT_EQ(rows(), "c b a");
}

TEST_F(MapObjectToolTest, aSelectedSignFollowsThePointerUnlessItIsLocked)
{
    POI *point = addPoint("a", {100, 100});
    view->renderNow();
    Input::click(view, {101, 101});
    // Selecting is no step to undo.
    EXPECT_EQ(history.count(), 0);
    // The grip is 2 pixels beside the sign in both directions. The way of (100, 50) is added to
    // the sign's own place, which gives (200, 150).
    Input::drag(view, {102, 102}, {202, 152});
    EXPECT_TRUE(liesAt(point->getGridPosition(), {200, 150}));
    EXPECT_EQ(history.count(), 1);

    point->setLocked(true);
    view->renderNow();
    Input::drag(view, {200, 150}, {100, 100});
    EXPECT_TRUE(liesAt(point->getGridPosition(), {200, 150}));
}

TEST_F(MapObjectToolTest, aPointOfALineIsSelectedFirstAndThenDraggedAllTheWay)
{
    Path *line = addLine("a", {{50, 100}, {150, 100}, {250, 100}});
    line->getPoint(1)->setPulse(140);
    Input::drag(view, {150, 100}, {150, 50});
    // The first drag only selects the point. It is the next press on it that takes it along.
    EXPECT_EQ(line->getSelectedPoint(), 1);
    EXPECT_EQ(history.count(), 0);

    Input::mouse(view, QEvent::MouseButtonPress, {150, 100});
    for (int y : {150, 200, 250})
        Input::mouse(view, QEvent::MouseMove, {150, y});
    EXPECT_TRUE(liesAt(line->getPoint(1)->getPosition(), {150, 250}));
    // The label has to follow before the button is released. Both halves now measure 100 by 150,
    // so the length is 2 * 180.3 = 360.6.
    EXPECT_NEAR(control<QLabel>("pathLengthValue").text().toDouble(), 360.6, 3);
    Input::mouse(view, QEvent::MouseButtonRelease, {150, 250});
    EXPECT_EQ(line->getPoint(1)->getPulse(), 140);
    // Three moves under one held button make one step.
    EXPECT_EQ(history.count(), 1);

    Input::drag(view, {150, 250}, {200, 200});
    history.undo();
    EXPECT_TRUE(liesAt(line->getPoint(1)->getPosition(), {150, 250})) << "where this drag began";
}

TEST_F(MapObjectToolTest, aHandThatSlipsMovesNothing)
{
    // Shares the place (100, 100) with the selected point of the line added later, which is the
    // one that has to move.
    addLine("under it", {{100, 100}, {200, 100}});
    const POI *sign = addPoint("sign", {300, 300});
    Path *line = addLine("line", {{100, 100}, {100, 200}});
    line->setSelectedPoint(0);
    const struct
    {
        QPoint place;
        std::function<P2D()> position;
    } cases[] = {
        {{100, 100}, [&] { return line->getPoint(0)->getPosition(); }},
        {{300, 300}, [&] { return sign->getGridPosition(); }},
    };
    for (const auto &[place, position] : cases) {
        view->renderNow();
        const P2D before = position();
        // Counted anew for both cases, because the first one ends with a real drag that may leave
        // a step behind.
        const int steps = history.count();
        Input::drag(view, place, place);
        // 2 pixels in both directions are a way of 2.8 and still count as a slip. The 3 pixels
        // tried below already begin a drag.
        Input::drag(view, place, place + QPoint(-2, 2));
        EXPECT_EQ(position(), before);
        EXPECT_EQ(history.count(), steps);

        Input::mouse(view, QEvent::MouseButtonPress, place);
        // Once begun, the drag follows to (1, 0) as well, although that is nearer to the press
        // than a slip may be.
        for (const QPoint way : {QPoint(0, 3), {1, 0}, {50, 50}}) {
            Input::mouse(view, QEvent::MouseMove, place + way);
            EXPECT_LT(distance(position(), gridAt(place + way)), 1.5);
        }
        Input::mouse(view, QEvent::MouseButtonRelease, place + QPoint(50, 50));
    }
}

TEST_F(MapObjectToolTest, theMapStaysUnderAHeldButtonWhateverItFollows)
{
    const P2D elsewhere = gridAt({0, 0});
    const V3D before = view->getCameraPosition();
    const POI *sign = addPoint("sign", {300, 300});
    view->renderNow();
    for (const Qt::MouseButton button : {Qt::LeftButton, Qt::MiddleButton}) {
        Input::mouse(view, QEvent::MouseButtonPress, {300, 300}, {}, button);
        // While a button is down, a new camera position is ignored. Otherwise the ground would
        // move away under the pointer and the held sign would jump, which the check after the loop
        // would notice.
        view->slotCameraPosition(int(elsewhere.x), int(elsewhere.y));
        EXPECT_EQ(view->getCameraPosition(), before);
        Input::mouse(view, QEvent::MouseButtonRelease, {300, 300}, {}, button);
    }
    EXPECT_TRUE(liesAt(sign->getGridPosition(), {300, 300}));
    view->slotCameraPosition(int(elsewhere.x), int(elsewhere.y));
    EXPECT_NE(view->getCameraPosition(), before);
}

TEST_F(MapObjectToolTest, aDragEndsWhenItsObjectIsDeleted)
{
    addLine("a", {{50, 100}, {150, 100}})->setSelectedPoint(1);
    Input::mouse(view, QEvent::MouseButtonPress, {150, 100});
    // The press alone counts as dragging, before the mouse has moved.
    ASSERT_TRUE(window.getWin2D()->isDraggingObject());
    Input::key(view, Qt::Key_Delete, Qt::ShiftModifier);
    Input::mouse(view, QEvent::MouseMove, {150, 200});
    EXPECT_FALSE(window.getWin2D()->isDraggingObject());
    // The one step comes from the deletion. The move after it must neither reach for the deleted
    // object nor add a step.
    EXPECT_EQ(history.count(), 1);
}

TEST_F(MapObjectToolTest, aDragEndsWhenItsReleaseGoesElsewhere)
{
    // Four ways of losing the release. None of the cases sends one, so the view has to find out by
    // itself that the button is no longer its own.
    const std::pair<const char *, std::function<void(QWidget *)>> cases[] = {
        {"a dialog",
         [&](QWidget *) {
             // Has to be set up first, since warning() does not return before the box is answered.
             Dialogs::expectMessage("Achtung");
             QMessageBox::warning(&window, {}, "Achtung");
         }},
        {"a menu",
         [&](QWidget *) {
             // The menu is destroyed at the end of the lambda, so it is open only for a moment.
             QMenu menu;
             menu.addAction("a"), menu.popup({});
         }},
        {"hidden", [](QWidget *held) { held->hide(), held->show(); }},
        {"unnoticed",
         [](QWidget *held) {
             // A move that reports no pressed button is the only sign of the missed release.
             Input::mouse(held, QEvent::MouseMove, {9, 9}, {}, Qt::NoButton);
         }},
    };
    POI *point = addPoint("a");
    for (const auto &[name, interrupt] : cases) {
        SCOPED_TRACE(name);
        point->setGridPosition(gridAt({100, 100}));
        view->renderNow();
        // The 3D view gets the same treatment. For it the proof is the navigation state going back
        // to 0; in the 2D view the sign stays at (150, 100) and ignores the move to (200, 200).
        for (QWidget *held : std::initializer_list<QWidget *>{view, g_view3D}) {
            Input::mouse(held, QEvent::MouseButtonPress, {100, 100});
            Input::mouse(held, QEvent::MouseMove, {150, 100});
            interrupt(held);
            Input::mouse(held, QEvent::MouseMove, {200, 200});
        }
        EXPECT_TRUE(liesAt(point->getGridPosition(), {150, 100}));
        EXPECT_EQ(g_view3D->getNavigationState(), 0);
    }
}

TEST_F(MapObjectToolTest, joiningIsOfferedFromEndToEndOnly)
{
    addLine("b", {{50, 300}, {150, 300}, {250, 300}});
    Path *line = addLine("a", {{50, 100}, {150, 100}});
    line->setSelectedPoint(1);
    // Ends on the middle point of "b". No question is expected, because only the ends of a line
    // can be joined.
    Input::drag(view, {150, 100}, {150, 300});
    Dialogs::expectMessage("Wollen Sie die Linien verbinden?", "Nein");
    Input::drag(view, {150, 300}, {250, 300});
    EXPECT_EQ(rows(), "*a b");

    Dialogs::expectMessage("Wollen Sie die Linien verbinden?", "Ja");
    Input::drag(view, {250, 300}, {50, 300});
    EXPECT_EQ(rows(), "*a");
    // The end of "a" meets the start of "b" at (50, 300) and the two become one point: 2 + 3 - 1 =
    // 4. The old end of "b" is now the last one.
    ASSERT_EQ(line->getNumPoints(), 4);
    EXPECT_TRUE(liesAt(line->getPoint(3)->getPosition(), {250, 300}));
}

TEST_F(MapObjectToolTest, theSecondOfTwoQuickPressesOpensTheLinkOrBeginsADrag)
{
    OpenedUrls browser;
    ConfigManager::instance()->picViewer = "true"; // is for the pages
    // Lies at the same place with a link of its own, so that opening the lower sign's link would
    // be noticed.
    addPoint("under it")->setLink("https://b.example");
    POI *sign = addPoint("a");
    sign->setLink("https://a.example");
    Win2D &map = *window.getWin2D();
    // The order matters. "locked and dragged" relies on the lock set by the case before it, and
    // the deletion comes last because no later case could use the sign.
    const struct
    {
        const char *name;
        QAction *tool;
        std::vector<QPoint> ways; ///< of the mouse while it is held for the second time
        bool isOpened;
        // Where the sign is on the screen afterwards, seen from the press. For the dragged map it
        // is (50, 30) although the sign keeps its grid position, since the view has moved.
        QPoint signWay;
        // Runs between the second press and the moves that follow it.
        std::function<void()> held = [] {};
    } cases[] = {
        {"a double click", map.ASelect, {{0, 0}}, true, {}},
        {"a hand that slips", map.ASelect, {{4, -4}}, true, {}},
        {"a drag", map.ASelect, {{9, 9}, {50, 30}}, false, {50, 30}},
        {"there and back", map.ASelect, {{50, 30}, {0, 0}}, false, {}},
        {"another tool", map.ADistance, {{0, 0}}, false, {}},
        {"the map stays", map.APan, {{0, 0}}, true, {}},
        {"the map is dragged", map.APan, {{50, 30}}, false, {50, 30}},
        {"locked", map.ASelect, {{0, 0}}, true, {}, [&] { sign->setLocked(true); }},
        {"locked and dragged", map.ASelect, {{50, 30}}, false, {}},
        {"deleted meanwhile",
         map.ASelect,
         {{0, 0}},
         false,
         {},
         [&] { manager.slotDeleteObjects(); }},
    };
    // Qt reports the second of two quick presses as a double click instead of a press. The button
    // stays down here; moves and release are up to the caller.
    const auto pressTwice = [&](const QPoint &place) {
        view->renderNow();
        Input::click(view, place);
        Input::mouse(view, QEvent::MouseButtonDblClick, place);
    };
    const QPoint place(200, 200), elsewhere(300, 300);
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        // The grid position of the pixel is worked out again for each case, because one of them
        // moves the map. The cast relies on the project holding nothing but signs.
        for (GvGeoObject *object : registry.getObjects())
            static_cast<POI *>(object)->setGridPosition(gridAt(place));
        c.tool->trigger();
        pressTwice(place);
        c.held();
        for (const QPoint &way : c.ways)
            Input::mouse(view, QEvent::MouseMove, place + way);
        Input::mouse(view, QEvent::MouseButtonRelease, place + c.ways.back());

        const QList<QUrl> expected{QUrl("https://a.example")};
        // Takes the list and leaves an empty one for the next case.
        EXPECT_EQ(std::exchange(browser.urls, {}), c.isOpened ? expected : QList<QUrl>());
        if (registry.getObjectCount() == 2) { // else it is the deleted one
            EXPECT_TRUE(liesAt(sign->getGridPosition(), place + c.signWay));
        }
    }

    manager.createImagePointAction->trigger();
    pressTwice(elsewhere);
    Input::mouse(view, QEvent::MouseButtonRelease, elsewhere);
    EXPECT_EQ(rows(), "*Bildpunkt under it");
    EXPECT_TRUE(browser.urls.isEmpty()) << "the first click has only set the sign";

    // A path to a program is no address to open: the user gets a message. Index 1 is the new sign,
    // because the registry counts from the oldest object.
    registry.getObject(1)->setLink("/bin/true");
    Dialogs::expectMessage("Die Verknüpfung konnte nicht geöffnet werden!");
    pressTwice(elsewhere);
    Input::mouse(view, QEvent::MouseButtonRelease, elsewhere);
}

TEST_F(MapObjectToolTest, aDroppedTextOrFileBecomesASign)
{
    QMimeData text, file, files;
    text.setText(QString(80, 'x'));
    const QUrl picture = QUrl::fromLocalFile(installation.filePath("Bild.png"));
    QImage(4, 4, QImage::Format_Mono).save(picture.toLocalFile());
    file.setUrls({picture});
    files.setUrls({picture, picture});
    // Two files at once are refused, and so are the list's own rows below. Only the first two
    // drops leave a sign.
    for (QMimeData *data : {&text, &file, &files})
        drop(*data);
    drop(*ObjectDrag::make(registry.getObjects())); // rows of the object list

    // Has to stop the test on failure, since the lines below reach for both objects by index.
    ASSERT_EQ(rows(), "*Bildpunkt Textpunkt");
    const auto *sign = static_cast<POI *>(registry.getObject(0));
    // Of the 80 characters dropped, the sign takes the first 50.
    EXPECT_EQ(sign->getText(Which::Only3D), QString(50, 'x'));
    EXPECT_TRUE(liesAt(sign->getGridPosition(), {120, 80}));
    EXPECT_EQ(static_cast<POI *>(registry.getObject(1))->getPictureFile(Which::Only3D),
              picture.toLocalFile());
    EXPECT_EQ(history.count(), 2);
}

TEST_F(MapObjectToolTest, measuringAnAreaLeavesTheProjectAloneAndEscapeBeginsAnother)
{
    window.getWin2D()->AArea->trigger();
    Input::click(view, {100, 100});
    EXPECT_FALSE(registry.isModified());
    Input::key(view, Qt::Key_Escape);
    Input::click(view, {200, 100});
    // One point and not two: Escape has ended the first area, so the second click begins a new
    // one.
    EXPECT_EQ(view->getDrawPath()->getNumPoints(), 1);
}
