// What a device receives whose link drops out, refuses and contradicts itself.
#include "tests/training/control/AnyRide.h"

#include <functional>

namespace {

// Plays the faults of a link by hand: setInfo() and set() say what the device reports, takes says
// which commands it accepts. Refused commands are recorded like accepted ones, so sent() tells
// what was asked and not what the device does.
struct LinkTest : AnyRide
{
    static inline std::function<bool(const Command &)> takes;

    LinkTest()
    {
        takes = nullptr;
        entry<decltype(standInSetTaker)>("standInSetTaker")([](int handle, int id, double value) {
            return !takes || takes({handle, id, value});
        });
    }
    // Runs before the destructor of the base, so that no command sent from there can reach a
    // lambda whose captured locals are gone.
    ~LinkTest() override { takes = nullptr; }

    // Unlike ride() it leaves seconds alone and brings no new values. With hasNews the device
    // reports at the first step and then once a second, so even 50 ms contain one report; without
    // it the control polls a device that has nothing new.
    void poll(int milliseconds, bool hasNews = false)
    {
        for (int time = 0; time < milliseconds; time += 50) {
            if (time % 1000 == 0)
                setInfo(*devices[0], InfoId::NewData, hasNews);
            clock.advance(50);
            control.timerPollDeviceData();
        }
    }

    /// Then the belt runs again.
    void stand(int seconds)
    {
        setInfo(*devices[0], InfoId::Running, 0);
        set(DataId::Speed, 0);
        ride(seconds);
        setInfo(*devices[0], InfoId::Running, 1);
        set(DataId::Speed, 1);
        commands.clear();
    }

