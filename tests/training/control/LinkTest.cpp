// What a device receives whose link drops out, refuses and contradicts itself.
#include "base/Random.h"
#include "tests/training/control/AnyRide.h"

#include <functional>

namespace {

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
    ~LinkTest() override { takes = nullptr; }

    void poll(int milliseconds)
    {
        for (; milliseconds > 0; milliseconds -= 50) {
            clock.advance(50);
            control.timerPollDeviceData();
        }
    }

    /// Until the regulator holds the belt's speed at his pulse.
    void runOnBelt(int course)
    {
        clearRiders();
        addRider(DeviceKind::Treadmill);
        setCourse(course, std::vector<double>(60, 5));
        control.setRegulatorStart(1);
        ASSERT_TRUE(start());
        for (const int pulse : {110, 135, 150}) { // faster, steeper, held
            set(DataId::Pulse, pulse);
            ride(250);
        }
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
    const double own = -1, almost = -2; ///< the one before, and 20 m/h less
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
        {"it has become faster", {{0, 0, 0, 5000}, {1, 1, 18, 50}}, own},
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
                setInfo(*devices[0], InfoId::NewData, state.isNews);
                poll(state.milliseconds);
            }
            ride(5);
            const double expected = c.speed < 0 ? speed : c.speed;
            for (const double sent : sent(Speed))
                EXPECT_EQ(sent, expected);
            EXPECT_EQ(as<DeviceLaufband>().getTargetSpeed(), expected);
            EXPECT_EQ(as<DeviceLaufband>().getTargetIncline(), c.isFlat ? 1 : incline);

            commands.clear();
            set(DataId::Pulse, 125);
            ride(21);
            EXPECT_EQ(sent(Speed), std::vector{expected + 0.5}) << "goes on from there";
        }
    }
}

TEST_F(LinkTest, aProgramKeepsItsPlaceWhateverTheClockOfItsBeltDoes)
{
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
            setInfo(*devices[0], InfoId::NewData, 1);
            poll(1000);
            if (second == 110) {
                EXPECT_EQ(highest(Speed), 6);
            }
        }
        EXPECT_EQ(load(), 11);
        EXPECT_EQ(highest(Speed), 11);
    }
}

TEST_F(LinkTest, otherDevicesBeginAnewAfterAnInterruption)
{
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

TEST_F(LinkTest, aReductionThatTheBeltRefusesIsAskedOnceASecondForAMinute)
{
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
        EXPECT_NEAR(sent(Speed).size(), c.asked, c.asked / 15);
        EXPECT_EQ(highest(Speed), 1);
        EXPECT_EQ(as<DeviceLaufband>().getSpeed(), c.speed);
        EXPECT_EQ(as<DeviceLaufband>().getIncline(), c.incline);
        takes = nullptr;
    }
}

TEST_F(LinkTest, whatIsRefusedIsAskedAgainOnlyWhereItSlowsABeltThatStillRunsFaster)
{
    const struct
    {
        const char *name;
        std::vector<double> course;
        std::function<void(LinkTest &)> meanwhile;
        size_t asked;
    } cases[] = {
        {"a raise", {8, 14}, [](LinkTest &) {}, 1},
        {"a reduction", {14, 8}, [](LinkTest &) {}, 11},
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
        ride(1);
        c.meanwhile(*this);
        ride(10);
        EXPECT_EQ(sent(Speed).size(), c.asked);
        takes = nullptr;
    }
}

