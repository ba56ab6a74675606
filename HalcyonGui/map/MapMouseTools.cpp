#include "HalcyonGui/map/MapMouseTools.h"

#include "views/Viewer2D.h"

#include <QRect>

namespace {

constexpr int clickTolerance = 3; ///< pixels

int navigationModeOf(MapMouseTools::ToolMode mode)
{
    switch (mode) {
    case MapMouseTools::ToolMove:
        return Viewer2D::NavigatePan;
    case MapMouseTools::ToolDistance:
        return Viewer2D::MeasureDistance;
    case MapMouseTools::ToolArea:
        return Viewer2D::MeasureArea;
    default:
        return Viewer2D::NavigateNone;
    }
}

QRect rectBetween(const QPoint &a, const QPoint &b)
{
    return {QPoint(std::min(a.x(), b.x()), std::min(a.y(), b.y())),
            QPoint(std::max(a.x(), b.x()), std::max(a.y(), b.y()))};
}

} // namespace

void MapMouseTools::setMode(ToolMode mode)
{
    if (mode == m_mode)
        return;
    endDrag();
    m_result.clear();
    m_mode = mode;
    m_measuring.clearArea(mode == ToolArea);
    m_view->setNavigationMode(navigationModeOf(mode));
}

void MapMouseTools::handle(Event event, const QString &position)
{
    if (m_view->getMousePosition() != m_release)
        m_result.clear();
    if (event == Press || event == SecondPress)
        press(position);
    else if (event == Motion && m_isDragging)
        drag();
    else if (event == Release && m_isDragging)
        release(position);
}

bool MapMouseTools::isClick(const QPoint &press, const QPoint &pointer)
{
    const QPoint way = pointer - press;
    return std::max(std::abs(way.x()), std::abs(way.y())) < clickTolerance;
}

void MapMouseTools::press(const QString &position)
{
    m_press = m_view->getMousePosition();
    if (m_mode == ToolArea)
        m_measuring.addAreaPoint();
    else if (m_mode == ToolDistance)
        m_measuring.startDistance(position);

    const bool isZoom = m_mode == ToolZoomIn || m_mode == ToolZoomOut;
    m_isDragging = m_mode == ToolDistance || (isZoom && !m_view->getPressModifiers());
}

void MapMouseTools::drag()
{
    m_view->setCursor(Qt::PointingHandCursor);
    if (m_mode == ToolDistance) {
        m_measuring.drawLine();
        return;
    }
    m_view->setRubberBand(rectBetween(m_press, m_view->getMousePosition()));
    m_view->setRubberBandVisible(true);
    m_view->redraw();
}

void MapMouseTools::release(const QString &position)
{
    if (m_mode == ToolDistance) {
        m_result = m_measuring.measureDistance(position);
        m_release = m_view->getMousePosition();
    } else {
        zoom();
    }
    endDrag();
}

/// A click shows a quarter of the width around it, or twice the width; a rectangle fills the view,
/// or takes the place of what was seen.
void MapMouseTools::zoom()
{
    const QRect band = rectBetween(m_press, m_view->getMousePosition());
    P2D lower, upper;
    m_view->screenToMap(band.left(), band.bottom(), lower.x, lower.y);
    m_view->screenToMap(band.right(), band.top(), upper.x, upper.y);

    if (isClick(m_press, m_view->getMousePosition())) {
        const BBox2D area = m_view->getClippingArea();
        const V2D half = V2D(area.width(), area.height()) * (m_mode == ToolZoomIn ? 0.125 : 1.0);
        m_view->zoomToArea(V2D(lower - half), V2D(lower + half));
    } else if (m_mode == ToolZoomIn) {
        m_view->zoomToArea(V2D(lower), V2D(upper));
    } else {
        m_view->zoomOutToRect(band);
    }
    m_view->emitClippingArea();
}

void MapMouseTools::endDrag()
{
    if (!m_isDragging)
        return;
    m_isDragging = false;
    m_measuring.endDistance();
    m_view->setRubberBandVisible(false);
    m_view->unsetCursor();
    m_view->redraw();
}

void MapMouseTools::clearArea()
{
    m_measuring.clearArea(m_mode == ToolArea);
}

QString MapMouseTools::getReadOut(const QString &position) const
{
    if (m_mode == ToolArea)
        return m_measuring.measureArea();
    if (m_mode == ToolDistance && m_isDragging)
        return m_measuring.measureDistance(position);
    return m_result.isEmpty() ? position : m_result;
}
