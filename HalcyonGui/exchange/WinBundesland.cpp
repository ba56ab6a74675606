/*
 * Passes conversions to a SignGrid built from the chosen region and the tile last given to
 * setPart(), which therefore has to be called first.
 */
#include "HalcyonGui/exchange/WinBundesland.h"

void WinBundesland::setPart(int x, int y)
{
    m_partX = x;
    m_partY = y;
}

bool WinBundesland::Sign2Geo(double x, double y, double &l, double &b) const
{
    const auto position = getGrid().toGeographic({x, y});
    if (!position)
        return false;
    l = position->x;
    b = position->y;
    return true;
}

bool WinBundesland::Geo2Sign(double l, double b, double &x, double &y) const
{
    // Unlike the other way, this one has no zone check.
    const P2D inTile = getGrid().toTile({l, b});
    x = inTile.x;
    y = inTile.y;
    return true;
}
