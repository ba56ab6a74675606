#pragma once

#include "training/control/TrainingContext.h"

/// One rider's share of a step: reads his device, has it steered, keeps the sample and tells the
/// windows. Made for one run.
class RiderStep : private TrainingContext
{
public:
    RiderStep(const TrainingContext &context, int index);

    void run();

private:
    void readDevice();
    void readPulse();
    void waitForStart();

    void takeSample();
    void readCounts();
    void leadPacer();
    void markPulse();
    void showCoolDown();
    void readPedals();
    void readTreadmill();
    void readRower();
    void rideProgram();
    void rideMap();
    double advanceOnMap(double seconds);
    void countGoalsDown();
    void finish();

    void noteInterruption();
    void showStanding();
    void showAverages();
    void showStandingGoals();
    void showStandingGauges();
    void watchRecovery();

    void show(int type, double value) { m_shown.append({type, value}); }
    /// The one whom the plot and the gauges show, and whose rest leads to the automatic logout.
    bool isMainRider() const { return !training.studioMode && !m_rider.isPacer; }
    bool hasPulseLimit() const { return m_pulseLimit >= 1; }

    const int m_index;
    StudioUser &m_rider;
    DeviceBase &m_device;
    const int m_pulseLimit;
    DisplayDataList m_shown;
    std::array<double, 4> m_gauges{}; ///< the values of onDataStatus()
    SLTrainingData m_sample;
    bool m_hasNewData = false;
    double m_sinceLast = 0; ///< seconds between the data before and these
    double m_time = 0;      ///< of his training
    double m_pulse = 0;     ///< as far as it is to be believed
    double m_overviewPosition = 0;
    bool m_isOver = false;
};
