#include "HalcyonGui/widgets/WinSliderEx.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int lastPosition = 99;

} // namespace

WinSliderEx::WinSliderEx(QWidget *parent, Qt::WindowFlags flags) : SliderEx(parent, flags)
{
    connect(slider, &QSlider::valueChanged, this, &WinSliderEx::slotValueChangedSlider);
    connect(slider, &QSlider::sliderMoved, this, &WinSliderEx::slotSliderMoved);
    connect(spinBox, qOverload<int>(&QSpinBox::valueChanged), this,
            &WinSliderEx::slotValueChangedSpinbox);
}

bool WinSliderEx::setProperty(const char *name, const QVariant &value)
{
    const QLatin1String property(name);
    if (property == "max")
        setMaxValue(value.toInt());
    else if (property == "min")
        setMinValue(value.toInt());
    else if (property == "ival")
        setValue(value.toInt());
    else if (property == "logScale")
        setLogScale(value.toBool());
    else
        return false;
    return true;
}

void WinSliderEx::setRange(int minimum, int maximum)
{
    maximum = std::max(minimum, maximum);
    if (minimum == m_minimum && maximum == m_maximum)
        return;
    m_minimum = minimum;
    m_maximum = maximum;
    const int value = std::clamp(m_value, minimum, maximum);
    spinBox->setRange(minimum, maximum);
    slider->setValue(valueToSliderPosition(value));
    setValue(value);
}

void WinSliderEx::setLogScale(bool on)
{
    if (on == m_logScale)
        return;
    m_logScale = on;
    slider->setValue(valueToSliderPosition(m_value));
}

void WinSliderEx::setValue(int value)
{
    value = std::clamp(value, m_minimum, m_maximum);
    if (value == m_value)
        return;
    moveSliderTo(value);
    changeValue(value);
}

void WinSliderEx::moveSliderTo(int value)
{
    m_position = valueToSliderPosition(value);
    slider->setValue(m_position);
}

void WinSliderEx::changeValue(int value)
{
    if (value == m_value)
        return;
    m_value = value;
    if (spinBox->value() != value) // else it would rewrite what is being typed
        spinBox->setValue(value);

    emit sliderPressed();
    emit sliderMoved(value);
    emit valueChanged(value);
    emit sliderReleased();
}

void WinSliderEx::slotValueChangedSlider(int position)
{
    if (position == m_position)
        return;
    m_position = position;
    changeValue(sliderPositionToValue(position)); // the slider stays where the user has put it
}

/// The parabola depends on the width: with the slider left behind, a step to the left could raise
/// the value.
void WinSliderEx::resizeEvent(QResizeEvent *event)
{
    SliderEx::resizeEvent(event);
    moveSliderTo(m_value);
}

/// The last position that stands for no more than the value: the next one is always a step on.
int WinSliderEx::valueToSliderPosition(int value) const
{
    if (value <= m_minimum)
        return 0;
    int position = lastPosition;
    while (sliderPositionToValue(position) > value)
        --position;
    return position;
}

int WinSliderEx::sliderPositionToValue(int position) const
{
    if (position <= 0 || m_minimum == m_maximum)
        return m_minimum;
    if (position >= lastPosition)
        return m_maximum;
    if (!m_logScale)
        return int(std::floor(span() * position / lastPosition) + m_minimum);

    const double u = double(position) / lastPosition;
    const double share = u * u + (u - u * u) * startSlope();
    return int(span() * std::clamp(share, 0.0, 1.0) + m_minimum);
}
