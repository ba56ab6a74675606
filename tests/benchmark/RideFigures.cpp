/*
 * Measures a minute of simulated riding in the real program: the pace of the 3D frames, the
 * lateness of the polls and the growth of memory. The probe logs in, chooses a course, starts the
 * training and then lets the event loop run while two Gaps objects collect the times between
 * signals. measureRide() expects the three figures in the order in which ride() tells them.
 */
#include "Figure.h"
#include "Program.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "platform/EndProcess.h"
#include "tests/support/Dialogs.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/CourseHeader.h"
#include "training/courses/SLCourseManager.h"
#include "training/plugin/SLWindowManager.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "views/Globals.h"
#include "views/WAerolux.h"

#include <QApplication>
#include <QTimer>

namespace {

constexpr int rideSeconds = 60;
constexpr double pollInterval = 50; ///< milliseconds

/// The milliseconds between the calls of tick().
struct Gaps
{
    void tick()
    {
        const double now = 1000 * secondsSinceStart();
        // Zero means that there was no call yet, so the first call only sets the start. Calls at
        // 1000, 1040 and 1100 ms give the gaps 40 and 60.
        if (last > 0)
            all.push_back(now - last);
        last = now;
    }

    double last = 0;
    std::vector<double> all;
};

void wait(int milliseconds)
{
    // A nested event loop keeps the program painting and polling during the wait; a plain sleep
    // would stop what is to be measured.
    QEventLoop loop;
    QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
    loop.exec();
}

/// The training's view, with the 2D map beside the terrain.
void showAllWindows()
{
    SLWindowManager &manager = *TrainingModule::window().getWindowManager();
    const auto layout = manager.captureLayout();
    layout->append(0, {0.3, SLWindowLayout::Map2D});
    manager.applyLayout(layout.get());
    manager.arrangeWindows();
}

void beginRide()
{
    Dialogs::watch();
    g_mainWindow->slotErgoStrideline();
    Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &login) { login.pbOk->click(); });
    wait(500);
    TrainingModule::window().setGeometry(0, 0, 1280, 800);
    const auto courses = SLCourseManager::instance()->getStandardCourses(CourseType::Animation, 1);
    TrainingModule::chooseCourse(CourseType::Animation, courses.first()->displayName);
    wait(1000);
    TrainingModule::startTraining();
    showAllWindows();
}

void ride()
{
    beginRide();
    Gaps frames, polls;
    // Connected only after beginRide(), so that the slow frames of login and loading don't count.
    QObject::connect(g_view3D, &QOpenGLWidget::frameSwapped, [&] { frames.tick(); });
    QObject::connect(SLTrainingControl::instance(), &SLTrainingControl::onOverviewPosition,
                     [&] { polls.tick(); });
    wait(rideSeconds / 2 * 1000);
    // Taken after 30 seconds, so that what the program fills at the start of a ride doesn't pass
    // for steady growth.
    const double memory = usedMemory();
    wait(rideSeconds / 2 * 1000);

    // Without a rider who moved, nothing is told, and measureRide() fails on the number of
    // figures.
    if (SLTrainingControl::instance()->getRiderDistance(0) > 0) {
        tell(medianOf(frames.all));
        // The longest gap less the planned one: 62 ms between two polls means that one came 12 ms
        // late.
        tell(*std::max_element(polls.all.begin(), polls.all.end()) - pollInterval);
        tell(usedMemory() - memory);
    }
    endProcess(0);
}

void rideAfterStart()
{
    QTimer::singleShot(100, eventLoopRunning ? ride : rideAfterStart);
}

} // namespace

const Probe rideProbe = {"ride", rideAfterStart};

bool measureRide(const std::string &folder)
{
    const std::vector<double> figures = runProgram(rideProbe, folder);
    if (figures.size() != 3)
        return false;
    bool isGood = isWithin("a minute's ride: median time between 3D frames", 55, {figures[0]});
    isGood &= isWithin("a minute's ride: the latest poll is late by", 100, {figures[1]});
    isGood &= isWithin("a minute's ride: memory gained in its second half", 10, {figures[2]}, "MB");
    return isGood;
}
