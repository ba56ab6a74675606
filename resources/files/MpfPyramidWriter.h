#pragma once

#include "base/shapes/BBox2D.h"
#include "resources/pictures/RawPicture.h"

#include <functional>
#include <string>

/// Writes pictures as pyramids of lossless PNG tiles with their ".mpf" description.

struct MpfPyramid
{
    const RawPicture *picture = nullptr; ///< top row first, both sides whole multiples of tileSize
    int tileSize = 256;
    int maxLevel = 1; ///< the last level, at least 1; each halves the one before
    BBox2D area;      ///< the place on the map in grid coordinates; empty: none is written
    /// Makes the next level of a tile; halveImage unless set.
    std::function<std::unique_ptr<RawPicture>(const RawPicture &)> halve;
};

/// \a file ends in ".mpf"; the tiles lie beside it and begin with its name without that ending.
/// False when anything could not be written.
bool writeMpfPyramid(const std::string &file, const MpfPyramid &pyramid);

/// Heights in metres as colours: 256 R + G + B / 256, from 32768 on minus 65536.
std::unique_ptr<RawPicture> encodeHeights(int width, int height, const std::vector<float> &heights);
double decodeHeight(const uint8_t *rgb);

/// The pyramid of a height picture, north row first: its coarser levels are means of heights.
bool writeHeightPyramid(const std::string &file, int width, int height,
                        const std::vector<float> &heights, const BBox2D &area, int tileSize = 256);
