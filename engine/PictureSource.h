#pragma once

#include "base/shapes/BBox2D.h"

#include <memory>

struct RawPicture;

/// A picture of the map that is read tile by tile. Tiles are RGB, 256 x 256, top row first.
class PictureSource
{
public:
    static constexpr int tileSize = 256;

    virtual ~PictureSource() = default;

    virtual BBox2D getBox() const = 0;                      ///< of the root tile
    virtual BBox2D getModelBox() const { return getBox(); } ///< the part that has data
    virtual int getMaxLevel() const = 0;
    virtual std::unique_ptr<RawPicture> readTile(unsigned key) = 0; ///< null without data
};
