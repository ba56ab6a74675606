/*
 * Operates the 3D map window through its actions, menus and keys and compares the camera with the
 * expected place and direction. The camera counts from the corner of the terrain, while the 2D map
 * and the data sets use grid positions, so tests add the corner of the box to get from one to the
 * other. The camera, the views and the settings are global; the fixture gives each test the same
 * starting view and puts the settings back afterwards.
 */
#include "HalcyonGui/map/Win3D.h"

#include "tests/support/Input.h"
#include "tests/support/map/TestInstallation.h"

#include "HalcyonGui/map/Win2D.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "tests/support/Events.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

#include <QApplication>
#include <QClipboard>
#include <QLabel>
#include <gtest/gtest.h>

/// The window shows the terrain "West" from 1000 m above its middle, looking north and down.
struct Win3DTest : testing::Test
{
    // Copied before the members below are constructed, as initialisation follows the order of
    // declaration.
    Settings settingsBefore = *ConfigManager::instance();
    TestInstallation installation;
    Win3D window{"West.cfg", installation.filePath("")};
    // A reference to the camera of the display, not a copy, so it shows each change that the
    // window makes.
    Camera &camera = *g_display3D->getCamera();

    void SetUp() override
    {
        eventLoopRunning = true;
        window.resize(900, 700);
        window.show();
        deliverEvents();
        // One metre north and half a metre down, so direction() starts as (0, 1, -0.5).
        camera.setLookAt({4096, 4096, 1000}, {4096, 4097, 999.5}, {0, 0, 1});
    }
    void TearDown() override
    {
        eventLoopRunning = false;
        static_cast<Settings &>(*ConfigManager::instance()) = settingsBefore;
    }

    // Not normalised, so its length also tells whether an action changed the distance to the
    // centre.
    V3D direction() const { return camera.getCenter() - camera.getEye(); }
    QString status() const { return window.findChild<QLabel *>("ReadOut")->text(); }
    void chooseDataSet(int index)
    {
        window.menuBar()->actions().last()->menu()->actions()[index]->trigger();
    }
};

TEST(Win3DSceneTest, theEyeStaysOverItsGroundWhereTheNewTerrainHasIt)
{
    // The eye is at 1000 + 6000 = 7000 on the grid. A terrain from 5000 to 9000 contains that,
    // which makes 2000 from its corner; one from 50000 to 54000 does not, so the eye goes to its
    // middle, 2000 each way. The height stays 300.
    const P3D eye(6000, 10, 300);
    EXPECT_EQ(Win3D::moveToScene(eye, {1000, 0}, {5000, 0}, {{5000, 0}, {9000, 4000}}),
              P3D(2000, 10, 300));
    EXPECT_EQ(Win3D::moveToScene(eye, {1000, 0}, {50000, 0}, {{50000, 0}, {54000, 4000}}),
              P3D(2000, 2000, 300));
}

TEST_F(Win3DTest, anotherTerrainKeepsGroundHeightAndDirection)
{
    const V3D before = direction();
    chooseDataSet(1);
    // The new corner lies 4096 m further east, so the same ground now has x = 0.
    EXPECT_EQ(camera.getEye(), V3D(0, 4096, 1000)) << "its west edge lies here";
    EXPECT_EQ(direction(), before);
    EXPECT_EQ(window.getCameraGridPosition(), installation.box(1).min + V2D(0, 4096));
    EXPECT_EQ(CoordManager::instance()->getMapBox().max, installation.box(1).max);
}

TEST_F(Win3DTest, aTerrainWithDamagedFilesLeavesTheOneThereIs)
{
    // Without its heights the terrain cannot be loaded, so the menu, the camera and the ground
    // must remain those of "West".
    ASSERT_TRUE(QFile::remove("Ost-heights.qthf"));
    chooseDataSet(1);
    EXPECT_TRUE(window.menuBar()->actions().last()->menu()->actions()[0]->isChecked());
    EXPECT_EQ(camera.getEye(), V3D(4096, 4096, 1000));
    EXPECT_NEAR(g_view3D->getTerrainPoint(installation.box(0).min + V2D(4096, 4096)).z, 404.8, 0.1);
}

TEST_F(Win3DTest, quarterTurnsGoRoundAndKeepTheTilt)
{
    const V3D eye = camera.getEye(), start = direction();
    window.ALeft->trigger();
    // A quarter turn to the left leads from north to west; the -0.5 is the tilt, which stays.
    EXPECT_EQ(direction(), V3D(-1, 0, -0.5));
    window.ARight->trigger();
    window.ARight->trigger();
    EXPECT_EQ(direction(), V3D(1, 0, -0.5));
    // These make five turns to the right against one to the left, a full circle back to north.
    for (int i = 0; i < 3; ++i)
        window.ARight->trigger();
    EXPECT_EQ(direction(), start);
    EXPECT_EQ(camera.getEye(), eye);
}

TEST_F(Win3DTest, fromAboveTheTerrainFillsTheViewAlsoAtItsEdge)
{
    // The eye stands over the north-west corner. Looking straight down from there would show empty
    // space, so the view has to give way until each corner pixel hits terrain.
    camera.setLookAt({0, 8192, 1000}, {0, 8193, 1000}, {0, 0, 1});
    window.ABirdView->trigger();
    const int right = g_view3D->width() - 1, bottom = g_view3D->height() - 1;
    for (const P2D &corner : {P2D(0, 0), P2D(right, 0), P2D(0, bottom), P2D(right, bottom)})
        EXPECT_TRUE(g_display3D->pick(corner)) << corner.x << ", " << corner.y;
}

