/*
 * Turns a line into a strip of fixed width and paints it as a mask. The constructor stores the
 * corners of a rectangle for each segment with a length; mask paints these and adds discs at the
 * points, which round the ends and close the gaps at bends. Positions become pixels through
 * pixelOf, with north at the top.
 */
#include "pdaexport/export/Corridor.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

Corridor::Corridor(std::vector<P2D> points, int halfWidth)
    : m_points(std::move(points)), m_halfWidth(halfWidth)
{
    for (size_t i = 1; i < m_points.size(); ++i) {
        const P2D &from = m_points[i - 1], &to = m_points[i];
        const double length = distance(from, to);
        // Equal neighbours have no direction and would divide by zero; their disc covers them.
        if (!(length > 0))
            continue;
        // From (0, 0) to (100, 0) with a half width of 50 this is (0, 50).
        const V2D toLeft((from.y - to.y) * halfWidth / length,
                         (to.x - from.x) * halfWidth / length);
        m_left.insert(m_left.end(), {from + toLeft, to + toLeft});
        m_right.insert(m_right.end(), {from - toLeft, to - toLeft});
    }
}

BBox2D Corridor::lineBox(double margin) const
{
    BBox2D box;
    for (const P2D &point : m_points) {
        box.extend(point - V2D(margin, margin));
        box.extend(point + V2D(margin, margin));
    }
    return box;
}

QImage Corridor::mask(const BBox2D &area, const QSize &size) const
{
    QImage mask(size, QImage::Format_RGB32);
    mask.fill(Qt::black);
    QPainter painter(&mask);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::white);

    for (size_t i = 0; i < m_left.size(); i += 2) {
        QPolygon corners;
        for (const P2D &corner : {m_left[i], m_left[i + 1], m_right[i + 1], m_right[i]})
            corners << pixelOf(corner, area, size);
        if (corners.boundingRect().intersects(mask.rect()))
            painter.drawConvexPolygon(corners);
    }
    const V2D toCorner(-m_halfWidth, m_halfWidth);
    const QSize across(int(2 * m_halfWidth * size.width() / area.width()),
                       int(2 * m_halfWidth * size.height() / area.height()));
    QRect last;
    for (const P2D &point : m_points) {
        const QRect disc(pixelOf(point + toCorner, area, size), across);
        // The exchange runs first, so neighbouring points that fall on the same pixels are drawn
        // once.
        if (std::exchange(last, disc) != disc && disc.intersects(mask.rect()))
            painter.drawEllipse(disc);
    }
    return mask;
}

qint64 Corridor::countSet(const QImage &mask)
{
    // Lines of 32-bit pixels have no padding, so the picture can be read in one run.
    const auto *pixels = reinterpret_cast<const QRgb *>(mask.constBits());
    return std::count_if(pixels, pixels + qint64(mask.width()) * mask.height(), isSet);
}

QPoint pixelOf(const P2D &position, const BBox2D &area, const QSize &size)
{
    // Converting a number too large for an int is undefined, and far positions could give one.
    const auto cut = [](double pixels) { return int(std::clamp(pixels, -1e8, 1e8)); };
    return {cut((position.x - area.min.x) / area.width() * size.width()),
            cut((area.max.y - position.y) / area.height() * size.height())};
}
