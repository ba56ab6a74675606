/*
 * Turns what a rider's device reports into a sample, new targets for the device and figures on the
 * screen. run() goes by the device's state: data of a running one pass through readDevice() to
 * takeSample(), which reads the counts and the values of that kind of device, steers by map or
 * program and hands the sample to the record. Otherwise the rider is shown as standing. m_sample,
 * m_shown and m_gauges fill up along the way, so the order of the calls matters. What must outlast
 * the run is kept in m_rider and the device.
 */
#include "training/control/RiderStep.h"

#include "core/FillText.h"
#include "training/control/LoadSteering.h"
#include "training/plugin/ApplicationProxy.h"

namespace {

// Places in m_gauges, in the order in which onDataStatus() takes them.
enum Gauge { LoadGauge, RateGauge, PulseGauge, InclineGauge }; // a treadmill's incline is its rate

constexpr double programEasting = 3580000; ///< programs are stored as a straight way from here
constexpr int patience = 60000;            ///< with a device that refuses the least load at the end

} // namespace

// The initialisers build on one another in the order of the members in the class: m_rider has to
// be bound before m_device and m_pulseLimit are taken from it.
RiderStep::RiderStep(const TrainingContext &context, int index)
    : TrainingContext(context), m_index(index), m_rider(training.riders[index]),
      m_device(*m_rider.device), m_pulseLimit(training.pulseLimitOf(m_rider))
{
}

void RiderStep::run()
{
    m_hasNewData = m_device.hasNewData(); // out of reach too: they are no news afterwards
    const bool isRecovering = m_device.isInfo22Set();
    const bool isReadable = !training.halted && m_device.isConnected() && !isRecovering;
    if (m_hasNewData && m_device.isConnected() && !isRecovering)
        m_device.noteReport();
    // A finished device gives no more samples, so sinceLastData runs on from the last one and ends
    // these repeated requests after 60000 ms.
    if (m_hasNewData && m_device.isRunning() && m_device.isFinished()
        && m_rider.sinceLastData.elapsed() <= patience)
        m_device.followLeastLoad();
    if (isReadable)
        readDevice();
    // Asked anew, because readDevice() may have come to finish(), which ends the training.
    if (!isReadable || training.halted || !m_device.isRunning()) {
        noteInterruption();
        showStanding();
    }

    if (!isMainRider())
        return;
    if (!isRecovering)
        emit control.onRecovery(false);
    else if (m_hasNewData)
        watchRecovery();
}

void RiderStep::readDevice()
{
    const bool isRunning = m_device.isRunning();
    if (m_hasNewData)
        readPulse();
    // Ahead of the check for new data, so the pacer is held and the clock restarted even in a run
    // without a report.
    if (!isRunning)
        waitForStart();
    if (!m_hasNewData)
        return;

    if (isRunning && !m_device.isFinished())
        takeSample();
    // Once there are samples, a rider who stands is shown by showStanding() instead.
    if (isRunning || !m_rider.hasSamples())
        emit control.onUserStatus(m_shown, m_index);
    if (isRunning)
        windows.refreshValue();
    // While he stands, showStandingGauges() has the say.
    if (isMainRider() && isRunning)
        emit control.onDataStatus(m_gauges[0], m_gauges[1], m_gauges[2], m_gauges[3]);
}

void RiderStep::readPulse()
{
    const double pulse = m_device.getPulse();
    m_sample.setPulse(pulse);
    m_gauges[PulseGauge] = pulse;
    show(DisplayData::Pulse, pulse);
    if (!hasPulseLimit())
        return;

    // A pulse of 150 at a limit of 180 gives 83.3 percent.
    m_sample.setPulsePercent(pulse / m_pulseLimit * 100);
    show(DisplayData::PulsePercent, m_sample.getPulsePercent());
    const bool isTooHigh = pulse > m_pulseLimit;
    windows.markValue(DisplayData::PulsePercent, isTooHigh, m_index);
    if (isTooHigh && !m_rider.warningPlayed && !m_rider.isPacer)
        windows.playWarning(training.warningSound);
    // Lets the warning sound once for each crossing: with a limit of 180, the pulses 179, 181 and
    // 182 sound it at 181, and a fall to 180 arms it again.
    m_rider.warningPlayed = isTooHigh;
}

