#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>

/// A load or an incline that is asked of a device, which may refuse it. What it refuses is not
/// simply asked again: a raise never, a reduction once a second, for a minute, while the device
/// reports more than that. Times are those of clockMilliseconds().
class DeviceTarget
{
public:
    double limit = HUGE_VAL; ///< of the rider and his training

    /// What the device last took since the start, or has come down to by itself; else 0.
    double taken() const { return m_taken; }
    /// What it was last asked for, whether it took that or not.
    double asked() const { return m_refusal ? m_refusal->value : m_taken; }
    bool isRefused() const { return m_refusal.has_value(); }
    /// Whether it was told to be above that, and is not being asked to come down to it.
    bool exceeds(double value) const { return m_taken > value && asked() > value; }
    /// Whether it has refused to come down to what it was asked for, and still reports more. What
    /// a device has refused while it was lower is a raise for ever: he may since have gone above
    /// that himself.
    bool isTooHigh() const
    {
        return m_refusal && m_refusal->isReduction && m_reported > m_refusal->value;
    }

    bool mayAsk(double value, std::uint32_t now) const;
    bool isReductionDue(std::uint32_t now) const;
    /// What comes now is a new decision: it may come to what was refused before.
    void decideAnew(std::uint32_t now);

    void noteAnswer(double value, bool isTaken, std::uint32_t now);
    void noteReport(double value) { m_reported = value; }
    void noteLower(double value) { m_taken = std::min(m_taken, value); }

private:
    struct Refusal
    {
        double value;
        bool isReduction;
        std::uint32_t begin, lastAsked;
        bool isDecidedAnew = false;
    };

    double m_taken = 0;
    double m_reported = 0;
    std::optional<Refusal> m_refusal; ///< of what was last asked
};
