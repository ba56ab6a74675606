#include "training/devices/DeviceTarget.h"

#include <algorithm>

void DeviceTarget::note(double value, bool isTaken, double reported, std::uint32_t now)
{
    if (isTaken) {
        m_taken = value;
        m_refusal.reset();
    } else if (isRefused(value)) {
        m_refusal->lastAsked = now;
    } else if (const bool isReduction = value < std::max(m_taken, reported);
               isReduction || value != m_taken) {
        m_refusal = Refusal{value, isReduction, now, now};
    } else {
        m_refusal.reset(); // it is there already
    }
}

bool DeviceTarget::isReductionDue(double reported, std::uint32_t now) const
{
    constexpr std::uint32_t interval = 1000, patience = 60000;
    return isReductionRefused() && reported > m_refusal->value
           && now - m_refusal->lastAsked >= interval && now - m_refusal->begin <= patience;
}

void DeviceTarget::decideAnew(std::uint32_t now)
{
    if (isReductionRefused())
        m_refusal->begin = now;
    else
        m_refusal.reset();
}
