/*
 * Operates the 2D map window with simulated mouse and key events and triggered actions, then reads
 * the outcome from the camera, the status text, the settings or the pixels. The fixture sets the
 * camera so that one pixel is one metre, which lets the tests state distances in pixels. The
 * window, the global view and the global settings work on the same state, so the settings are
 * copied first and put back at the end. Tests that change the map remove or replace files of the
 * installation and then choose or reload a data set.
 */
#include "HalcyonGui/map/Win2D.h"

#include "geoobjects/model/Path.h"
#include "tests/support/Input.h"
#include "tests/support/map/TestInstallation.h"

#include "HalcyonGui/map/CursorHeight.h"
#include "core/ConfigManager.h"
#include "core/VersionControl.h"
#include "tests/support/Events.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QApplication>
#include <QClipboard>
#include <QFile>

#include <QLabel>
#include <gtest/gtest.h>

/// The window shows the data set "West", one metre a pixel, around its middle.
struct Win2DTest : testing::Test
{
    // Stays the first member, so that it copies the settings before the installation and the
    // window are constructed.
    Settings settingsBefore = *ConfigManager::instance();
    TestInstallation installation;
    Win2D window;
    // Bound after the window is constructed, so it refers to the view that g_view2D points to by
    // then.
    Viewer2D &view = *g_view2D;
    P2D middle = installation.box(0).getPoint(0) + V2D(4096, 4096);

    void SetUp() override
    {
        window.resize(900, 700);
        window.show();
        deliverEvents();
        // The view spans twice the height of the eye, so half its pixel height gives one metre a
        // pixel: 300 m for 600 pixels.
        view.moveCamera({middle.x, middle.y, view.height() / 2.0});
    }
    void TearDown() override
    {
        static_cast<Settings &>(*ConfigManager::instance()) = settingsBefore;
    }

    QString status() const { return window.findChild<QLabel *>("ReadOut")->text(); }
    void expectView(const P2D &center, double width) const
    {
        const BBox2D area = view.getClippingArea();
        EXPECT_NEAR((area.min.x + area.max.x) / 2, center.x, 1);
        EXPECT_NEAR((area.min.y + area.max.y) / 2, center.y, 1);
        EXPECT_NEAR(area.width(), width, 5);
    }
};

TEST_F(Win2DTest, aLineIsMeasuredWhileItIsDrawnAndReadableAfterwards)
{
    window.ADistance->trigger();
    Input::drag(&view, {100, 500}, {400, 100});
    // 300 pixels to the right and 400 up give a length of 500 and an angle from north of atan(300
    // / 400) = 36.9°.
    const QString result = "= 500 m Azimuth: 36.9° Höhenunterschied: 0.0 m.";
    EXPECT_TRUE(status().endsWith(result)) << status().toStdString();

    // The periodic update must leave the result in place; just the next movement of the mouse
    // replaces it with a position.
    window.updatePositionText(); // as the idle tick does
    EXPECT_TRUE(status().endsWith(result));
    Input::mouse(&view, QEvent::MouseMove, {401, 100});
    EXPECT_TRUE(status().startsWith("(Rechts: ") || status().startsWith("(X: "))
        << status().toStdString();
}

TEST_F(Win2DTest, cornersAddUpToAnAreaUntilEscape)
{
    window.AArea->trigger();
    for (const QPoint corner : {QPoint(100, 100), {200, 100}, {200, 200}, {100, 200}})
        Input::click(&view, corner);
    EXPECT_EQ(status(), "Fläche: 10000.00 m²");

    // The key does its work but is reported as not accepted, so that it travels on to the parent.
    EXPECT_FALSE(Input::key(&window, Qt::Key_Escape)) << "the main window gets it, too";
    window.updatePositionText();
    EXPECT_EQ(status(), "Fläche: 0.00 m²");
}

TEST_F(Win2DTest, quickClicksAllSetACorner)
{
    window.AArea->trigger();
    const QPoint corners[] = {{100, 100}, {200, 100}, {200, 200}, {100, 200}};
    for (int i = 0; i < 4; ++i) {
        // Qt sends the second press of a quick pair as a double click instead of a press. A tool
        // that listened to presses alone would miss the second and fourth corner.
        const bool isSecond = i % 2;
        Input::mouse(&view, isSecond ? QEvent::MouseButtonDblClick : QEvent::MouseButtonPress,
                     corners[i]);
        Input::mouse(&view, QEvent::MouseButtonRelease, corners[i]);
    }
    const double side = 100 * view.getClippingArea().width() / view.width();
    // The side is in metres and the area in square kilometres, hence the division by a million;
    // the tolerance is one percent.
    EXPECT_NEAR(view.getDrawPath()->getArea(), side * side / 1e6, side * side / 1e8);
}

