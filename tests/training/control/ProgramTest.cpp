/*
 * Checks what the training control sends to a device when a program, a cool-down or the rider's
 * pulse sets the load, and how step tests are evaluated. Most tests ride second by second on the
 * Ride fixture: they add a rider, set a program of one-minute points, start, set the pulse and
 * compare values at chosen seconds. These seconds lie just before and after a change, so they fix
 * its timing as well as its size. The last tests call the step test evaluation and PulseRegulator
 * directly, without a ride.
 */
#include "tests/training/control/Ride.h"
#include "training/control/PulseRegulator.h"
#include "training/control/PwcTest.h"

namespace {

using ProgramTest = Ride;

TEST_F(ProgramTest, aProgramIsFollowedWithinTheRidersLimits)
{
    // The limits of 160 W and 12 km/h cut the wanted values. A rower's limit counts in levels of
    // 25 W: 160 / 25 = 6.4, so 6 is sent.
    const struct
    {
        const char *name;
        int kind, type;
        double wanted, sent;
    } cases[] = {
        {"ergometer", DeviceKind::Ergometer, CourseType::Fitness, 200, 160},
        {"below the limit", DeviceKind::CrossTrainer, CourseType::Sport, 155, 155},
        {"rowing in whole levels", DeviceKind::Rower, CourseType::Fitness, 8, 6},
        {"treadmill", DeviceKind::Treadmill, CourseType::Running, 14, 12},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        users.clear();
        devices.clear();
        SLUser &user = addRider(c.kind);
        user.setLimitPower(160);
        user.setLimitSpeed(12);
        const bool isTreadmill = c.kind == DeviceKind::Treadmill;
        const auto target = [&] {
            return isTreadmill ? as<DeviceLaufband>().getTargetSpeed() : power();
        };
        // The NAN in the third minute keeps the value of the second, so second 179 still has 3, or
        // the device's least value if that is higher.
        setProgram(c.type, isTreadmill ? &SLPathPoint::speed : &SLPathPoint::watt,
                   {c.wanted, 3, NAN, c.wanted});
        ASSERT_TRUE(start());
        EXPECT_EQ(target(), c.sent);
        rideUntil(179);
        EXPECT_EQ(target(), std::max(3.0, devices[0]->getMinValue()));
        rideUntil(239);
        EXPECT_EQ(target(), c.sent);
        EXPECT_FALSE(isOver());
        ride(1);
        EXPECT_TRUE(isOver());
        // Reaching the end of the course does not stop the training; endTraining() does.
        EXPECT_TRUE(control.isRunning());
        control.endTraining(true);
    }
}

TEST_F(ProgramTest, aRowerGetsTheLevelsOfAProgramInWattsAndOnlyOfSuchAOne)
{
    // The border lies between 24, still a level and cut to 16, and 25, already watts. Watts are
    // divided by 25 and cut to whole levels from 1 to 16: 70 gives 2, 110 gives 4, 10 gives 1 and
    // 1000 gives 16.
    const struct
    {
        const char *name;
        std::vector<double> program, sent;
    } cases[] = {
        {"watts", {50, 70, 110, 10}, {2, 4, 1}},
        {"the fewest watts", {25, 25}, {1}},
        {"levels", {3, 7, 16}, {3, 7, 16}},
        {"more levels than he has", {3, 24}, {3, 16}},
        {"more watts than he has levels", {1000, 50}, {16, 2}},
    };
    addRider(DeviceKind::Rower);
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        setProgram(CourseType::Fitness, &SLPathPoint::watt, c.program);
        for (int ride = 0; ride < 2; ++ride) { // the second on the course as the first has left it
            ASSERT_TRUE(start());
            rideUntil(int(c.program.size()) * 60 - 1);
            std::vector<double> levels = sent(SettingId::TargetPower);
            // Repeated values are merged because only changes matter here: 50 and 70 W both give
            // level 2, which is expected once.
            levels.erase(std::unique(levels.begin(), levels.end()), levels.end());
            EXPECT_EQ(levels, c.sent);
            control.endTraining(true);
        }
    }
}