    /// Until the regulator holds the belt's speed at his pulse.
    void runOnBelt(int course)
    {
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(course, std::vector<double>(60, 5));
        control.setRegulatorStart(1);
        ASSERT_TRUE(start());
        // The regulator first raises the speed, then the incline, and at 150 leaves both as they
        // are.
        for (const int pulse : {110, 135, 150}) { // faster, steeper, held
            set(DataId::Pulse, pulse);
            ride(250);
        }
        // Tests step up and down from here and tell a kept incline from the flat 1 %, so the speed
        // must have room on both sides and the incline must be well above that.
        ASSERT_GT(load(), 8);
        ASSERT_LT(load(), 14);
        ASSERT_GT(sent(Incline).back(), 3);
        commands.clear();
    }
};

TEST_F(LinkTest, aBeltStaysCalmAfterAnInterruptionAndBeginsAnewOnlyOnceItHasStood)
{
    struct State
    {
        int connected, running;
        double speed; ///< that the belt reports
        int milliseconds;
        bool isNews = true;
    };
    // Negative, so that no speed a belt can report is mistaken for them.
    const double own = -1, almost = -2; ///< the one before, and 20 m/h less
    // A belt counts as having stood when it reports news, does not run and has a speed of 0, and
    // that lasts: 200 ms are too short, a second is enough. Then it begins anew at 1 km/h and
    // flat, even if it claims its old speed. In the other cases the speed it comes back with is
    // kept, such as 6.5 or 12, and its incline too.
    const struct
    {
        const char *name;
        std::vector<State> states;
        double speed; ///< afterwards
        bool isFlat = false;
    } cases[] = {
        {"the link is away for a moment", {{0, 0, 0, 50}, {1, 1, own, 50}}, own},
        {"the link is away for long", {{0, 0, 0, 90000}, {1, 1, own, 50}}, own},
        {"it has no values for a moment", {{1, 0, 0, 200, false}, {1, 1, own, 50}}, own},
        {"its values are lost right after its news", {{1, 0, 0, 200}, {1, 1, own, 50}}, own},
        {"the link is back before its values",
         {{0, 0, 0, 50}, {1, 0, 0, 2000, false}, {1, 1, own, 50}},
         own},
        {"it says that it stands, and runs", {{1, 0, own, 200}, {1, 1, own, 50}}, own},
        {"it reports no speed, but does not stand", {{1, 1, 0, 200}, {1, 1, own, 50}}, own},
        {"it has become slower", {{0, 0, 0, 5000}, {1, 1, 6.5, 50}}, 6.5},
        {"it reports a little less than it runs", {{0, 0, 0, 50}, {1, 1, almost, 1000}}, own},
        {"it has become faster", {{0, 0, 0, 5000}, {1, 1, 12, 50}}, 12},
        {"it knows its speed late", {{0, 0, 0, 50}, {1, 1, 0, 3000}, {1, 1, 4, 50}}, 4},
        {"it stood", {{1, 0, 5, 1000}, {1, 0, 0, 1000}, {1, 1, 0, 50}}, 1, true},
        {"it stood, and says late that it runs",
         {{1, 0, 2, 200}, {1, 0, 0, 1000}, {1, 0, 0.4, 200}, {1, 1, 0.8, 50}},
         1,
         true},
        {"it stood, and runs at its old speed",
         {{1, 0, 2, 200}, {1, 0, 0, 1000}, {1, 1, own, 50}},
         1,
         true},
        {"it stood, and was started out of reach",
         {{1, 0, 2, 200}, {1, 0, 0, 1000}, {0, 0, 0, 5000}, {1, 1, 3, 50}},
         3},
    };
    for (const int course : {PulseCurve, HeldPulse}) {
        for (const auto &c : cases) {
            SCOPED_TRACE(testing::Message() << c.name << ", course " << course);
            runOnBelt(course);
            const double speed = as<DeviceLaufband>().getSpeed();
            const double incline = as<DeviceLaufband>().getIncline();
            for (const State &state : c.states) {
                setInfo(*devices[0], InfoId::Connected, state.connected);
                setInfo(*devices[0], InfoId::Running, state.running);
                set(DataId::Speed, state.speed == own      ? speed
                                   : state.speed == almost ? speed - 0.02
                                                           : state.speed);
                poll(state.milliseconds, state.isNews);
            }
            ride(5);
            const double expected = c.speed < 0 ? speed : c.speed;
            // The range is evaluated before the variable of the same name exists, so this still
            // calls the method. Sending nothing passes as well; what counts is that no other speed
            // is asked for.
            for (const double sent : sent(Speed))
                EXPECT_EQ(sent, expected);
            EXPECT_EQ(as<DeviceLaufband>().getTargetIncline(), c.isFlat ? 1 : incline);

            commands.clear();
            set(DataId::Pulse, 125);
            ride(21);
            // The regulator takes one step of 0.5 in this time, and it must start from the speed
            // found after the interruption: 6.5 becomes 7, and a belt that stood goes from 1 to
            // 1.5.
            EXPECT_EQ(sent(Speed), std::vector{expected + 0.5}) << "goes on from there";
        }
    }
}

TEST_F(LinkTest, aProgramKeepsItsPlaceWhateverTheClockOfItsBeltDoes)
{
    // With -90 the clock of the belt seems to start again at 1, with 5000 it leaps past the end of
    // the course, and with the last it is far below 0.
    for (const int jump : {-90, 5000, -1000000}) {
        SCOPED_TRACE(jump);
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(Program, {14, 6, 11, 6});
        ASSERT_TRUE(start());
        ride(90);
        commands.clear();
        for (int second = 91; second <= 150; ++second) {
            set(DataId::Time, second + jump);
            poll(1000, true);
            if (second == 110) {
                // The second minute says 6. A program that had begun anew would ask for 14 here,
                // one that had leapt ahead for 11.
                EXPECT_FALSE(highest(Speed) > 6);
            }
        }
        EXPECT_EQ(load(), 11);
        EXPECT_EQ(highest(Speed), 11);
    }
}

TEST_F(LinkTest, aRidesCountsGrowAsThoseOfItsDeviceDo)
{
    // Differences are added up, and a leap that no runner makes in a second only sets a new base.
    // After a false 0 the 1006 adds nothing and the 1009 adds 3, hence 1003 m. A new beginning
    // adds its 6 m to the 1003 before. The 100 m that come at once after seconds of 0 do count.
    const struct
    {
        const char *name;
        std::vector<double> metres; ///< that the belt has counted, second by second
        double kilometres;
    } cases[] = {
        {"all is well", {2, 5, 8}, 0.008},
        {"the first one is taken as it is", {1000, 1003}, 1.003},
        {"it begins anew", {1000, 1003, 0, 3, 6}, 1.009},
        {"a false 0", {1000, 0, 1006, 1009}, 1.003},
        {"a false one", {1000, 90000, 1006, 1009}, 1.003},
        {"it tells each 100 m", {0, 0, 0, 0, 0, 100}, 0.1},
    };
    addRider(DeviceKind::Treadmill);
    for (const auto &c : cases) {
        setCourse(Program, {8});
        ASSERT_TRUE(start());
        for (const double metres : c.metres) {
            set(DataId::Distance, metres);
            ride(1);
        }
        EXPECT_NEAR(control.getRiderDistance(0), c.kilometres, 1e-9) << c.name;
        const SLTraining ridden = stored();
        // The continued ride must add to the stored distance, although the belt itself counts from
        // 0 again.
        ASSERT_TRUE(start(&ridden));
        set(DataId::Distance, 0); // it has not kept what it should begin from
        ride(1);
        set(DataId::Distance, 3);
        ride(1);
        EXPECT_NEAR(control.getRiderDistance(0), c.kilometres + 0.003, 1e-9) << c.name;
    }
}

TEST_F(LinkTest, aPauseIsNoPartOfTheProgramEvenIfTheDevicesClockGoesOn)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Program, {5, 10, 14});
    ASSERT_TRUE(start());
    ride(30);
    stand(70);
    // 30 and 28 seconds of running make 58, so the second stage is not due yet, although 128 have
    // passed on the clock. Five more seconds bring it.
    ride(28);
    EXPECT_EQ(highest(Speed), 5);
    ride(5);
    EXPECT_EQ(load(), 10);
}