TEST_F(LinkTest, aSpeedThatAStandingBeltRefusedDoesNotBrakeWhoSetsHisOwnLater)
{
    addRider(DeviceKind::Treadmill);
    setCourse(Map, {});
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

TEST_F(LinkTest, aKeyChangesTheSpeedThatHeRunsWhateverTargetTheBeltTells)
{
    const struct
    {
        double target, speed, up, down;
    } cases[] = {
        {8, 8, 8.1, 7.9}, {1, 12, 12.1, 10.9}, {9, 8.5, 9.1, 8.4}, {8, 0, 8, 8}, {0, 8, 0, 0}};
    addRider(DeviceKind::Treadmill);
    setCourse(Map, {});
    ASSERT_TRUE(start());
    ride(5);
    for (const auto &c : cases) {
        for (const bool up : {true, false}) {
            set(DataId::TargetSpeed, c.target);
            set(DataId::Speed, c.speed);
            up ? control.keyButton2(true) : control.keyButton4(true);
            EXPECT_DOUBLE_EQ(as<DeviceLaufband>().getTargetSpeed(), up ? c.up : c.down) << c.speed;
        }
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
    EXPECT_EQ(highest(Speed), speed - 2);

    set(DataId::Pulse, 150);
    ride(60);
    takes = [](const Command &) { return false; };
    set(DataId::Pulse, 125);
    commands.clear();
    ride(100);
    EXPECT_EQ(sent(Speed), std::vector<double>(5, speed - 1.5)) << "once for each decision";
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
    EXPECT_EQ(highest(Speed), 1.5);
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
        takes = [&](const Command &command) {
            return command.handle == devices[0]->getHandle()
                   || clock.now() - begin >= std::uint32_t(refusedFor);
        };
        control.endTraining(true);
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
            EXPECT_EQ(last->id, 0);
        }
        takes = nullptr;
    }
}

TEST_F(LinkTest, endingATrainingWaitsForABeltOutOfReachOnlyIfThatMayRun)
{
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
        poll(50);
        setInfo(*devices[0], InfoId::Connected, 0);
        poll(1000);
        const std::uint32_t begin = clock.now();
        control.endTraining(true);
        EXPECT_EQ(clock.now() - begin, c.waits ? 2000u : 0u) << c.name;
    }
}

/// Devices whose links have a fault of every kind at random moments, and the two rules for what
/// they take: nothing outside their range and the rider's limits, and no jump under a moving rider
/// that the course does not ask for.
struct FaultyRide : LinkTest
{
    enum Fault { None, Away, ClaimingToStand, WithoutSpeed, Recovering, Standing, Count };
    enum Return { Whole, FlagsLater, ValuesLater, OldValues, ReturnCount }; ///< of a link
    enum Answer { Takes, Refuses, TakesLate, AnswerCount };

    struct Machine
    {
        Fault fault = None;
        Return isBack = Whole;
        Answer answer = Takes;
        std::uint32_t faultBegin = 0, faultEnd = 0;
        double load = 0, incline = 0; ///< that it is at
        double loadBefore = 0;
        int clockLead = 0; ///< seconds by which its own clock is ahead
        bool hasStood = true;
        std::vector<Command> late;
        std::map<int, std::pair<double, std::uint32_t>> refused; ///< value and time, by target
    };

    int courseKind = 0;
    double limit = 0;
    bool isEnding = false;
    std::vector<Machine> machines;
    SLTraining earlier; ///< for the pacer
    Random random;

    bool isBelt() const { return loadId() == Speed; }
    int roll(int count) { return random.next() % count; }

    void rideWithFaults(int kind, int course, int riders, int seed)
    {
        clearRiders();
        random = Random(seed);
        courseKind = course;
        isEnding = false;
        limit = kind == DeviceKind::Treadmill ? 13 : kind == DeviceKind::Rower ? 8 : 200;
        for (int i = 0; i < riders; ++i) {
            SLUser &user = addRider(kind);
            user.setLimitSpeed(13);
            user.setLimitPower(200);
        }
        machines.assign(riders, {});
        for (Machine &machine : machines)
            machine.answer = Answer(roll(AnswerCount));
        const std::vector<double> loads = isBelt() ? std::vector<double>{6, 9, 14, 7, 11}
                                          : kind == DeviceKind::Rower
                                              ? std::vector<double>{2, 4, 6, 8, 9}
                                              : std::vector<double>{50, 100, 150, 200, 250};
        setCourse(course, loads, {0, 2, 8, 4, 1});
        control.setRegulatorStart(isBelt() ? 1 : 50);
        takes = [this](const Command &command) { return answer(command); };
        ASSERT_TRUE(start());
        control.setPulseLimit(true, 170);
        if (seed % 4 == 0 && earlier.isValid())
            control.addPacer(earlier);
        while (seconds < 330) {
            rideOneSecond();
            if (seconds % 100 == 0)
                control.keyC(false); // begins a cool-down where there is one, or ends it
        }
        earlier = stored();
        for (size_t i = 0; i < machines.size(); ++i) {
            while (isFaulty(machines[i]))
                changeFault(i);
            machines[i].faultEnd = clock.now() + 10000;
        }
        rideOneSecond();
        rideOneSecond();
        for (size_t i = 0; i < machines.size(); ++i)
            EXPECT_TRUE(!devices[i]->isFinished() || machines[i].load <= devices[i]->getMinValue());
        isEnding = true;
        for (size_t i = 0; i < machines.size() && seed % 2; ++i)
            changeFault(i);
        control.endTraining(true);
        rideOneSecond();
        for (const auto &device : devices) {
            const auto isItsOwn = [&](const Command &command) {
                return command.handle == device->getHandle();
            };
            EXPECT_EQ(std::find_if(commands.rbegin(), commands.rend(), isItsOwn)->id, 0);
        }
        takes = nullptr;
    }

