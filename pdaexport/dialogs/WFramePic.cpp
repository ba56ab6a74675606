/*
 * Keeps the picture, its area and the line, and scales them to the widget's present size whenever
 * it paints, so that resizing needs no new call of setPicture().
 */
#include "pdaexport/dialogs/WFramePic.h"

#include "pdaexport/export/Corridor.h"

#include <QPainter>

WFramePic::WFramePic(QWidget *parent) : QFrame(parent)
{
    setFrameStyle(Panel | Plain);
}

void WFramePic::setPicture(const QImage &picture, const BBox2D &area, const std::vector<P2D> &line)
{
    m_picture = picture;
    m_area = area;
    m_line = line;
    update();
}

void WFramePic::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    if (!m_picture.isNull()) {
        // A 400 by 200 picture in a 200 by 200 frame becomes 200 by 100. The line is mapped with
        // this size, not the widget's, to stay on the picture.
        const QImage fitted =
            m_picture.scaled(size(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
        painter.drawImage(0, 0, fitted);
        QPolygon line;
        for (const P2D &point : m_line) {
            const QPoint pixel = pixelOf(point, m_area, fitted.size());
            // Leaves out points that fall on the same pixel as the one before.
            if (line.isEmpty() || line.last() != pixel)
                line << pixel;
        }
        painter.setPen(QPen(Qt::red, 3));
        painter.drawPolyline(line);
    }
    drawFrame(&painter);
}
