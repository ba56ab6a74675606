/*
 * Picks the load that one rider's device is asked for and sends it there. followProgram() applies
 * the limits first and then lets one source decide: the cool-down, a step test, the loads of the
 * course or the pulse regulator; followSlope() computes the load from speed and gradient instead.
 * Private steps leave what the caller must know in m_outcome, which followProgram() clears at its
 * start. What has to last between calls, such as the regulator, the step test and its delay, lives
 * in the rider. prepareRegulator() gives the regulator its ranges and kind of device, so it
 * belongs before any regulated ride.
 */
#include "training/control/LoadSteering.h"

#include <QtMath>

namespace {

constexpr int wattsPerLevel = DeviceRudergeraet::wattsPerLevel;
constexpr double startIncline = 1; ///< of a regulated treadmill

} // namespace

// The regulator gets ranges just for what this kind of device can change; the others are pinned to
// 0. For a rower it counts in watts, so the levels of the range are multiplied here and
// regulatedLoad() divides again. The start value is passed unscaled and therefore counts as watts
// there.
void LoadSteering::prepareRegulator()
{
    // No more than a first target: regulate() sets the wanted pulse before it lets the regulator
    // decide.
    constexpr double restingPulse = 70;
    const int start = m_training.presets.regulatorStart;
    const double lowest = m_device.getMinValue(), highest = m_device.getMaxValue();
    if (m_rider.treadmill) {
        m_rider.regulator.init(0, 0, 0, start, lowest, highest, startIncline,
                               m_device.getMinIncline(), m_device.getMaxIncline(), restingPulse,
                               m_device.getDeviceType());
    } else {
        const int watts = m_rider.rower ? wattsPerLevel : 1;
        m_rider.regulator.init(start, lowest * watts, highest * watts, 0, 0, 0, 0, 0, 0,
                               restingPulse, m_device.getDeviceType());
    }
}

void LoadSteering::applyLimits()
{
    // HUGE_VAL leaves the incline without a limit from this side; a limit of its own is given just
    // to a regulated treadmill.
    m_device.setLimits(loadLimit(), m_rider.treadmill && isRegulated()
                                        ? m_training.presets.regulatorMaxIncline
                                        : HUGE_VAL);
    // Read back after setLimits(), so that the regulator stops where the device does. Otherwise it
    // would go on raising a value that the device no longer follows.
    const double highest = m_device.getLoadRange().maximum;
    if (m_rider.treadmill)
        m_rider.regulator.setTreadmillLimits(highest, m_device.getInclineRange().maximum);
    else
        m_rider.regulator.setPowerLimit(highest * (m_rider.rower ? wattsPerLevel : 1));
}

void LoadSteering::sendFirstTargets()
{
    applyLimits();
    if (m_training.isProgramFor(m_rider)) {
        follow(loadOf(*m_training.course->getPoint(0)));
    } else if (m_training.isPulseProgram()) {
        // A pulse program begins at the least load, whatever its first minute says;
        // followProgram() raises it from there.
        follow(leastLoad());
    } else if (m_training.isMapCourse() && !m_rider.rower) {
        if (m_rider.pedalled)
            m_rider.pedalled->setGear(1);
        m_device.setTargetLoad(m_device.getMinValue());
        m_device.setKeptDistance(0);
    } else {
        // Leaves before the incline below, so a cross trainer without a first load keeps its
        // incline too.
        return;
    }
    if (m_rider.crossTrainer)
        m_device.setTargetIncline(0);
}

