// Rides on devices that are slow, imprecise and faulty, under riders who change things themselves.
// What is looked for is the harm: a device that moves though neither course nor rider wants that,
// one that does not follow its course, and a ride that ends too early.
#include "base/Random.h"
#include "tests/training/control/AnyRide.h"

#include <functional>

namespace {

struct FaultyRideTest : AnyRide
{
    /// Of the link and the control; then what the rider does.
    enum Fault {
        None,
        Away,
        Silent,
        ClaimingToStand,
        Recovering,
        Refusing,
        Disobeying, ///< says yes
        Denying,    ///< says no, and obeys
        Uncontrolled,
        TellingFalsely,
        Stopped,
        SetByHand,
        FaultCount
    };
    enum Target { Its, Ours, Nothing, TargetCount }; ///< which one a belt tells

    struct Machine
    {
        Target tells = Its;
        double precision = 1; ///< of the speed that it reports
        double agility = 100; ///< km/h in a second

        Fault fault = None;
        std::uint32_t faultEnd = 0;
        double load = 0, incline = 0, speed = 0;
        double taken = 0;
        int clockLead = 0; ///< seconds by which its own clock is ahead

        double course = NAN;         ///< what that had said when the load was last agreed upon
        std::uint32_t begin = 0;     ///< of its last start
        std::uint32_t byHand = 0;    ///< when he has last set it himself
        bool isOwn = false;          ///< and it has not followed the course since
        std::uint32_t hindered = 0;  ///< when it last had a fault
        std::uint32_t regulated = 0; ///< when it last took a step
        std::uint32_t sampled = 0;
        std::uint32_t finished = 0;
        int riderTime = 0;
    };

    static inline std::function<bool(const Command &)> takes;
    int courseKind = 0;
    double limit = 0;
    int key = 0; ///< pressed within the last second: 1 up, -1 down
    bool isEnding = false;
    std::vector<Machine> machines;
    SLTraining earlier; ///< for the pacer
    Random random;

    FaultyRideTest()
    {
        takes = nullptr;
        entry<decltype(standInSetTaker)>("standInSetTaker")([](int handle, int id, double value) {
            return !takes || takes({handle, id, value});
        });
    }
    ~FaultyRideTest() override { takes = nullptr; }

    bool isBelt() const { return loadId() == Speed; }
    bool isRegulated() const { return courseKind == PulseCurve || courseKind == HeldPulse; }
    bool isTest() const { return courseKind == PwcTest || courseKind == Exhaustion; }
    int roll(int count) { return random.next() % count; }
    std::uint32_t since(std::uint32_t time) const { return clock.now() - time; }
    double wattsPerLoad() const
    {
        return devices[0]->getDeviceType() == DeviceKind::Rower ? DeviceRudergeraet::wattsPerLevel
                                                                : 1;
    }

    void ride(int kind, int course, int riders, int seed)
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
        for (Machine &machine : machines) {
            machine.tells = Target(roll(TargetCount));
            machine.precision = roll(2) ? 1 : 0.97;
            machine.agility = roll(2) ? 100 : 0.5;
            machine.begin = clock.now();
            machine.byHand = machine.hindered = machine.regulated = clock.now() - 100000;
        }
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
        while (seconds < 330 && !HasFailure()) {
            rideOneSecond();
            if (riders == 1 && !roll(40))
                pressKey(roll(2) ? 1 : -1);
            if (seconds % 100 == 0)
                control.keyC(false); // begins a cool-down where there is one, or ends it
        }
        earlier = stored();
        isEnding = true;
        control.endTraining(true);
        takes = nullptr;
    }

    void rideOneSecond()
    {
        ++seconds;
        for (int step = 0; step < 20; ++step) {
            clock.advance(50);
            for (size_t i = 0; i < machines.size(); ++i) {
                Machine &machine = machines[i];
                if (clock.now() >= machine.faultEnd)
                    changeFault(i);
                const double way = std::clamp(machine.load - machine.speed, -machine.agility / 20,
                                              machine.agility / 20);
                machine.speed += machine.fault == Stopped ? -machine.speed : way;
                if (machine.fault && machine.fault != SetByHand)
                    machine.hindered = clock.now();
                if (step == 0 && machine.fault != Away && machine.fault != Silent)
                    report(i);
            }
            control.timerPollDeviceData();
        }
        key = 0;
        for (size_t i = 0; i < machines.size(); ++i)
            expectToFollow(i);
    }

