/*
 * Rides through the training module on top of the map program and checks both, by the state of
 * markers and windows and by what the screen shows. A typical test starts the module, logs a user
 * in, chooses a course, starts the training and lets ride() pass the time of one shared clock;
 * closing the module hands back to the map program. Some tests leave the module open or start it
 * again at their end, because the next one begins inside it. Users and project files also live on
 * from test to test.
 */
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "core/CoordManager.h"
#include "core/ProgramKind.h"
#include "core/ProjectManager.h"
#include "engine/DispOpenGL.h"
#include "integration/VelmontFacade.h"
#include "integration/profile/WinProfile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/Screen.h"
#include "tests/support/map/MapObjects.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/SLCourseManager.h"
#include "training/database/SLUserDB.h"
#include "training/devices/DeviceFactory.h"
#include "training/devices/KeyPollThread.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "views/JpegHeightMap.h"
#include "views/WAerolux.h"

#include <QDebug>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QScreen>
#include <QTest>

// One story, started with "/velmont": each test goes on where the one before has ended.

namespace {

using Module = TrainingModule;

ApplicationProxy &proxy()
{
    return *ApplicationProxy::instance();
}

std::vector<SLUser> users()
{
    return SLUserDB::instance()->getAllUsers();
}

QString firstMapCourse()
{
    return SLCourseManager::instance()
        ->getStandardCourses(CourseType::Animation, 1)[0]
        ->displayName;
}

const POI &markerOf(int rider)
{
    return *g_velmontFacade->getMarkers()->getRiders().at(rider).picture3D;
}

/// Waits until so large a share of a part of the 3D view, in fractions of its size, passes \a test.
bool comesToShow(const QRectF &part, bool (*test)(QRgb), double least, double most)
{
    // On a view of 1000 x 800 pixels, the part (0.45, 0.2, 0.1, 0.3) is the 100 x 240 pixels from
    // (450, 160) on.
    const auto isShown = [&] {
        const QImage view = onScreen(*g_view3D);
        const QRectF pixels = QTransform::fromScale(view.width(), view.height()).mapRect(part);
        const double share = shareOf(view.copy(pixels.toRect()), test);
        return share >= least && share <= most;
    };
    // The picture is taken only when nothing is left to draw. Limits of 0 and 0 mean that not one
    // pixel in the part may pass.
    return QTest::qWaitFor([&] { return !g_view3D->needsRedraw() && isShown(); }, 30000);
}

// Off by 5, 3 and 3 makes 11 and still passes; off by 4 in each channel makes 12 and doesn't.
bool isOfFirstRider(QRgb color)
{
    return std::abs(qRed(color) - 0xd0) + std::abs(qGreen(color) - 0x3a)
               + std::abs(qBlue(color) - 0x2f)
           < 12;
}

void expectInSight(std::initializer_list<QWidget *> windows)
{
    QTest::qWait(200);
    const QMdiArea &area = *Module::window().getArea();
    for (const QWidget *window : windows) {
        SCOPED_TRACE(qPrintable(window->windowTitle()));
        // A window cut off at an edge of its parent, or covered there, has a visible region
        // smaller than itself.
        EXPECT_EQ(window->visibleRegion().boundingRect(), window->rect());
    }
    for (const QMdiSubWindow *frame : area.subWindowList())
        EXPECT_TRUE(frame->isHidden() || area.rect().contains(frame->geometry()));
    EXPECT_LE(Module::window().height(), area.screen()->size().height());
}

/// All that the user could find changed.
std::string stateOfMapProgram(const MapObjects &objects)
{
    QTest::qWait(200);
    QString state;
    QDebug out(&state);
    out << g_mainWindow->isVisible() << g_mainWindow->geometry()
        << g_mainWindow->saveState().toHex();
    for (const QWidget *map :
         std::array<QWidget *, 2>{g_mainWindow->getWin2D(), g_mainWindow->getWin3D()}) {
        // The frame around the map is its parent. Printing map->window() writes its address too,
        // which shows whether the map is back in the same window; being active is left out, since
        // the focus may be elsewhere.
        const QWidget *frame = map->parentWidget();
        out << '\n'
            << map->window() << frame->geometry() << (frame->windowState() & ~Qt::WindowActive)
            << frame->isVisible() << map->isVisible() << map->cursor().shape()
            << frame->windowTitle();
        for (const QWidget *part :
             map->findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly))
            out << part->isVisible();
    }
    for (const QAction *action : g_mainWindow->findChildren<QAction *>(QRegExp("^A[23]D$")))
        out << action->isChecked();
    out << g_mainWindow->getWin2D()->isInteractive()
        << g_mainWindow->getWin3D()->isNavigationEnabled();
    // Cut to whole numbers: 13.2 and 13.9 both give 13, so tiny shifts of the camera usually don't
    // count.
    for (const V3D &eye : {g_view2D->getCameraPosition(), g_display3D->getCamera()->getEye()})
        out << int(eye.x) << int(eye.y) << int(eye.z);
    for (const GvGeoObject *object : objects.registry.getObjects())
        out << object->isVisible();
    out << '\n'
        << objects.rows().c_str() << objects.history.count()
        << ProjectManager::instance()->isModified()
        << qHash(ProjectManager::instance()->toXmlString());
    return state.toStdString();
}

} // namespace

