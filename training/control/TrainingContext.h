#pragma once

#include "training/control/Announcer.h"
#include "training/control/HostMap.h"
#include "training/control/SLTrainingControl.h"
#include "training/control/TrainingWindows.h"

/// A training and all who are told about it: what the step and the keys work with.
struct TrainingContext
{
    Training &training;
    SLTrainingControl &control; ///< for its signals
    TrainingWindows &windows;
    HostMap &map;
    Announcer &announcer;

    /// Wherever the rider may be looking.
    void showMessage(const QString &text) const
    {
        emit control.onStatusText(text);
        windows.showMessage(text);
        map.showMessage(text);
    }

    void markGoals() const
    {
        windows.markGoals(training.goals[0].isOn, training.goals[1].isOn, training.goals[2].isOn);
    }
};
