#pragma once

#include <QColor>
#include <array>
#include <qwt_scale_draw.h>

/// One axis for up to four scales. It is labelled in the unit and colour of the active one, an axis
/// value v reading v / divisor - offset; at its top stand the top values of all.
class SLTrainingScaleDraw : public QwtScaleDraw
{
public:
    void setActiveScale(int scale); ///< 1 to 4; 0 is none
    void setColor1(const QColor &color) { m_colors[0] = color; }
    void setColor2(const QColor &color) { m_colors[1] = color; }
    void setColor3(const QColor &color) { m_colors[2] = color; }
    void setColor4(const QColor &color) { m_colors[3] = color; }
    void setDivisor1(double divisor) { setDivisor(0, divisor); }
    void setDivisor2(double divisor) { setDivisor(1, divisor); }
    void setDivisor3(double divisor) { setDivisor(2, divisor); }
    void setDivisor4(double divisor) { setDivisor(3, divisor); }
    /// The fourth is shown when it is above 0.
    void setTopValues(double first, double second, double third, double fourth);
    void setOffsets(double first, double second, double third, double fourth);

    QwtText label(double value) const override;
    double extent(const QFont &font) const override;

protected:
    void drawLabel(QPainter *painter, double value) const override;

private:
    void setDivisor(int index, double divisor);
    bool hasActiveScale() const { return m_activeScale >= 1 && m_activeScale <= 4; }
    QStringList topTexts() const;

    std::array<QColor, 4> m_colors{Qt::black, Qt::black, Qt::black, Qt::black};
    std::array<double, 4> m_divisors{1, 1, 1, 1};
    std::array<double, 4> m_topValues{};
    std::array<double, 4> m_offsets{};
    int m_activeScale = 0;
};
