#pragma once

#include <QString>

struct Training;

/// What keeps the riders from training.
struct DeviceStates
{
    QString message;        ///< for the windows; empty when all is well
    QString voiceKey;       ///< of the phrase that says it; none in the studio
    bool attention = false; ///< the panel keys must not steer the training now
};

/// Also marks the riders concerned as blocked, and the others as free.
DeviceStates checkDeviceStates(Training &training);