struct RideTest : testing::Test, MapObjects
{
    // Rejecting the login leaves the module open with nobody logged in, so that a test can choose
    // its own user or riders.
    static void startModule()
    {
        g_mainWindow->findChild<QAction *>("ActionVelmontErgoStrideline")->trigger();
        Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &login) { login.reject(); });
        deliverEvents();
    }
    static void closeAndSave()
    {
        Dialogs::expectMessage("gespeichert werden?", QMessageBox::Yes);
        Module::window().close();
    }
    void ride(double seconds) { Module::ride(clock(), seconds); }
    static ManualClock &clock()
    {
        // Each test gets a fixture of its own, so the clock is static: time goes on from one test
        // to the next and doesn't start again.
        static ManualClock clock(clockMilliseconds());
        return clock;
    }
};

TEST_F(RideTest, theArgumentLeadsToARideWithNothingButChoosingAUser)
{
    auto *login = qobject_cast<WinVelmontLogin *>(QApplication::activeModalWidget());
    ASSERT_TRUE(login);
    login->reject(); // these tests run inside its event loop: it can't return
    EXPECT_FALSE(g_mainWindow->isVisible());
    DeviceFactory::instance()->pollThread()->stop(); // ride() does its work
    clock();

    Module::logIn(users().at(0));
    Module::chooseCourse(CourseType::Animation, firstMapCourse());
    WinVelmontMain &window = Module::window();
    expectInSight(
        {window.win2D, window.win3D, window.getUserStatus(), window.getTrainingOverview()});

    Module::startTraining();
    const P2D start = markerOf(0).getGridPosition();
    ride(60);
    EXPECT_TRUE(g_mainWindow->mayDraw3D());
    EXPECT_GT(distance(markerOf(0).getGridPosition(), start), 50);
    EXPECT_FALSE(markerOf(1).isVisible());
    expectInSight(
        {window.win3D, window.getUserStatus(), window.getTrainingOverview(), window.getTraining()});
    const QRectF middle(0.45, 0.2, 0.1, 0.3), corner(0.7, 0, 0.3, 0.2), bottom(0, 0.97, 1, 0.03);
    EXPECT_TRUE(comesToShow(middle, isOfFirstRider, 0.05, 1)) << "his marker";
    EXPECT_TRUE(comesToShow(corner, isOfFirstRider, 0.02, 1)) << "his inlay";

    // The pointers let one loop try three slots; each pass expects the message before it makes the
    // call that brings it up.
    for (const auto print :
         {&WinProfile::slotPrint, &WinProfile::slotPrintData, &WinProfile::slotPrinterSettings}) {
        Dialogs::expectMessage("Während eines Trainings");
        (WinProfile::getInstance()->*print)();
    }

    const auto isDark = [](QRgb color) { return qGray(color) < 150; };
    window.slotFullscreenView(true);
    ride(2);
    EXPECT_TRUE(comesToShow(bottom, isDark, 0.99, 1)) << "the strip behind the figures";
    window.slotNormalView(true);
    QTest::qWait(1500); // the frames that follow the last terrain data
    Module::endTraining();
    EXPECT_TRUE(comesToShow(middle, isOfFirstRider, 0, 0)) << "his marker has gone";
    g_view3D->resize(g_view3D->size() * 0.8);
    EXPECT_TRUE(comesToShow(corner, isOfFirstRider, 0.02, 1)) << "laid out while nobody rides";
    window.close();
    EXPECT_TRUE(g_mainWindow->getWin3D()->isVisible());
    // The strip was at least 99 % dark in full screen; at most half of it may be now.
    EXPECT_TRUE(comesToShow(bottom, isDark, 0, 0.5));
    EXPECT_EQ(registry.getObjectCount(), 0);
}

