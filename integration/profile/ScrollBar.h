#pragma once

#include <QScrollBar>

/// A scroll bar on a range of real numbers, its base. The slider covers a part of it.
class ScrollBar : public QScrollBar
{
    Q_OBJECT

public:
    /// The base is 0 to 1. A vertical bar is inverted: the base's maximum is at its top.
    explicit ScrollBar(Qt::Orientation orientation, QWidget *parent = nullptr);

    void setInverted(bool inverted);
    bool isInverted() const { return m_isInverted; }

    double minBaseValue() const { return m_minBase; }
    double maxBaseValue() const { return m_maxBase; }
    double minSliderValue() const { return sliderRange(value()).first; }
    double maxSliderValue() const { return sliderRange(value()).second; }
    int extent() const; ///< its thickness in pixels

public slots:
    /// Neither sends a signal.
    void setBase(double min, double max);
    void moveSlider(double min, double max);

signals:
    void sliderMoved(Qt::Orientation orientation, double min, double max);
    void valueChanged(Qt::Orientation orientation, double min, double max);

private:
    void catchValueChanged(int value);
    void catchSliderMoved(int value);
    std::pair<double, double> sliderRange(int value) const;
    double ticksOf(double length) const;
    double mapFromTick(int tick) const;

    bool m_isInverted;
    double m_minBase = 0, m_maxBase = 1;
};
