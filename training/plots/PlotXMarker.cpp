/*
 * Draws the stretch as a filled strip on the zero line with an upright line at each end and the
 * text above.
 */
#include "training/plots/PlotXMarker.h"

#include "training/plots/PlotSupport.h"

#include <QPainter>

void PlotXMarker::drawSeries(QPainter *painter, const QwtScaleMap &xMap, const QwtScaleMap &yMap,
                             const QRectF &, int, int) const
{
    // The ends come from the setters, not from samples. Heights are in pixels, so zooming does not
    // alter them.
    const int left = pixelOf(xMap, m_start), right = pixelOf(xMap, m_end);
    const int base = pixelOf(yMap, 0);
    painter->setPen(m_color);
    painter->drawLine(left, base, left, base - 20);
    painter->drawLine(right, base, right, base - 20);
    painter->fillRect(left + 1, base - 10, right - left, 10, m_color);
    painter->drawText(left + 2, base - painter->fontMetrics().height(), m_text);
}