void RiderStep::waitForStart()
{
    // The pacer waits with the rider. Marked as restarting, he takes his place on the map from his
    // own record in advanceOnMap().
    if (StudioUser *pacer = training.pacer(); pacer && !m_rider.isPacer) {
        pacer->device->setGhostPaused(true);
        pacer->restarting = true;
    }
    if (!m_device.isFinished())
        m_rider.sinceLastData.restart(); // what it counts meanwhile is not ridden
    if (m_rider.hasSamples())
        return;

    // Before the first sample the rider sees what awaits him: the course's first target, or the
    // device's least value where the course sets none.
    const SLPathPoint &first = *training.course->getPoint(0);
    if (m_rider.pedalled) {
        show(DisplayData::Power, training.courseWatt ? first.getWatt() : m_device.getMinValue());
        if (training.courseInclination)
            show(DisplayData::Gradient, first.getInclination());
    } else if (m_rider.treadmill) {
        show(DisplayData::Speed, training.courseSpeed ? first.getSpeed() : m_device.getMinValue());
        show(DisplayData::Gradient,
             training.courseInclination ? first.getInclination() : m_device.getMinIncline());
    }
    emit control.onUserStatus(m_shown, m_index);
}

void RiderStep::takeSample()
{
    if (isMainRider())
        ApplicationProxy::instance()->setAutoLogoutActive(false);
    if (!m_rider.isPacer)
        windows.showCaptions(false);
    // Read before the restart in the next line; the counts, the pulse and the way on the map all
    // build on this span.
    m_sinceLast = m_rider.sinceLastData.elapsed() / 1000.0;
    m_rider.sinceLastData.restart();
    readCounts();
    leadPacer();
    markPulse();
    // Has to come before the steering below, which sets targets for this sample.
    if (m_rider.beginsAnew)
        m_device.changeTargets([](DeviceTarget &target) { target.begin(); });
    m_sample.setPointInTime(whole(m_time));
    m_sample.setEnergy(m_rider.energy.value() / 1000);
    m_sample.setDistance(m_rider.distance.value() / 1000);
    show(DisplayData::Time, m_time);
    show(DisplayData::Energy, m_sample.getEnergy());
    showCoolDown();

    if (m_rider.pedalled)
        readPedals();
    else if (m_rider.treadmill)
        readTreadmill();
    else
        readRower();
    // A rower has no gear or slope to follow here, so even a map course is ridden by its program.
    if (training.isMapCourse() && !m_rider.rower)
        rideMap();
    else
        rideProgram();
    // Works on the values in m_shown, so the calls of show() for distance, time and energy must be
    // done by now.
    countGoalsDown();

    if (isMainRider())
        emit control.onDataPoint(m_time, m_gauges[0], m_gauges[1], m_gauges[2], m_gauges[3]);
    emit control.onOverviewPosition(m_overviewPosition, m_index);
    // Before finish(), whose evaluation of the step test reads the samples of the record, this one
    // included.
    m_rider.record.addSample(m_sample);
    if (m_isOver)
        finish();
    // Cleared at the end, since advanceOnMap() still asks whether the rider is restarting.
    m_rider.restarting = m_rider.beginsAnew = false;
}

void RiderStep::readCounts()
{
    const auto *rower = m_rider.rower;
    const struct
    {
        RideCount &count;
        double reported, mostPerSecond;
    } counts[] = {
        {m_rider.time, m_device.getTime(), 1},
        {m_rider.distance, m_device.getDistance(), 20},
        {m_rider.energy, m_device.getEnergy(), 10000},
        {m_rider.strokes, rower ? rower->getStrokes() : 0, 3},
    };
    // With the distance at 1000 m and a report 1 s after it last moved, up to 20 * (1 + 2) = 60 m
    // are believed: 1030 adds 30, while 1100 adds nothing and is just the new starting point. A
    // device that falls back to 0 leaves the total at 1000.
    for (const auto &[count, reported, mostPerSecond] : counts) {
        if (m_rider.isPacer) // his record is as it is
            count.goOnFrom(reported);
        else
            count.add(reported, m_sinceLast, mostPerSecond);
    }
    m_time = m_rider.time.value();
}

