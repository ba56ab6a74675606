#pragma once

#include <qwt_plot_curve.h>

/// A curve that grows at its right end for hours. Appending costs the same however long it is, and
/// drawing only as much as is in view. It takes no part in automatic scaling.
class TimeCurve : public QwtPlotCurve
{
public:
    explicit TimeCurve(const QPen &pen, const QString &title = {});

    void clear();
    void append(const QPointF &point); ///< x must not fall

    void drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                    const QRectF &canvasRect, int from, int to) const override;

private:
    struct Series;

    Series *m_series; ///< owned by the base
};
