#pragma once

#include <qwt_plot_curve.h>

/// Height over distance as a filled area: green, brown above 500, ever lighter above 1400.
class CurveHeight : public QwtPlotCurve
{
public:
    explicit CurveHeight(const QString &title) : QwtPlotCurve(title) {}

    void drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                    const QRectF &canvasRect, int from, int to) const override;
};