void RiderStep::leadPacer()
{
    StudioUser *pacer = training.pacer();
    if (!pacer || m_rider.isPacer || pacer->device->isFinished())
        return;
    // The pacer's record is played at the rider's own time, so a break of the rider holds him up
    // as well.
    pacer->device->setGhostTime(whole(m_time));
    if (pacer->device->isGhostPaused())
        pacer->device->setGhostPaused(false);
}

void RiderStep::markPulse()
{
    const double pulse = m_sample.getPulse();
    if (m_device.getLoadTarget().setting() <= m_device.getMinValue())
        m_rider.pulse.forgetSteady();
    // The steering gets this filtered pulse, while the marks below go by the pulse as measured.
    m_pulse = m_rider.pulse.follow(m_rider.pulse.confirm(pulse), m_sinceLast);
    m_rider.pulseSeen = isRealPulse(m_pulse);
    const bool isOutOfBand = training.pulseBand.isLeftBy(pulse, m_rider.pulseBandArmed);
    const bool isOverLimit = hasPulseLimit() && pulse > m_pulseLimit;
    // The limit outranks the band: the last argument is true when the band alone is left, so the
    // two cases can be told apart.
    windows.markValue(DisplayData::Pulse, isOutOfBand || isOverLimit, m_index,
                      isOutOfBand && !isOverLimit);
}

void RiderStep::showCoolDown()
{
    if (!training.coolDown || m_rider.isPacer)
        return;
    // Held at 0, should a sample come after the cooldown's end.
    const int secondsLeft = std::max(0, whole(training.coolDown->secondsLeft(m_time)));
    showMessage(fillText(SLTrainingControl::tr("Cooldown (%i s)"), {QString::number(secondsLeft)}));
    announcer.setPhrase("Cooldown", 3000);
    windows.extendCoolDown(whole(m_time));
}

void RiderStep::readPedals()
{
    const DeviceErgoMeter &device = *m_rider.pedalled;
    const double target = device.getTargetPower(), rate = device.getRpm();
    // Set by watchRecovery() and dropped for good once the power is within 10 of the target. With
    // a target of 100, a measured 130 is recorded as 100 until then; at 108 the flag falls and 108
    // is recorded.
    m_rider.recoveryWatch = m_rider.recoveryWatch && device.getPower() > target + 10;
    const double power = m_rider.recoveryWatch ? target : device.getPower();
    const bool isOutOfBand = training.rpmBand.isLeftBy(rate, m_rider.rpmBandArmed);
    windows.markValue(DisplayData::Rate, isOutOfBand || device.getData20() != 0, m_index);

    // The figure shown is the target, whereas the gauge and the sample get the power.
    show(DisplayData::Power, target);
    show(DisplayData::Rate, rate);
    m_gauges[LoadGauge] = power;
    m_gauges[RateGauge] = rate;
    if (m_rider.crossTrainer)
        m_gauges[InclineGauge] = m_rider.crossTrainer->getIncline();
    m_sample.setPower(power);
    m_sample.setRpm(rate);
    m_sample.setSpeed(device.getSpeed());
    // Stays 0 without a cross trainer; on a map rideMap() replaces it with the slope of the
    // course.
    m_sample.setGrade(m_gauges[InclineGauge]);
}

void RiderStep::readTreadmill()
{
    m_rider.recoveryWatch = false;
    m_sample.setSpeed(m_device.getSpeed());
    m_sample.setGrade(m_rider.treadmill->getIncline());
    m_gauges[LoadGauge] = m_sample.getSpeed();
    m_gauges[RateGauge] = m_sample.getGrade();
}