    void rideOneSecond()
    {
        ++seconds;
        for (int step = 0; step < 20; ++step) {
            clock.advance(50);
            for (size_t i = 0; i < machines.size(); ++i) {
                if (clock.now() >= machines[i].faultEnd)
                    changeFault(i);
                if (step == 0 && machines[i].isBack == Whole && machines[i].fault != Away)
                    report(i);
            }
            control.timerPollDeviceData();
        }
    }

    void report(size_t i)
    {
        Machine &machine = machines[i];
        const int pulse = seconds < 200 ? 100 : 100 + 10 * (seconds / 30 % 9);
        set(DataId::Time, seconds + machine.clockLead, i);
        set(DataId::Pulse, roll(8) ? pulse : 0, i);
        setInfo(*devices[i], InfoId::NewData, 1);
        machine.hasStood |= machine.fault == Standing && machine.faultBegin != clock.now();
    }

    static bool isFaulty(const Machine &machine)
    {
        return machine.fault || machine.isBack || machine.answer;
    }

    void changeFault(size_t i)
    {
        Machine &machine = machines[i];
        for (const Command &command : std::exchange(machine.late, {}))
            apply(i, command);
        const bool wasAway = machine.fault == Away, wasFaulty = isFaulty(machine);
        machine.fault = wasFaulty ? None : Fault(roll(Count));
        machine.answer = wasFaulty || roll(2) ? Takes : Answer(roll(AnswerCount));
        machine.isBack = wasAway ? Return(roll(ReturnCount)) : Whole;
        if (wasAway && !roll(4)) // as if it had just been switched on, or came from another ride
            machine.clockLead = roll(2) ? -seconds : roll(10000);
        const int longest = machine.isBack ? 3 : !isFaulty(machine) ? 1000 : roll(2) ? 5 : 200;
        machine.faultBegin = clock.now();
        machine.faultEnd = clock.now() + 50 * (1 + roll(longest));

        machine.hasStood &= machine.fault != Away; // he may have started it meanwhile
        const bool isStill = machine.fault == Standing || machine.isBack == FlagsLater;
        setInfo(*devices[i], InfoId::Connected, machine.fault != Away);
        setInfo(*devices[i], InfoId::Recovery, machine.fault == Recovering);
        setInfo(*devices[i], InfoId::Running, !isStill && machine.fault != ClaimingToStand);
        setInfo(*devices[i], InfoId::NewData, machine.isBack > FlagsLater);
        const bool hasNoSpeed = machine.fault == Standing || machine.fault == WithoutSpeed
                                || machine.isBack == ValuesLater
                                || (machine.isBack == FlagsLater && roll(2));
        if (isBelt()) {
            set(DataId::Speed,
                hasNoSpeed                    ? 0
                : machine.isBack == OldValues ? machine.loadBefore
                                              : machine.load,
                i);
        }
        if (machine.isBack == ValuesLater) {
            set(DataId::Time, 0, i);
            set(DataId::Pulse, 0, i);
        }
    }