// The order of the checks decides who wins: a cool-down goes before a step test, and both before
// the minutes of the course. A pacer skips all three and gets no target; his limits are still
// applied, and he learns whether the course is over.
LoadSteering::Outcome LoadSteering::followProgram(double time, double pulse)
{
    // Cleared on each call, or an end or a changed course reported once would be reported again.
    m_outcome = {};
    if (!m_training.isProgramFor(m_rider) && !m_training.isPulseProgram())
        return m_outcome;

    applyLimits();
    if (m_training.coolDown && !m_rider.isPacer) {
        coolDown(time);
        return m_outcome;
    }
    if (isStepTest() && !m_rider.isPacer) {
        climb(whole(time), pulse);
        return m_outcome;
    }

    // Has to come before the count is compared below, or an endless course would be over at its
    // last minute.
    if (isEndless() && !m_rider.isPacer)
        extendCourse(time);
    // Point 0 covers the seconds 0 to 59, so a course of 10 points is over at 600 seconds. A
    // negative time counts as the first minute.
    const int minute = std::max(0, whole(time) / 60);
    if (minute >= m_training.course->getPointCount())
        m_outcome.isOver = true;
    else if (m_rider.isPacer)
        return m_outcome;
    else if (!m_training.isPulseProgram())
        followLoads(minute);
    else if (m_training.coursePulse)
        followPulses(minute, time, pulse);
    else if (m_training.courseWatt || m_rider.treadmill)
        followPulseTest(minute, time, pulse);
    return m_outcome;
}

// The gradient is a fraction and the incline is in percent: 0.05 becomes 5.
void LoadSteering::followSlope(double speed, double gradient)
{
    applyLimits();
    if (m_rider.treadmill) { // its speed is his own
        m_device.setTargetIncline(gradient * 100);
        return;
    }

    // Downhill the computed power can fall below zero; the preset minimum replaces it then.
    const double power =
        std::max(double(m_training.presets.minLimitPower), powerOnSlope(speed, gradient));
    m_device.setTargetLoad(power);
    // A slope that asks for more than the device may give costs one gear per call, for as long as
    // that lasts.
    if (power > m_device.getLoadRange().maximum)
        m_rider.pedalled->setGear(m_rider.pedalled->getGear() - 1);
    // Without the rider's consent to inclines 0 is sent, not nothing, so that none is left
    // standing.
    m_device.setTargetIncline(m_rider.user.isEnableGradeFromPitchCross() ? gradient * 100 : 0);
}

// Expects the course to be shifted already: the load read here is the new one, and the step goes
// along with it. The minute comes from the rider's own clock.
void LoadSteering::followKey(double loadStep, double inclineStep)
{
    const int minute = m_rider.seconds() / 60;
    if (m_rider.isPacer || m_device.isFinished() || minute >= m_training.course->getPointCount())
        return;
    const Load load = loadOf(*m_training.course->getPoint(minute));
    m_device.stepProgram(loadStep, load.value, inclineStep, load.incline);
}

double LoadSteering::powerOnSlope(double speed, double gradient) const
{
    const TrainingPresets &presets = m_training.presets;
    if (!presets.realisticCalculation) {
        // Here the slope counts in degrees: a gradient of 0.1 is about 5.7. On the flat at 20 km/h
        // with a power factor of 1 this gives 20 / 20 * 75 * (400 / 3500 + 1), about 84 watts.
        const double degrees = qRadiansToDegrees(std::atan(gradient));
        return speed / 20 * m_rider.device->getTrainerInfo(TrainerInfoId::PowerFactor) * 75
               * (degrees * 0.3 + speed * speed / 3500 + 1);
    }
    constexpr double bicycleMass = 10, gravity = 9.81;
    constexpr double airResistance = 0.23, rollingResistance = 0.008, chainLoss = 1.03;
    // Metres per second and newtons from here on. At 36 km/h, v is 10; a rider of 70 kg weighs
    // about 785 N with the bicycle. On the flat that is 230 W against the air and 63 W of rolling,
    // about 302 W with the chain.
    const double v = speed / 3.6, weight = (m_rider.user.getWeight() + bicycleMass) * gravity;
    // A factor of 0 counts as not set and becomes 20 percent, which makes about 60 W of the 302
    // above.
    const double share = (presets.powerFactor ? presets.powerFactor : 20) / 100.0;
    return share * (airResistance * v * v * v + weight * v * (gradient + rollingResistance))
           * chainLoss;
}

// For a rower the watt field is taken as levels, which is what convertToLevels() leaves in it.
LoadSteering::Load LoadSteering::loadOf(const SLPathPoint &point) const
{
    return {m_rider.treadmill ? point.getSpeed() : point.getWatt(), point.getInclination()};
}

