#include "HalcyonGui/map/MapMeasuring.h"

#include "geoobjects/model/Path.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"
#include "views/Viewer2D.h"

#include <QtMath>

namespace {

P2D toMap(const Viewer2D &view, const QPoint &pixel)
{
    P2D map;
    view.screenToMap(pixel.x(), pixel.y(), map.x, map.y);
    return map;
}

} // namespace

void MapMeasuring::startDistance(const QString &position)
{
    m_start = m_view->getMousePosition();
    m_startPosition = position;
    m_view->setMeasureLineVisible(true);
    drawLine();
}

void MapMeasuring::drawLine()
{
    m_view->setMeasureLine(m_start, m_view->getMousePosition());
    m_view->redraw();
}

void MapMeasuring::endDistance()
{
    m_view->setMeasureLineVisible(false);
    m_view->redraw();
}

QString MapMeasuring::measureDistance(const QString &position) const
{
    const P2D from = toMap(*m_view, m_start), to = toMap(*m_view, m_view->getMousePosition());
    const auto start = g_heightMap->getInterpolatedHeight(from);
    const auto end = g_heightMap->getInterpolatedHeight(to);
    const auto heightDifference = start && end ? std::optional(*end - *start) : std::nullopt;
    return tr("Entfernung Luftlinie ") + m_startPosition + " -> " + position + " = "
           + describeLine(from, to, heightDifference);
}

QString MapMeasuring::describeLine(const P2D &from, const P2D &to,
                                   std::optional<double> heightDifference)
{
    const double metres = distance(from, to);
    const double angle = qRadiansToDegrees(std::atan2(to.x - from.x, to.y - from.y));
    const double azimuth = std::fmod(std::round(angle * 10) / 10 + 360, 360);

    const QString length = metres < 1000 ? QString::asprintf("%.0f m ", metres)
                                         : QString::asprintf("%.2f km ", metres / 1000);
    const QString direction = length + tr("Azimuth: ") + QString::asprintf("%.1f°", azimuth);
    if (!heightDifference)
        return direction + '.';
    return direction + ' ' + tr("Höhenunterschied:")
           + QString::asprintf(" %.1f m.", *heightDifference);
}

void MapMeasuring::addAreaPoint()
{
    m_view->appendPathPoint(toMap(*m_view, m_view->getMousePosition()));
}

void MapMeasuring::clearArea(bool isShown)
{
    m_view->setDrawPathMode(isShown);
    m_view->redraw();
}

QString MapMeasuring::measureArea() const
{
    return describeArea(m_view->getDrawPath()->getArea());
}

QString MapMeasuring::describeArea(double squareKilometres)
{
    return tr("Fläche:")
           + (squareKilometres < 0.05 ? QString::asprintf(" %.2f m²", squareKilometres * 1e6)
                                      : QString::asprintf(" %.2f km²", squareKilometres));
}