TEST_F(LinkTest, anEndlessCourseGoesOnAfterAGapAtItsEnd)
{
    for (const int kind : {DeviceKind::Treadmill, DeviceKind::Ergometer}) {
        for (const int course : {Endless, HeldPulse}) {
            clearRiders();
            addRider(kind);
            setCourse(course, {100, 150});
            control.setRegulatorStart(kind == DeviceKind::Treadmill ? 5 : 50);
            ASSERT_TRUE(start());
            set(DataId::Pulse, 150);
            ride(110);
            const double before = load();
            setInfo(*devices[0], InfoId::Connected, 0);
            // poll() does not count these seconds, but the device's clock goes on while it is out
            // of reach. The 310 seconds then lie far beyond the two minutes of the course.
            seconds += 200;
            poll(200000);
            setInfo(*devices[0], InfoId::Connected, 1);
            ride(20);
            EXPECT_FALSE(isOver()) << kind << ", course " << course;
            EXPECT_EQ(load(), before);
        }
    }
}

TEST_F(LinkTest, aPulseBeltThatSlipsMakesNobodyFaster)
{
    // 75 is far below what the regulator has held, so it counts as a missing pulse and not as a
    // reason to go faster. The short gap in the link must not make it believable.
    runOnBelt(PulseCurve);
    set(DataId::Pulse, 75);
    ride(300);
    setInfo(*devices[0], InfoId::Connected, 0);
    poll(50);
    setInfo(*devices[0], InfoId::Connected, 1);
    ride(300);
    EXPECT_TRUE(sent(Speed).empty());
    EXPECT_EQ(status, "Puls fehlt");
    set(DataId::Pulse, 125);
    ride(25);
    EXPECT_FALSE(sent(Speed).empty());
}

// The ride begins with a pulse of 200. Once it has become 100, the regulator still has to raise
// the load above its start of 50.
TEST_F(LinkTest, aPulseThatIsFalseAtFirstStopsNoRegulator)
{
    addRider(DeviceKind::Ergometer);
    setCourse(PulseCurve, {0, 0});
    control.setRegulatorStart(50);
    ASSERT_TRUE(start());
    set(DataId::Pulse, 200);
    ride(10);
    set(DataId::Pulse, 100);
    ride(50);
    EXPECT_GT(load(), 50);
}

TEST_F(LinkTest, oneFalsePulseEndsNoTest)
{
    addRider(DeviceKind::Ergometer);
    setCourse(PwcTest, {50, 100, 150});
    ASSERT_TRUE(start());
    // The pulses take 73 seconds together, so the test should be in its second step. The later 200
    // is the harder one: it follows ten seconds of 55 and just one of 110, so there is little to
    // compare it with.
    for (const auto &[pulse, duration] :
         {std::pair(110, 30), {200, 1}, {110, 20}, {55, 10}, {110, 1}, {200, 1}, {110, 10}}) {
        set(DataId::Pulse, pulse);
        ride(duration);
    }
    EXPECT_EQ(load(), 100);
    EXPECT_FALSE(isOver());
}

TEST_F(LinkTest, otherDevicesBeginAnewAfterAnInterruption)
{
    // Where a belt keeps its speed, these fall back to the start value after a gap of only 50 ms.
    // The rower is sent levels instead of watts, and its 50 W are level 2.
    for (const auto &[kind, first, expected] : {std::tuple(DeviceKind::Ergometer, 50, 50),
                                                {DeviceKind::CrossTrainer, 50, 50},
                                                {DeviceKind::Rower, 50, 2}}) {
        clearRiders();
        addRider(kind);
        setCourse(PulseCurve, std::vector<double>(60, 5));
        control.setRegulatorStart(first);
        ASSERT_TRUE(start());
        set(DataId::Pulse, 100);
        ride(300);
        ASSERT_GT(load(), expected);
        setInfo(*devices[0], InfoId::Connected, 0);
        poll(50);
        setInfo(*devices[0], InfoId::Connected, 1);
        commands.clear();
        ride(10);
        EXPECT_EQ(highest(Power), expected) << kind;
    }
}