TEST_F(Win3DTest, theClipboardGetsThePictureThatTheWindowShows)
{
    window.ABirdView->trigger();
    window.ACopy->trigger();
    const QImage copied = QApplication::clipboard()->image();
    ASSERT_EQ(copied.size(), g_view3D->size());
    const QColor center = copied.pixelColor(copied.rect().center());
    // The view from above keeps the eye over the middle, where both channels are at about half of
    // 255.
    EXPECT_NEAR(center.red(), 128, 3) << "red and green tell the place";
    EXPECT_NEAR(center.green(), 128, 3);
}

TEST_F(Win3DTest, theStatusBarTellsTheHeightAboveTheSea)
{
    // With heights doubled in the scene, an eye at 1000 stands for about half of that above the
    // sea.
    ConfigManager::instance()->scaleZ = 200;
    window.slotAktPosition(camera);
    EXPECT_TRUE(status().endsWith("Höhe ca. 499 m über dem Meer.")) << status().toStdString();
}

TEST_F(Win3DTest, arrowKeysDriveTheCamera)
{
    const struct
    {
        const char *name;
        int key;
        Qt::KeyboardModifiers modifiers;
        // Gets the movement of the eye and the direction before and after, so a case can demand
        // that the camera turns without moving or moves without turning.
        std::function<bool(const V3D &way, const V3D &before, const V3D &after)> isRight;
    } cases[] = {
        {"forward", Qt::Key_Up, {}, [](auto way, auto, auto) { return way.y > 1; }},
        {"back", Qt::Key_Down, {}, [](auto way, auto, auto) { return way.y < -1; }},
        {"turn to the left",
         Qt::Key_Left,
         {},
         [](auto way, auto, auto after) { return way.isNull() && after.x < 0; }},
        {"Shift turns as well", Qt::Key_Right, Qt::ShiftModifier,
         [](auto way, auto, auto after) { return way.isNull() && after.x > 0; }},
        {"look up", Qt::Key_Up, Qt::ShiftModifier,
         [](auto way, auto before, auto after) { return way.isNull() && after.z > before.z; }},
        {"rise", Qt::Key_Up, Qt::ControlModifier,
         [](auto way, auto before, auto after) { return way.z > 1 && before == after; }},
        {"slide to the right", Qt::Key_Right, Qt::AltModifier,
         [](auto way, auto before, auto after) { return way.x > 1 && before == after; }},
    };
    // A copy, because camera is a reference that follows each key.
    const Camera start = camera;
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        g_display3D->setCamera(start);
        EXPECT_TRUE(Input::key(&window, c.key, c.modifiers));
        const V3D before = start.getCenter() - start.getEye();
        EXPECT_TRUE(c.isRight(camera.getEye() - start.getEye(), before, direction()));
    }

    int wheelSteps = 0;
    QObject::connect(&window, &Win3D::sigRotDecl, [&] { ++wheelSteps; });
    Input::wheel(&window);
    EXPECT_EQ(wheelSteps, 1);

    // Switches off both the wheel and the keys: the count stays at one and the arrow is not
    // accepted.
    window.setNavigationEnabled(false);
    Input::wheel(&window);
    EXPECT_EQ(wheelSteps, 1);
    g_display3D->setCamera(start);
    EXPECT_FALSE(Input::key(&window, Qt::Key_Up));
    EXPECT_EQ(camera.getEye(), start.getEye());
}

TEST_F(Win3DTest, bothViewsFindEachOther)
{
    // Gives the tests a 2D view to exchange positions with.
    Win2D map;
    map.show();
    camera.setLookAt({4096, 4096, 812.7}, {4096, 4097, 812.7}, {0, 0, 1});
    const P2D west = installation.box(0).min;
    g_view2D->moveCamera({west.x + 1000, west.y + 2000, 500});
    window.A2D3D->trigger();
    // The eye goes above the centre of the 2D map, less the corner of the terrain. Its own height
    // stays but loses the fraction, 812.7 becoming 812, and the height of 500 of the map has no
    // influence.
    EXPECT_NEAR((camera.getEye() - V3D(1000, 2000, 812)).length(), 0, 0.01);
    EXPECT_EQ(direction(), V3D(0, 1, 0));

    camera.setLookAt({3000, 4000, 900}, {3000, 4001, 900}, {0, 0, 1});
    map.A3D2D->trigger();
    EXPECT_NEAR(g_view2D->getCameraPosition().x, west.x + 3000, 0.01);
    EXPECT_NEAR(g_view2D->getCameraPosition().y, west.y + 4000, 0.01);
}

TEST_F(Win3DTest, theStartViewIsThatOfTheSettings)
{
    Settings &settings = *ConfigManager::instance();
    settings.startEye = {1000, 2000, 900};
    settings.startCenter = {1000, 2100, 850};
    settings.startUp = {0, 0, 1};
    // Selects the second data set, so the action has to change the terrain as well as the camera.
    settings.startDataSet = 1;
    window.AViewAll->trigger();
    EXPECT_EQ(camera.getEye(), V3D(1000, 2000, 900));
    EXPECT_EQ(window.getCameraGridPosition(), installation.box(1).min + V2D(1000, 2000));

    // An eye in the same place as its centre gives no direction, so the window has to choose a
    // view of its own.
    settings.startEye = settings.startCenter = {};
    settings.startDataSet = -1;
    window.AViewAll->trigger();
    EXPECT_GT(direction().y, 0) << "without one: from the south edge";
}
