#pragma once

#include "base/shapes/BoundingBox3D.h"
#include "engine/HeightGrid.h"

#include <vector>

/// The heights of a terrain, read tile by tile.
class HeightSource
{
public:
    struct Tile
    {
        bool exists = true;         ///< false: there is no terrain here
        bool isValid = false;       ///< the heights could be read
        HeightGrid heights;         ///< metres
        std::vector<float> normals; ///< three components a sample, or nothing
        double error = 0;           ///< against the finest level, in metres
    };

    virtual ~HeightSource() = default;

    virtual BoundingBox3D getBox() const = 0; ///< of the root tile, in grid coordinates
    virtual BoundingBox3D getModelBox() const { return getBox(); } ///< the part that has data
    virtual int getMaxLevel() const = 0;
    virtual Tile readTile(unsigned key) = 0;
};
