#pragma once

#include "geoobjects/model/Path.h"
#include "gps/GpsRecords.h"

// What the readers of exchange files share.

/// False for what a damaged file has in place of longitude and latitude.
inline bool isOnEarth(const P2D &geographic)
{
    return GpsPosition(geographic.x, geographic.y).isOnEarth();
}

/// With a point for decimals and blanks around it allowed; 0 for a text that is no finite number.
inline double numberOrZero(const QString &text)
{
    const double number = text.toDouble();
    return std::isfinite(number) ? number : 0;
}

/// With "?" for each character that Latin-1 does not have.
inline QString reducedToLatin1(const QString &text)
{
    return QString::fromLatin1(text.toLatin1());
}

/// Points that have nothing but their longitude and latitude.
inline void appendGeoPositions(Path &line, const std::vector<P2D> &positions)
{
    for (const P2D &position : positions) {
        PathPoint point;
        point.setGeoPosition(position);
        line.appendPoint(point, true);
    }
    line.refreshDrawables();
}
