#pragma once

#include "sample/painting/MapStyle.h"

#include <string>

/// A tile of the region's quadtree. Column 0 lies in the west, row 0 in the north.
struct RegionTile
{
    static constexpr int pixels = 256; ///< a side

    int level, column, row;

    std::string name() const; ///< in the containers
    double size() const;      ///< metres
    P2D northWest() const;    ///< in the landscape's metres
    double metresPerPixel() const { return size() / pixels; }
    /// The part that holds data, with the place of its north-west corner in the tile's picture.
    MapFrame data(QPoint &corner) const;
};

/// The tiles of a level that hold data, row after row.
std::vector<RegionTile> tilesOfLevel(int level);