TEST_F(Win2DTest, zoomToolsTakeAClickOrARectangle)
{
    const double width = view.width(), height = view.height();
    // Turns a pixel into a grid position at one metre a pixel; the centre of the view gives the
    // middle, and y changes its sign because rows count downwards.
    const auto at = [&](double x, double y) {
        return P2D(middle.x + x - width / 2, middle.y - y + height / 2);
    };
    // A click zooms in by four and out by two around the place clicked, and a slip of one pixel is
    // still a click. A rectangle of half the width either fills the view, halving the visible
    // width, or receives the old view, doubling it.
    const struct
    {
        const char *name;
        QAction *tool;
        QPoint from, to;
        Qt::KeyboardModifiers modifiers;
        P2D center;
        double width;
    } cases[] = {
        {"in by a click", window.AZoom, {300, 200}, {300, 200}, {}, at(300, 200), width / 4},
        {"in by a hand that shakes",
         window.AZoom,
         {300, 200},
         {301, 201},
         {},
         at(300, 200),
         width / 4},
        {"out by a click", window.AZoomOut, {300, 200}, {300, 200}, {}, at(300, 200), width * 2},
        {"a rectangle fills the view",
         window.AZoom,
         {0, 0},
         {int(width / 2), int(height / 2)},
         {},
         at(width / 4, height / 4),
         width / 2},
        {"the view shrinks into it",
         window.AZoomOut,
         {int(width / 4), int(height / 4)},
         {int(width * 3 / 4), int(height * 3 / 4)},
         {},
         middle,
         width * 2},
        {"Ctrl is no zoom",
         window.AZoom,
         {300, 200},
         {300, 200},
         Qt::ControlModifier,
         middle,
         width},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        // Each case starts from the same view, because the one before has moved it.
        view.moveCamera({middle.x, middle.y, height / 2});
        c.tool->setChecked(true);
        Input::drag(&view, c.from, c.to, c.modifiers);
        expectView(c.center, c.width);
    }
}

TEST_F(Win2DTest, quickDragsAllMoveTheMap)
{
    window.APan->trigger();
    for (const QEvent::Type press : {QEvent::MouseButtonPress, QEvent::MouseButtonDblClick}) {
        Input::mouse(&view, press, {200, 200});
        Input::mouse(&view, QEvent::MouseMove, {300, 200});
        Input::mouse(&view, QEvent::MouseButtonRelease, {300, 200});
    }
    // Two drags of 100 pixels to the right pull the map along, so the centre ends 200 m further
    // west.
    expectView(middle - V2D(200, 0), view.width());
}

TEST_F(Win2DTest, oneToolIsAlwaysChosen)
{
    EXPECT_TRUE(window.ASelect->isChecked());
    window.AZoom->trigger();
    EXPECT_FALSE(window.ASelect->isChecked());
    // Triggering the chosen tool again must not switch it off, or none would be left.
    window.AZoom->trigger();
    EXPECT_TRUE(window.AZoom->isChecked());

    int endedPicking = 0;
    QObject::connect(&window, &Win2D::sigActButtonPressed, [&] { ++endedPicking; });
    std::vector<P2D> picked;
    QObject::connect(&window, &Win2D::sig2DPointPicked,
                     [&](const P2D &point) { picked.push_back(point); });
    window.setPickPointMode(true);
    EXPECT_FALSE(window.AZoom->isChecked());
    Input::click(&view, {view.width() / 2, view.height() / 2});
    ASSERT_EQ(picked.size(), 1u);
    EXPECT_NEAR(distance(picked[0], middle), 0, 2);
    // The click on the map was taken as a picked point and did not zoom, although the zoom tool
    // had been active before.
    expectView(middle, view.width());

    // Choosing a tool ends the picking, which the window announces once.
    window.ASelect->trigger();
    EXPECT_EQ(endedPicking, 1);
}

TEST_F(Win2DTest, keysMoveTheMapAndItsHeight)
{
    // An arrow moves by ten pixels, or by one with Shift, and other keys change the height. An
    // empty way marks keys that the window has to leave alone.
    const struct
    {
        int key;
        Qt::KeyboardModifiers modifiers;
        V3D way; ///< of the camera; a pixel is a metre
    } cases[] = {
        {Qt::Key_Up, {}, {0, 10, 0}},
        {Qt::Key_Right, {}, {10, 0, 0}},
        {Qt::Key_Left, Qt::ShiftModifier, {-1, 0, 0}},
        {Qt::Key_Down, Qt::ControlModifier | Qt::ShiftModifier, {0, 0, 20}},
        {Qt::Key_PageUp, {}, {0, 0, -20}},
        {Qt::Key_PageDown, Qt::ShiftModifier, {0, 0, 1}},
        {Qt::Key_End, {}, {0, 0, 2000}},
        {Qt::Key_Up, Qt::AltModifier, {}},
        {Qt::Key_Delete, {}, {}},
    };
    const V3D start = view.getCameraPosition();
    for (const auto &c : cases) {
        SCOPED_TRACE(QKeySequence(c.key | int(c.modifiers)).toString().toStdString());
        view.moveCamera(start);
        // The key must be accepted exactly when it moves the camera, so that unused keys reach
        // other handlers.
        EXPECT_EQ(Input::key(&window, c.key, c.modifiers), !c.way.isNull());
        EXPECT_NEAR((view.getCameraPosition() - start - c.way).length(), 0, 0.01);
    }

    view.moveCamera(start);
    window.setInteractive(false);
    EXPECT_FALSE(Input::key(&window, Qt::Key_Up));
    EXPECT_EQ(view.getCameraPosition(), start);
}

