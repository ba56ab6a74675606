/*
 * Maps a range of real numbers onto the integer ticks of a QScrollBar. The base always spans a
 * million ticks, and the bar's value is the middle of the slider, not its start. moveSlider turns
 * real numbers into ticks; sliderRange turns them back for the signals and getters.
 */
#include "integration/profile/ScrollBar.h"

#include <QStyle>
#include <cmath>

namespace {

constexpr int baseTicks = 1000000;

} // namespace

ScrollBar::ScrollBar(Qt::Orientation orientation, QWidget *parent)
    : QScrollBar(orientation, parent), m_isInverted(orientation == Qt::Vertical)
{
    moveSlider(m_minBase, m_maxBase);
    connect(this, &QScrollBar::sliderMoved, this, &ScrollBar::catchSliderMoved);
    connect(this, &QScrollBar::valueChanged, this, &ScrollBar::catchValueChanged);
}

void ScrollBar::setInverted(bool inverted)
{
    if (inverted == m_isInverted)
        return;
    m_isInverted = inverted;
    moveSlider(minSliderValue(), maxSliderValue());
}

int ScrollBar::extent() const
{
    return style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, this);
}

void ScrollBar::setBase(double min, double max)
{
    if (min == m_minBase && max == m_maxBase)
        return;
    m_minBase = min;
    m_maxBase = max;
    moveSlider(minSliderValue(), maxSliderValue());
}

void ScrollBar::moveSlider(double min, double max)
{
    const int ticks = qRound(ticksOf(max - min));
    const int middle = int(ticksOf(min + (max - min) / 2 - m_minBase));

    // Setting range and value would emit valueChanged, and the receiver would take that for a
    // scroll by the user.
    const QSignalBlocker blocker(this);
    // The middle stays half a slider away from both ends. On a base of 0 to 1, a slider from 0.2
    // to 0.4 has 200000 ticks, a range of 100000 to 900000 and the value 300000, or 700000 when
    // inverted.
    setRange(ticks / 2, baseTicks - ticks / 2);
    setSingleStep(std::max(1, ticks / 200));
    setPageStep(ticks);
    setValue(m_isInverted ? baseTicks - middle : middle);
}

void ScrollBar::catchValueChanged(int value)
{
    const auto [min, max] = sliderRange(value);
    emit valueChanged(orientation(), min, max);
}

void ScrollBar::catchSliderMoved(int value)
{
    const auto [min, max] = sliderRange(value);
    emit sliderMoved(orientation(), min, max);
}

std::pair<double, double> ScrollBar::sliderRange(int value) const
{
    const int middle = m_isInverted ? baseTicks - value : value;
    return {mapFromTick(middle - pageStep() / 2), mapFromTick(middle + pageStep() / 2)};
}

/// Never more than the base has, whatever its width.
double ScrollBar::ticksOf(double length) const
{
    // On a base without width 0 / 0 is NaN; fmin then picks baseTicks, so the slider fills the
    // bar.
    return std::fmax(0, std::fmin(length / (m_maxBase - m_minBase) * baseTicks, baseTicks));
}

double ScrollBar::mapFromTick(int tick) const
{
    return m_minBase + (m_maxBase - m_minBase) * tick / baseTicks;
}
