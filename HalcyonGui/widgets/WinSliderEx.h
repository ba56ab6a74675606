#pragma once

#include "HalcyonGui/widgets/SliderEx.h"

#include <algorithm>

/// A whole number in a slider and a spin box. The spin box takes every value of the range; the
/// slider has the positions 0 to 99, spread over the range evenly or along a parabola that gives
/// the small values more room.
class WinSliderEx : public SliderEx
{
    Q_OBJECT

public:
    explicit WinSliderEx(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    /// How forms set it up: "min", "max", "ival" (the value), "logScale". False for other names.
    bool setProperty(const char *name, const QVariant &value);
    void setRange(int minimum, int maximum);
    void setMinValue(int minimum) { setRange(minimum, m_maximum); }
    void setMaxValue(int maximum) { setRange(m_minimum, maximum); }
    void setLogScale(bool on); ///< along the parabola

    int value() const { return m_value; }

public slots:
    virtual void setValue(int value);

signals:
    // Every change of the value, whoever made it, sends all four: pressed, moved, changed,
    // released.
    void valueChanged(int value);
    void sliderPressed();
    void sliderMoved(int value);
    void sliderReleased();

protected:
    void resizeEvent(QResizeEvent *event) override;

protected slots:
    void slotValueChangedSlider(int position);
    void slotSliderMoved(int position) { slotValueChangedSlider(position); }
    void slotValueChangedSpinbox(int value) { setValue(value); }

private:
    void moveSliderTo(int value); ///< without an echo
    void changeValue(int value);  ///< leaves the slider alone
    int valueToSliderPosition(int value) const;
    int sliderPositionToValue(int position) const;
    double span() const { return double(m_maximum) - m_minimum; }
    /// Of the parabola at its start: there a pixel is about one step of the value. A range that is
    /// narrower than the widget is spread evenly.
    double startSlope() const { return std::min(1.0, width() / span()); }

    int m_minimum = 0, m_maximum = 99, m_value = 0;
    int m_position = 0; ///< the last one set or accepted, by which the slider's echo is known
    bool m_logScale = false;
};
