#include "training/devices/DeviceTarget.h"

#include <utility>

namespace {

constexpr std::uint32_t delay = 3000; ///< of what a device tells
/// Some belts take everything in their first seconds, and do nothing.
constexpr std::uint32_t deafness = 10000;

} // namespace

void DeviceTarget::begin()
{
    m_asked = m_settled = NAN;
    m_begin = clockMilliseconds();
}

void DeviceTarget::noteReport(const Report &report)
{
    const std::uint32_t now = clockMilliseconds();
    const std::optional<Report> before = std::exchange(m_last, report);
    if (std::int32_t(now - m_clearAt) < 0)
        return;
    const double told = report.target.value_or(m_told);
    m_isClear = before && std::abs(told - before->target.value_or(m_told)) < report.tolerance;
    if (!m_isClear)
        return; // one of the two may be false

    if (std::abs(told - m_told) >= report.tolerance) {
        m_told = told;
        noteOwn(told);
    }
    const double distance = distanceOf(report), distanceBefore = distanceOf(*before);
    m_isClear = distance <= report.reach || distance < distanceBefore;
    const bool isKept = std::abs(distance - distanceBefore) < 0.3;
    if (!m_isClear && isKept && now - m_clearAt >= delay) {
        noteOwn(*report.actual);
        m_isClear = true;
    }
    if (m_isClear)
        m_clearAt = now;
}

double DeviceTarget::distanceOf(const Report &report) const
{
    return std::abs(report.actual.value_or(m_setting) - m_setting);
}

void DeviceTarget::noteOwn(double value)
{
    m_setting = value;
    if (!std::isnan(m_settled))
        m_settled = m_asked;
}

void DeviceTarget::noteTaken(double value)
{
    const std::uint32_t now = clockMilliseconds();
    m_setting = m_told = value;
    m_isClear = true;
    m_clearAt = now + delay;
    if (isSame(value, m_asked) && (!std::isnan(m_settled) || now - m_begin >= deafness))
        m_settled = value;
}

bool DeviceTarget::isDue(double value)
{
    const bool begins = std::isnan(m_settled);
    if (isSame(value, m_settled) || (!begins && !m_isClear))
        return false;
    m_asked = value;
    const bool isThere = isSame(value, m_setting) && m_last && distanceOf(*m_last) <= m_last->reach;
    const bool isPast = value > m_settled ? m_setting >= value : m_setting <= value;
    if (begins ? !isThere : !isPast)
        return true;
    m_settled = value;
    return false;
}
