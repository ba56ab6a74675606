/*
 * Paints a value as a horizontal line or as filled bands, worked out directly in pixels. The
 * samples are read only for a band per slot, and there only their y counts: the position comes
 * from the index.
 */
#include "training/plots/WideCurve.h"

#include "training/plots/PlotSupport.h"

#include <QPainter>

void WideCurve::drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                           const QRectF &canvasRect, int, int) const
{
    const int edge = int(canvasRect.right());
    // Half the band in pixels, measured from 0 upwards: at 2 pixels per unit a half height of 5
    // gives 10, a band of 20.
    const int half = pixelOf(yMap, 0) - pixelOf(yMap, m_halfHeight);
    const auto fillBand = [&](int left, int right, double value) {
        painter->fillRect(left, pixelOf(yMap, value) - half, right - left, 2 * half, m_color);
    };

    if (m_style == Line) {
        painter->setPen(m_color);
        painter->drawLine(0, pixelOf(yMap, m_value), edge, pixelOf(yMap, m_value));
    } else if (m_style == Band) {
        fillBand(0, edge, m_value);
    } else if (m_style == BandPerPoint) {
        // With a slot width of 60, sample 1 covers 60 to 120. Neighbours compute their common
        // border alike, so they meet without a gap.
        for (int i = 0; i < int(dataSize()); ++i)
            fillBand(pixelOf(xMap, i * m_slotWidth), pixelOf(xMap, (i + 1) * m_slotWidth),
                     sample(i).y());
    }
}
