/*
 * Places the landscape in a quadtree four times as wide and finds the tiles that touch it, their
 * names and the part of each that holds data. Positions are in metres with y growing northwards,
 * while rows count southwards.
 */
#include "sample/painting/RegionTile.h"

#include <QPoint>
#include <algorithm>

namespace {

// The data are the second column and the third row of the tiles of level 2.
constexpr double quadtreeSize = 4 * Landscape::size;
// These offsets put column 1, row 2 of level 2 exactly on the landscape.
constexpr double west = -Landscape::size, north = 3 * Landscape::size;

} // namespace

std::string RegionTile::name() const
{
    std::string digits;
    // The lowest bit comes first, so digits run from the finest step to the coarsest: level 2,
    // column 1, row 2 gives "12", then "3".
    for (int bit = 0; bit < level; ++bit)
        digits += char('0' + 2 * (row >> bit & 1) + (column >> bit & 1));
    return digits + '3';
}

double RegionTile::size() const
{
    return quadtreeSize / (1 << level);
}

P2D RegionTile::northWest() const
{
    return {west + column * size(), north - row * size()};
}

MapFrame RegionTile::data(QPoint &corner) const
{
    const P2D from = northWest();
    const P2D begin(std::max(from.x, 0.0), std::min(from.y, Landscape::size));
    // Not zero only where the tile is larger than the landscape: at level 0 the corner is (64,
    // 128) and the side 64 pixels.
    corner = QPoint(int((begin.x - from.x) / metresPerPixel()),
                    int((from.y - begin.y) / metresPerPixel()));
    const int side = int(std::min(size(), Landscape::size) / metresPerPixel());
    return {begin, metresPerPixel(), side, side};
}

std::vector<RegionTile> tilesOfLevel(int level)
{
    // Here one tile holds the whole landscape: column 0 and row 0, or column 0 and row 1.
    if (level < 2)
        return {{level, 0, level}};
    std::vector<RegionTile> tiles;
    const int side = 1 << (level - 2);
    for (int row = 2 * side; row < 3 * side; ++row) {
        for (int column = side; column < 2 * side; ++column)
            tiles.push_back({level, column, row});
    }
    return tiles;
}
