#pragma once

#include <qwt_plot_curve.h>

/// A line or a band across the whole plot, or a band for each slot of the x axis.
class WideCurve : public QwtPlotCurve
{
public:
    enum Style { Line, Band, BandPerPoint };

    explicit WideCurve(const QString &title) : QwtPlotCurve(title) {}

    void setStyle(int style) { m_style = style; }
    void setValue(double value) { m_value = value; } ///< a band per point has the samples' y
    void setHalfHeight(double height) { m_halfHeight = height; }
    void setSlotWidth(double width) { m_slotWidth = width; }
    void setColor(const QColor &color) { m_color = color; }

    void drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                    const QRectF &canvasRect, int from, int to) const override;

private:
    int m_style = BandPerPoint;
    double m_value = 0, m_halfHeight = 0, m_slotWidth = 0;
    QColor m_color;
};