TEST_F(LinkTest, aBeltThatRefusesToSlowDownAtTheEndIsAskedForAMinute)
{
    // The belt is asked once a second. Refusing from second 60 to 74 makes 15 commands in vain and
    // a 16th that is taken; one that keeps refusing is asked 61 times and then left at its 14 km/h
    // and 8 %.
    const struct
    {
        const char *name;
        int refusedFor; ///< seconds from the course's end on
        size_t asked;
        double speed, incline;
    } cases[] = {
        {"taken at once", 0, 1, 1, 0},
        {"refused for a while", 15, 16, 1, 0},
        {"refused for ever", 1000, 61, 14, 8},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(Program, {14}, {8});
        ASSERT_TRUE(start());
        rideUntil(59);
        commands.clear();
        takes = [&](const Command &) { return seconds >= 60 + c.refusedFor; };
        rideUntil(200);
        EXPECT_TRUE(isOver());
        // The integer division allows no deviation for 1, one for 16 and four for 61.
        EXPECT_NEAR(sent(Speed).size(), c.asked, c.asked / 15);
        EXPECT_EQ(highest(Speed), 1);
        EXPECT_EQ(as<DeviceLaufband>().getSpeed(), c.speed);
        EXPECT_EQ(as<DeviceLaufband>().getIncline(), c.incline);
        takes = nullptr;
    }
}

TEST_F(LinkTest, whatTheCourseSaysIsAskedUntilTheBeltTakesItOrHeHasSetItHimself)
{
    // The new stage is asked for in second 60 and in the ten after it, which makes 11. The belt
    // counts as set by him, standing or out of reach after the first command in the last three
    // cases, and the asking ends. A target of 8.05 is 5 miles per hour and too close to 8 to be
    // his own.
    const struct
    {
        const char *name;
        std::vector<double> course;
        std::function<void(LinkTest &)> meanwhile;
        size_t asked;
    } cases[] = {
        {"a raise", {8, 14}, [](LinkTest &) {}, 11},
        {"a reduction", {14, 8}, [](LinkTest &) {}, 11},
        {"its target is in miles",
         {8, 14},
         [](LinkTest &t) { t.set(DataId::TargetSpeed, 8.05); },
         11},
        {"the belt has slowed down", {14, 8}, [](LinkTest &t) { t.set(DataId::Speed, 5); }, 1},
        {"it stands",
         {14, 8},
         [](LinkTest &t) { t.setInfo(*t.devices[0], InfoId::Running, 0); },
         1},
        {"it is out of reach",
         {14, 8},
         [](LinkTest &t) { t.setInfo(*t.devices[0], InfoId::Connected, 0); },
         1},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(Program, c.course);
        ASSERT_TRUE(start());
        rideUntil(59);
        commands.clear();
        takes = [](const Command &) { return false; };
        // The first command has to be refused before the situation changes, otherwise there would
        // be nothing left to repeat.
        ride(1);
        c.meanwhile(*this);
        ride(10);
        EXPECT_EQ(sent(Speed).size(), c.asked);
        takes = nullptr;
    }
}

TEST_F(LinkTest, aBeltThatStartsIsAskedUntilItObeysEvenIfItWasStartedOutOfReach)
{
    for (const bool isOutOfReach : {false, true}) {
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(Program, {8, 8});
        ASSERT_TRUE(start());
        ride(5);
        setInfo(*devices[0], InfoId::Running, 0);
        set(DataId::Speed, 0);
        ride(5);
        setInfo(*devices[0], InfoId::Connected, !isOutOfReach);
        poll(200);
        setInfo(*devices[0], InfoId::Connected, 1);
        setInfo(*devices[0], InfoId::Running, 1);
        commands.clear();
        // An accepted command is not enough: as long as the belt reports 0.8, the 8 km/h are sent
        // again, nearly once a second.
        for (int second = 0; second < 8; ++second) { // it says yes, and does nothing
            set(DataId::TargetSpeed, 0.8);
            set(DataId::Speed, second < 2 ? 0 : 0.8);
            ride(1);
        }
        ASSERT_GE(sent(Speed).size(), 7u) << isOutOfReach;
        EXPECT_EQ(load(), 8);
    }
}

