/*
 * Stores samples in a deque that only grows at its end and paints the stretch in view. append()
 * adds to the Series that the base class also holds, so a new point needs no further hand-over.
 * drawSeries() finds the visible samples by binary search, which is why x must never fall, and
 * reduces them to a few points per pixel column before drawing.
 */
#include "training/plots/TimeCurve.h"

#include "training/plots/PlotSupport.h"

#include <QPainter>
#include <algorithm>
#include <deque>

struct TimeCurve::Series : QwtSeriesData<QPointF>
{
    std::deque<QPointF> points;

    size_t size() const override { return points.size(); }
    QPointF sample(size_t i) const override { return points[i]; }
    QRectF boundingRect() const override { return {1, 1, -2, -2}; } // Qwt's "none"
};

TimeCurve::TimeCurve(const QPen &pen, const QString &title)
    : QwtPlotCurve(title), m_series(new Series)
{
    setPen(pen);
    setItemAttribute(AutoScale, false);
    // The base deletes its samples when it is given others, so a later setData() with a new object
    // would leave m_series dangling.
    setData(m_series);
}

void TimeCurve::clear()
{
    m_series->points.clear();
}

void TimeCurve::append(const QPointF &point)
{
    m_series->points.push_back(point);
}

void TimeCurve::drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                           const QRectF &canvasRect, int, int) const
{
    const std::deque<QPointF> &points = m_series->points;
    const auto firstFrom = [&](auto from, double pixel) {
        return std::lower_bound(from, points.end(), xMap.invTransform(pixel),
                                [](const QPointF &point, double x) { return point.x() < x; });
    };
    const auto isLower = [](const QPointF &a, const QPointF &b) { return a.y() < b.y(); };

    auto next = firstFrom(points.begin(), canvasRect.left());
    // One sample to the left of the view is kept, so that the line enters from the edge. Likewise
    // the loop ends only after a stroke beyond the right edge.
    if (next != points.begin())
        --next;

    // All samples of one column of pixels make one stroke.
    QPolygon line;
    while (next != points.end() && (line.isEmpty() || line.last().x() <= canvasRect.right())) {
        const int x = pixelOf(xMap, next->x());
        // The search starts at next + 1, so each pass takes at least one sample and the loop can't
        // stall. For x = 100 the column ends before the first sample at or beyond pixel 100.5.
        const auto end = firstFrom(next + 1, x + 0.5);
        const auto [low, high] = std::minmax_element(next, end, isLower);
        // First and last join the stroke to its neighbours, low and high keep the peaks: values 5,
        // 9, 3, 2, 6 become 5, 2, 9, 6.
        for (const auto &point : {next, low, high, end - 1}) {
            const QPoint pixel(x, pixelOf(yMap, point->y()));
            if (line.isEmpty() || line.last() != pixel)
                line << pixel;
        }
        next = end;
    }

    // Thin lines side by side are drawn many times faster than a wide one.
    painter->setPen(QPen(pen().color(), 0));
    painter->drawPolyline(line);
    // A width of 3 adds copies shifted by 1 and 2 pixels to the right and downwards, five lines in
    // all. Widths 0 and 1 add none.
    for (int offset = 1; offset < pen().width(); ++offset) {
        painter->drawPolyline(line.translated(offset, 0));
        painter->drawPolyline(line.translated(0, offset));
    }
}
