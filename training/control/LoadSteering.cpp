#include "training/control/LoadSteering.h"

#include <QtMath>

namespace {

constexpr int wattsPerLevel = DeviceRudergeraet::wattsPerLevel;

/// A limit of 0 or less is none.
double cappedBy(double value, double limit)
{
    return limit > 0 ? std::min(value, limit) : value;
}

} // namespace

void LoadSteering::prepareRegulator()
{
    constexpr double restingPulse = 70;
    const TrainingPresets &presets = m_training.presets;
    const DeviceBase &device = *m_rider.device;
    const double lowest = device.getMinValue(), highest = device.getMaxValue();
    if (m_rider.treadmill) {
        m_rider.regulator.init(0, 0, 0, presets.regulatorStart, lowest, presets.regulatorMaxSpeed,
                               1, device.getMinIncline(), presets.regulatorMaxIncline, restingPulse,
                               device.getDeviceType());
    } else {
        const int watts = m_rider.rower ? wattsPerLevel : 1;
        m_rider.regulator.init(presets.regulatorStart, lowest * watts, highest * watts, 0, 0, 0, 0,
                               0, 0, restingPulse, device.getDeviceType());
    }
}

void LoadSteering::sendFirstTargets()
{
    DeviceBase &device = *m_rider.device;
    if (m_training.isProgramFor(m_rider)) {
        send(capped(loadOf(*m_training.course->getPoint(0))));
    } else if (m_training.isPulseProgram()) {
        send({m_rider.rower ? 1 : device.getMinValue(), device.getMinIncline()});
    } else if (m_training.isMapCourse() && m_rider.treadmill) {
        m_rider.treadmill->setTargetSpeed(device.getMinValue());
        device.setKeptDistance(0);
    } else if (m_training.isMapCourse() && m_rider.pedalled) {
        m_rider.pedalled->setGear(1);
        send({device.getMinValue()});
        device.setKeptDistance(0);
    } else {
        return;
    }
    if (m_rider.crossTrainer)
        m_rider.crossTrainer->setTargetIncline(0);
}

LoadSteering::Outcome LoadSteering::followProgram(double time, double pulse)
{
    m_outcome = {};
    if (!m_training.isProgramFor(m_rider) && !m_training.isPulseProgram())
        return m_outcome;

    const int minute = std::max(0, whole(time) / 60);
    if (m_training.coolDown && !m_rider.isPacer)
        coolDown(time);
    else if (minute >= m_training.course->getPointCount())
        m_outcome.isOver = true;
    else if (m_rider.isPacer)
        return m_outcome;
    else if (!m_training.isPulseProgram())
        followLoads(minute, time);
    else if (m_training.coursePulse)
        followPulses(minute, time, pulse);
    else if (m_training.courseWatt || m_rider.treadmill)
        followPulseTest(minute, time, pulse);
    return m_outcome;
}

void LoadSteering::followSlope(double speed, double gradient)
{
    if (m_rider.treadmill) {
        m_rider.treadmill->setTargetIncline(gradient * 100);
        if (cappedBy(speed, m_training.minMaxSpeed) < speed)
            m_rider.treadmill->setTargetSpeed(m_training.minMaxSpeed);
        return;
    }

    DeviceErgoMeter &device = *m_rider.pedalled;
    const double power = std::max({device.getMinValue(), double(m_training.presets.minLimitPower),
                                   powerOnSlope(speed, gradient)});
    device.setTargetPower(power);
    if (power > device.getMaxValue() || capped({power}).value < power)
        device.setGear(device.getGear() - 1);
    if (m_rider.crossTrainer)
        m_rider.crossTrainer->setTargetIncline(
            m_rider.user.isEnableGradeFromPitchCross() ? gradient * 100 : 0);
}

double LoadSteering::powerOnSlope(double speed, double gradient) const
{
    const TrainingPresets &presets = m_training.presets;
    if (!presets.realisticCalculation) {
        const double degrees = qRadiansToDegrees(std::atan(gradient));
        return speed / 20 * m_rider.device->getTrainerInfo(TrainerInfoId::PowerFactor) * 75
               * (degrees * 0.3 + speed * speed / 3500 + 1);
    }
    constexpr double bicycleMass = 10, gravity = 9.81;
    constexpr double airResistance = 0.23, rollingResistance = 0.008, chainLoss = 1.03;
    const double v = speed / 3.6, weight = (m_rider.user.getWeight() + bicycleMass) * gravity;
    const double share = (presets.powerFactor ? presets.powerFactor : 20) / 100.0;
    return share * (airResistance * v * v * v + weight * v * (gradient + rollingResistance))
           * chainLoss;
}