TEST_F(LinkTest, aSpeedThatAStandingBeltRefusedDoesNotBrakeWhoSetsHisOwnLater)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Map, {});
    // The start succeeds although its speed is refused. That speed must be forgotten once he runs
    // at 8, because sending it then would brake him.
    takes = [](const Command &) { return false; };
    ASSERT_TRUE(start());
    takes = nullptr;
    commands.clear();
    for (const double speed : {0.5, 8.0}) {
        set(DataId::Speed, speed);
        ride(5);
    }
    EXPECT_TRUE(sent(Speed).empty());
}

TEST_F(LinkTest, aKeyIsOneStepFromWhatTheBeltIsSetTo)
{
    // One report comes each second. A target counts once a second report confirms it, so {5, 11}
    // alone gives no step and {5, 9.5} after it gives 5.1. A target that contradicts a steady
    // speed gives way to that speed, as 1 does to 12. While the speed still changes without a
    // target, the key does nothing.
    const struct
    {
        const char *name;
        std::vector<std::pair<double, double>> reports; ///< target and speed
        double up, down;                                ///< 0: not asked
    } cases[] = {
        {"it runs at its target", {{8, 8}, {8, 8}, {8, 8}}, 8.1, 7.9},
        {"it reports a little less", {{9, 8.5}, {9, 8.5}, {9, 8.5}}, 9.1, 8.9},
        {"it is slowing down", {{12, 12}, {12, 12}, {5, 11}, {5, 9.5}}, 5.1, 4.9},
        {"he has just set another", {{12, 12}, {12, 12}, {5, 11}}, 0, 0},
        {"he has set another, and it is slow",
         {{0, 8},
          {0, 8},
          {0, 8},
          {0, 8},
          {0, 8},
          {0, 8},
          {0, 7.8},
          {0, 7.6},
          {0, 7.4},
          {0, 7.2},
          {0, 7},
          {0, 6.8},
          {0, 6.6},
          {0, 6.4},
          {0, 6.2}},
         0,
         0},
        {"it tells none, and begins to slow down",
         {{0, 8}, {0, 8}, {0, 8}, {0, 8}, {0, 8}, {0, 7.5}},
         0,
         0},
        {"so it does when he has just set it", {{0, 8}, {0, 8}, {0, 8}, {0, 7.5}}, 0, 0},
        {"it tells an old target", {{1, 12}, {1, 12}, {1, 12}, {1, 12}, {1, 12}}, 12.1, 11.9},
        {"it tells none", {{0, 8}, {0, 8}, {0, 8}, {0, 8}, {0, 8}}, 8.1, 7.9},
        {"one report is false", {{8, 8}, {8, 8}, {8, 99}}, 0, 0},
        {"so is one target", {{8, 8}, {8, 8}, {99, 8}}, 0, 0},
    };
    addRider(DeviceKind::Treadmill);
    for (const auto &c : cases) {
        for (const bool up : {true, false}) {
            setCourse(Map, {});
            ASSERT_TRUE(start());
            ride(5);
            for (const auto &[target, speed] : c.reports) {
                set(DataId::TargetSpeed, target);
                set(DataId::Speed, speed);
                ride(1);
            }
            commands.clear();
            up ? control.keyButton2(true) : control.keyButton4(true);
            const std::vector<double> asked = sent(Speed);
            // Turns the 0 of the table into no command and any other value into exactly one.
            ASSERT_EQ(asked.size(), size_t((up ? c.up : c.down) != 0)) << c.name;
            if (!asked.empty()) {
                EXPECT_DOUBLE_EQ(asked[0], up ? c.up : c.down) << c.name;
            }
        }
    }
}

TEST_F(LinkTest, aKeyDoesNotTakeBackASpeedThatHeHasJustSetHimself)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Program, {8, 8});
    ASSERT_TRUE(start());
    set(DataId::Speed, 8);
    ride(30);
    commands.clear();
    // The speed falls by 0.4 a second and is at 5.6 when he presses the key. A step from the
    // course's 8 would take him back to 8.1, so nothing may be sent, then or later.
    for (int second = 0; second < 20; ++second) { // his belt is slow, and tells no target
        set(DataId::TargetSpeed, 0);
        set(DataId::Speed, std::max(5.0, 8 - 0.4 * second));
        ride(1);
        if (second == 6)
            control.keyButton2(true);
    }
    EXPECT_TRUE(sent(Speed).empty());
}