void RiderStep::readRower()
{
    const DeviceRudergeraet &device = *m_rider.rower;
    m_gauges[LoadGauge] = device.getPower();
    m_gauges[RateGauge] = device.getRpm();
    m_sample.setPower(m_gauges[LoadGauge]);
    m_sample.setStrokesPerMinute(whole(m_gauges[RateGauge]));
    m_sample.setAvPower(device.getAverageStrokePower());
    m_sample.setMaxPower(device.getMaxStrokePower());
    // From the running count and not from the device, whose own may begin anew.
    m_sample.setStrokes(whole(m_rider.strokes.value()));
    show(DisplayData::Power, m_sample.getPower());
    show(DisplayData::Rate, m_gauges[RateGauge]);
    show(DisplayData::AverageStrokePower, m_sample.getAvPower());
    show(DisplayData::MaxStrokePower, m_sample.getMaxPower());
    show(DisplayData::Strokes, m_sample.getStrokes());
}

void RiderStep::rideProgram()
{
    // 2.5 km give an easting of 3582500.
    m_sample.setCoordinates(programEasting + m_sample.getDistance() * 1000, 0);
    show(DisplayData::Distance, m_sample.getDistance());
    if (!m_rider.rower)
        show(DisplayData::Speed, m_sample.getSpeed());
    if (m_rider.treadmill || m_rider.crossTrainer)
        show(DisplayData::Gradient, m_sample.getGrade());

    const auto outcome = LoadSteering(training, m_rider).followProgram(m_time, m_pulse);
    m_isOver = outcome.isOver;
    m_overviewPosition = m_time - m_rider.testDelay;
    if (outcome.hasChangedCourse)
        emit control.onCourseChanged();
    // A target of 130 makes the band 125 to 135. markPulse() has already run, so the next sample
    // is the first to be judged by it.
    if (outcome.targetPulse) {
        training.pulseBand.lower = whole(*outcome.targetPulse - 5);
        training.pulseBand.upper = whole(*outcome.targetPulse + 5);
        windows.showPulseBand(training.pulseBand.lower, training.pulseBand.upper);
    }
}

void RiderStep::rideMap()
{
    // A restart counts as 0.001 s, so that a gap without data is not ridden: at 8 m/s, 30 s would
    // add 240 m.
    const double km = m_overviewPosition = advanceOnMap(m_rider.restarting ? 0.001 : m_sinceLast);
    const auto place = training.route.locate(km);
    // Kept for showFigures(), as the grade in the sample is about to become that of the course.
    const double ownIncline = m_sample.getGrade();
    // No place means that the way goes beyond the route; the rider is then put at its end and
    // takeSample() finishes him.
    m_isOver = !place;
    const P2D position = place ? place->position : training.route.end();
    m_sample.setCoordinates(position.x, position.y);
    // The route has the gradient as a fraction: 0.05 is recorded as 5, but followSlope() gets the
    // fraction.
    m_sample.setGrade(place ? place->gradient * 100 : 0);

    if (place || m_rider.treadmill) {
        show(DisplayData::Distance, km);
        show(DisplayData::Speed, m_sample.getSpeed());
    }
    if (place) {
        show(DisplayData::Gradient, m_sample.getGrade());
        if (m_rider.pedalled)
            show(DisplayData::Gear, m_sample.getGear());
        if (!m_rider.isPacer)
            LoadSteering(training, m_rider).followSlope(m_sample.getSpeed(), place->gradient);
        map.placeRider(m_index, position, place->direction);
    }
    const bool hasOwnIncline = m_rider.treadmill || m_rider.crossTrainer;
    map.showFigures(m_index, {whole(m_time), km, m_sample.getPower(), m_sample.getSpeed(),
                              hasOwnIncline ? ownIncline : m_sample.getGrade()});
}

