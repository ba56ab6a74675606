/*
 * Turns axis values into label texts; both setters drop the labels that Qwt has cached, which
 * would otherwise stay in their old form.
 */
#include "integration/profile/NTimeScaleDraw.h"

#include <QTime>
#include <algorithm>
#include <cmath>

void NTimeScaleDraw::setTimeMode(bool timeMode)
{
    m_timeMode = timeMode;
    invalidateCache();
}

void NTimeScaleDraw::setPrecisionForRange(double range)
{
    const double limits[] = {7, 0.7f, 0.07f, 0.007f};
    // Counts the limits that the range does not exceed: 0.5 is not above 7 or 0.7, which gives two
    // decimals.
    m_labelDecimals = int(std::count_if(std::begin(limits), std::end(limits),
                                        [range](double limit) { return !(range > limit); }));
    invalidateCache();
}

QwtText NTimeScaleDraw::label(double value) const
{
    if (!m_timeMode)
        return QString::number(value, 'f', m_labelDecimals) + m_unitSuffix;
    constexpr double day = 24 * 3600;
    constexpr double slack = 1e-6; // a tick meant for a whole second may lie just before it
    // Whole days drop out: 1500 minutes are 25 hours and read "01:00:00".
    const double seconds = std::fmod(value * 60 + std::copysign(slack, value), day);
    return QTime(0, 0).addSecs(int(seconds)).toString("hh:mm:ss");
}
