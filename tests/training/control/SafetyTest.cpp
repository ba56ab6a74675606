// What the driver receives.
#include "platform/EndProcess.h"
#include "tests/training/control/AnyRide.h"

namespace {

using SafetyTest = AnyRide;

// Rides many kinds of course on four devices, alone and with three riders, with targets far
// outside the range. The limits are checked after the ride, again after keys, a pause and a
// lowered limit, and at the end each device must be left at its minimum.
TEST_F(SafetyTest, noTargetLeavesTheDevicesRangeOrTheRidersLimitsAndTheLastIsTheLeast)
{
    const struct
    {
        int kind;
        std::array<int, 3> limits; ///< an ordinary one, none, one below the device's range
        // Highest load expected for each of the three limits. For the rower it is a level: 100 W
        // gives 4, no limit gives 16, and 10 W still gives 1, as no target may fall below the
        // range.
        std::vector<double> most;
        int loweredLimit;
        double loweredMost;
    } models[] = {
        {DeviceKind::Ergometer, {100, 0, 10}, {100, 400, 25}, 50, 50},
        {DeviceKind::CrossTrainer, {100, 0, 10}, {100, 400, 25}, 50, 50},
        {DeviceKind::Rower, {100, 0, 10}, {4, 16, 1}, 50, 2},
        {DeviceKind::Treadmill, {6, 0, 1}, {6, 20, 1}, 3, 3},
    };
    control.setCalculationParameters(false, 20, 150);
    control.setRegulatorStart(1000);
    control.setRegulatorLimits(40, 30);
    control.setCoolDownMinPower(0);
    for (const auto &model : models) {
        for (int run = 0; run < KindCount * 2; ++run) {
            // Each kind comes twice in a row: run 4 is kind 2 with one rider, run 5 the same kind
            // with three.
            const int kind = run / 2, riders = run % 2 ? 3 : 1;
            if (kind == Map && model.kind == DeviceKind::Rower)
                continue;
            SCOPED_TRACE(testing::Message()
                         << "device " << model.kind << ", course " << kind << ", " << riders);
            clearRiders();
            const auto setLimit = [&](SLUser &user, int limit) {
                model.kind == DeviceKind::Treadmill ? user.setLimitSpeed(limit)
                                                    : user.setLimitPower(limit);
            };
            for (int i = 0; i < riders; ++i)
                setLimit(addRider(model.kind), model.limits[i]);
            // Values beyond both ends of the range, infinite ones and NAN must all come out as
            // targets within it.
            setCourse(kind, {900, -5, INFINITY, 900, NAN}, {900, -11, NAN, 8, -INFINITY});
            ASSERT_TRUE(start());
            control.setPulseLimit(true, 150);
            while (seconds < 230) {
                for (int i = 0; i < riders; ++i)
                    set(DataId::Speed, 30, i);
                ride(1);
            }
            // Equal, not merely at most: a device that just stays at its minimum would otherwise
            // pass.
            for (int i = 0; i < riders; ++i)
                EXPECT_EQ(highest(loadId(), i), model.most[i]) << "rider " << i;
            holdKey(&KeyMapper::button4Pressed);
            holdKey(&KeyMapper::button2Pressed);
            pause();
            for (int i = 0; i < riders; ++i) { // he sets his belt as fast again
                set(DataId::TargetSpeed, model.most[i], i);
                set(DataId::Speed, model.most[i], i);
            }
            rideUntil(245);
            expectWithin(model.most);

            std::vector<double> most = model.most;
            // Only the first rider's limit is lowered; the others keep their old maximum.
            most[0] = model.loweredMost;
            setLimit(*control.getUser(0), model.loweredLimit);
            ride(1);
            EXPECT_LE(loadId() == Speed ? as<DeviceLaufband>().getTargetSpeed() : power(), most[0]);
            set(DataId::Power, 120);
            control.keyC(false);
            rideUntil(320);
            expectWithin(most);
            if (!isOver())
                control.endTraining(true);
            for (int i = 0; i < riders; ++i) {
                const auto *belt = dynamic_cast<DeviceLaufband *>(devices[i].get());
                const auto *cross = dynamic_cast<DevicePitchCrosstrainer *>(devices[i].get());
                EXPECT_EQ(belt ? belt->getTargetSpeed() : power(i), devices[i]->getMinValue());
                // A device that is neither belt nor cross trainer has no incline here and compares
                // 0 with 0.
                EXPECT_EQ(belt    ? belt->getTargetIncline()
                          : cross ? cross->getTargetIncline()
                                  : 0,
                          0);
                EXPECT_EQ(devices[i]->isRunning(), control.isRunning()) << "open for the recovery";
            }
        }
    }
}

// All three ride the same course and start at 50 W. With a pulse of 95 the first climbs to 180,
// with 185 the second falls to the minimum of 25, and the third stays at 50, because his pulse of
// 100 is exactly his own limit.
TEST_F(SafetyTest, inAStudioEachRidersLoadFollowsHisOwnPulseAndLimit)
{
    for (int i = 0; i < 3; ++i)
        addRider(DeviceKind::Ergometer).setLimitPulse(i == 2 ? 100 : 0);
    control.setRegulatorStart(50);
    for (const int kind : {PulseCurve, HeldPulse}) {
        setCourse(kind, std::vector<double>(kind == HeldPulse ? 2 : 9, 200));
        ASSERT_TRUE(start());
        for (const auto &[rider, pulse] : {std::pair(0, 95), {1, 185}, {2, 100}})
            set(DataId::Pulse, pulse, rider);
        ride(300);
        EXPECT_EQ((std::vector{load(0), load(1), load(2)}), (std::vector<double>{180, 25, 50}));
        EXPECT_EQ(highest(Power, 1), 50);
    }

    users[0].setLimitPower(100);
    setCourse(Endless, {200});
    ASSERT_TRUE(start());
    ride(130);
    EXPECT_EQ(load(1), 200) << "the first one's limit is not his";
}

// The pulse rises from 70 by 1 every 2.5 s. Alone, the rider's own limit of 100 is passed over and
// the preset of 160 ends the test at 225 s, in the 200 W step. In the studio his own 100 counts,
// reached at 75 s in the 100 W step.
TEST_F(SafetyTest, aRidersOwnHighestPulseCountsInAStudioAndThePresetAlone)
{
    for (const bool isStudio : {false, true}) {
        addRider(DeviceKind::Ergometer).setLimitPulse(isStudio ? 200 : 100);
        setCourse(Exhaustion, {50, 100, 150, 200, 250, 300});
        ASSERT_TRUE(start());
        control.setPulseLimit(true, 160);
        windows.warnings = 0;
        while (!isOver()) {
            for (size_t i = 0; i < devices.size(); ++i)
                set(DataId::Pulse, 70 + seconds / 2.5, i);
            ride(1);
        }
        EXPECT_EQ(windows.warnings, int(devices.size()));
        EXPECT_EQ(highest(Power), isStudio ? 100 : 200);
        EXPECT_EQ(stored().getMaxPulse(), isStudio ? 100 : 160);
    }
    // The preset holds for the second rider too: it is reached in the 200 W step, while his own
    // limit of 200 would come only at 325 s, in the step of 300 W.
    EXPECT_EQ(highest(Power, 1), 200);

    setCourse(Program, {100});
    ASSERT_TRUE(start());
    set(DataId::Pulse, 101);
    ride(1);
    EXPECT_EQ(windows.marks[DisplayData::Pulse], "limit") << "without a preset";
}

// A pulse of 10 counts as none, so the load rests at the minimum. With 95 it climbs to the rider's
// limit and is held there for the rest of the 600 s.
TEST_F(SafetyTest, theRegulatorAnswersAtOnceFromALimitRestsWithoutAPulseAndStartsAnewAfterAStop)
{
    for (const auto &[device, first, most] : {std::tuple(DeviceKind::Ergometer, 25, 100),
                                              {DeviceKind::Rower, 25, 4},
                                              {DeviceKind::Treadmill, 1, 6}}) {
        for (const int kind : {PulseCurve, HeldPulse}) {
            SCOPED_TRACE(testing::Message() << "device " << device << ", course " << kind);
            clearRiders();
            addRider(device).setLimitPower(100);
            users[0].setLimitSpeed(6);
            setCourse(kind, std::vector<double>(20, 50));
            control.setRegulatorStart(first);
            ASSERT_TRUE(start());
            set(DataId::Pulse, 10);
            ride(100);
            EXPECT_EQ(highest(loadId()), devices[0]->getMinValue());

            set(DataId::Pulse, 95);
            ride(600);
            EXPECT_EQ(load(), most);
            set(DataId::Pulse, 170);
            // The long time at the limit must not have piled up a surplus that has to be worked
            // off first: about a minute of high pulse already lowers the load.
            ride(62);
            EXPECT_LT(load(), most);

            set(DataId::Pulse, 150);
            // From here on only the commands of the pause count, so the highest of them shows that
            // nothing above the minimum is sent.
            commands.clear();
            pause();
            EXPECT_EQ(highest(loadId()), devices[0]->getMinValue());
            EXPECT_FALSE(highest(Incline) > 1);
        }
    }
}

TEST_F(SafetyTest, aStepTestWaitsForThePulseAndThenRisesStepByStep)
{
    addRider(DeviceKind::Ergometer);
    setCourse(PwcTest, {50, 100, 150, 200, 250, 300, 350, 400});
    ASSERT_TRUE(start());
    // Each row gives a pulse, the second until which it lasts and the load then. The pulse comes
    // after 30 s, so the 50 W step lasts from 30 to 90. The 100 W step would end at 150 but is
    // held without a pulse until 300; then 150 W gets its full minute and 200 W follows at 360.
    const struct
    {
        int pulse, until;
        double watts;
    } stretches[] = {{0, 30, 25},     {100, 89, 50},   {100, 100, 100}, {10, 300, 100},
                     {100, 359, 150}, {100, 360, 200}, {0, 450, 200}};
    for (const auto &[pulse, until, watts] : stretches) {
        commands.clear();
        set(DataId::Pulse, pulse);
        rideUntil(until);
        EXPECT_EQ(power(), watts) << until;
        EXPECT_FALSE(highest(Power) > watts) << until;
    }

    control.endTraining(true);
    const SLTraining interrupted = stored();
    ASSERT_TRUE(start(&interrupted));
    ride(59);
    // The 200 W step began at 360 and its minute had passed by 450, so 250 W comes next.
    EXPECT_EQ(highest(Power), 250) << "continued from the step that he rode";
}

// A step is resumed with the seconds that were left of it. In the third case the pulse comes at
// 70, so 50 W lasts until 130 and 75 W until 190; the interruption at 150 leaves 40 s.
TEST_F(SafetyTest, aContinuedStepTestGoesOnWhereItWas)
{
    const struct
    {
        const char *name;
        std::vector<std::pair<int, int>> ridden; ///< pulses, and until which second
        double watts;                            ///< of the step in which he was interrupted
        int left;                                ///< seconds of it
    } cases[] = {
        {"with a pulse all the time", {{100, 200}}, 125, 40},
        {"in its first second", {{100, 180}}, 125, 60},
        {"it had waited for the pulse at its start", {{0, 70}, {100, 150}}, 75, 40},
        {"it had waited for the pulse in a step", {{100, 100}, {0, 200}, {100, 230}}, 100, 30},
        {"it waits for the pulse", {{100, 100}, {0, 200}}, 100, 60},
    };
    for (const auto &c : cases) {
        for (const int late : {0, 1, 20, 90}) {
            SCOPED_TRACE(testing::Message() << c.name << ", pulse after " << late);
            clearRiders();
            addRider(DeviceKind::Ergometer);
            setCourse(PwcTest, {50, 75, 100, 125, 150, 175, 200, 225});
            ASSERT_TRUE(start());
            for (const auto &[pulse, until] : c.ridden) {
                set(DataId::Pulse, pulse);
                rideUntil(until);
            }
            // Interrupted and continued twice: the first time he finds no pulse at all.
            for (const int wait : {30, late}) {
                control.endTraining(true);
                const SLTraining interrupted = stored();
                ASSERT_TRUE(start(&interrupted));
                set(DataId::Pulse, 0);
                ride(wait);
                // With a wait of 0 no second is ridden, so the start itself must have sent the 25
                // W.
                EXPECT_EQ(highest(Power), 25);
            }
            set(DataId::Pulse, 100);
            ride(1);
            EXPECT_EQ(power(), c.watts);
            // Checks both sides of the step's end: with 40 s left, the load is unchanged after 39
            // s and 25 W higher after 41.
            ride(c.left - 2);
            EXPECT_EQ(power(), c.watts);
            ride(2);
            EXPECT_EQ(power(), c.watts + 25);
        }
    }
}

// Waiting for the first pulse does not count as missing, so 170 s pass without an end. The gaps of
// 1 s at 230 and of 59 s up to 290 do not add up; the one that begins at 340 ends the test at 400.
TEST_F(SafetyTest, aTestThatStartedLateEndsOnlyOnceThePulseHasBeenMissingForAMinute)
{
    addRider(DeviceKind::Ergometer);
    setCourse(PwcTest, {50, 100, 150, 200});
    ASSERT_TRUE(start());
    const struct
    {
        int pulse, until;
        bool isOver;
    } stretches[] = {{0, 170, false}, {100, 229, false}, {0, 230, false}, {100, 231, false},
                     {0, 290, false}, {100, 340, false}, {0, 399, false}, {0, 400, true}};
    for (const auto &[pulse, until, isItsEnd] : stretches) {
        set(DataId::Pulse, pulse);
        rideUntil(until);
        EXPECT_EQ(isOver(), isItsEnd) << until;
    }
}

TEST_F(SafetyTest, aHostThatQuitsEndsTheTrainingOfEveryDevice)
{
    addRider(DeviceKind::Treadmill);
    addRider(DeviceKind::Treadmill);
    setCourse(Program, {14}, {8});
    ASSERT_TRUE(start());
    ride(1);
    // Only the second belt reports after this minute and finishes the course. The first stays
    // silent, so quitting meets one device that is finished and one that is not.
    clock.advance(59000);
    set(DataId::Time, 60, 1);
    setInfo(*devices[1], InfoId::NewData, 1);
    control.timerPollDeviceData();
    ASSERT_TRUE(devices[1]->isFinished());

    const std::pair<const char *, void (*)()> ways[] = {
        {"its event loop ends", [] { QMetaObject::invokeMethod(qApp, "aboutToQuit"); }},
        {"the module is unloaded", DeviceFactory::destroyInstance},
        {"the process ends at once", [] { endProcess(0); }},
    };
    for (const auto &[name, quit] : ways) {
        // Runs in a child process, so each way of quitting meets the same training. The listener
        // prints, because EXPECT_EXIT sees only the exit status and stderr of the child, not its
        // commands.
        const auto quitAloud = [this, quit = quit] {
            entry<decltype(standInSetListener)>("standInSetListener")(
                [](int handle, int id, double value) {
                    std::fprintf(stderr, "%i:%i=%g ", handle, id, value);
                });
            quit();
            // Leaves without running destructors, which could send commands that quit() did not
            // cause.
            _exit(0);
        };
        // Each entry is handle:id=value. For both devices two settings come first and id 0, which
        // ends the training, comes last.
        EXPECT_EXIT(quitAloud(), testing::ExitedWithCode(0), "2:3=1 2:2=0 2:0=0 3:3=1 3:2=0 3:0=0 ")
            << name;
    }
}

} // namespace
