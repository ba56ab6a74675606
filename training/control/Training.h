#pragma once

#include "training/control/CourseRoute.h"
#include "training/control/DisplayData.h"
#include "training/control/StudioUser.h"
#include "training/control/Whole.h"
#include "training/courses/SLPath.h"

/// What is set beforehand and holds for one training after the other.
struct TrainingPresets
{
    // The power on a map course.
    bool realisticCalculation = false;
    int powerFactor = 20;
    int minLimitPower = 0;

    int regulatorStart = 25;
    int regulatorMaxSpeed = 15;
    int regulatorMaxIncline = 15;
    int fixTargetPulse = 0;
    int limitPulse = 0;
    int coolDownMinPower = 25;
};

/// A limit of 0 or less is none.
inline double cappedBy(double value, double limit)
{
    return limit > 0 ? std::min(value, limit) : value;
}

/// The pulse at which a rider is held: the one that is wanted, but never above his highest.
inline double heldPulse(const SLUser &user, double pulse)
{
    return cappedBy(pulse, user.getLimitPulse());
}

/// A range in which the rider wants to keep a value.
struct Band
{
    bool isOn = false;
    int lower = 0, upper = 0;

    /// Too low counts only once the value has been higher, which \a isArmed remembers.
    bool isLeftBy(double value, bool &isArmed) const
    {
        isArmed = isArmed || (isOn && value > lower);
        return isOn && (value > upper || (isArmed && value < lower));
    }
};

/// A value that is counted down.
struct Goal
{
    DisplayData::Type type;
    bool isOn = false;
    double amount = 0;
    bool isReached = false; ///< it blinks for a while, then it is off
    int blinkCount = 0;
};

/// The stretch at the end of a ride in which the power goes down step by step.
struct CoolDown
{
    SLTrainingCoolDown stage;
    int duration = 0; ///< seconds, like all its times
    int power = 0;
    int lastStep = 0;

    double secondsLeft(double time) const { return duration - (time - stage.getStart()); }
};

/// One training from its start to the next one's: what all parts of the controller work on.
struct Training
{
    TrainingPresets presets;

    bool running = false; ///< until the user ends it
    bool halted = true;   ///< no rider rides any more
    bool studioMode = false;
    std::vector<StudioUser> riders;

    int courseType = 0;
    SLPath *course = nullptr; ///< while running
    CourseRoute route;        ///< of a map course
    /// Whether all points had that value at the start.
    bool coursePulse = false, courseWatt = false, courseSpeed = false, courseInclination = false;

    /// The most that all devices can do; below 0 when none of them has such a value.
    double minMaxPower = -1, minMaxSpeed = -1;
    double wheelFactor = -1; ///< above 0: all riders get as far with a turn of the pedals

    bool pulseLimitOn = false;
    QString warningSound;
    Band pulseBand, rpmBand;
    std::array<Goal, 3> goals{
        {{DisplayData::Distance}, {DisplayData::Time}, {DisplayData::Energy}}};
    bool blinkPhase = false;
    std::optional<CoolDown> coolDown;
    std::optional<RecoveryResult> recovery;

    bool isMapCourse() const { return courseType == CourseType::Animation; }
    bool isPulseProgram() const { return courseType == CourseType::Pulse; }
    /// Whether the course is a program of the values that the rider's device is set to.
    bool isProgramFor(const StudioUser &rider) const
    {
        return rider.treadmill
                   ? courseType == CourseType::Running || courseType == CourseType::Walking
                   : courseType == CourseType::Fitness || courseType == CourseType::Sport;
    }
    /// Above it he is warned, and a test to exhaustion ends. 0 is none: he is never warned, but
    /// such a test ends with his first pulse. A single rider has made the preset himself, and may
    /// have put it above his own limit.
    int pulseLimitOf(const StudioUser &rider) const
    {
        const int preset = pulseLimitOn || course->hasMaxPulse() ? presets.limitPulse : 0;
        const int own = studioMode ? rider.user.getLimitPulse() : 0;
        return preset > 0 ? int(cappedBy(preset, own)) : own;
    }
    int riderCount() const { return int(riders.size()); }
    StudioUser *pacer()
    {
        return !riders.empty() && riders.back().isPacer ? &riders.back() : nullptr;
    }
    bool hasGoal() const { return goals[0].isOn || goals[1].isOn || goals[2].isOn; }

    /// Keeps a cool-down that runs as a stage of the rider's training.
    void endCoolDown()
    {
        if (!coolDown)
            return;
        coolDown->stage.setEnd(riders.front().seconds());
        riders.front().record.addCoolDown(coolDown->stage);
        coolDown.reset();
    }
};