// The reverse of loadOf(), except that the incline of a point is left alone unless the rider is on
// a treadmill.
void LoadSteering::write(const Load &load, SLPathPoint &point) const
{
    if (m_rider.treadmill) {
        point.setSpeed(load.value);
        point.setInclination(load.incline);
    } else {
        point.setWatt(load.value);
    }
}

LoadSteering::Load LoadSteering::regulatedLoad() const
{
    const PulseRegulator &regulator = m_rider.regulator;
    if (m_rider.treadmill)
        return {regulator.getSpeed(), regulator.getIncline()};
    // The incline stays 0, and follow() does not send it to such a device. With 25 watts to a
    // level, 110 W become level 4.4.
    return {regulator.getPower() / (m_rider.rower ? wattsPerLevel : 1)};
}

double LoadSteering::loadLimit() const
{
    const SLUser &user = m_rider.user;
    if (m_rider.treadmill) {
        // Begins without a limit and is lowered by the rider's limit, then by the training's, then
        // by the regulator's if one is at work.
        const double limit =
            cappedBy(cappedBy(HUGE_VAL, user.getLimitSpeed()), m_training.minMaxSpeed);
        return isRegulated() ? cappedBy(limit, m_training.presets.regulatorMaxSpeed) : limit;
    }
    // Without a limit this is infinite and stays so through the division and floor() below. With
    // 25 watts to a level, a limit of 110 W is level 4.4 on a regulated pulse course and level 4
    // otherwise.
    const double watts = cappedBy(HUGE_VAL, user.getLimitPower());
    if (m_rider.pedalled)
        return cappedBy(watts, m_training.minMaxPower);
    // A regulator rows between the levels, but only on a pulse course up to a limit between them.
    return m_training.coursePulse && isRegulated() ? watts / wattsPerLevel
                                                   : std::floor(watts / wattsPerLevel);
}

// True when a pulse is to be held, be it one per minute or one for the ride. Other pulse programs
// take their loads from the course and merely watch the pulse.
bool LoadSteering::isRegulated() const
{
    return m_training.isPulseProgram()
           && (m_training.coursePulse || m_training.course->isFixTargetPulse());
}

/// Such a course ends with the ride.
bool LoadSteering::isEndless() const
{
    // A pulse program does not ask isNoEnd(): one held pulse goes on, while a course with a pulse
    // per minute has its length.
    if (m_training.isPulseProgram())
        return !m_training.coursePulse && m_training.course->isFixTargetPulse();
    return m_training.course->isNoEnd() && !m_rider.rower;
}

// Needs a pulse at which to stop, either a target or a maximum, and loads that the course itself
// gives.
bool LoadSteering::isStepTest() const
{
    const SLPath &course = *m_training.course;
    return m_training.isPulseProgram() && !m_training.coursePulse && !course.isFixTargetPulse()
           && (m_training.courseWatt || m_rider.treadmill)
           && (course.isWithTargetPulse() || course.hasMaxPulse());
}

/// As far as the device would be told so.
bool LoadSteering::isHarder(const Load &load, const Load &than) const
{
    // Both sides are cut to the range first. With a maximum of 200, a step of 250 is no harder
    // than one of 220, so a test does not wait for a difference that the rider would never feel. A
    // value that is not finite is never harder.
    const auto exceeds = [](double value, double other, const ValueRange &range) {
        return std::isfinite(value) && range.limit(value) > range.limit(other);
    };
    return exceeds(load.value, than.value, m_device.getLoadRange())
           || (m_rider.treadmill
               && exceeds(load.incline, than.incline, m_device.getInclineRange()));
}

/// Of the inclines only a treadmill's. True once the load or the incline is taken.
bool LoadSteering::follow(const Load &load)
{
    // Both targets have to be sent. The load goes out in a statement of its own and the incline
    // stands first in the ||, so neither can be skipped because the other was taken.
    const bool isTaken = m_device.followLoad(load.value);
    return (m_rider.treadmill && m_device.followIncline(load.incline)) || isTaken;
}