/// The kilometres along the course after so much time at the speed before. Who pedals gets as far
/// as his gear takes him; a treadmill's own count sets the estimate right whenever it moves on.
double RiderStep::advanceOnMap(double seconds)
{
    // lastSpeed is in m/s: 10 m/s for 2 s add 0.02 km.
    double km = m_device.getKeptDistance() + m_rider.lastSpeed * seconds / 1000;
    // Between two steps of the belt's count the estimate runs on by speed. If it stands at 1.31 km
    // when the count moves from 1.2 to 1.3, it is set back to 1.3.
    if (m_rider.treadmill && m_sample.getDistance() > m_rider.bestDistance)
        km = m_rider.bestDistance = m_sample.getDistance();
    if (m_rider.isPacer && m_rider.restarting) // his record has gone on while he was set going
        km = m_device.getGhostDistance() / 1000;
    m_device.setKeptDistance(km);

    if (m_rider.pedalled) {
        // A course factor of 2.2 and a device factor of 2.0 raise the speed by 1.1. If either is
        // missing the speed is left as it is, which also avoids a division by zero.
        const double ownFactor = m_device.getTrainerInfo(TrainerInfoId::SpeedFactor);
        const double wheel =
            training.wheelFactor > 0 && ownFactor != 0 ? training.wheelFactor / ownFactor : 1;
        if (!m_rider.isPacer)
            m_sample.setSpeed(m_sample.getSpeed() * wheel * m_rider.pedalled->getGearFactor());
        m_sample.setGear(m_rider.pedalled->getGear());
        // The way on the map replaces the device's count, so the record and the distance goal
        // follow the gear too.
        m_sample.setDistance(km);
    }
    // Taken after the gear has been applied, for the next step to advance at the speed that is
    // shown.
    m_rider.lastSpeed = m_sample.getSpeed() / 3.6;
    return km;
}

void RiderStep::countGoalsDown()
{
    if (!training.hasGoal())
        return;
    markGoals();
    for (Goal &goal : training.goals) {
        for (DisplayData &shown : m_shown) {
            if (!goal.isOn || shown.type != goal.type)
                continue;
            // Of a goal of 10 with 4 done, 6 are left; with 12 done it stays at 0. isReached is
            // not taken back here once set.
            shown.value = std::max(0.0, goal.amount - shown.value);
            goal.isReached |= shown.value == 0 && !m_rider.isPacer;
        }
    }
}

void RiderStep::finish()
{
    // Keeps readDevice() from calling takeSample() again, so the end is handled once.
    m_device.setFinished(true);
    m_rider.blocked = true;
    if (m_rider.isPacer)
        return;

    // Its training stays open, for the recovery test.
    m_device.changeTargets([](DeviceTarget &target) { target.begin(); });
    m_device.followLeastLoad();
    // The end of a cooldown does not mark the course as finished.
    if (training.coolDown)
        training.endCoolDown();
    else
        m_rider.record.setCourseFinished();
    if (const auto result =
            evaluatePwcTest(*training.course, m_rider.record.samples(), m_rider.user, m_pulseLimit,
                            m_rider.rower ? DeviceRudergeraet::wattsPerLevel : 1)) {
        m_rider.record.setPwcResult(*result);
        windows.showPwcResult(m_rider.user, whole(result->percent), result->level);
    }
    // Last, when the result of the test is already in the record.
    control.endTraining(false);
}

void RiderStep::noteInterruption()
{
    // True from the second run of an interruption on; the first merely sets the flag, since its
    // data may still be from the ride.
    const bool lasts = std::exchange(m_rider.restarting, true);
    // Only data from the interruption tell of a stop: a link that drops out has zeros as well. A
    // belt out of reach he may have started himself.
    const bool hasStood = lasts && m_hasNewData && m_device.isStanding();
    if (hasStood) {
        m_rider.pulse.forgetSteady();
        m_device.noteStop();
    }
    // For a treadmill the flag outlasts the runs until its next sample, but a lost connection
    // takes it back. Other devices begin anew after any interruption.
    m_rider.beginsAnew =
        !m_rider.treadmill || (m_device.isConnected() && (m_rider.beginsAnew || hasStood));
    m_device.changeTargets([](DeviceTarget &target) { target.interrupt(); });
}

void RiderStep::showStanding()
{
    // Drops the live values that readDevice() has gathered, which would otherwise stand beside the
    // means.
    m_shown.clear();
    for (const int type : {DisplayData::Pulse, DisplayData::PulsePercent, DisplayData::Rate})
        windows.markValue(type, false, m_index);
    if (m_rider.hasSamples() && !training.studioMode)
        showAverages();
    if (training.hasGoal())
        showStandingGoals();
    emit control.onUserStatus(m_shown, m_index);
    if (isMainRider()) {
        ApplicationProxy::instance()->setAutoLogoutActive(true);
        showStandingGauges();
    }
}

