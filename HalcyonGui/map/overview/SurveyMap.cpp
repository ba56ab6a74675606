/*
 * Shows an overview picture with the area of the 2D map as a red frame and the 3D camera as a dot
 * with its field of view, and moves the 2D map when the mouse is pressed or dragged. Mouse pixels
 * become grid coordinates through the current record and go to the 2D view, whose clipping area
 * comes back as the new frame. g_view2D must exist before construction, g_display3D before
 * setData.
 */
#include "HalcyonGui/map/overview/SurveyMap.h"

#include "HalcyonGui/map/MapJump.h"
#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QMouseEvent>
#include <QPainter>
#include <QtMath>

SurveyMap::SurveyMap(QWidget *parent) : QLabel(parent)
{
    setAlignment(Qt::AlignLeft | Qt::AlignTop); // pixels of widget and picture are the same
    connect(this, &SurveyMap::sigFlyToCoordiantes, g_view2D, &Viewer2D::slotCameraPosition);
    connect(g_view2D, &Viewer2D::sigClippingArea, this, &SurveyMap::slotClippingArea);
}

void SurveyMap::setData(const SurveyMapData &record)
{
    m_record = record;
    m_camera = *g_display3D->getCamera();
    // Fetched here because slotClippingArea drops changes while the record is invalid.
    m_clipArea = g_view2D->getClippingArea();
    update();
}

void SurveyMap::slotClippingArea(BBox2D area)
{
    // flyTo calls this directly besides the signal; the comparison saves a second repaint.
    if (!m_record.isValid() || (area.min == m_clipArea.min && area.max == m_clipArea.max))
        return;
    m_clipArea = area;
    update();
}

void SurveyMap::slotCameraChanged(Camera camera)
{
    m_camera = camera;
    update();
}

void SurveyMap::mousePressEvent(QMouseEvent *event)
{
    if (!m_record.isValid())
        return;
    // Set only with a valid record, so mouseMoveEvent needs no check of its own.
    m_isPressed = true;
    openMaps(View2D);
    g_view2D->setTileDrawOption(true);
    flyTo(event->pos());
}

void SurveyMap::mouseMoveEvent(QMouseEvent *event)
{
    if (m_isPressed)
        flyTo(event->pos());
}

void SurveyMap::mouseReleaseEvent(QMouseEvent *)
{
    m_isPressed = false;
}

void SurveyMap::flyTo(const QPoint &pixel)
{
    const P2D grid = m_record.toGrid(pixel);
    emit sigFlyToCoordiantes(int(grid.x), int(grid.y));
    slotClippingArea(g_view2D->getClippingArea());
}

void SurveyMap::paintEvent(QPaintEvent *event)
{
    QLabel::paintEvent(event);
    if (!m_record.isValid())
        return;
    QPainter painter(this);
    drawClippingArea(painter);
    drawCamera(painter);
}

void SurveyMap::drawClippingArea(QPainter &painter) const
{
    const QRectF area =
        QRectF(m_record.toPixel(m_clipArea.min), m_record.toPixel(m_clipArea.max)).normalized();
    painter.setPen(QPen(Qt::red, 2, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
    painter.drawRect(int(area.x() - 1), int(area.y() - 1), int(area.width() + 2),
                     int(area.height() + 2));
}

/// A dot, and a wedge at each edge of what the camera sees.
void SurveyMap::drawCamera(QPainter &painter) const
{
    constexpr int radius = 48, wedge = 6, sixteenths = 16;
    const CoordManager &coordinates = *CoordManager::instance();
    const V3D eye = m_camera.getEye(), direction = m_camera.getCenter() - eye;
    const QPointF pixel =
        m_record.toPixel(coordinates.geographicToGrid(coordinates.mapToGeographic(eye.x, eye.y)));
    const int x = int(pixel.x()), y = int(pixel.y());

    // Counter-clockwise from east, as pies are drawn.
    const float azimuth = float(qRadiansToDegrees(std::atan2(direction.x, direction.y)));
    const float view = m_camera.getFovX();
    // Looking east with a view of 60 degrees, the azimuth is 90 and start is -30. The wedges then
    // cover -30 to -24 and 24 to 30.
    const int start = int(90 - (azimuth < 0 ? azimuth + 360 : azimuth) - view / 2);

    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::black);
    painter.setBrush(Qt::black);
    painter.drawEllipse(x - 3, y - 3, 7, 7);
    painter.setBrush(QColor(254, 96, 2));
    const QRect square(x - radius, y - radius, 2 * radius, 2 * radius);
    // Qt counts pie angles in sixteenths of a degree: -30 becomes -480, and the span of 6 becomes
    // 96.
    for (const int angle : {start, int(start + view - wedge)})
        painter.drawPie(square, angle * sixteenths, wedge * sixteenths);
}
