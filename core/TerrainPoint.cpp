/*
 * Forwards each height question to one replaceable function, or answers with the default point.
 */
#include "core/TerrainPoint.h"

static std::function<P3D(double x, double y)> terrainPointHook;

P3D getTerrainPoint(double x, double y)
{
    return terrainPointHook ? terrainPointHook(x, y) : P3D();
}

void setTerrainPointHook(std::function<P3D(double x, double y)> hook)
{
    terrainPointHook = std::move(hook);
}
