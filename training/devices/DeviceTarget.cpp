#include "training/devices/DeviceTarget.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint32_t delay = 3000; ///< of what a device tells
/// Some belts take everything in their first seconds, and do nothing.
constexpr std::uint32_t deafness = 10000;
/// And some still tell the target from before they stood.
constexpr std::uint32_t memory = 5000;

} // namespace

void DeviceTarget::noteStop(double told)
{
    m_setting = m_steady = 0;
    m_told = told;
    m_stood = clockMilliseconds();
    begin();
}

void DeviceTarget::noteReport(const Report &report)
{
    constexpr double movement = 0.3;
    const std::uint32_t now = clockMilliseconds();
    const std::optional<Report> before = std::exchange(m_last, report);
    if (std::int32_t(now - m_steadySince) < 0)
        return;
    const double told = report.target.value_or(m_told);
    m_isClear = before && std::abs(told - before->target.value_or(m_told)) < report.tolerance;
    if (!m_isClear)
        return; // one of the two may be false

    if (std::abs(told - m_told) >= report.tolerance) {
        noteOwn(told);
        m_steadySince = now;
        m_approaches = true;
    }
    m_told = told;
    const double actual = report.actual.value_or(m_setting);
    const bool isThere = distanceTo(actual) <= report.reach;
    if (std::abs(actual - m_steady) >= movement) {
        // One that has left its setting may come by again on the way to another.
        const double change = distanceTo(actual) - distanceTo(m_steady);
        m_approaches = isThere ? change <= 0 : m_approaches && change < 0;
        m_steady = actual;
        m_steadySince = now;
    }
    const bool isSteady = now - m_steadySince >= delay;
    if (!isThere && isSteady)
        noteOwn(actual);
    m_isClear = distanceTo(actual) < movement || isSteady || m_approaches;
}

bool DeviceTarget::hasJustStood() const
{
    return m_stood && clockMilliseconds() - *m_stood < memory;
}

bool DeviceTarget::isAbove(double highest) const
{
    const bool isSlow = !m_last || m_last->actual <= 2 * m_last->reach;
    return m_isClear && m_setting > highest && !(hasJustStood() && isSlow);
}

void DeviceTarget::noteOwn(double value)
{
    m_setting = value;
    if (!isStarting())
        m_settled = m_heard;
}

void DeviceTarget::noteTaken(double value)
{
    m_setting = m_told = value;
    m_stood.reset();
    m_isClear = m_approaches = true;
    m_steadySince = clockMilliseconds() + delay;
    if (isSame(value, m_asked) && !isStarting())
        settle(value);
}

/// If the device tells a change against the key, that is his own, and ends the key's value as well.
/// A change in the key's direction may come from the program: some devices obey, and say no.
void DeviceTarget::noteKey(double value)
{
    if (!m_last)
        return;
    const double told = m_last->target.value_or(m_last->actual.value_or(m_setting));
    const bool isAgainst = (told - m_setting) * (value - m_heard) < 0;
    if (isAgainst && (m_heard <= m_asked || value > m_heard))
        m_heard = m_asked = value;
}

bool DeviceTarget::isStarting() const
{
    return std::isnan(m_settled) && clockMilliseconds() - m_begin < deafness;
}

/// A reduction that would make the device faster: it has just told a target and a speed far below.
/// Within seconds its reports tell whether he has set that himself, or it was on its way up.
bool DeviceTarget::wouldRaise(double value) const
{
    if (!m_last || value >= m_setting)
        return false;
    const double told = m_last->target.value_or(m_told);
    return std::max(told, m_last->actual.value_or(m_setting)) + m_last->reach < value;
}

bool DeviceTarget::isDue(double value)
{
    if (std::isnan(m_asked))
        m_begin = clockMilliseconds();
    m_asked = value;
    const bool begins = std::isnan(m_settled);
    if (begins || m_isClear || value > m_heard)
        m_heard = value;
    if (isSame(value, m_settled) || (!begins && (!m_isClear || wouldRaise(value))))
        return false;
    const bool isThere = isSame(value, m_setting) && m_last && m_last->actual
                         && distanceTo(*m_last->actual) <= m_last->reach;
    const bool isPast = value > m_settled ? m_setting >= value : m_setting <= value;
    if (begins ? !isThere : !isPast)
        return true;
    settle(value);
    return false;
}
