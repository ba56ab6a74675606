#pragma once

#include "training/control/Training.h"

/// Tells one rider's device how hard to be: by the program, the pulse, the cool-down or the slope
/// of a map course. The device holds every target within the limits that it is given here.
class LoadSteering
{
public:
    struct Outcome
    {
        bool isOver = false; ///< the rider is through
        bool hasChangedCourse = false;
        std::optional<double> targetPulse; ///< that the gauges are to show
    };

    LoadSteering(Training &training, StudioUser &rider)
        : m_training(training), m_rider(rider), m_device(*rider.device)
    {
    }

    void prepareRegulator();
    /// Gives device and regulator the rider's limits and the training's, as they are now.
    void applyLimits();
    void sendFirstTargets();

    /// For new data on any course but a map course; \a time in seconds.
    Outcome followProgram(double time, double pulse);
    /// For new data on a map course; \a speed in km/h, \a gradient a fraction.
    void followSlope(double speed, double gradient);
    /// After a key has shifted the program; the steps are 0 for another rider's key.
    void followKey(double loadStep, double inclineStep);

private:
    /// Watts, the level of a rowing machine or the speed of a treadmill; and percent.
    struct Load
    {
        double value = 0;
        double incline = 0;
    };

    Load loadOf(const SLPathPoint &point) const;
    void write(const Load &load, SLPathPoint &point) const;
    Load regulatedLoad() const;
    double loadLimit() const;
    bool isRegulated() const;
    bool isEndless() const;
    bool isStepTest() const;
    bool isHarder(const Load &load, const Load &than) const;
    bool isSetTo(const Load &load) const;
    Load leastLoad() const;
    Load setting() const; ///< of the device
    Load asked() const;   ///< of the device, whether it has taken it or not
    bool follow(const Load &load);

    void coolDown(double time);
    void followLoads(int minute);
    void followPulses(int minute, double time, double pulse);
    void holdPulse(int minute, double time, double pulse);
    void followPulseTest(int minute, double time, double pulse);
    void notePulse(double pulse);
    void climb(int time, double pulse);
    void takeUpTest();
    bool advanceTest(int time, double pulse);
    Load testLoad() const;
    void regulate(double target, double time, double pulse);
    void regulateFrom(const Load &load);
    void extendCourse(double time);
    double powerOnSlope(double speed, double gradient) const;

    Training &m_training;
    StudioUser &m_rider;
    DeviceBase &m_device;
    Outcome m_outcome;
};