TEST_F(LinkTest, whatHeSetsOnTheBeltEndsItsStageButNotTheSlowerOneThatBeginsMeanwhile)
{
    // What he sets holds against a faster stage, but a slower one still comes: 13.9 gives way to
    // 5, while his own 5 outlasts a stage of 14. A key pressed after a single report of his speed
    // takes no step from it. In the second case the slow stage has begun by then, and the step
    // goes from its 5 to 4.9.
    const struct
    {
        const char *name;
        double stage, next;
        int second; ///< in which he sets the belt
        double own;
        int reports, key; ///< then he presses the program's key
        double speed;     ///< afterwards
    } cases[] = {
        {"a little slower, before a slow stage", 14, 5, 59, 13.9, 0, 0, 5},
        {"the same, and \"-\"", 14, 5, 59, 13.9, 1, -1, 4.9},
        {"slower, before a fast stage", 8, 14, 59, 5, 0, 0, 5},
        {"slower, and \"+\"", 12, 12, 30, 5, 1, 1, 5},
        {"slower, once a fast stage has begun, and \"-\"", 5, 14, 60, 5, 1, -1, 5},
    };
    addRider(DeviceKind::Treadmill);
    for (const auto &c : cases) {
        setCourse(Program, {c.stage, c.next});
        ASSERT_TRUE(start());
        rideUntil(c.second);
        set(DataId::TargetSpeed, c.own);
        set(DataId::Speed, c.own);
        // Without a report his speed is first seen during the 15 seconds below, when the next
        // stage is already due.
        ride(c.reports);
        if (c.key)
            c.key > 0 ? control.keyButton2(true) : control.keyButton4(true);
        ride(15);
        EXPECT_DOUBLE_EQ(as<DeviceLaufband>().getTargetSpeed(), c.speed) << c.name;
    }
}

TEST_F(LinkTest, aBeltThatObeysAndSaysNoFollowsEveryKey)
{
    addRider(DeviceKind::Treadmill);
    for (const bool up : {true, false}) {
        takes = nullptr;
        setCourse(Program, {9, 9});
        ASSERT_TRUE(start());
        set(DataId::TargetSpeed, 9);
        set(DataId::Speed, 9);
        ride(20);
        // The reports follow the command although the answer is no. The next step has to start
        // from what the belt reports, so five presses make 0.5 km/h.
        takes = [this](const Command &command) {
            if (command.id == Speed) {
                set(DataId::TargetSpeed, command.value);
                set(DataId::Speed, command.value);
            }
            return false;
        };
        for (int press = 0; press < 5; ++press) {
            up ? control.keyButton2(true) : control.keyButton4(true);
            ride(1);
        }
        ride(5);
        EXPECT_DOUBLE_EQ(as<DeviceLaufband>().getTargetSpeed(), up ? 9.5 : 8.5);
    }
}

TEST_F(LinkTest, afterAPauseASlowerStageComesWhileTheBeltIsStillSpeedingUp)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Program, {12, 4});
    ASSERT_TRUE(start());
    rideUntil(45);
    stand(5);
    // Riding goes on at second 45, so the stage of 4 km/h is due after 15 more seconds, when the
    // belt has reached about 5. Its rising speed must not pass for one that he has set himself,
    // which would keep that stage away.
    for (double speed = 1; speed < 6; speed += 0.3) {
        set(DataId::Speed, speed);
        ride(1);
    }
    EXPECT_EQ(load(), 4);
}

TEST_F(LinkTest, afterAPauseAKeyIsNoStepFromTheSpeedBeforeThat)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Map, {});
    ASSERT_TRUE(start());
    set(DataId::TargetSpeed, 9.5); // it goes on telling that
    for (const double speed : {9.5, 5.0, 0.5}) {
        set(DataId::Speed, speed);
        ride(5);
    }
    stand(5);
    // A step down from the old target would be 9.4 and would speed up a belt that runs at 1.
    for (int second = 0; second < 10; ++second) {
        control.keyButton4(true);
        ride(1);
    }
    EXPECT_TRUE(sent(Speed).empty());

    set(DataId::TargetSpeed, 0); // or it tells that again, for a while
    stand(5);
    // Now the old target shows up only after the restart and is then replaced by the true one,
    // with a key pressed during both.
    for (int second = 0; second < 10; ++second) {
        set(DataId::TargetSpeed, second < 4 ? 9.5 : 1);
        ride(1);
        control.keyButton4(true);
    }
    EXPECT_TRUE(sent(Speed).empty());
}

