#pragma once

#include "base/algebra/Vector.h"

#include <functional>

/// The point of the 3D scene at an absolute grid position: x and y less the map's origin, z the
/// height of the terrain there as it is drawn. (0, 0, 0) while there is no 3D view.
P3D getTerrainPoint(double x, double y);
inline P3D getTerrainPoint(const P2D &grid)
{
    return getTerrainPoint(grid.x, grid.y);
}

/// The 3D view answers the question from here on; an empty function when it goes.
void setTerrainPointHook(std::function<P3D(double x, double y)> hook);