TEST_F(ProgramTest, anEndlessProgramGrowsByWhatTheWeakestDeviceCanDo)
{
    addRider(DeviceKind::Ergometer);
    setProgram(CourseType::Fitness, &SLPathPoint::watt, {500});
    course.setNoEnd(true);
    ASSERT_TRUE(start());
    // The only point lasts until second 60, so the course has to grow before that or the ride
    // would end. The new points hold 400 W, not the 500 of the program.
    rideUntil(54);
    EXPECT_EQ(course.getPointCount(), 1);
    rideUntil(115);
    ASSERT_EQ(course.getPointCount(), 3);
    EXPECT_EQ(course.getPoint(2)->watt, 400);
}

TEST_F(ProgramTest, aCoolDownLowersThePowerAndEndsTheRide)
{
    addRider(DeviceKind::Ergometer);
    setProgram(CourseType::Fitness, &SLPathPoint::watt, {125, 200, 200});
    ASSERT_TRUE(start());
    rideUntil(10);
    control.keyC(false);
    rideUntil(11);
    EXPECT_EQ(power(), 125);
    rideUntil(12);
    // The values fit a straight fall from 125 to 25 W in 60 s, rounded to 5 W: after one second
    // 123.3 gives 125, after two 121.7 gives 120, after 59 26.7 gives 25.
    EXPECT_EQ(power(), 120);
    rideUntil(69);
    EXPECT_EQ(power(), 25);
    EXPECT_EQ(status, "Cooldown (1 s)");
    rideUntil(70);
    EXPECT_TRUE(isOver());

    // Pressing the key again after the end must not open a second cool-down, so one stage is
    // stored.
    control.keyC(false);
    control.endTraining(true);
    const auto stages = stored().getCoolDowns();
    ASSERT_EQ(stages.size(), 1u);
    EXPECT_EQ(std::pair(stages[0].getStart(), stages[0].getEnd()), std::pair(10, 70));
    SLCourseInfo info;
    info.loadForCourse(course.getIdString(), &users[0]);
    EXPECT_FALSE(info.isFinished());
}

TEST_F(ProgramTest, aPulseCourseIsRegulatedAndBeginsGentlyAfterAStop)
{
    addRider(DeviceKind::Rower).setLimitPower(60);
    setProgram(CourseType::Pulse, &SLPathPoint::pulse, {130, 130, 130});
    control.setRegulatorStart(40);
    ASSERT_TRUE(start());
    set(DataId::Pulse, 95);
    // A pulse of 95 is 35 too low: 10 W are added at second 31 and again at 52, then the rider's
    // limit of 60 W holds. The rower gets watts / 25 without rounding to whole levels, so 40 W are
    // sent as 1.6.
    const std::pair<int, double> wattsAt[] = {{30, 40}, {31, 50}, {51, 50}, {52, 60}, {100, 60}};
    for (const auto &[second, watts] : wattsAt) {
        rideUntil(second);
        EXPECT_EQ(power(), watts / 25) << second;
    }
    setInfo(*devices[0], InfoId::Running, 0);
    ride(1);
    setInfo(*devices[0], InfoId::Running, 1);
    ride(1);
    // After the stop the regulator is back at its start of 40 W, not at the 60 W reached before.
    EXPECT_EQ(power(), 40.0 / 25);
}

TEST_F(ProgramTest, aFixedTargetPulseRewritesTheRestOfTheCourse)
{
    addRider(DeviceKind::Treadmill);
    setProgram(CourseType::Pulse, &SLPathPoint::speed, {9, 9});
    course.setFixTargetPulse(true);
    control.setFixTargetPulse(130);
    control.setRegulatorStart(4);
    ASSERT_TRUE(start());
    set(DataId::Pulse, 90);
    rideUntil(22);
    EXPECT_EQ(as<DeviceLaufband>().getTargetSpeed(), 5);
    rideUntil(115);
    ASSERT_EQ(course.getPointCount(), 3);
    // The points now hold speeds from the regulator's climb, which began at 4, instead of the
    // program's 9. The course has also grown past its two minutes.
    EXPECT_EQ(course.getPoint(0)->speed, 6);
    EXPECT_EQ(course.getPoint(2)->speed, 8);
}

