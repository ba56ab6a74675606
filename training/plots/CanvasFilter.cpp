/*
 * Sits as event filter on a plot's canvas and turns its paint and mouse events into virtual calls
 * for subclasses. Mouse events return false and so still reach the canvas.
 */
#include "training/plots/CanvasFilter.h"

#include "training/plots/PlotSupport.h"

#include <QMouseEvent>
#include <QPainter>
#include <qwt_plot.h>

CanvasFilter::CanvasFilter(QwtPlot *plot) : QObject(plot), m_plot(plot)
{
    plot->canvas()->installEventFilter(this);
}

bool CanvasFilter::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Paint: {
        // The canvas has to paint itself first, or it would cover the overlay. Calling event()
        // directly does not pass through this filter again, and returning true prevents a second
        // painting.
        watched->event(event);
        QPainter painter(static_cast<QWidget *>(watched));
        paintOverlay(painter);
        return true;
    }
    case QEvent::MouseButtonPress:
    // Qt sends this in place of the second press of a double click, so it counts as a press.
    case QEvent::MouseButtonDblClick:
        mousePressed(*static_cast<QMouseEvent *>(event));
        return false;
    case QEvent::MouseMove:
        mouseMoved(*static_cast<QMouseEvent *>(event));
        return false;
    case QEvent::MouseButtonRelease:
        mouseReleased(*static_cast<QMouseEvent *>(event));
        return false;
    default:
        return false;
    }
}

void CanvasFilter::trackMouse()
{
    m_plot->setMouseTracking(true);
    m_plot->canvas()->setMouseTracking(true);
    m_plot->canvas()->setCursor(Qt::PointingHandCursor);
}

QPoint CanvasFilter::toPixel(const QPointF &values) const
{
    return {pixelOf(m_plot->canvasMap(QwtPlot::xBottom), values.x()),
            pixelOf(m_plot->canvasMap(QwtPlot::yLeft), values.y())};
}

QPointF CanvasFilter::toValues(const QPoint &pixel) const
{
    return {m_plot->invTransform(QwtPlot::xBottom, pixel.x()),
            m_plot->invTransform(QwtPlot::yLeft, pixel.y())};
}