    bool answer(const Command &command)
    {
        for (size_t i = 0; i < machines.size(); ++i) {
            if (devices[i]->getHandle() != command.handle || command.id > Speed)
                continue;
            Machine &machine = machines[i];
            if (machine.fault == Away || machine.answer == Refuses) {
                const auto [value, time] =
                    std::exchange(machine.refused[command.id], {command.value, clock.now()});
                EXPECT_TRUE(value != command.value || clock.now() - time >= 1000 || isEnding)
                    << command.value << " asked again at " << seconds;
                return false;
            }
            if (command.id == loadId())
                check(i, command.value);
            else
                checkIncline(i, command.value);
            if (machine.answer == TakesLate) {
                machine.late.push_back(command);
                return false;
            }
            apply(i, command);
            machine.hasStood &= command.id != loadId();
        }
        return true;
    }

    void apply(size_t i, const Command &command)
    {
        set(command.id == Speed     ? DataId::TargetSpeed
            : command.id == Incline ? DataId::TargetIncline
                                    : DataId::TargetPower,
            command.value, i);
        if (command.id == loadId()) {
            machines[i].loadBefore = std::exchange(machines[i].load, command.value);
        } else {
            machines[i].incline = command.value;
            set(DataId::Incline, command.value, i);
        }
    }

    void checkIncline(size_t i, double incline)
    {
        const double before = machines[i].incline;
        const bool isHeld = isBelt() && (courseKind == PulseCurve || courseKind == HeldPulse)
                            && !machines[i].hasStood && !isEnding && !devices[i]->isFinished();
        EXPECT_TRUE(!isHeld || std::abs(incline - before) <= 1)
            << incline << " % after " << before << " at " << seconds;
    }

    void check(size_t i, double load)
    {
        Machine &machine = machines[i];
        const double least = devices[i]->getMinValue(), before = machine.load;
        EXPECT_TRUE(load >= least && load <= limit) << load;
        const bool isRegulated = courseKind == PulseCurve || courseKind == HeldPulse;
        if (machine.hasStood && isBelt() && isRegulated) {
            EXPECT_LE(load, 2) << "after it stood, at " << seconds; // a step if it refuses the 1
        }
        if (machine.hasStood || load == before || isEnding || isOver() || devices[i]->isFinished())
            return;
        const auto step = [&](int minute) {
            const SLPathPoint &point = *course.getPoint(minute);
            return std::min(limit, isBelt() ? point.getSpeed() : point.getWatt());
        };
        const double up = isBelt() ? 1 : 10, down = isBelt() ? 2 : 20; ///< of the regulator
        const double watts = devices[i]->getDeviceType() == DeviceKind::Rower ? 25 : 1;
        bool isAsked = true;
        if (courseKind == Program || courseKind == Endless) {
            isAsked = load == step(std::min(control.getRiderTime(i) / 60, 4))
                      || load == step(std::min((seconds + 2) / 60, 4)); // by a clock a little ahead
        } else if (isRegulated) {
            isAsked = (load < before + up / watts + 0.01 && load > before - down / watts - 0.01)
                      || (!isBelt() && load == 50 / watts);
        } else if (courseKind == Map) {
            isAsked = !isBelt();
        } else {
            isAsked = load <= std::max(before, step(0));
            for (int i = 1; i < 5; ++i)
                isAsked |= load == step(i) && before >= step(i - 1);
        }
        isAsked |= !isBelt() && seconds >= 100 && load < before; // by a cool-down
        EXPECT_TRUE(isAsked) << load << " after " << before << " at " << seconds;
    }
};

TEST_F(FaultyRide, noFaultOfALinkMakesALoadJump)
{
    for (const int kind : {DeviceKind::Ergometer, DeviceKind::Rower, DeviceKind::Treadmill,
                           DeviceKind::CrossTrainer}) {
        for (int course = 0; course < KindCount; ++course) {
            for (int seed = 1; seed <= 4 && !HasFailure(); ++seed) {
                SCOPED_TRACE(testing::Message()
                             << "device " << kind << ", course " << course << ", seed " << seed);
                rideWithFaults(kind, course, 1 + seed % 2, seed);
            }
        }
    }
}

} // namespace