TEST_F(ProgramTest, limitsLoweredInTheMiddleOfARideHoldForTheTreadmill)
{
    addRider(DeviceKind::Treadmill);
    setProgram(CourseType::Pulse, &SLPathPoint::pulse, std::vector<double>(10, 130));
    control.setRegulatorStart(9);
    ASSERT_TRUE(start());
    set(DataId::Pulse, 90);
    rideUntil(22);
    EXPECT_EQ(as<DeviceLaufband>().getTargetSpeed(), 10);
    // The new limit reaches the device at once, before another second is ridden. The pulse stays
    // 40 too low, so with the speed held at 6 only the incline can still rise, up to 2.
    control.setRegulatorLimits(6, 2);
    EXPECT_EQ(as<DeviceLaufband>().getTargetSpeed(), 6);
    rideUntil(300);
    EXPECT_EQ(as<DeviceLaufband>().getTargetSpeed(), 6);
    EXPECT_EQ(as<DeviceLaufband>().getTargetIncline(), 2);
}

TEST_F(ProgramTest, aStepTestEndsAfterTheStepInWhichThePulseIsReached)
{
    for (const auto &[kind, most] :
         {std::pair(DeviceKind::Ergometer, 100), {DeviceKind::Rower, 4}}) {
        SCOPED_TRACE(kind);
        users.clear();
        devices.clear();
        windows.pwcResults.clear();
        addRider(kind);
        // Two equal points make one step of two minutes. The pulse passes 130 in the 100 W step,
        // which lasts from second 120 to 240, and the ride must go on to 240. For the rower 100 W
        // are level 4.
        setProgram(CourseType::Pulse, &SLPathPoint::watt, {50, 50, 100, 100, 150, 150, 200});
        course.setWithTargetPulse(true);
        course.setTargetPulse(130);
        ASSERT_TRUE(start());
        set(DataId::Pulse, 110);
        rideUntil(200);
        set(DataId::Pulse, 135);
        rideUntil(239);
        EXPECT_FALSE(isOver());
        ride(1);
        EXPECT_TRUE(isOver());

        EXPECT_EQ(highest(SettingId::TargetPower), most) << "the next step is not sent any more";

        // 50 + 50 x (130 - 110) / (135 - 110) = 90 W, against 80 x 1.5 W.
        EXPECT_EQ(windows.pwcResults, (std::vector{std::pair(75, 0)}));
        EXPECT_NEAR(stored().getPWCResult(), 75, 0.001);
        EXPECT_EQ(stored().getStepHeight(), 50);
        EXPECT_EQ(stored().getStepWidth(), 2);

        // No pulse is set after this start, so all seven minutes are ridden and no result is
        // added.
        ASSERT_TRUE(start());
        rideUntil(420);
        EXPECT_TRUE(isOver());
        EXPECT_FALSE(stored().isWithPWC());
        EXPECT_EQ(windows.pwcResults.size(), 1u);
        control.endTraining(true);
    }
}