TEST_F(RideTest, ridingALineOfTheProjectLeavesTheMapProgramAsItWas)
{
    ASSERT_TRUE(g_mainWindow->loadProject("Projekte/Beispiel.lft"));
    const Path &line = *addLine("Hausrunde", {{100, 300}, {150, 200}, {200, 250}});
    // An object that was hidden before the ride must not come back visible, which simply showing
    // all objects again would cause.
    addPoint("Versteck")->setVisible(false);
    // The first three arrangements are to start from an unmodified project; only the fourth sets
    // the flag.
    registry.clearModified();
    clickRow(0);

    QWidget *frame2D = g_mainWindow->getWin2D()->parentWidget();
    QWidget *frame3D = g_mainWindow->getWin3D()->parentWidget();
    // The arrangements build on each other: when the 3D frame is minimised, the 2D frame is still
    // closed from the step before.
    const std::pair<const char *, std::function<void()>> arrangements[] = {
        {"moved", [&] { frame2D->setGeometry(30, 20, 500, 400); }},
        {"closed, and without a tool bar",
         [&] { frame2D->close(), g_mainWindow->getWin3D()->toolBar->hide(); }},
        {"minimised", [&] { frame3D->showMinimized(); }},
        {"maximised, project modified",
         [&] { frame3D->showMaximized(), registry.setModified(true); }},
    };
    for (const auto &[name, arrange] : arrangements) {
        SCOPED_TRACE(name);
        arrange();
        // Taken after arrange() and before the module starts, so that it holds just what has to be
        // there again after the ride.
        const std::string before = stateOfMapProgram(*this);

        startModule();
        Module::logIn(Module::addUser(name));
        Module::chooseCourse(CourseType::Animation, "Hausrunde");
        for (const GvGeoObject *object : registry.getObjects()) {
            SCOPED_TRACE(qPrintable(object->getName()));
            // During a ride on a line, that line alone is shown and selected, whatever was shown
            // or selected before.
            EXPECT_EQ(object->isVisible(), object == &line);
            EXPECT_EQ(object->isSelected(), object == &line);
        }
        const SLPath &course = *Module::window().currentCourse();
        EXPECT_GT(course.getPointCount(), line.getLength() / 40);
        EXPECT_NEAR(course.getPoint(0)->getHeight(),
                    *g_heightMap->getInterpolatedHeight(line.getPoint(0)->getPosition()), 0.01);
        Module::startTraining();
        ride(10);
        Module::window().slotFullscreenView(true);
        ride(2);
        closeAndSave();

        EXPECT_EQ(stateOfMapProgram(*this), before);
    }
}

