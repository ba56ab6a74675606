/*
 * Shows the whole course and moves a window of windowMinutes along it. Calls of showPoint and
 * mouse moves both end in moveWindow, which stores the start, tells the listeners and then
 * replots.
 */
#include "training/plots/OverviewPlotEventFilter.h"

#include "training/plots/BarCurve.h"
#include "training/plots/PlotSupport.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <qwt_plot.h>

void OverviewPlotEventFilter::showPoint(int index)
{
    // A minute behind the window becomes its last one, a minute before it becomes its first, and
    // one inside leaves the start alone. A negative index is dropped by the test below.
    const int start = std::clamp(m_windowStart, index - (windowMinutes - 1), index);
    if (index >= 0 && start != m_windowStart)
        moveWindow(start);
}

void OverviewPlotEventFilter::moveWindow(int start)
{
    m_windowStart = start;
    emit selectionChanged(start);
    plot().replot();
}

void OverviewPlotEventFilter::rescale()
{
    showAllMinutes(plot(), minuteCount());
    scaleValueAxis();
}

void OverviewPlotEventFilter::dataUpdated()
{
    rescale();
    plot().replot();
}

void OverviewPlotEventFilter::paintOverlay(QPainter &painter)
{
    if (!m_curves[0])
        return;
    const double start = m_curves[0]->slotWidth() * m_windowStart;
    painter.setPen(QPen(Qt::red, 3));
    painter.drawLine(toPixel({start, 0}),
                     toPixel({start + 60 * std::min(minuteCount(), windowMinutes), 0}));
}

void OverviewPlotEventFilter::mousePressed(const QMouseEvent &event)
{
    if (event.button() != Qt::LeftButton || !m_curves[0])
        return;
    m_isDragging = true;
    // The distance from the window's start to the pointer, so that the window does not jump when
    // grabbed.
    m_grabOffset = toValues(event.pos()).x() - m_windowStart * m_curves[0]->slotWidth();
}

void OverviewPlotEventFilter::mouseMoved(const QMouseEvent &event)
{
    // When the whole course fits into the window this is not positive, and the start goes to 0
    // even without a drag.
    const int lastStart = minuteCount() - windowMinutes;
    if (lastStart <= 0)
        moveWindow(0);
    else if (m_isDragging)
        moveWindow(std::clamp(int((toValues(event.pos()).x() - m_grabOffset) / 60), 0, lastStart));
}

void OverviewPlotEventFilter::mouseReleased(const QMouseEvent &event)
{
    if (event.button() == Qt::LeftButton)
        m_isDragging = false;
}
