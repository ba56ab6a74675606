#pragma once

#include "training/control/Training.h"

/// Tells one rider's device how hard to be: by the program, the pulse, the cool-down or the slope
/// of a map course, within the rider's limits and what all devices of the training can do.
class LoadSteering
{
public:
    struct Outcome
    {
        bool isOver = false; ///< the rider is through
        bool hasChangedCourse = false;
        std::optional<double> targetPulse; ///< that the gauges are to show
    };

    LoadSteering(Training &training, StudioUser &rider) : m_training(training), m_rider(rider) {}

    void prepareRegulator();
    void sendFirstTargets();

    /// For new data on any course but a map course; \a time in seconds.
    Outcome followProgram(double time, double pulse);
    /// For new data on a map course; \a speed in km/h, \a gradient a fraction.
    void followSlope(double speed, double gradient);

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
    Load capped(Load load) const;
    void send(const Load &load);

    void coolDown(double time);
    void followLoads(int minute, double time);
    void followPulses(int minute, double time, double pulse);
    void followPulseTest(int minute, double time, double pulse);
    bool regulate(double target, double time, double pulse);
    bool isAboutToEnd(int minute, double time) const;
    double powerOnSlope(double speed, double gradient) const;

    Training &m_training;
    StudioUser &m_rider;
    Outcome m_outcome;
};
