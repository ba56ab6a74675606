/*
 * Labels an axis in the units of the active scale and puts the top values of the three or four
 * scales, each in its colour, where the highest label would be. label() converts the numbers,
 * extent() makes room for the top texts, and drawLabel() paints either those texts or a usual
 * label. Setters that alter what label() returns drop the cached labels, which would otherwise go
 * on showing old numbers.
 */
#include "training/plots/SLTrainingScaleDraw.h"

#include "training/plots/PlotSupport.h"

#include <QPainter>
#include <cmath>

void SLTrainingScaleDraw::setActiveScale(int scale)
{
    m_activeScale = scale;
    invalidateCache();
}

void SLTrainingScaleDraw::setDivisor(int index, double divisor)
{
    m_divisors[index] = divisor;
    invalidateCache();
}

void SLTrainingScaleDraw::setTopValues(double first, double second, double third, double fourth)
{
    m_topValues = {first, second, third, fourth};
}

void SLTrainingScaleDraw::setOffsets(double first, double second, double third, double fourth)
{
    m_offsets = {first, second, third, fourth};
    invalidateCache();
}

QwtText SLTrainingScaleDraw::label(double value) const
{
    // Goes from the axis value back to the scale's own: 300 with a divisor of 2 and an offset of
    // 50 reads 100.
    if (hasActiveScale())
        value = value / m_divisors[m_activeScale - 1] - m_offsets[m_activeScale - 1];
    // What is within 0.01 of a whole number is shown without a decimal, so 3.004 reads 3 and 2.5
    // stays 2.5.
    const bool hasFraction = std::abs(value - std::round(value)) > 0.01;
    return hasFraction ? QString::number(value, 'f', 1) : QString::number(std::lround(value));
}

QStringList SLTrainingScaleDraw::topTexts() const
{
    QStringList texts;
    // The fourth text appears only when its top value is positive.
    for (int i = 0; i < (m_topValues[3] > 0 ? 4 : 3); ++i)
        texts << QString::number(int(m_topValues[i]));
    return texts;
}

double SLTrainingScaleDraw::extent(const QFont &font) const
{
    // The axis must be wide enough for the top texts too, which the base class does not know of.
    double extent = QwtScaleDraw::extent(font);
    for (const QString &text : topTexts())
        extent = std::max(extent, QFontMetrics(font).horizontalAdvance(text) + spacing()
                                      + maxTickLength() + 2);
    return extent;
}

void SLTrainingScaleDraw::drawLabel(QPainter *painter, double value) const
{
    const QFontMetrics metrics = painter->fontMetrics();
    const int line = metrics.height() - metrics.descent();
    const QStringList texts = topTexts();
    const double topTick = scaleDiv().ticks(QwtScaleDiv::MajorTick).last();
    const QPointF corner = labelPosition(topTick) - QPointF(0, (metrics.height() + 1) / 2);
    // The lower edge of the stacked texts. A usual label that would reach above it is left out.
    const double belowTexts = corner.y() + texts.size() * line;

    // The pen comes with the style's colour of texts. A light one tells of a dark ground.
    const bool isOnDark = painter->pen().color().lightness() > 127;
    // On a dark ground the hue and saturation stay and the lightness becomes 190; on a light one
    // the colour is darkened where needed.
    const auto inkOf = [&](const QColor &color) {
        return isOnDark ? QColor::fromHsl(color.hslHue(), color.hslSaturation(), 190)
                        : textColorFor(color);
    };

    painter->save();
    if (value == topTick) {
        for (int i = 0; i < texts.size(); ++i) {
            painter->setPen(inkOf(m_colors[i]));
            // The texts end at the corner and grow to the left, so they are aligned on the right.
            painter->drawText(corner + QPoint(-metrics.horizontalAdvance(texts[i]), (i + 1) * line),
                              texts[i]);
        }
    } else if (labelPosition(value).y() - line / 2.0 >= belowTexts) {
        if (hasActiveScale())
            painter->setPen(inkOf(m_colors[m_activeScale - 1]));
        QwtScaleDraw::drawLabel(painter, value);
    }
    painter->restore();
}
