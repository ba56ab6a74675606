/*
 * Adds scroll bars to a plot zoomer, placed in margins of the canvas beside the axes. Every
 * rescale and every change of a setting goes through updateScrollBars, which shows or hides each
 * bar, matches its slider to the zoomed rectangle and lays out bars and corner. In the other
 * direction a moved bar shifts the zoomed rectangle, which rescales the plot. That round trip ends
 * because ScrollBar sends no signal when it is set from here.
 */
#include "integration/profile/ScrollZoomer.h"

#include <QEvent>
#include <qwt_plot.h>
#include <qwt_plot_layout.h>
#include <qwt_scale_engine.h>

namespace {

// The two axes of a pair differ in the lowest bit only; the assertion stops the build should that
// cease to hold.
int oppositeAxis(int axis)
{
    static_assert((QwtPlot::yLeft ^ 1) == QwtPlot::yRight
                  && (QwtPlot::xBottom ^ 1) == QwtPlot::xTop);
    return axis ^ 1;
}

QwtInterval along(const QRectF &rect, Qt::Orientation orientation)
{
    // In plot coordinates top() is the smaller y, so the interval runs from minimum to maximum.
    return orientation == Qt::Horizontal ? QwtInterval(rect.left(), rect.right())
                                         : QwtInterval(rect.top(), rect.bottom());
}

} // namespace

ScrollZoomer::~ScrollZoomer()
{
    // All three are children of the canvas. Deleting them takes them off its list, so it won't
    // delete them a second time.
    delete m_cornerWidget;
    delete m_vertical.bar;
    delete m_horizontal.bar;
}

void ScrollZoomer::setHorizontalBarMode(Qt::ScrollBarPolicy mode)
{
    m_horizontal.mode = mode;
    updateScrollBars();
}

void ScrollZoomer::setVerticalBarMode(Qt::ScrollBarPolicy mode)
{
    m_vertical.mode = mode;
    updateScrollBars();
}

void ScrollZoomer::setHorizontalBarPosition(BarPosition position)
{
    m_horizontal.position = position;
    updateScrollBars();
}

void ScrollZoomer::setVerticalBarPosition(BarPosition position)
{
    m_vertical.position = position;
    updateScrollBars();
}

void ScrollZoomer::setCornerWidget(QWidget *widget)
{
    if (widget == m_cornerWidget)
        return;
    // The zoomer owns the corner widget, so the old one goes. After a null pointer
    // updateScrollBars makes a plain one as soon as both bars are shown.
    delete m_cornerWidget;
    m_cornerWidget = widget;
    if (widget)
        widget->setParent(canvas());
    updateScrollBars();
}

bool ScrollZoomer::eventFilter(QObject *watched, QEvent *event)
{
    // The bars follow the canvas even while the zoomer is disabled; only the zooming itself is
    // then switched off.
    if (watched == canvas() && event->type() == QEvent::Resize)
        layoutScrollBars(canvas()->contentsRect());
    return isEnabled() && QwtPlotZoomer::eventFilter(watched, event);
}

void ScrollZoomer::rescale()
{
    QwtPlotZoomer::rescale();
    updateScrollBars();
}

// The start of the slider is enough, since moveTo keeps the size of the rectangle.
void ScrollZoomer::scrollBarMoved(Qt::Orientation orientation, double min)
{
    moveTo(orientation == Qt::Horizontal ? QPointF(min, zoomRect().top())
                                         : QPointF(zoomRect().left(), min));
    emit zoomed(zoomRect());
}

ScrollBar &ScrollZoomer::scrollBar(ScrollData &data)
{
    if (!data.bar) {
        data.bar = new ScrollBar(data.orientation, canvas());
        data.bar->setCursor(Qt::ArrowCursor);
        connect(data.bar, &ScrollBar::valueChanged, this, &ScrollZoomer::scrollBarMoved);
    }
    return *data.bar;
}

int ScrollZoomer::axisOf(const ScrollData &data) const
{
    return data.orientation == Qt::Horizontal ? xAxis() : yAxis();
}