TEST_F(LinkTest, afterAPauseTheLimitHoldsForABeltThatSpeedsUpAndRaisesNone)
{
    addRider(DeviceKind::Treadmill);
    users[0].setLimitSpeed(5);
    setCourse(Map, {});
    ASSERT_TRUE(start());
    // A belt that speeds up is believed to be heading for its old target of 10, so the limit of 5
    // is sent and the key goes from there to 4.9. For one that stays at 1 the same 5 would be a
    // raise, so it is sent nothing.
    const std::vector<double> none, limitAndKey{5, 4.9};
    for (const bool speedsUp : {false, true}) {
        set(DataId::TargetSpeed, 0);
        stand(5);
        set(DataId::TargetSpeed, 10); // from before
        for (int second = 0; second < 4; ++second) {
            set(DataId::Speed, speedsUp ? 1 + second : 1);
            ride(1);
        }
        control.keyButton4(true);
        EXPECT_EQ(sent(Speed), speedsUp ? limitAndKey : none);
    }
}

TEST_F(LinkTest, theRegulatorGoesOnFromWhatTheDeviceTook)
{
    runOnBelt(PulseCurve);
    const double speed = as<DeviceLaufband>().getSpeed();
    takes = [](const Command &) { return false; };
    set(DataId::Pulse, 170);
    ride(12);
    takes = nullptr;
    ride(1);
    EXPECT_EQ(as<DeviceLaufband>().getSpeed(), speed - 2);
    // This covers the refused commands too: they asked for the same single step of 2 and did not
    // add up.
    EXPECT_EQ(highest(Speed), speed - 2);

    set(DataId::Pulse, 150);
    ride(60);
    takes = [](const Command &) { return false; };
    set(DataId::Pulse, 125);
    commands.clear();
    ride(100);
    // In 100 seconds the regulator could take several steps of 0.5. Since none was accepted, it
    // keeps asking for the first one, from -2 to -1.5.
    EXPECT_EQ(highest(Speed), speed - 1.5);
    takes = nullptr;
    ride(10);
    EXPECT_EQ(as<DeviceLaufband>().getSpeed(), speed - 1.5);
}

TEST_F(LinkTest, aBeltThatHasStoodStaysSlowEvenIfItRefusesItsStartSpeed)
{
    runOnBelt(PulseCurve);
    setInfo(*devices[0], InfoId::Running, 0);
    set(DataId::Speed, 0);
    ride(2);
    setInfo(*devices[0], InfoId::Running, 1);
    set(DataId::Speed, 0.8);
    set(DataId::Pulse, 125);
    takes = [](const Command &) { return false; };
    ride(10);
    takes = nullptr;
    ride(15);
    // A pulse of 125 asks for more speed, but the regulator must not go beyond the 1 km/h of the
    // start before the belt has taken that, nor within the 15 seconds in which it does.
    EXPECT_EQ(highest(Speed), 1);
}

TEST_F(LinkTest, whoSetsABeltHimselfThatRefusesItsStartIsLeftAlone)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Program, {11, 11});
    takes = [](const Command &) { return false; };
    ASSERT_TRUE(start());
    // First the belt creeps at its own start speed while the 11 km/h are refused, then he sets 5
    // himself. From then on the 11 are no longer due, even when the belt would accept them.
    for (const double speed : {0.8, 5.0}) {
        set(DataId::TargetSpeed, speed);
        set(DataId::Speed, speed);
        ride(12);
    }
    takes = nullptr;
    commands.clear();
    ride(20);
    EXPECT_TRUE(sent(Speed).empty());
}

TEST_F(LinkTest, aTestWaitsForItsStepHoweverLongTheDeviceRefusesThat)
{
    addRider(DeviceKind::Ergometer);
    setCourse(PwcTest, {50, 100, 150});
    ASSERT_TRUE(start());
    set(DataId::Pulse, 110);
    ride(110);
    takes = [](const Command &) { return false; };
    ride(200);
    EXPECT_FALSE(isOver());
    takes = nullptr;
    // The third step was due at second 120 but is taken only now. Its minute counts from here, so
    // the test is not over after 59 seconds.
    ride(59);
    EXPECT_EQ(load(), 150);
    EXPECT_FALSE(isOver());
}