void RiderStep::showAverages()
{
    const RideRecord::Averages mean = m_rider.record.averages();
    if (!m_rider.isPacer)
        windows.showCaptions(true);
    show(DisplayData::Power, mean.power);
    show(DisplayData::Pulse, mean.pulse);
    show(DisplayData::PulsePercent, mean.pulsePercent);
    show(DisplayData::Rate, mean.rpm);
    show(DisplayData::Speed, mean.speed);
    show(DisplayData::Gradient, mean.grade);
    if (training.isMapCourse()) {
        const SLTrainingData last = m_rider.record.lastSample();
        map.showFigures(m_index, {last.getPointInTime(), last.getDistance(), mean.power, mean.speed,
                                  mean.grade, true});
    }
}

/// What is done and what is left, by turns.
void RiderStep::showStandingGoals()
{
    const bool showsDone = !training.blinkPhase && m_rider.hasSamples();
    if (!showsDone)
        markGoals();
    else if (!m_rider.isPacer)
        windows.markGoals(false, false, false);

    const bool isGeared = training.isMapCourse() && m_rider.pedalled;
    for (const Goal &goal : training.goals) {
        // On a map, who pedals is measured by the way his gear has taken him, which is in km
        // already; the other counts are divided by 1000. With 4 of 10 km done, 4 and 6 are shown
        // by turns.
        const double done = goal.type == DisplayData::Time     ? m_rider.seconds()
                            : goal.type == DisplayData::Energy ? m_rider.energy.value() / 1000
                            : isGeared                         ? m_device.getKeptDistance()
                                                               : m_rider.distance.value() / 1000;
        if (goal.isOn)
            show(goal.type, showsDone ? done : std::max(0.0, goal.amount - done));
    }
}

void RiderStep::showStandingGauges()
{
    // Starting values for a device at rest; the branches below put in what it can really report.
    m_gauges = {m_device.getMinValue(), 0, m_device.getPulse(), 0};
    if (m_rider.crossTrainer) {
        m_gauges[RateGauge] = m_rider.crossTrainer->getIncline();
        m_gauges[InclineGauge] = m_rider.crossTrainer->getTargetIncline();
    } else {
        m_gauges[RateGauge] = m_rider.braked ? m_rider.braked->getRpm() : m_device.getMinIncline();
    }

    // Before the first sample the course's first targets replace these values, a speed ahead of a
    // power. The incline goes to the rate gauge on a treadmill.
    if (!m_rider.hasSamples()) {
        const SLPathPoint &first = *training.course->getPoint(0);
        if (training.courseWatt || training.courseSpeed)
            m_gauges[LoadGauge] = training.courseSpeed ? first.getSpeed() : first.getWatt();
        if (training.courseInclination && (m_rider.treadmill || m_rider.crossTrainer))
            m_gauges[m_rider.treadmill ? RateGauge : InclineGauge] = first.getInclination();
    }
    emit control.onDataStatus(m_gauges[0], m_gauges[1], m_gauges[2], m_gauges[3]);
}

void RiderStep::watchRecovery()
{
    const double pulse = m_device.getPulse();
    const int seconds = whole(m_device.getTime());
    // Tells readPedals() to record the target while the power is still too high after the test.
    m_rider.recoveryWatch = true;
    m_rider.pulseSeen = isRealPulse(pulse);
    emit control.onRecovery(true);
    if (StudioUser *pacer = training.pacer())
        pacer->device->setGhostPaused(true);
    // Until the device has its result, pulse and time are passed on with zeros for the rest.
    if (!m_device.isData21Positive()) {
        emit control.onRecoveryStatus(true, pulse, seconds, 0, 0, 0);
        return;
    }

    const double note = m_device.getData22(), start = m_device.getData23(),
                 end = m_device.getData24();
    training.recovery = RecoveryResult{whole(start), whole(end), note};
    m_rider.record.setRecoveryResult(*training.recovery);
    emit control.onRecoveryStatus(false, pulse, seconds, note, start, end);
}