bool ScrollZoomer::needsScrollBar(const ScrollData &data) const
{
    if (data.mode != Qt::ScrollBarAsNeeded)
        return data.mode == Qt::ScrollBarAlwaysOn;
    // With a base of 0 to 100, a view of 20 to 60 needs a bar and a view of 0 to 100 does not.
    const QwtInterval base = along(zoomBase(), data.orientation);
    const QwtInterval visible = along(zoomRect(), data.orientation);
    return base.minValue() < visible.minValue() || base.maxValue() > visible.maxValue();
}

// Gives the bar its room: the margin shrinks at the old axis and grows at the new one by the bar's
// thickness. -1 stands for no axis and hides the bar. The early return spares a layout and a
// replot at each rescale that changes nothing here.
void ScrollZoomer::setMarginAxis(ScrollData &data, int axis)
{
    if (axis == data.marginAxis)
        return;
    QwtPlotLayout &layout = *plot()->plotLayout();
    const int extent = scrollBar(data).extent();
    if (data.marginAxis >= 0)
        layout.setCanvasMargin(layout.canvasMargin(data.marginAxis) - extent, data.marginAxis);
    if (axis >= 0)
        layout.setCanvasMargin(layout.canvasMargin(axis) + extent, axis);
    data.marginAxis = axis;
    data.bar->setVisible(axis >= 0);
    plot()->updateLayout();
    plot()->replot();
}

void ScrollZoomer::updateScrollBar(ScrollData &data)
{
    if (!needsScrollBar(data)) {
        setMarginAxis(data, -1);
        return;
    }
    const int axis = axisOf(data);
    const bool isAxisInverted =
        plot()->axisScaleEngine(axis)->testAttribute(QwtScaleEngine::Inverted);
    const QwtInterval base = along(zoomBase(), data.orientation);
    const QwtInterval visible = along(zoomRect(), data.orientation);

    ScrollBar &bar = scrollBar(data);
    bar.setPalette(plot()->palette());
    // A vertical scroll bar counts from the top but a normal y axis from the bottom, so a vertical
    // bar is inverted when its axis is not, and a horizontal one when its axis is.
    bar.setInverted(isAxisInverted == (data.orientation == Qt::Horizontal));
    // The base goes first, because moveSlider measures the slider against it.
    bar.setBase(base.minValue(), base.maxValue());
    bar.moveSlider(visible.minValue(), visible.maxValue());
    setMarginAxis(data, data.position == OppositeToScale ? oppositeAxis(axis) : axis);
}

void ScrollZoomer::updateScrollBars()
{
    updateScrollBar(m_horizontal);
    updateScrollBar(m_vertical);

    const bool hasCorner = m_horizontal.isShown() && m_vertical.isShown();
    if (hasCorner && !m_cornerWidget) {
        m_cornerWidget = new QWidget(canvas());
        m_cornerWidget->setAutoFillBackground(true);
        m_cornerWidget->setPalette(plot()->palette());
    }
    if (m_cornerWidget)
        m_cornerWidget->setVisible(hasCorner);
    layoutScrollBars(canvas()->contentsRect());
}

void ScrollZoomer::layoutScrollBars(const QRect &rect)
{
    const int height = m_horizontal.isShown() ? m_horizontal.bar->extent() : 0;
    const int width = m_vertical.isShown() ? m_vertical.bar->extent() : 0;
    const bool isAtTop = m_horizontal.marginAxis == QwtPlot::xTop;
    const bool isAtLeft = m_vertical.marginAxis == QwtPlot::yLeft;
    // right() and bottom() are the last pixel inside. With 400 by 300 pixels from 0 and bars of
    // 16, the corner starts at 383 and 284, and the horizontal bar gives up 17 pixels to cover 0
    // to 382.
    const QRect corner(isAtLeft ? rect.left() : rect.right() - width,
                       isAtTop ? rect.top() : rect.bottom() - height + 1, width, height);

    if (m_horizontal.isShown()) {
        m_horizontal.bar->setGeometry(rect.left() + (isAtLeft ? width : 0), corner.top(),
                                      rect.width() - (width > 0 ? width + 1 : 0), height);
    }
    if (m_vertical.isShown()) {
        m_vertical.bar->setGeometry(corner.left(), rect.top() + (isAtTop ? height : 0), width,
                                    rect.height() - height);
    }
    if (m_cornerWidget)
        m_cornerWidget->setGeometry(corner);
}
