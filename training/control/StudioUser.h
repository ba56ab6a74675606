#pragma once

#include "training/control/PulseRegulator.h"
#include "training/control/RideCount.h"
#include "training/control/RideRecord.h"
#include "training/control/SteadyPulse.h"
#include "training/control/Stopwatch.h"
#include "training/devices/Devices.h"

#include <memory>

/// How far a rider is in a step test. Times are seconds of his training.
struct StepTest
{
    int step = -1;           ///< the course's point; before the first one he gets the least load
    bool awaitsPulse = true; ///< since a start, with the least load; the test stands still
    int time = 0;            ///< of the last data
    int lastPulse = 0;       ///< when he had one, or took up the ride
};

/// One rider of a training, on his device.
struct StudioUser
{
    StudioUser(const SLUser &user, std::unique_ptr<DeviceBase> device, bool isPacer)
        : user(user), device(std::move(device)), isPacer(isPacer)
    {
    }

    SLUser user;
    std::unique_ptr<DeviceBase> device;
    bool isPacer; ///< a replayed training: he is shown, but steers and stores nothing

    // The same device as what it is; null for what it is not.
    DeviceWithPower *braked = dynamic_cast<DeviceWithPower *>(device.get());
    DeviceErgoMeter *pedalled = dynamic_cast<DeviceErgoMeter *>(device.get());
    DevicePitchCrosstrainer *crossTrainer = dynamic_cast<DevicePitchCrosstrainer *>(device.get());
    DeviceRudergeraet *rower = dynamic_cast<DeviceRudergeraet *>(device.get());
    DeviceLaufband *treadmill = dynamic_cast<DeviceLaufband *>(device.get());

    RideRecord record;
    PulseRegulator regulator;

    Stopwatch sinceLastData;
    RideCount time, distance, energy, strokes; ///< in seconds, metres and joules
    SteadyPulse pulse;
    double lastSpeed = 0;    ///< m/s on a map course
    double bestDistance = 0; ///< km, the most that a treadmill has reported
    int testDelay = 0;       ///< seconds by which his step test's own clock is behind
    std::optional<StepTest> stepTest;

    bool restarting = true; ///< the next data are the first after a start or an interruption
    bool beginsAnew = true; ///< and his device has stood: not if it was only out of reach
    bool blocked = false;   ///< his device needs attention: his keys steer nothing
    bool pulseSeen = false;
    bool targetPulseReached = false;
    bool recoveryWatch = false; ///< after a recovery test, until the power reads true again
    bool warningPlayed = false;
    bool pulseBandArmed = false; ///< he has been above the band's lower end
    bool rpmBandArmed = false;

    bool hasSamples() const { return !record.samples().empty(); }
    int seconds() const { return record.lastSample().getPointInTime(); } ///< that he has ridden
    QString initials(const QString &separator = ", ") const
    {
        return user.getName().left(1) + separator + user.getFirstName().left(1);
    }
};