TEST_F(RideTest, whoMayLogOutDuringARideSavesHisProjectAloneAndRidesOn)
{
    ProjectManager &project = *ProjectManager::instance();
    // Gives the project a file of its own, so that saving during the ride has a place to write to
    // and the last lines can load it again.
    ASSERT_TRUE(project.saveProjectAs(QDir().absoluteFilePath("Unterwegs.lft")));
    for (const bool isModified : {false, true}) {
        SCOPED_TRACE(isModified);
        if (isModified)
            addPoint("Neu");
        // Holds the new point but nothing of the ride: the same text at the end shows that no
        // course or marker got into the project.
        const QString before = project.toXmlString();
        startModule();
        Module::logIn(Module::addUser(isModified ? "mit Änderung" : "ohne Änderung"));
        Module::chooseCourse(CourseType::Animation, firstMapCourse());
        Module::startTraining();
        ride(10);
        if (isModified)
            Dialogs::expectMessage("noch nicht gesichert", QMessageBox::Yes);
        EXPECT_TRUE(g_mainWindow->settleChanges());
        const P2D place = markerOf(0).getGridPosition();
        ride(20);
        EXPECT_GT(distance(markerOf(0).getGridPosition(), place), 10);
        closeAndSave();
        EXPECT_FALSE(project.isModified());
        EXPECT_EQ(project.toXmlString(), before);
    }
    // Compares the file too, not just the project in memory.
    const QString saved = project.toXmlString();
    ASSERT_TRUE(g_mainWindow->loadProject("Unterwegs.lft"));
    EXPECT_EQ(project.toXmlString(), saved);
}

TEST_F(RideTest, theModuleWorksInGridPositionsAndTheCameraInTheScene)
{
    startModule();
    const CoordManager &coordinates = *CoordManager::instance();
    const P2D grid = interpolate(coordinates.getMapBox().min, 0.5, coordinates.getMapBox().max);
    const V3D ground = proxy().get3DFrom2D(grid.x, grid.y);
    // The scene is the grid moved by the origin: with x = 4500 and an origin of 4000, the scene
    // has 500.
    EXPECT_EQ(ground.x, grid.x - coordinates.getOriginX());
    EXPECT_EQ(ground.y, grid.y - coordinates.getOriginY());
    EXPECT_NEAR(ground.z, *g_heightMap->getInterpolatedHeight(grid), 30);

    proxy().set3DPosition(ground.x, ground.y, 2000, ground.x + 800, ground.y, 1400);
    const Camera &camera = *g_display3D->getCamera();
    // The camera keeps the direction but has its centre 0.2 from the eye. The way (800, 0, -600)
    // is 1000 long, so it shrinks to (0.16, 0, -0.12).
    EXPECT_LT((camera.getCenter() - camera.getEye() - V3D(0.16, 0, -0.12)).length(), 1e-6);

    // Riders go from 0 to 10; the numbers just outside must be ignored and not show the first or
    // last marker.
    for (const int nobody : {-1, 11})
        proxy().setPosition(grid.x, grid.y, nobody);
    EXPECT_FALSE(markerOf(0).isVisible() || markerOf(10).isVisible());
    proxy().setPositionSize(2, 20);
    EXPECT_EQ(g_velmontFacade->getMarkers()->getRiders()[4].label3D->getDistance(Which::Only3D),
              2400);
    EXPECT_FALSE(proxy().setInlayPOIText(11, "no such", "inlay"));
    EXPECT_EQ(g_velmontFacade->getPath("12345"), nullptr);
    EXPECT_TRUE(proxy().getHelpFile().endsWith("HELP/TrailMotion_de.chm"));
}

TEST_F(RideTest, theDiagramComesToTheFrontForItsRiderAndGoesWithHim)
{
    // No startModule() here: the test before has left the module open.
    Module::logIn(users().at(0));
    WinProfile &diagram = *WinProfile::getInstance();
    // The second opening finds the diagram minimised, the third finds it already open.
    for (int opening = 0; opening < 3; ++opening) {
        Dialogs::expect<WinVelmontSelectTrainingdata>([](auto &dialog) { dialog.slotApply(); });
        Module::trigger("actionEvaluate");
        EXPECT_TRUE(diagram.isVisible() && diagram.isWindow() && !diagram.isMinimized());
        if (opening == 0)
            diagram.showMinimized();
    }
    EXPECT_EQ(diagram.parentWidget(), &Module::window());

    diagram.hide(); // as when it is minimised: the module frees its paths
    diagram.show();
    diagram.slot12On();
    diagram.findChild<QTabWidget *>("tabWidget")->setCurrentIndex(2);
    EXPECT_EQ(diagram.activePaths().size(), 1u);
    Module::trigger("actionLogout");
    EXPECT_FALSE(diagram.isVisible());

    Module::window().close();
    // Qt deletes children with their parent, so the diagram must no longer be a child of the
    // module's window if it is to outlive it.
    EXPECT_FALSE(diagram.isVisible() || diagram.parentWidget());
    EXPECT_TRUE(diagram.activePaths().empty());
    startModule();
}

