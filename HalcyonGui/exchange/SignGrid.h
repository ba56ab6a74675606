#pragma once

#include "base/algebra/Vector.h"

#include <optional>

/// The coordinates of a sign file: metres within one tile of a region's Gauss-Krüger grid.
struct SignGrid
{
    int region = 0; ///< the entry in the list of WinBundesland
    int partX = 0;  ///< the tile's column, from 1 eastward
    int partY = 0;  ///< its row, from 0 southward

    /// Longitude and latitude; none outside the zone of the region.
    std::optional<P2D> toGeographic(const P2D &inTile) const;
    P2D toTile(const P2D &geographic) const;
};