LoadSteering::Load LoadSteering::loadOf(const SLPathPoint &point) const
{
    return {m_rider.treadmill ? point.getSpeed() : point.getWatt(), point.getInclination()};
}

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
    return {regulator.getPower() / (m_rider.rower ? wattsPerLevel : 1)};
}

LoadSteering::Load LoadSteering::capped(Load load) const
{
    const SLUser &user = m_rider.user;
    if (m_rider.treadmill)
        load.value = cappedBy(cappedBy(load.value, user.getLimitSpeed()), m_training.minMaxSpeed);
    else if (m_rider.pedalled)
        load.value = cappedBy(cappedBy(load.value, user.getLimitPower()), m_training.minMaxPower);
    else if (user.getLimitPower() >= 1)
        load.value = std::min<double>(load.value, user.getLimitPower() / wattsPerLevel);
    return load;
}

/// Of the inclines only a treadmill's.
void LoadSteering::send(const Load &load)
{
    if (m_rider.treadmill) {
        m_rider.treadmill->setTargetSpeed(load.value);
        m_rider.treadmill->setTargetIncline(load.incline);
    } else {
        m_rider.braked->setTargetPower(load.value);
    }
}

void LoadSteering::coolDown(double time)
{
    CoolDown &coolDown = *m_training.coolDown;
    if (time - coolDown.lastStep >= 2) {
        coolDown.power -= 5;
        coolDown.lastStep = whole(time);
        if (coolDown.power >= m_training.presets.coolDownMinPower)
            send(capped({double(coolDown.power)}));
    }
    m_outcome.isOver = coolDown.secondsLeft(time) <= 0;
}

void LoadSteering::followLoads(int minute, double time)
{
    SLPath &course = *m_training.course;
    const Load load = capped(loadOf(*course.getPoint(minute)));
    send(load);
    if (m_rider.crossTrainer)
        m_rider.crossTrainer->setTargetIncline(load.incline);

    if (!course.isNoEnd() || m_rider.rower || !isAboutToEnd(minute, time))
        return;
    SLPathPoint more;
    write(load, more);
    if (m_rider.crossTrainer)
        more.setInclination(load.incline);
    course.addPoint(more);
    m_outcome.hasChangedCourse = true;
}

/// The course says which pulse is wanted in each minute.
void LoadSteering::followPulses(int minute, double time, double pulse)
{
    const SLUser &user = m_rider.user;
    const double target =
        cappedBy(m_training.course->getPoint(minute)->getPulse(), user.getLimitPulse());
    const bool hasChanged = regulate(target, time, pulse);
    if (m_rider.treadmill) {
        if (hasChanged)
            send(capped(regulatedLoad()));
        return;
    }
    if (hasChanged || m_rider.restarting)
        send({cappedBy(m_rider.regulator.getPower(), user.getLimitPower())
              / (m_rider.rower ? wattsPerLevel : 1)});
    m_outcome.targetPulse = target;
}

/// The course gives loads, which a pulse ends or rewrites.
void LoadSteering::followPulseTest(int minute, double time, double pulse)
{
    SLPath &course = *m_training.course;
    Load load = loadOf(*course.getPoint(minute));
    if ((course.isWithTargetPulse() && m_rider.braked && pulse > course.getTargetPulse())
        || (course.hasMaxPulse() && m_rider.pedalled && pulse > m_training.presets.limitPulse)) {
        m_rider.targetPulseReached = true;
    }
    m_outcome.isOver = m_rider.targetPulseReached && load.value > m_rider.braked->getTargetPower();
    if (m_outcome.isOver) // the step that ends the test is not asked of him
        return;

    if (course.isFixTargetPulse()) {
        int firstToRewrite = course.getPointCount();
        if (regulate(m_training.presets.fixTargetPulse, time, pulse) || m_rider.restarting)
            firstToRewrite = minute;
        if (isAboutToEnd(minute, time)) {
            course.addPoint({});
            load = regulatedLoad();
        }
        for (int i = firstToRewrite; i < course.getPointCount(); ++i)
            write(regulatedLoad(), *course.getPoint(i));
        m_outcome.hasChangedCourse = firstToRewrite < course.getPointCount();
    }
    send(capped(load));
}

bool LoadSteering::regulate(double target, double time, double pulse)
{
    m_rider.regulator.setTargetPulse(target);
    if (m_rider.restarting)
        m_rider.regulator.setPower(m_training.presets.regulatorStart);
    return m_rider.regulator.update(pulse, time);
}

bool LoadSteering::isAboutToEnd(int minute, double time) const
{
    return minute == m_training.course->getPointCount() - 1 && time - minute * 60 >= 55;
}
