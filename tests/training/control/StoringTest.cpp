/*
 * Checks that what is ridden reaches the user database whole and only once, even if the process is
 * killed, a write fails or the training is deleted during the ride. The tests share a program of
 * two minutes, 100 W and then 150 W. Devices report once a second in ride(), so a full course
 * leaves 120 samples. Results are read back through the users' lists of trainings, not from the
 * controller's memory.
 */
#include "core/Messages.h"
#include "tests/support/Events.h"
#include "tests/training/control/Ride.h"

#include <csignal>

namespace {

struct StoringTest : Ride
{
    StoringTest() { setProgram(CourseType::Fitness, &SLPathPoint::watt, {100, 150}); }
};

TEST_F(StoringTest, tenSimulatedRidersEachGetAllTheirSamples)
{
    for (int i = 0; i < 10; ++i)
        addRider(DeviceKind::Ergometer, true);
    ASSERT_TRUE(start());
    control.keySpace(false);
    ride(125);
    EXPECT_TRUE(isOver());
    EXPECT_TRUE(control.hasUnsavedData(-1));
    for (int i = 0; i < 10; ++i) {
        const auto samples = stored(i).getTrainingData();
        // Five seconds more than the course has were ridden; they add no samples.
        ASSERT_EQ(samples.size(), 120u);
        EXPECT_EQ(samples[30].getPower() + samples[90].getPower(), 250);
        EXPECT_EQ(stored(i).getDuration(), 120);
        EXPECT_EQ(stored(i).getDeviceID(), 27);
        SLCourseInfo info;
        info.loadForCourse(course.getIdString(), &users[i]);
        EXPECT_TRUE(info.isFinished());
        EXPECT_EQ(info.getLastTraining().getID(), control.getTrainingIds()[i]);
    }
    control.endTraining(true);
    control.discardTrainings();
    EXPECT_TRUE(users[9].getTrainings().empty());

    addRider(DeviceKind::Ergometer, true);
    // One rider too many makes the whole start fail.
    EXPECT_FALSE(start()) << "eleven";
}

TEST_F(StoringTest, aStartThatFailsLeavesNoDeviceRunning)
{
    addRider(DeviceKind::Ergometer);
    addRider(DeviceKind::Ergometer);
    // Only the second device is refused, so the start has to leave the first one stopped as well.
    setInfo(*devices[1], InfoId::Connected, 0);
    EXPECT_FALSE(start());
    EXPECT_FALSE(control.isRunning() || devices[0]->isRunning());

    setInfo(*devices[1], InfoId::Connected, 1);
    course.clearPoints();
    EXPECT_FALSE(start());
}

TEST_F(StoringTest, aKilledProcessLosesAtMostTwoSecondsAndTheRideCanBeContinued)
{
    addRider(DeviceKind::Ergometer);
    // Closed before EXPECT_EXIT forks, as an SQLite connection must not be carried across a fork;
    // the child opens its own.
    SLUserDB::instance()->close();
    const auto rideAndDie = [&] {
        SLUserDB::instance()->open(folder + "users.db");
        start();
        set(DataId::Distance, 5000);
        set(DataId::Energy, 80000);
        // 419 steps of 50 ms are 20.95 s, so the kill comes just before a full second. Two seconds
        // are 40 samples, hence at least 379 below.
        for (int step = 1; step <= 20 * 20 + 19; ++step) {
            clock.advance(50);
            set(DataId::Time, step / 20.0);
            setInfo(*devices[0], InfoId::NewData, 1);
            control.timerPollDeviceData();
        }
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(rideAndDie(), testing::KilledBySignal(SIGKILL), "");

    ASSERT_TRUE(SLUserDB::instance()->open(folder + "users.db"));
    const auto isNotOk = [](void *, int, char **values, char **) {
        // SQLite stops with an error if the callback returns anything but 0, so a row other than
        // "ok" fails the check.
        return qstrcmp(values[0], "ok");
    };
    EXPECT_TRUE(SLUserDB::instance()->execute("PRAGMA integrity_check", isNotOk));
    const SLTraining before = stored();
    const int count = int(before.getTrainingData().size());
    EXPECT_GE(count, 419 - 40);

    ASSERT_TRUE(start(&before));
    ride(5);
    control.endTraining(true);
    EXPECT_EQ(users[0].getTrainings().size(), 1u);
    EXPECT_EQ(int(stored().getTrainingData().size()), count + 5);
    EXPECT_EQ(stored().getContinuedTrainings().at(0).getStartIndex(), count);
    // This process never set distance or energy: both come from the ride that the child stored,
    // where 5000 and 80000 from the device became 5 and 80.
    EXPECT_EQ(stored().getDistance(), 5);
    EXPECT_EQ(stored().getEnergyUse(), 80);
}

TEST_F(StoringTest, whatCannotBeWrittenIsToldOnceAndWrittenLater)
{
    int messages = 0;
    MessageHook hook;
    hook.tell = [&](const QString &, const QString &) { ++messages; };
    hook = setMessageHook(hook);
    addRider(DeviceKind::Ergometer);
    // Makes SQLite refuse each new row of TrainingData until the trigger is dropped.
    SLUserDB::instance()->execute(
        "CREATE TRIGGER full BEFORE INSERT ON TrainingData BEGIN SELECT RAISE(ABORT, 'full'); END");
    ASSERT_TRUE(start());
    ride(40);
    // Done before the old hook is put back, so that messages still queued are counted.
    deliverEvents();
    setMessageHook(hook);
    EXPECT_EQ(messages, 1);
    EXPECT_TRUE(users[0].getTrainings().empty());

    control.endTraining(true);
    SLUserDB::instance()->execute("DROP TRIGGER full");
    // The samples were kept through the failed writes, so all 40 can be stored now.
    control.markSaved(0);
    EXPECT_EQ(stored().getTrainingData().size(), 40u);
}

TEST_F(StoringTest, aTrainingThatIsDeletedInABreakAndRiddenOnIsStoredAgain)
{
    addRider(DeviceKind::Ergometer);
    ASSERT_TRUE(start());
    ride(10);
    ASSERT_TRUE(stored().remove());
    ride(5);
    control.endTraining(true);
    ASSERT_EQ(users[0].getTrainings().size(), 1u);
    // Includes the 10 samples that had been deleted from the database.
    EXPECT_EQ(stored().getTrainingData().size(), 15u);
}

TEST_F(StoringTest, theRecoveryAfterTheEndIsStoredWithTheTraining)
{
    addRider(DeviceKind::Ergometer);
    ASSERT_TRUE(start());
    rideUntil(120);
    setInfo(*devices[0], InfoId::Recovery, 1);
    ride(2);
    // A recovery that is still running stores nothing; the result counts once RecoveryDone is set.
    EXPECT_FALSE(stored().hasRecovery());
    set(DataId::RecoveryDone, 1);
    set(DataId::RecoveryNote, 2.5);
    set(DataId::RecoveryStartPulse, 150);
    set(DataId::RecoveryEndPulse, 118);
    ride(2);
    // Start pulse minus end pulse, 150 - 118. The seconds after the end leave the duration at 120.
    EXPECT_EQ(stored().getRecoveryDifference(), 32);
    EXPECT_EQ(stored().getRecoveryNote(), 2.5);
    EXPECT_EQ(stored().getDuration(), 120);
}

} // namespace
