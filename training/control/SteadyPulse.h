#pragma once

#include "training/devices/DeviceIds.h"

#include <algorithm>
#include <utility>

/// What is to be believed of the pulses that a device reports. A belt that slips shows half of
/// them, and single ones are false.
class SteadyPulse
{
public:
    /// One that has jumped up counts only once the next confirms it; until then the last one does.
    double confirm(double pulse)
    {
        constexpr double jump = 20;
        const double before = std::exchange(m_reported, pulse);
        if (!isRealPulse(pulse))
            return pulse;
        if (!isRealPulse(m_confirmed) || pulse <= m_confirmed + jump)
            m_confirmed = pulse;
        else if (before > m_confirmed + jump)
            m_confirmed = std::min(before, pulse);
        return m_confirmed;
    }

    /// 0 for one that has dropped far below his steady pulse, for however long. That follows each
    /// other one, down at once and up by a beat a second: what a belt shows at first is often
    /// false. After a gap of so many \a seconds it may have fallen unseen.
    double follow(double pulse, double seconds)
    {
        constexpr double slip = 30, resting = 70, gap = 3;
        if (seconds > gap)
            m_steady -= seconds;
        if (!isRealPulse(pulse) || pulse < m_steady - slip)
            return 0;
        m_steady = std::min(pulse, std::max(m_steady, resting) + seconds);
        return pulse;
    }

    /// It may have been false from the start.
    void forgetSteady() { m_steady = 0; }

private:
    double m_reported = 0, m_confirmed = 0, m_steady = 0;
};