    void report(size_t i)
    {
        Machine &machine = machines[i];
        const bool isFalse = machine.fault == TellingFalsely;
        const int pulse = seconds < 200 ? 100 : 100 + 10 * (seconds / 30 % 9);
        set(DataId::Time, seconds + machine.clockLead, i);
        set(DataId::Pulse, roll(8) ? pulse : 0, i);
        if (isBelt()) {
            const double target = machine.tells == Its    ? machine.load
                                  : machine.tells == Ours ? machine.taken
                                                          : 0;
            set(DataId::TargetSpeed, isFalse && roll(2) ? 99 : target, i);
            set(DataId::Speed, isFalse ? roll(200) : machine.speed * machine.precision, i);
            set(DataId::Incline, machine.incline, i);
        } else {
            set(DataId::TargetPower, isFalse ? 999 : machine.load, i);
        }
        set(DataId::TargetIncline, machine.incline, i);
        setInfo(*devices[i], InfoId::NewData, 1);
        if (isFalse)
            machine.faultEnd = clock.now();
    }

    void changeFault(size_t i)
    {
        Machine &machine = machines[i];
        const bool wasStopped = machine.fault == Stopped, wasFaulty = machine.fault != None;
        const bool wasInterrupted = wasStopped || machine.fault == Away
                                    || machine.fault == ClaimingToStand
                                    || machine.fault == Recovering;
        if (machine.fault == Away && !roll(4)) // as if it came from another ride
            machine.clockLead = roll(2) ? -seconds : roll(10000);
        machine.fault = wasFaulty ? None : Fault(roll(FaultCount));
        if (machine.fault == Disobeying && since(machine.begin) > 2000)
            machine.fault = None;
        if (machine.fault == SetByHand && !isBelt())
            machine.fault = None;
        const int longest = !machine.fault ? 800 : roll(2) ? 5 : 200;
        const int shortest = machine.fault == Stopped ? 3000 : 50;
        machine.faultEnd = clock.now() + shortest + 50 * roll(longest);

        if (wasStopped && isBelt())
            machine.load = machine.speed = 0.8;
        if (wasStopped || (wasInterrupted && !isBelt()))
            machine.begin = clock.now();
        if (machine.fault == SetByHand
            || (isBelt() && (machine.fault == Away || machine.fault == Uncontrolled) && !roll(2))) {
            machine.load = 1 + roll(160) / 10.0;
            machine.byHand = clock.now();
            machine.isOwn = true;
            if (machine.fault != Away) // else a change of the course may still be to come
                machine.course = wanted(i);
        }
        setInfo(*devices[i], InfoId::Connected, machine.fault != Away);
        setInfo(*devices[i], InfoId::Recovery, machine.fault == Recovering);
        setInfo(*devices[i], InfoId::NoSoftwareControl, machine.fault == Uncontrolled);
        setInfo(*devices[i], InfoId::Running,
                machine.fault != Stopped && machine.fault != ClaimingToStand);
    }

    void pressKey(int sign)
    {
        // Where the course lies above that, or was about to move him the other way, he leaves it.
        machines[0].isOwn |= wanted(0) == limit || (wanted(0, 2) - machines[0].load) * sign < -0.01;
        if (!machines[0].isOwn)
            machines[0].course = wanted(0);
        key = sign;
        sign > 0 ? control.keyButton2(true) : control.keyButton4(true);
    }

    /// What a program says now, within his limit.
    double wanted(size_t i, int later = 0) const
    {
        const int minute = (control.getRiderTime(i) + later) / 60;
        const SLPathPoint &point = *course.getPoint(std::min(minute, course.getPointCount() - 1));
        return std::min(limit, isBelt() ? point.getSpeed() : point.getWatt());
    }

    bool answer(const Command &command)
    {
        for (size_t i = 0; i < machines.size(); ++i) {
            if (devices[i]->getHandle() != command.handle || command.id > Speed)
                continue;
            Machine &machine = machines[i];
            if (machine.fault == Away || machine.fault == Refusing || machine.fault == Uncontrolled)
                return false;
            if (machine.fault == Disobeying)
                return true;
            if (command.id != loadId()) {
                const double change = command.value - machine.incline;
                EXPECT_TRUE(!isRegulated() || !isBelt() || std::abs(change) <= 1 || isEnding
                            || since(machine.begin) < 15000 || devices[i]->isFinished())
                    << command.value << " % after " << machine.incline << " at " << seconds;
                machine.incline = command.value;
                return machine.fault != Denying;
            }
            const double before = machine.load;
            if (command.value != before)
                judge(i, command.value);
            machine.load = machine.taken = command.value;
            machine.isOwn &= command.value != wanted(i, 2);
            return machine.fault != Denying;
        }
        return true;
    }

