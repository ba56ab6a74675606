#include "training/devices/DeviceTarget.h"

namespace {

constexpr std::uint32_t interval = 1000, patience = 60000;

} // namespace

bool DeviceTarget::mayAsk(double value, std::uint32_t now) const
{
    return !m_refusal || m_refusal->value != value
           || (m_refusal->isDecidedAnew && now - m_refusal->lastAsked >= interval);
}

bool DeviceTarget::isReductionDue(std::uint32_t now) const
{
    return isTooHigh() && now - m_refusal->lastAsked >= interval
           && now - m_refusal->begin <= patience;
}

void DeviceTarget::decideAnew(std::uint32_t now)
{
    if (!m_refusal)
        return;
    m_refusal->begin = now;
    m_refusal->isDecidedAnew = true;
}

void DeviceTarget::noteAnswer(double value, bool isTaken, std::uint32_t now)
{
    if (isTaken) {
        m_taken = value;
        m_refusal.reset();
        return;
    }
    const bool isRepeated = m_refusal && m_refusal->value == value;
    const bool isReduction = std::max(m_taken, m_reported) > value;
    m_refusal = Refusal{value, isReduction, isRepeated ? m_refusal->begin : now, now};
}
