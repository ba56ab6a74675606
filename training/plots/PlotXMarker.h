/*
 * Holds the ends, text and colour of a marked stretch and draws them as a curve item, which lets
 * it be attached to a plot like other curves. The setters only store, so a change shows with the
 * next replot.
 */
#pragma once

#include <qwt_plot_curve.h>

/// Marks a stretch of the x axis with a strip and a short text.
class PlotXMarker : public QwtPlotCurve
{
public:
    explicit PlotXMarker(const QString &title) : QwtPlotCurve(title) {}

    void setText(const QString &text) { m_text = text; }
    const QString &text() const { return m_text; }
    void setStart(int x) { m_start = x; }
    int start() const { return m_start; }
    void setEnd(int x) { m_end = x; }
    int end() const { return m_end; }
    void setColor(const QColor &color) { m_color = color; }
    const QColor &color() const { return m_color; }

    void drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                    const QRectF &canvasRect, int from, int to) const override;

private:
    QString m_text = "CD";
    // In units of the x axis, not pixels; drawSeries maps them.
    int m_start = 0, m_end = 0;
    QColor m_color = Qt::blue;
};
