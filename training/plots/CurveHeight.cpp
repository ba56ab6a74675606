/*
 * Paints a height profile by filling each segment between neighbouring samples and then drawing
 * one outline round the whole. drawSeries walks the samples, passes over segments beside the
 * canvas and hands the others to fillSegment, which lays polygons over one another from the lowest
 * level to the highest. That order matters, since a higher tint has to cover the one below it. The
 * outline is gathered during the walk and drawn last, so that no fill hides it.
 */
#include "training/plots/CurveHeight.h"

#include "training/plots/PlotSupport.h"

#include <QPainter>
#include <algorithm>

namespace {

struct Pixels
{
    const QwtScaleMap &xMap, &yMap;

    QPoint operator()(const QPointF &p) const
    {
        return {pixelOf(xMap, p.x()) + 1, pixelOf(yMap, p.y()) + 1};
    }
};

/// Fills what lies between the line from \a a to \a b and \a level.
void fillDownTo(QPainter &painter, const Pixels &pixels, QPointF a, QPointF b, double level,
                const QColor &color)
{
    const QPoint corners[] = {pixels({a.x(), level}), pixels(a), pixels(b), pixels({b.x(), level})};
    painter.setBrush(color);
    painter.drawPolygon(corners, 4);
}

/// The same for the part of the line that lies above \a level.
void fillAbove(QPainter &painter, const Pixels &pixels, QPointF a, QPointF b, double level,
               const QColor &color)
{
    // The lower end slides along the line to where that crosses the level: from (0, 400) to (100,
    // 600) with level 500, a becomes (50, 500). The higher end must lie above the level, which
    // both calls in fillSegment ensure; otherwise a flat line would divide by zero.
    if (std::min(a.y(), b.y()) < level)
        (a.y() < b.y() ? a : b) = a + (b - a) * ((level - a.y()) / (b.y() - a.y()));
    fillDownTo(painter, pixels, a, b, level, color);
}

void fillSegment(QPainter &painter, const Pixels &pixels, const QPointF &a, const QPointF &b)
{
    const QColor brown(108, 40, 43);
    const int highestTint = 9000;
    const double top = std::max(a.y(), b.y());

    fillDownTo(painter, pixels, a, b, 0, Qt::green);
    if (top <= 500 || b.x() - a.x() <= 0.001)
        return;
    fillAbove(painter, pixels, a, b, 500, brown);
    // At 1400 the factor is 100, which leaves the brown as it is, and at 1450 it is 150. A top of
    // 1500 gets just these two layers.
    for (int level = 1400; level < top && level < highestTint; level += 50)
        fillAbove(painter, pixels, a, b, level, brown.lighter(level - 1300));
}

} // namespace

void CurveHeight::drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                             const QRectF &canvasRect, int, int) const
{
    const int count = int(dataSize());
    if (count == 0)
        return;
    const Pixels pixels{xMap, yMap};
    const double left = xMap.invTransform(canvasRect.left() - 2);
    const double right = xMap.invTransform(canvasRect.right() + 2);

    QVector<QLine> outline{{pixels({0, 0}), pixels(sample(0))}};
    painter->setPen(Qt::NoPen);
    for (int i = 1; i < count; ++i) {
        const QPointF a = sample(i - 1), b = sample(i);
        if (std::max(a.x(), b.x()) < left || std::min(a.x(), b.x()) > right)
            continue;
        outline << QLine(pixels(a), pixels(b));
        // A vertical step has no area, so it adds to the outline alone.
        if (a.x() < b.x())
            fillSegment(*painter, pixels, a, b);
    }
    const QPoint foot = pixels({sample(count - 1).x(), 0});
    outline << QLine(pixels(sample(count - 1)), foot) << QLine(foot, pixels({0, 0}));
    painter->setPen(QPen(Qt::black, 0));
    painter->drawLines(outline);
}
