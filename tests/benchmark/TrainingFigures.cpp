/*
 * Measures the training module with all its riders: the cost of a step early and late in a
 * three-hour ride, then the opening of that ride for evaluation. A Studio sets up users, courses
 * and windows and drives a simulated clock, so three hours pass in far less time. The steps of
 * measureRide() build on each other: the evaluation needs the ride that was recorded before it.
 */
#include "Figure.h"

#include "integration/CourseLine.h"
#include "integration/profile/WinProfile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/training/TrainingModule.h"
#include "training/database/SLUserDB.h"
#include "training/devices/DeviceFactory.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"

#include <QApplication>

namespace {

// Steps of 50 ms make 1200 a minute.
constexpr int stepLength = 50, stepsPerMinute = 60000 / stepLength;
constexpr int measuredMinutes = 1, rideMinutes = 180;

/// Ten simulated riders in the studio, with all windows shown.
struct Studio : TrainingModule
{
    explicit Studio(int courseType)
    {
        for (int i = 1; i <= SLTrainingControl::maxRiders; ++i)
            users.push_back(addUser(QString("Fahrer %1").arg(i)));
        std::vector<double> watts;
        // One value for each minute with both ends, so 181 of them, going from 100 to 220 watts
        // and round again every seven minutes.
        for (int minute = 0; minute <= rideMinutes; ++minute)
            watts.push_back(100 + minute % 7 * 20);
        addProgram("Lang", CourseType::Fitness, watts);
        addMapCourse("Lang", 100'000);
        window().resize(1280, 800);
        enterStudio(users);
        chooseCourse(courseType, "Lang");
        startTraining();
    }

    // googletest's Test leaves this pure virtual; with an empty body a Studio can be made outside
    // a test.
    void TestBody() override {}

    /// The mean of the steps, each with the painting that it causes.
    double timeSteps()
    {
        double sum = 0;
        for (int i = 0; i < measuredMinutes * stepsPerMinute; ++i) {
            // Clock and devices move on before the timing, so that only the poll and the painting
            // count.
            clock.advance(stepLength);
            DeviceFactory::instance()->triggerAll();
            sum += timeOf([] {
                control().timerPollDeviceData();
                QApplication::processEvents();
            });
        }
        return sum / (measuredMinutes * stepsPerMinute);
    }

    /// With every sample, but without the steps between them and without waiting for the disk.
    void hurry(int minutes)
    {
        SLUserDB::instance()->execute("PRAGMA synchronous = OFF");
        // One poll for each simulated second instead of twenty. The full disk setting comes back
        // afterwards, so that later figures include the waiting for the disk.
        for (int second = 0; second < minutes * 60; ++second) {
            clock.advance(1000);
            DeviceFactory::instance()->triggerAll();
            control().timerPollDeviceData();
        }
        SLUserDB::instance()->execute("PRAGMA synchronous = FULL");
    }

    double timeEvaluation()
    {
        // Must stand before the action is triggered, as the dialog is answered while the action
        // runs.
        Dialogs::expect<WinVelmontSelectTrainingdata>(
            [](WinVelmontSelectTrainingdata &dialog) { dialog.slotApply(); });
        host.profile.clear();
        const double time = timeOf([] { trigger("actionEvaluate"); });
        // One sample a second for 180 minutes makes at least 10,800 points. A shorter ride counts
        // as endless and so fails its limit.
        const bool isWhole =
            host.profile.size() == 1 && host.profile[0]->getPointCount() >= rideMinutes * 60;
        return isWhole ? time : HUGE_VAL;
    }

    /// What the map program does with the evaluated training, up to the painted curves.
    double timeDiagram()
    {
        if (host.profile.empty())
            return HUGE_VAL;
        return timeOf([this] {
            CourseLine line(*host.profile[0]);
            WinProfile diagram;
            diagram.showPaths({&line});
            diagram.grab();
            diagram.findChild<QTabWidget *>()->setCurrentIndex(2);
            diagram.grab();
        });
    }

    std::vector<SLUser> users;
};

bool measureRide(const std::string &course, int courseType)
{
    Studio studio(courseType);
    const double early = studio.timeSteps();
    // 178 minutes in a hurry and two measured ones make up the 180.
    studio.hurry(rideMinutes - 2 * measuredMinutes);
    const double late = studio.timeSteps();
    bool isGood = isWithin("step of ten riders on a " + course, 10, {early});
    // Relative to the early step: 4 ms early and 6 ms late give 150 %, which just passes.
    isGood &= isWithin("the same at the end of the third hour", 150, {late / early * 100}, "%");

    studio.endTraining();
    studio.trigger("actionLogout");
    // The ride is evaluated as the first rider would do it, after a new login.
    studio.logIn(studio.users.front());
    const double evaluation = studio.timeEvaluation();
    isGood &= isWithin("opening those three hours for evaluation", 1000, {evaluation});
    isGood &= isWithin("the same, up to the profile diagram's curves", 1000,
                       {evaluation + studio.timeDiagram()});
    return isGood;
}

} // namespace

bool measureTraining(const std::string &)
{
    Dialogs::watch();
    const bool isProgramGood = measureRide("program", CourseType::Fitness);
    return measureRide("map course", CourseType::Animation) && isProgramGood;
}
