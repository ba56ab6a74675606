#include "HalcyonGui/exchange/SignGrid.h"

#include "base/geodesy/GeoDatumConverter.h"
#include "geoobjects/exchange/ImportedValues.h"

#include <array>

namespace {

struct Region
{
    int centralMeridian;
    double tileSize, originEasting, originNorthing; ///< metres
};

constexpr std::array<Region, 15> regions{{
    {9, 5000, 3380000, 5519999},  // Baden-Württemberg
    {12, 6400, 4269500, 5609250}, // Bavaria, CD
    {9, 5000, 3490000, 5610000},  // Bavaria, DVD
    {9, 5000, 3650000, 5950000},  // Brandenburg and Berlin
    {9, 6400, 3407824, 5730242},  // Hesse, CD
    {9, 5000, 3410000, 5730000},  // Hesse, DVD
    {9, 5000, 3600000, 6080000},  // Mecklenburg-Western Pomerania
    {9, 5000, 3340000, 5980000},  // Lower Saxony and Bremen
    {9, 6400, 3276350, 5824400},  // North Rhine-Westphalia, CD
    {9, 5000, 3250000, 5830000},  // North Rhine-Westphalia, DVD
    {9, 5000, 3290000, 5649999},  // Rhineland-Palatinate and Saarland
    {9, 5000, 3700000, 5740000},  // Saxony
    {9, 5000, 3600000, 5890000},  // Saxony-Anhalt
    {9, 5000, 3420000, 6110000},  // Schleswig-Holstein and Hamburg
    {9, 5000, 3560000, 5730000},  // Thuringia
}};

/// The lower left one.
V2D tileCorner(const SignGrid &grid)
{
    const Region &region = regions.at(grid.region);
    return {region.originEasting + (grid.partX - 1.0) * region.tileSize,
            region.originNorthing - (grid.partY + 1.0) * region.tileSize};
}

} // namespace

std::optional<P2D> SignGrid::toGeographic(const P2D &inTile) const
{
    const P2D grid = inTile + tileCorner(*this);
    const int zone = regions.at(region).centralMeridian / 3;
    if (std::trunc(grid.x / 1e6) != zone)
        return std::nullopt;
    const P2D position = GeoDatumConverter().gaussKruegerZoneToWgs84(zone, grid.x, grid.y);
    return isOnEarth(position) ? std::optional(position) : std::nullopt;
}

P2D SignGrid::toTile(const P2D &geographic) const
{
    GeoDatumConverter converter;
    converter.setWgs84ToDhdn();
    P2D grid;
    converter.wgs84ToGaussKrueger(regions.at(region).centralMeridian, geographic.y, geographic.x,
                                  &grid.x, &grid.y);
    return grid - tileCorner(*this);
}