// Takes off 5 watts at most once per call and no sooner than 2 seconds after the last step, so
// late calls are not made up for. Below the preset minimum nothing more is sent and the device
// keeps its last target: from 100 W with a minimum of 50, the value 45 is not asked. The end
// depends on the time left, not on the power.
void LoadSteering::coolDown(double time)
{
    CoolDown &coolDown = *m_training.coolDown;
    if (time - coolDown.lastStep >= 2) {
        coolDown.power -= 5;
        coolDown.lastStep = whole(time);
    }
    if (coolDown.power >= m_training.presets.coolDownMinPower)
        m_device.followLoad(coolDown.power);
    m_outcome.isOver = coolDown.secondsLeft(time) <= 0;
}

void LoadSteering::followLoads(int minute)
{
    const Load load = loadOf(*m_training.course->getPoint(minute));
    m_device.followLoad(load.value);
    // Unlike in follow(), the incline goes to devices of every kind here.
    m_device.followIncline(load.incline);
}

/// The course says which pulse is wanted in each minute.
void LoadSteering::followPulses(int minute, double time, double pulse)
{
    regulate(m_training.course->getPoint(minute)->getPulse(), time, pulse);
    // Taken from the regulator and not from the course, because heldPulse() stands between the
    // two.
    if (!m_rider.treadmill)
        m_outcome.targetPulse = m_rider.regulator.getTargetPulse();
}

/// One pulse for the whole ride. A single rider's course shows what that takes from now on.
void LoadSteering::holdPulse(int minute, double time, double pulse)
{
    regulate(m_training.presets.fixTargetPulse, time, pulse);
    // Read after regulate(), so that the course is compared with what the device is set to now.
    const Load load = setting();

    SLPath &course = *m_training.course;
    const Load shown = loadOf(*course.getPoint(minute));
    const bool isShown =
        shown.value == load.value && (!m_rider.treadmill || shown.incline == load.incline);
    // A studio course belongs to several riders, so one rider's load is not written into it. A
    // restart writes even if the current minute matches already, for later minutes may differ.
    if (!m_training.studioMode && (!isShown || m_rider.restarting)) {
        // Begins at the current minute: those before it keep what they had.
        for (int i = minute; i < course.getPointCount(); ++i)
            write(load, *course.getPoint(i));
        m_outcome.hasChangedCourse = true;
    }
}

/// The course gives loads, which a pulse ends or replaces.
void LoadSteering::followPulseTest(int minute, double time, double pulse)
{
    // Comes first, so that the pulse of this very call can end the test below.
    notePulse(pulse);
    const Load load = loadOf(*m_training.course->getPoint(minute));
    // Reaching the pulse does not end the ride at once. With 100 W braked, another minute of 100 W
    // is still ridden, but one of 125 W ends it.
    if (m_rider.targetPulseReached && load.value > m_rider.braked->getTargetPower())
        m_outcome.isOver = true;
    else if (m_training.course->isFixTargetPulse())
        holdPulse(minute, time, pulse);
    else
        follow(load);
}

void LoadSteering::notePulse(double pulse)
{
    const SLPath &course = *m_training.course;
    // Once true it stays true, even if the pulse falls again. The pulse must be above the mark:
    // for a target of 150, 150 is not enough and 151 is.
    m_rider.targetPulseReached |=
        (course.isWithTargetPulse() && m_rider.braked && pulse > course.getTargetPulse())
        || (course.hasMaxPulse() && m_rider.pedalled && pulse > m_training.pulseLimitOf(m_rider));
}

