#pragma once

#include "training/devices/DeviceIds.h"

#include <optional>

/// Holds a rider's pulse at a target: raises or lowers the power, on a treadmill speed and incline,
/// and waits after each change for the pulse to answer.
class PulseRegulator
{
public:
    bool init(double power, double powerMin, double powerMax, double speed, double speedMin,
              double speedMax, double incline, double inclineMin, double inclineMax,
              double targetPulse, int kind);

    /// Begins anew with these values, as after init().
    void restart(double power, double speed, double incline, double time);

    double getTargetPulse() const { return m_targetPulse; }
    void setTargetPulse(double pulse) { m_targetPulse = pulse; }
    double getPower() const { return m_power.value; }
    void setPower(double power) { m_power.value = power; }
    double getSpeed() const { return m_speed.value; }
    void setSpeed(double speed) { m_speed.value = speed; }
    double getIncline() const { return m_incline.value; }
    void setIncline(double incline) { m_incline.value = incline; }
    // These also bring the values down to them.
    void setPowerLimit(double powerMax);
    void setTreadmillLimits(double speedMax, double inclineMax);

    /// One step, \a time in seconds. True when it took a measure, even one that a limit undid.
    /// Without a pulse it rests.
    bool update(double pulse, double time);
    /// The device has taken the measure only now.
    void beginWait(double time) { m_lastChange = time; }
    bool isWaiting() const { return m_wait.has_value(); } ///< else the next step decides

private:
    static constexpr double never = 1e300;

    /// What it waits for before the next decision: the time, or that the pulse comes nearer to its
    /// target than, or strays farther than, so many beats.
    struct Wait
    {
        double seconds = 0;
        double nearerThan = 0;
        double fartherThan = never;
        bool mayLowerAgain = false;
    };

    struct Setting
    {
        double value = 0, minimum = 0, maximum = 0;
    };

    void keepLimits();
    bool endWait(double deviation, double time);
    bool decidePower(double deviation, bool isTooLow);
    bool decideTreadmill(double deviation, bool isTooLow);
    bool changePower(double change, const Wait &wait);
    bool tryChange(Setting &setting, double change, const Wait &wait);

    Setting m_power, m_speed, m_incline;
    double m_targetPulse = 0;
    int m_kind = DeviceKind::Ergometer;
    std::optional<Wait> m_wait; ///< none: the next step decides
    double m_lastChange = 0;
    bool m_isFirstBand = true;
};
