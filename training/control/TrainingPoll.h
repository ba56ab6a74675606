#pragma once

#include "training/control/TrainingContext.h"

class TrainingKeys;

/// What happens every 50 ms, in its order, and the slower beats that are counted off from it.
class TrainingPoll : private TrainingContext
{
public:
    TrainingPoll(const TrainingContext &context, TrainingKeys &keys)
        : TrainingContext(context), m_keys(keys)
    {
    }

    void tick();

    /// Whether the full screen gives way to the normal view in ten seconds.
    void setLeavingView(bool on) { m_leaveViewCountdown = on ? 10 : -1; }

private:
    void countDownToNormalView();
    void blinkReachedGoals();
    void updateTraining();
    bool showDeviceStates();
    void showPlaces();
    void moveRidersBetweenTicks();

    TrainingKeys &m_keys;
    int m_leaveViewCountdown = -1;
    Stopwatch m_countdownClock, m_blinkClock, m_textClock, m_followClock;
};
