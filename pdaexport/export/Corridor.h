#pragma once

#include "base/shapes/BBox2D.h"

#include <QImage>
#include <vector>

/// All that lies within some metres of a line: a rectangle along each segment and a disc around
/// each point.
class Corridor
{
public:
    Corridor(std::vector<P2D> points, int halfWidth);

    const std::vector<P2D> &points() const { return m_points; }
    BBox2D box() const { return lineBox(m_halfWidth); }
    BBox2D lineBox(double margin) const; ///< of the points, grown on all sides

    /// A picture of \a area, 32 bits a pixel: white within the corridor, else black.
    QImage mask(const BBox2D &area, const QSize &size) const;
    static bool isSet(QRgb maskPixel) { return maskPixel & 1; }
    static qint64 countSet(const QImage &mask);

private:
    std::vector<P2D> m_points;
    int m_halfWidth;
    std::vector<P2D> m_left, m_right; ///< two points each for every segment that has a length
};

/// Where a position lies in a picture of \a area.
QPoint pixelOf(const P2D &position, const BBox2D &area, const QSize &size);