// Runs a step test on its own clock, which is the time less m_rider.testDelay. The delay grows
// while the device is not yet at the step or the pulse is missing, so a step is not shortened by
// either.
void LoadSteering::climb(int time, double pulse)
{
    if (!m_rider.stepTest)
        takeUpTest();
    StepTest &test = *m_rider.stepTest;
    // While the test awaits a pulse the device is on the least load, so there is no step that it
    // could be short of.
    const bool isSet = test.awaitsPulse || isSetTo(testLoad());
    // Needs test.time of the previous call, so it has to stay ahead of advanceTest(), which
    // overwrites it.
    if (!isSet)
        m_rider.testDelay += time - test.time; // its minute has not begun

    notePulse(pulse);
    // Kept before advanceTest() can move on to the next step, for the comparison below.
    const double ridden = m_device.getLoadRange().limit(testLoad().value);
    // A pulse from before the device has reached the step says nothing about that step, so 0 is
    // passed in its place.
    const bool waits = advanceTest(time, isSet ? pulse : 0);
    const int length = m_training.course->getPointCount() * 60;
    if (waits)
        m_outcome.isOver = time >= length && time - test.lastPulse >= 60;
    else if (m_rider.targetPulseReached && testLoad().value > ridden)
        m_outcome.isOver = true; // the step that ends the test is not asked of him
    else
        m_outcome.isOver = time - m_rider.testDelay >= length;
    if (!m_outcome.isOver)
        follow(test.awaitsPulse ? leastLoad() : testLoad());
}

// The wanted value is cut to the range first, so a step above the limit counts as reached at the
// limit. A value that is not finite asks for nothing and counts as reached.
bool LoadSteering::isSetTo(const Load &load) const
{
    const auto isAt = [](const DeviceTarget &target, double value, const ValueRange &range) {
        const double difference = target.setting() - range.limit(value);
        return !std::isfinite(value) || (target.isClear() && std::abs(difference) < 0.05);
    };
    return isAt(m_device.getLoadTarget(), load.value, m_device.getLoadRange())
           && (!m_rider.treadmill
               || isAt(m_device.getInclineTarget(), load.incline, m_device.getInclineRange()));
}

/// A continued test goes on where its stored times and pulses have brought it.
void LoadSteering::takeUpTest()
{
    // Must exist before the loop, because testLoad(), notePulse() and advanceTest() work on the
    // rider's state as the samples replay it.
    StepTest &test = m_rider.stepTest.emplace();
    SteadyPulse pulse;
    for (const SLTrainingData &sample : m_rider.record.samples()) {
        const double load = m_rider.treadmill ? sample.getSpeed() : sample.getPower();
        // With a least load of 25 and a step of 125, a sample below 75 shows that the rider was
        // back at the least load, and the test waits from there for a pulse.
        const double halfway = (m_device.getMinValue() + testLoad().value) / 2;
        test.awaitsPulse |= load < halfway; // he had taken it up before
        // The end of the test needs a confirmed pulse, while for the clock the pulse as it was
        // recorded will do.
        notePulse(pulse.confirm(sample.getPulse()));
        advanceTest(sample.getPointInTime(), sample.getPulse());
    }
    // However the replay ended, the rider starts from the least load until a pulse arrives.
    test.awaitsPulse = true;
    // The minute without a pulse that can end the test counts from the last sample, not from an
    // older pulse.
    test.lastPulse = test.time;
}

/// A test takes no step without a pulse and leaves none out: its own clock falls behind instead.
/// True while it waits.
bool LoadSteering::advanceTest(int time, double pulse)
{
    StepTest &test = *m_rider.stepTest;
    // Stores the new time and yields the seconds since the previous call in one go.
    const int elapsed = time - std::exchange(test.time, time);
    const bool hasPulse = isRealPulse(pulse);
    if (hasPulse)
        test.lastPulse = time;
    // The first real pulse ends this wait; just takeUpTest() can begin it again.
    test.awaitsPulse &= !hasPulse;
    if (test.awaitsPulse) {
        // The delay grows as fast as the time, so the test's clock stands still.
        m_rider.testDelay += elapsed;
        return true;
    }

    const SLPath &course = *m_training.course;
    const auto isAhead = [&](int i) { return isHarder(loadOf(*course.getPoint(i)), testLoad()); };
    // At 250 seconds with a delay of 60 this is minute 3. Past the end it stays at the last point.
    const int minute = std::clamp((time - m_rider.testDelay) / 60, 0, course.getPointCount() - 1);
    int step = minute;
    // Goes back to the first of several harder steps, so that none is left out. If the clock says
    // 5 while step 2 is ridden and 3, 4 and 5 are harder, this stops at 3.
    while (step > 0 && isAhead(step) && isAhead(step - 1))
        --step;
    // A step that is equal or easier needs no pulse.
    const bool waits = isAhead(step) && !hasPulse;
    // Sets the clock to the beginning of that step: at 400 seconds and step 3 the delay becomes
    // 220, which leaves 180. Repeated on each waiting call, this holds the clock there.
    if (waits || step < minute)
        m_rider.testDelay = time - step * 60;
    if (!waits)
        test.step = step;
    return waits;
}

