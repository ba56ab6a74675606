#pragma once

#include "geoobjects/model/PathPoint.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"

/// The point's own height in metres, else that of the ground below it; 0 outside the map. None when
/// the map can't tell now.
inline std::optional<double> heightOf(const PathPoint &point)
{
    return point.hasHeight() ? point.getHeight()
                             : g_heightMap->getInterpolatedHeight(point.getPosition());
}