    void judge(size_t i, double load)
    {
        Machine &machine = machines[i];
        const double least = devices[i]->getMinValue(), before = machine.load;
        EXPECT_TRUE(load >= least && load <= limit) << load;
        const bool isStarting = since(machine.begin) < 15000, isOver = devices[i]->isFinished();
        // Before a belt has told it he may be taken by surprise.
        const bool isNoticed = since(machine.byHand) > 5000;
        if (isEnding || isOver || isStarting || !isNoticed)
            return void(machine.course = wanted(i));
        if (load == limit && before > limit)
            return; // he has set more
        const double step = isBelt() ? 0.1 : 5;
        if (key && (load - before) * key > 0
            && (std::abs(load - before) <= step + 0.01 || load == least))
            return void(machine.course = wanted(i));

        // Who sets a belt by less than 1 km/h that does not tell its own target is not noticed.
        bool isWanted = machine.isOwn && machine.tells != Its && std::abs(load - before) < 3.5;
        if (isRegulated()) {
            const double up = isBelt() ? 1 : 10, down = isBelt() ? 2 : 20;
            const double change = (load - before) * wattsPerLoad();
            isWanted |=
                change <= up + 0.01 && change >= -down - 0.01 && since(machine.regulated) > 10000;
            machine.regulated = clock.now();
        } else if (courseKind == Map) {
            isWanted |= !isBelt();
        } else if (courseKind == Program || courseKind == Endless) {
            // The sample that brought it is stored afterwards, may follow a gap and be of a clock
            // that is a little ahead.
            const int gap = since(machine.sampled) / 1000;
            for (const int later : {0, gap, gap + 2}) {
                const double now = wanted(i, later);
                isWanted |=
                    std::abs(load - now) < 0.01
                    && (std::isnan(machine.course) || (load - before) * (now - machine.course) > 0);
            }
        } else {
            const auto step = [&](int i) {
                const SLPathPoint &point = *course.getPoint(i);
                return std::min(limit, isBelt() ? point.getSpeed() : point.getWatt());
            };
            isWanted |= load <= std::max(before, step(0)); // it waits for the pulse
            for (int i = 1; i < 5; ++i)
                isWanted |= load == step(i) && before >= step(i - 1);
        }
        isWanted |= !isBelt() && seconds >= 100 && load < before; // by a cool-down
        EXPECT_TRUE(isWanted) << load << " after " << before << " at " << seconds << ", course "
                              << machine.course << ", by hand " << since(machine.byHand)
                              << ", hindered " << since(machine.hindered) << ", tells "
                              << machine.tells;
        machine.course = load;
    }

    /// Where nothing hinders it.
    void expectToFollow(size_t i)
    {
        Machine &machine = machines[i];
        if (std::exchange(machine.riderTime, control.getRiderTime(i)) != control.getRiderTime(i))
            machine.sampled = clock.now();
        if (devices[i]->isFinished()) {
            const int cooledDown = !isBelt() && machines.size() == 1 ? 100 : 1000;
            EXPECT_TRUE(((courseKind != Endless || wattsPerLoad() > 1) && courseKind != HeldPulse
                         && courseKind != Map && (isTest() || control.getRiderTime(i) >= 300))
                        || seconds > cooledDown)
                << "ended at " << seconds;
            machine.finished = machine.finished ? machine.finished : clock.now();
            EXPECT_TRUE(since(machine.finished) < 20000 || since(machine.hindered) < 15000
                        || machine.byHand + 1000 > machine.finished
                        || machine.begin > machine.finished
                        || machine.load == devices[i]->getMinValue())
                << machine.load << " after the end";
        }
        // Without its own target a belt's speed says what he has set, once it keeps that.
        const std::uint32_t unnoticed = machine.tells == Its ? 15000 : 20000;
        if (control.getRiderTime(i) % 60 < 10)
            return; // the course's change may still be on its way
        if (since(machine.hindered) > 15000 && since(machine.byHand) > unnoticed)
            machine.course = wanted(i); // it has had its say
        if ((courseKind != Program && courseKind != Endless) || since(machine.hindered) < 8000
            || machine.isOwn || devices[i]->isFinished() || since(machine.begin) < 10000
            || (!isBelt() && seconds >= 100))
            return;
        // Two opposite keys without a report between them may leave a step.
        EXPECT_NEAR(machine.load, wanted(i), isBelt() ? 0.11 : 5) << "at " << seconds;
    }
};

TEST_F(FaultyRideTest, aDeviceMovesOnlyAsCourseAndRiderWant)
{
    const char *seeds = std::getenv("SEEDS");
    for (const int kind : {DeviceKind::Treadmill, DeviceKind::Ergometer, DeviceKind::Rower,
                           DeviceKind::CrossTrainer}) {
        for (int course = 0; course < KindCount; ++course) {
            for (int seed = 1; seed <= (seeds ? std::atoi(seeds) : 4) && !HasFailure(); ++seed) {
                SCOPED_TRACE(testing::Message()
                             << "device " << kind << ", course " << course << ", seed " << seed);
                ride(kind, course, 1 + seed % 2, seed);
            }
        }
    }
}

} // namespace
