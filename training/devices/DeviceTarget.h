#pragma once

#include <cmath>
#include <cstdint>
#include <optional>

/// A load or an incline that is asked of a device, which may refuse it. Times are those of
/// clockMilliseconds().
class DeviceTarget
{
public:
    double limit = HUGE_VAL; ///< of the rider and his training

    /// What the device last took since the start, else 0.
    double taken() const { return m_taken; }
    /// What it was last asked for, whether it took that or not.
    double asked() const { return m_refusal ? m_refusal->value : m_taken; }
    /// Whether it was told to be above that, and is not being asked to come down to it.
    bool exceeds(double value) const { return m_taken > value && asked() > value; }

    /// The device's answer. \a reported: the value that it says it is at.
    void note(double value, bool isTaken, double reported, std::uint32_t now);

    /// A refused value is not simply asked again: a raise never, a reduction once a second, for a
    /// minute, while the device reports more than that.
    bool isRefused(double value) const { return m_refusal && m_refusal->value == value; }
    bool isRefused() const { return m_refusal.has_value(); }
    bool isReductionRefused() const { return m_refusal && m_refusal->isReduction; }
    bool isReductionDue(double reported, std::uint32_t now) const;
    /// A new decision: it may come to what was refused before.
    void decideAnew(std::uint32_t now);

private:
    struct Refusal
    {
        double value;
        bool isReduction;
        std::uint32_t begin, lastAsked;
    };

    double m_taken = 0;
    std::optional<Refusal> m_refusal; ///< of what was last asked
};