/// Before the first step the least.
LoadSteering::Load LoadSteering::testLoad() const
{
    // A negative step means that none has been taken. The test must have been created by
    // takeUpTest().
    const int step = m_rider.stepTest->step;
    return step < 0 ? leastLoad() : loadOf(*m_training.course->getPoint(step));
}

LoadSteering::Load LoadSteering::leastLoad() const
{
    return {m_device.getMinValue(), m_device.getMinIncline()};
}

LoadSteering::Load LoadSteering::setting() const
{
    return {m_device.getLoadTarget().setting(), m_device.getInclineTarget().setting()};
}

LoadSteering::Load LoadSteering::asked() const
{
    return {m_device.getLoadTarget().asked(), m_device.getInclineTarget().asked()};
}

/// The regulator takes one step from the setting, which is asked until the device has taken it or
/// the wait for the pulse is over. That begins anew when the device has kept it waiting.
void LoadSteering::regulate(double target, double time, double pulse)
{
    PulseRegulator &regulator = m_rider.regulator;
    // Set on each call, since the target may change with the minute or the presets.
    regulator.setTargetPulse(heldPulse(m_rider.user, target));
    bool isNew = m_rider.beginsAnew;
    if (isNew) {
        const double start = m_training.presets.regulatorStart;
        // Power and speed both get the start value; the regulator uses the one that suits its kind
        // of device.
        regulator.restart(start, start, startIncline, m_rider.seconds());
    } else if (m_device.getLoadTarget().isClear() && m_device.getInclineTarget().isClear()) {
        // Starts from what the device is set to and not from the regulator's last wish, so that a
        // measure taken in part is not counted in full.
        regulateFrom(setting());
        isNew = regulator.update(pulse, time);
        if (isNew || !regulator.isWaiting())
            m_device.changeTargets([](DeviceTarget &target) { target.settle(target.setting()); });
    }
    // follow() stands first because the target must be sent in either case. If the device takes a
    // repeated one only now, the wait for the pulse begins now.
    if (follow(isNew ? regulatedLoad() : asked()) && !isNew)
        regulator.beginWait(time);
}

// Sets all three values without regard to the kind of device. They are not cut here; the regulator
// does that at the end of its step.
void LoadSteering::regulateFrom(const Load &load)
{
    PulseRegulator &regulator = m_rider.regulator;
    regulator.setPower(load.value * (m_rider.rower ? wattsPerLevel : 1));
    regulator.setSpeed(load.value);
    regulator.setIncline(load.incline);
}

/// An endless course has grown before anybody asks whether it is over: by minutes like its last.
void LoadSteering::extendCourse(double time)
{
    constexpr int ahead = 5;
    SLPath &course = *m_training.course;
    // Adds a minute 5 seconds before it is needed: with 10 points, at 595 seconds, (595 + 5) / 60
    // is 10. A late call adds as many as are missing. The course must have a point to copy.
    while (course.getPointCount() <= (whole(time) + ahead) / 60) {
        SLPathPoint more = *course.getPoint(course.getPointCount() - 1);
        // A single rider's course is cut to what his device may give; a studio course keeps the
        // loads, which may suit others.
        if (!m_training.studioMode) {
            const Load load = loadOf(more);
            write({std::min(load.value, m_device.getLoadRange().maximum),
                   std::min(load.incline, m_device.getInclineRange().maximum)},
                  more);
        }
        course.addPoint(more);
        m_outcome.hasChangedCourse = true;
    }
}