TEST_F(Win2DTest, anotherMapKeepsTheViewWhereItCan)
{
    const auto choose = [&](const QString &name) {
        for (QAction *action : window.menuBar()->actions().last()->menu()->actions()) {
            if (action->text() == name)
                action->trigger();
        }
    };
    EXPECT_EQ(window.menuBar()->actions().last()->text(), "Karte");
    // A place 1000 m inside the corner of "Ost" that "West" covers too, so the camera can stay.
    const P2D inBoth = installation.box(1).getPoint(0) + V2D(1000, 1000);
    view.moveCamera({inBoth.x, inBoth.y, 500});
    choose("Ost");
    EXPECT_EQ(view.getCameraPosition(), V3D(inBoth.x, inBoth.y, 500));

    const P2D farEast = installation.box(1).getPoint(1) - V2D(1000, 1000);
    view.moveCamera({farEast.x, farEast.y, 500});
    choose("West");
    // "West" does not reach the far corner of "Ost", so the view goes to the middle of "West" but
    // keeps its height of 500.
    EXPECT_EQ(view.getCameraPosition(), V3D(middle.x, middle.y, 500));

    // With the file gone, the choice must fail and leave both the selected data set and its bounds
    // as they were.
    ASSERT_TRUE(QFile::remove("Ost.qtf"));
    choose("Ost");
    EXPECT_EQ(VersionControl::instance()->getSelected2DDataSet(), 0) << "it can't be read";
    EXPECT_EQ(view.getMapBox().max, installation.box(0).max);
}

TEST_F(Win2DTest, thePositionIsReadWithTheHeightOfItsPlace)
{
    const auto point = [&] { Input::mouse(&view, QEvent::MouseMove, {100, 100}); };
    point();
    const QString position = status();
    EXPECT_TRUE(position.startsWith("(") && position.endsWith(")")) << position.toStdString();

    // Moving the mouse asks for a height. The test takes that request and answers it itself, so
    // the height appears with the next movement.
    ASSERT_TRUE(window.getCursorHeight()->takeRequest());
    window.getCursorHeight()->answer(512);
    point();
    EXPECT_EQ(status(), position + ", 512 m ü.NN");

    // With the west edge in the centre of the view, pixel 100 lies outside the map.
    view.moveCamera({installation.box(0).min.x, middle.y, view.height() / 2.0});
    point();
    EXPECT_EQ(status(), "-") << "west of the map";
}

TEST_F(Win2DTest, theClipboardGetsThePictureThatTheWindowShows)
{
    view.moveCamera({middle.x, middle.y, 2000});
    window.ACopy->trigger();
    const QImage copied = QApplication::clipboard()->image();
    ASSERT_EQ(copied.size(), view.size());
    const QColor center = copied.pixelColor(copied.rect().center());
    // The colours of the test map run with the position, so its middle has about half of 255 in
    // both channels.
    EXPECT_NEAR(center.red(), 128, 3) << "red and green tell the place";
    EXPECT_NEAR(center.green(), 128, 3);
}

TEST_F(Win2DTest, switchesAndSettingsShowTheSame)
{
    ConfigManager &settings = *ConfigManager::instance();
    window.AShowGrid->trigger();
    EXPECT_TRUE(settings.map2DGrid);
    settings.map2DScaleBar = true;
    // Brings the changed setting into the actions, without undoing the grid that was switched on
    // through its action.
    window.slotApplyOptions();
    EXPECT_TRUE(window.AScaleBar->isChecked());
    EXPECT_TRUE(window.AShowGrid->isChecked());
}

TEST_F(Win2DTest, onlyTheUsersHidingIsAnnounced)
{
    std::vector<bool> announced;
    QObject::connect(&window, &Win2D::visibilityChanged,
                     [&](bool visible) { announced.push_back(visible); });
    // While the main window counts as hidden, hiding and showing stay silent; the close action and
    // the show after it are the two changes announced.
    window.setMainWindowHidden(true);
    window.hide();
    window.show();
    window.setMainWindowHidden(false);
    window.AClose->trigger();
    window.show();
    EXPECT_EQ(announced, (std::vector<bool>{false, true}));
}

TEST_F(Win2DTest, anotherDataMediumBringsItsOwnTiles)
{
    const auto blue = [&] {
        // Makes the view load its tiles at once, so that a single frame is enough to read the
        // colour.
        view.setAsyncLoading(false);
        return view.grabFramebuffer().pixelColor(view.rect().center()).blue();
    };
    EXPECT_EQ(blue(), 0);
    // The other tiles arrive under the old file name, so anything kept by name would still show a
    // blue of 0.
    ASSERT_TRUE(QFile::remove("West.blob") && QFile::copy("Ost.blob", "West.blob"));
    window.reloadMap();
    EXPECT_EQ(blue(), 200);
}