TEST_F(LinkTest, endingATrainingAsksARefusingBeltForTwoSecondsAndNeverAfterwards)
{
    for (const int refusedFor : {0, 1500, 100000}) {
        clearRiders();
        for (int i = 0; i < 3; ++i)
            addRider(DeviceKind::Treadmill);
        setCourse(Program, {14, 14}, {8, 8});
        ASSERT_TRUE(start());
        ride(30);
        commands.clear();
        const std::uint32_t begin = clock.now();
        // The first belt obeys at once, so the two that refuse must not keep it from slowing down.
        takes = [&](const Command &command) {
            return command.handle == devices[0]->getHandle()
                   || clock.now() - begin >= std::uint32_t(refusedFor);
        };
        control.endTraining(true);
        // endTraining() itself moves the clock while it waits, and returns after about two seconds
        // even if a belt still refuses.
        EXPECT_LE(clock.now() - begin, 2100u);
        for (int i = 0; i < 3; ++i) {
            const bool isTaken = i == 0 || refusedFor < 2000;
            EXPECT_EQ(as<DeviceLaufband>(i).getSpeed(), isTaken ? 1 : 14);
            EXPECT_EQ(as<DeviceLaufband>(i).getIncline(), isTaken ? 0 : 8);
        }
        ride(10);
        for (const auto &device : devices) {
            const auto isItsOwn = [&](const Command &command) {
                return command.handle == device->getHandle();
            };
            const auto last = std::find_if(commands.rbegin(), commands.rend(), isItsOwn);
            // Command 0 ends the control of a device. Nothing may follow it, even for a belt that
            // never took its last speed.
            EXPECT_EQ(last->id, 0);
        }
        takes = nullptr;
    }
}

TEST_F(LinkTest, onlyABeltThatIgnoresItsEndHasToBeStoppedByHand)
{
    // A belt is reported as running on if nothing shows that it obeys: neither a falling or
    // already lowest speed nor an accepted end. Out of reach even an accepted end proves nothing,
    // because the driver may say yes on its own.
    const struct
    {
        const char *name;
        int seconds;          ///< for which he has run at that speed
        double speed, change; ///< with each command that it refuses
        bool takesEnd, isInReach, runsOn;
    } cases[] = {
        {"it ignores all", 10, 10, 0, false, true, true},
        {"it ignores all, and he has just set it", 0, 10, 0, false, true, true},
        {"it obeys, and says no", 10, 10, -0.2, false, true, false},
        {"it has obeyed before, and says no", 10, 1.02, 0, false, true, false},
        {"its stop key is pulled", 10, 10, -10, false, true, false},
        {"it takes the end alone", 10, 10, 0, true, true, false},
        {"out of reach", 10, 10, 0, false, false, true},
        {"out of reach, the driver says yes", 10, 10, 0, true, false, true},
    };
    for (const auto &c : cases) {
        clearRiders();
        addRider(DeviceKind::Ergometer); // which refuses as well
        addRider(DeviceKind::Treadmill);
        setCourse(Map, {});
        ASSERT_TRUE(start());
        double speed = c.speed;
        set(DataId::TargetSpeed, 0, 1);
        set(DataId::Speed, speed, 1);
        ride(c.seconds);
        setInfo(*devices[1], InfoId::Connected, c.isInReach);
        // Each command changes the reported speed, even a refused one. That is how a belt obeys
        // while it says no, or stops when its key is pulled.
        takes = [&](const Command &command) {
            set(DataId::Speed, speed = std::max(0.0, speed + c.change), 1);
            return command.id == 0 && c.takesEnd;
        };
        const std::vector<DeviceBase *> running = control.endTraining(true);
        // The ergometer refuses everything as well but is not counted, so the result holds one
        // device or none.
        EXPECT_EQ(running.size(), size_t(c.runsOn)) << c.name;
        takes = nullptr;
    }
}

TEST_F(LinkTest, endingATrainingWaitsForABeltOutOfReachOnlyIfThatMayRun)
{
    // The last state seen before the link was lost decides. A belt that stood, or whose program
    // had ended and that ran at 1 km/h, is not waited for; one that ran faster gets the full two
    // seconds to come back.
    const struct
    {
        const char *name;
        int course, seconds;
        double speed; ///< that he has set on the belt
        bool waits;
    } cases[] = {
        {"a program", Program, 30, 14, true},
        {"a map course, at his own speed", Map, 30, 12, true},
        {"it stood", Program, 30, 0, false},
        {"the program is over", Program, 70, 1, false},
    };
    for (const auto &c : cases) {
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(c.course, {14});
        ASSERT_TRUE(start());
        ride(c.seconds);
        set(DataId::Speed, c.speed);
        setInfo(*devices[0], InfoId::Running, c.speed > 0);
        poll(5000, true);
        setInfo(*devices[0], InfoId::Connected, 0);
        poll(1000);
        const std::uint32_t begin = clock.now();
        control.endTraining(true);
        EXPECT_EQ(clock.now() - begin, c.waits ? 2000u : 0u) << c.name;
    }
}

} // namespace
