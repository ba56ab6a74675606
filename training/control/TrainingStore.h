#pragma once

#include "training/control/Stopwatch.h"

struct Training;

/// Brings what the riders have done into the database, once a second for all of them together.
/// What can't be written is kept and tried again.
class TrainingStore
{
public:
    explicit TrainingStore(Training &training) : m_training(training) {}

    void reset() { m_hasFailed = m_hasTold = false; }
    void storeWhenDue(); ///< tells the user of the first failure
    bool storeNow();     ///< tells nothing

private:
    Training &m_training;
    Stopwatch m_sinceLastTry;
    bool m_hasFailed = false;
    bool m_hasTold = false;
};