TEST_F(ProgramTest, theResultOfAStepTestLiesBetweenTheStepOfItsPulseAndTheOneBefore)
{
    // The result is interpolated between the watts of the step before and those of the deciding
    // step, by its first and last valid pulse: 200 + 25 x (150 - 147) / (154 - 147) = 210.714. It
    // never leaves these two steps: a step that begins at 152 gives the lower 200, one that ends
    // at 145 gives the full 225. Before the first step stand 0 W: 175 x (150 - 90) / (170 - 90) =
    // 131.25.
    const struct
    {
        const char *name;
        // The single 200 between 130 and 131 does not decide a step, and pulses of 0 and 5 are
        // passed over.
        std::vector<std::pair<double, double>> wattsAndPulses;
        double watts; ///< 0: no result
    } cases[] = {
        {"the last step", {{200, 147}, {225, 147}, {225, 154}}, 210.714},
        {"the first step", {{25, 80}, {175, 90}, {175, 170}, {175, 170}}, 131.25},
        {"a false pulse", {{200, 130}, {200, 200}, {200, 131}, {225, 147}, {225, 154}}, 210.714},
        {"met, and ridden on", {{200, 140}, {200, 150}, {225, 151}, {225, 160}}, 200},
        {"above it from the start", {{200, 147}, {225, 152}, {225, 154}}, 200},
        {"below it at the end", {{225, 140}, {225, 151}, {225, 145}}, 225},
        {"a step cut by a limit", {{200, 145}, {210, 145}, {210, 155}}, 205},
        {"gaps in the pulse", {{225, 0}, {225, 147}, {225, 154}, {225, 5}}, 210.714},
        {"a pulse that falls", {{225, 155}, {225, 152}}, 0},
        {"no power, as on a treadmill", {{0, 100}, {0, 160}}, 0},
    };
    setProgram(CourseType::Pulse, &SLPathPoint::watt, {175, 200, 225});
    course.setWithTargetPulse(true);
    course.setTargetPulse(150);
    SLUser rider;
    rider.setGender(1);
    // With 100 W as the usual power, the percentage equals the watts, so the table can state
    // watts.
    rider.setWeight(50); // 100 W are usual
    for (const auto &c : cases) {
        std::vector<SLTrainingData> samples;
        for (const auto &[watts, pulse] : c.wattsAndPulses) {
            samples.emplace_back().setPower(watts);
            samples.back().setPulse(pulse);
        }
        const auto result = evaluatePwcTest(course, samples, rider, 0);
        EXPECT_EQ(result.has_value(), c.watts > 0) << c.name;
        EXPECT_NEAR(result ? result->percent : 0, c.watts, 0.001) << c.name;
    }
}

TEST_F(ProgramTest, aTestToExhaustionHasNoResultWithoutTheRidersAge)
{
    setProgram(CourseType::Pulse, &SLPathPoint::watt, {100});
    course.setMaxPulse(true);
    std::vector<SLTrainingData> samples(2);
    for (const int i : {0, 1}) {
        samples[i].setPower(100);
        samples[i].setPulse(170 + 10 * i);
    }
    SLUser rider;
    // The weight is given, so that the age alone decides whether there is a result.
    rider.setWeight(80);
    for (const int age : {0, 40}) {
        rider.setBirthday(QDate::currentDate().addYears(-age));
        EXPECT_EQ(evaluatePwcTest(course, samples, rider, 180).has_value(), age > 0);
    }
    course.setFixTargetPulse(true);
    EXPECT_FALSE(findPwcGaps(course, SLUser(), 180).weight) << "a pulse to hold is no test";
}

TEST(PulseRegulatorTest, eachDeviationHasItsMeasureAndItsWait)
{
    const struct
    {
        const char *name;
        int kind;
        double speed, pulse;
        const char *changes; ///< in the first 125 seconds
    } cases[] = {
        {"no pulse", 2, 0, 10, ""},
        {"near enough", 2, 0, 135, ""},
        {"the first small step waits long", 2, 0, 115, "31:105 112:110 "},
        {"far too high", 2, 0, 150, "31:80 72:60 113:50 "},
        {"too high twice over", 5, 0, 142, "31:85 71:75 92:60 "},
        {"treadmill, speed before incline", 4, 9, 95, "21:10/0 52:10/1 113:10/2 "},
        {"treadmill, incline before speed", 4, 5, 115, "21:5/1 82:5/2 "},
        {"treadmill, down to its slowest", 4, 5, 150, "21:3/0 42:2/0 "},
    };
    for (const auto &c : cases) {
        PulseRegulator regulator;
        // The power starts at 100 W and may not fall below 50, the speed stays between 2 and 10,
        // and the target pulse is 130.
        regulator.init(100, 50, 200, c.speed, 2, 10, 0, 0, 5, 130, c.kind);
        QString changes;
        for (int second = 0; second < 125; ++second) {
            // Only seconds with a change are written down, so the text also shows the waits: at
            // 115 the second step comes 81 seconds after the first, at 150 after 41, and there the
            // third stops at 50 W instead of 40.
            if (!regulator.update(c.pulse, second))
                continue;
            changes +=
                QString::number(second) + ':'
                + (c.kind == DeviceKind::Treadmill
                       ? QString("%1/%2 ").arg(regulator.getSpeed()).arg(regulator.getIncline())
                       : QString("%1 ").arg(regulator.getPower()));
        }
        EXPECT_EQ(changes.toStdString(), c.changes) << c.name;
    }
}

} // namespace
