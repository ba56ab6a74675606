#pragma once

#include "base/shapes/BBox2D.h"

#include <string>
#include <utility>

/// Keys of the quadtree tiles. Terrain, map and the lines draped on them share one scheme: the root
/// is 3, a child is 4 x key + 2 x row + column, row 0 in the north, column 0 in the west.
namespace TileKey {

constexpr unsigned root = 3;
/// Deeper tiles are never drawn: lines are cut no finer.
constexpr int maxLevel = 10;

constexpr unsigned child(unsigned key, int index)
{
    return 4 * key + index;
}
constexpr unsigned parent(unsigned key)
{
    return key / 4;
}
constexpr int indexInParent(unsigned key)
{
    return key % 4;
}

int level(unsigned key); ///< 0 for the root
/// The tile's name in the map's containers: the base-4 digits of its key, lowest first.
std::string name(unsigned key);
/// Column and row among the tiles of its level.
std::pair<int, int> place(unsigned key);
unsigned at(int level, int column, int row);
/// The part of \a root (the root tile's box) that the tile covers.
BBox2D box(unsigned key, const BBox2D &root);
BBox2D childBox(const BBox2D &parent, int index);

} // namespace TileKey