TEST_F(RideTest, aStudioShowsItsRidersWithTheirPlacesAndStoresEachTraining)
{
    for (const size_t count : {3, 10}) {
        SCOPED_TRACE(count);
        std::vector<SLUser> riders;
        // The names hold the number and the size of the group, as in "2 von 3", so no user is made
        // twice and each has just one training at the end.
        while (riders.size() < count)
            riders.push_back(Module::addUser(QString("%1 von %2").arg(riders.size()).arg(count)));
        Module::enterStudio(riders);
        Module::chooseCourse(CourseType::Animation, firstMapCourse());
        WinVelmontMain &window = Module::window();
        expectInSight({window.win2D, window.win3D, window.getUserStatus()});
        Module::startTraining();
        ride(40);
        expectInSight({window.win3D, window.getUserStatus(), window.getTrainingOverview()});
        EXPECT_GE(window.getUserStatus()->columnValue(DisplayData::Place), 1);
        // Goes one past the larger group: with 10 riders, marker 10 must stay hidden.
        for (size_t i = 0; i < 11; ++i)
            EXPECT_EQ(markerOf(int(i)).isVisible(), i < count);
        EXPECT_EQ(g_velmontFacade->getMarkers()->getRiders()[2].label3D->getText(Which::Only3D),
                  "Kim 2.");

        Module::endTraining();
        for (const SLUser &rider : riders)
            EXPECT_EQ(SLUserDB::instance()->getTrainingsOfUser(rider.getID()).size(), 1u);
    }
}

/// The plug-in is the same code, told that it is not the map program.
TEST_F(RideTest, coursesAndUsersAreThoseOfThePlugIn)
{
    // A copy, because the logout and the destroyed manager may free the course it comes from.
    SLPath course(*Module::window().currentCourse());
    course.addLanguageStrings({0x0407, "Über die Höhe", "süß", "größer"});
    course.addLanguageStrings({0x0409, "Over the top", "sweet", "larger"});
    course.addLabel({"Gipfelhütte", course.getPoint(5)->geoPosition});
    const SLUser user = users().at(0);

    // Both directions are tried. The second pass ends with setMapProgram(true), so the lines after
    // the loop run as the map program.
    for (const bool isSavedByMapProgram : {true, false}) {
        setMapProgram(isSavedByMapProgram);
        auto *saved = new SLPath(course);
        ASSERT_TRUE(SLCourseManager::instance()->saveUserCourse(saved, &user));
        // Kept as text, since the path itself may be gone with its manager.
        const QString id = saved->getIdString();
        Module::window().slotLogout();
        // Without this, the next instance() could answer from courses held in memory instead of
        // reading what was stored.
        SLCourseManager::destroyInstance();

        setMapProgram(!isSavedByMapProgram);
        SLCourseManager &other = *SLCourseManager::instance();
        EXPECT_EQ(other.getUserCourses(CourseType::Animation, &user, 1).last()->displayName,
                  "Über die Höhe");
        const SLPath *loaded = other.getPath(id);
        ASSERT_TRUE(loaded);
        EXPECT_EQ(loaded->getComment2(0x0409), "larger");
        EXPECT_EQ(loaded->getLabel(loaded->getLabelCount() - 1).name, "Gipfelhütte");
        EXPECT_EQ(loaded->getPointCount(), course.getPointCount());
        EXPECT_NEAR(loaded->getLength(), course.getLength(), 0.1);
    }

    const size_t count = users().size();
    Module::window().close();
    SLUserDB::instance()->setFileLayer({});
    ASSERT_TRUE(SLUserDB::instance()->open(proxy().getDataDir() + ModuleFiles::userDatabase));
    EXPECT_EQ(users().size(), count);
}
