/*
 * Decides from the distance between pulse and target how far to change the load, then waits for
 * the effect. update() either checks whether the present wait is over or, if there is none, takes
 * the next decision, so ending a wait and deciding take two calls. A decision sets the new value
 * together with its Wait, and keepLimits() cuts the values afterwards. init() has to come first,
 * as it sets the ranges and the kind of device.
 */
#include "training/control/PulseRegulator.h"

#include <algorithm>
#include <cmath>
#include <utility>

bool PulseRegulator::init(double power, double powerMin, double powerMax, double speed,
                          double speedMin, double speedMax, double incline, double inclineMin,
                          double inclineMax, double targetPulse, int kind)
{
    m_power = {power, powerMin, powerMax};
    m_speed = {speed, speedMin, speedMax};
    m_incline = {incline, inclineMin, inclineMax};
    m_targetPulse = targetPulse;
    m_kind = kind;
    restart(power, speed, incline, 0);
    return true;
}

void PulseRegulator::restart(double power, double speed, double incline, double time)
{
    m_power.value = power;
    m_speed.value = speed;
    m_incline.value = incline;
    keepLimits();
    // The first wait ends by time alone: its bounds are 0 and never, which no deviation passes.
    m_wait = Wait{m_kind == DeviceKind::Treadmill ? 20.0 : 30.0};
    m_lastChange = time;
    m_isFirstBand = true;
}

void PulseRegulator::setPowerLimit(double powerMax)
{
    m_power.maximum = powerMax;
    keepLimits();
}

void PulseRegulator::setTreadmillLimits(double speedMax, double inclineMax)
{
    m_speed.maximum = speedMax;
    m_incline.maximum = inclineMax;
    keepLimits();
}

bool PulseRegulator::update(double pulse, double time)
{
    // Without a pulse neither the values nor the wait change; the time goes on, so the wait may be
    // over at the next pulse.
    if (!isRealPulse(pulse) || !DeviceKind::isKnown(m_kind))
        return false;

    const double deviation = std::abs(pulse - m_targetPulse);
    const bool isTooLow = pulse < m_targetPulse;
    bool hasChanged;
    if (m_wait) {
        hasChanged = endWait(deviation, time);
    } else {
        m_lastChange = time;
        hasChanged = m_kind == DeviceKind::Treadmill ? decideTreadmill(deviation, isTooLow)
                                                     : decidePower(deviation, isTooLow);
    }
    keepLimits();
    return hasChanged;
}

void PulseRegulator::keepLimits()
{
    // The maximum is applied last and wins if it lies below the minimum.
    for (Setting *setting : {&m_power, &m_speed, &m_incline})
        setting->value = std::min(std::max(setting->value, setting->minimum), setting->maximum);
}

bool PulseRegulator::endWait(double deviation, double time)
{
    // Goes on waiting while the time is not up and the deviation lies within both bounds, the
    // bounds included.
    if (time - m_lastChange < m_wait->seconds && deviation >= m_wait->nearerThan
        && deviation <= m_wait->fartherThan)
        return false;
    // One further 10 watts if the deviation is still above 10. The new wait lacks mayLowerAgain,
    // so this happens once per decision.
    if (m_wait->mayLowerAgain && deviation > 10) {
        m_lastChange = time;
        return changePower(-10, {20});
    }
    m_wait.reset();
    return false;
}

bool PulseRegulator::decidePower(double deviation, bool isTooLow)
{
    if (deviation <= 5) {
        // Near enough: waits without a time limit until the pulse is more than 5 beats off.
        m_wait = Wait{never, 0, 5};
        return false;
    }
    if (!isTooLow) {
        // A pulse 12 beats too high takes off 15 watts and waits up to 40 seconds, less if it
        // strays beyond 15.
        return deviation > 15   ? changePower(-20, {40})
               : deviation > 10 ? changePower(-15, {40, 0, 15, true})
                                : changePower(-5, {30, 0, 10});
    }
    if (deviation > 30)
        return changePower(10, {20});
    if (deviation > 20)
        return changePower(10, {30, 10});
    // The first time in this band after a restart the wait is 80 seconds, later 15. Either ends
    // early once the pulse is nearer than 5 beats.
    if (deviation > 10)
        return changePower(5, {std::exchange(m_isFirstBand, false) ? 80.0 : 15.0, 5});
    return changePower(5, {20, 3});
}

bool PulseRegulator::decideTreadmill(double deviation, bool isTooLow)
{
    // The tolerance is narrower above the target, 3 beats against 5 below it.
    if (const double tolerance = isTooLow ? 5 : 3; deviation <= tolerance) {
        m_wait = Wait{never, 0, tolerance};
        return false;
    }
    const auto speed = [this](double change, const Wait &wait) {
        return tryChange(m_speed, change, wait);
    };
    const auto steeper = [this] { return tryChange(m_incline, 1, {60, 5}); };
    const auto flatter = [this] { return tryChange(m_incline, -1, {20, 0, 15}); };
    // The second measure of a pair is tried when the first is at its limit. At 12 beats too high
    // the incline falls by 1; if it is at its minimum, the speed falls instead. If both are at
    // their limits no wait is set, and the next update() tries again.
    if (!isTooLow) {
        return deviation > 15  ? speed(-2, {20}) || flatter()
               : deviation > 8 ? flatter() || speed(-1, {20, 0, 15})
                               : speed(-0.5, {20, 0, 8}) || flatter();
    }
    if (deviation > 30)
        return speed(1, {30}) || steeper();
    if (deviation > 20)
        return speed(0.5, {20, 10}) || steeper();
    if (deviation > 10)
        return steeper() || speed(0.5, {20, 5});
    return speed(0.1, {15, 3}) || steeper();
}

bool PulseRegulator::changePower(double change, const Wait &wait)
{
    m_power.value += change;
    m_wait = wait;
    return true;
}

// Unlike changePower(), refuses at the limit and leaves the wait alone, so that the caller can try
// something else. A change may overshoot the limit here; update() cuts it.
bool PulseRegulator::tryChange(Setting &setting, double change, const Wait &wait)
{
    if (change > 0 ? setting.value >= setting.maximum : setting.value <= setting.minimum)
        return false;
    setting.value += change;
    m_wait = wait;
    return true;
}
