#pragma once

#include "sample/landscape/Landscape.h"

#include <QColor>
#include <QPen>
#include <QPolygonF>
#include <QRectF>

/// What a picture shows: its north-west corner and its scale.
struct MapFrame
{
    P2D northWest;
    double metresPerPixel;
    int width, height; ///< pixels

    QPointF pixel(const P2D &p) const
    {
        return {(p.x - northWest.x) / metresPerPixel, (northWest.y - p.y) / metresPerPixel};
    }
    QRectF pixels() const { return QRectF(0, 0, width, height); }
};

/// How the topographic map is drawn at one of its scales. Widths and letters in pixels, 0 for what
/// it leaves out.
struct MapStyle
{
    double metresPerPixel;
    double contours;     ///< metres from line to line; every fifth one is stronger
    double roadWidth[6]; ///< by Road::Kind
    double railwayWidth;
    double brookWidth; ///< at least
    bool hasBuildings, hasTrees;
    double town, village, hamlet; ///< height of the letters
    double water, land, number;

    static const MapStyle &forScale(double metresPerPixel);
};

/// For lines that bend and join.
inline QPen pen(QRgb colour, double width)
{
    return QPen(QColor(colour), width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin);
}

/// The corners of a building as seen from above.
QPolygonF outline(const Building &building, const MapFrame &frame);

namespace MapColour {

constexpr QRgb paper = 0xfffdfcf8, meadow = 0xffedf3da, wood = 0xffcde2ba, woodEdge = 0xff9dbf8a,
               builtUp = 0xfff5e3d3, water = 0xffbfe0f3, shore = 0xff4a93c4, contour = 0xffba8650,
               shadow = 0xff5d5f78, light = 0xfffffdf0;
constexpr QRgb casing = 0xff7b7068, track = 0xff85796c, railway = 0xff3c3a3a;
constexpr QRgb roads[] = {0xfff6b45e, 0xfffbdc78, 0xfffdf0b4, 0xffffffff};
constexpr QRgb house = 0xff8d837d, hall = 0xffa39c99, church = 0xff2e2a2a;

} // namespace MapColour
