/*
 * Divides the land into irregular blocks and each block into a skewed raster of parcels. The
 * constructor scatters one block centre in each cell of a coarse grid and turns the block along
 * the contour of the ground. A query finds the nearest centre, which makes the blocks Voronoi
 * cells, and then counts parcels from that centre in the block's own axes. Nothing is stored per
 * parcel: its hash, centre and edges follow from the block's index and the place, so equal queries
 * get equal answers.
 */
#include "sample/landscape/FieldPattern.h"

#include "sample/landscape/Noise.h"

#include <algorithm>
#include <utility>

namespace {

constexpr double blockSize = 420;
constexpr int blocks = int((Landscape::size + 2 * Relief::margin) / blockSize) + 1;

} // namespace

FieldPattern::FieldPattern(const Relief &relief)
{
    for (int row = 0; row < blocks; ++row) {
        for (int column = 0; column < blocks; ++column) {
            Block block;
            block.centre = {(column + 0.15 + 0.7 * randomAt(column, row, 1)) * blockSize,
                            (row + 0.15 + 0.7 * randomAt(column, row, 2)) * blockSize};
            block.centre = block.centre - V2D(Relief::margin, Relief::margin);
            const V2D uphill = relief.ground().gradient(block.centre);
            // Nearly level ground has no clear contour, so there the small vector added below
            // decides the direction, and the extra 1 radian turns it away from that of the slopes.
            const double turn = randomAt(column, row, 3) * 0.6 + (uphill.length() < 0.02 ? 1 : 0);
            // The gradient turned by a quarter is the contour. On a slope of 0.1 the added 0.004
            // hardly shows; where the gradient is 0 it keeps the vector from having no length.
            block.along = V2D(-uphill.y + 0.004 * std::cos(turn), uphill.x + 0.004 * std::sin(turn))
                              .getNormalized();
            block.width = 35 + 70 * randomAt(column, row, 4);
            m_blocks.push_back(block);
        }
    }
}

FieldPattern::Parcel FieldPattern::at(const P2D &p) const
{
    const int column = int((p.x + Relief::margin) / blockSize);
    const int row = int((p.y + Relief::margin) / blockSize);
    double nearest = 1e18, second = 1e18;
    int index = 0, other = 0;
    // Only the blocks of the 3 x 3 cells around the place are compared, cut off at the border of
    // the grid.
    for (int j = std::max(row - 1, 0); j <= std::min(row + 1, blocks - 1); ++j) {
        for (int i = std::max(column - 1, 0); i <= std::min(column + 1, blocks - 1); ++i) {
            const double away = squaredDistance(p, m_blocks[std::size_t(j * blocks + i)].centre);
            if (away < nearest) {
                // The former nearest becomes the second; both are kept as squared distances, which
                // the formula for blockEdge relies on.
                second = std::exchange(nearest, away);
                other = std::exchange(index, j * blocks + i);
            } else if (away < second) {
                second = away;
                other = j * blocks + i;
            }
        }
    }

    const Block &block = m_blocks[std::size_t(index)];
    const V2D across(-block.along.y, block.along.x);
    const V2D offset = p - block.centre;
    const double length = 160 + 140 * randomAt(index, 5);
    const double u = dot(offset, block.along) / length + randomAt(index, 6);
    const double v = dot(offset, across) / block.width + randomAt(index, 7);
    const double i = std::floor(u), j = std::floor(v);

    Parcel parcel;
    parcel.along = block.along;
    // Each block has 64 keys for its parcels along the plough, so that neighbouring blocks do not
    // share hashes.
    parcel.hash = hashAt(index * 64 + int(i), int(j), 8);
    // Solves the equations for u and v at the middle of the parcel, i + 0.5 and j + 0.5, which is
    // why the random shifts are taken off again.
    parcel.centre = block.centre + (i + 0.5 - randomAt(index, 6)) * length * block.along
                    + (j + 0.5 - randomAt(index, 7)) * block.width * across;
    const double gap = distance(block.centre, m_blocks[std::size_t(other)].centre);
    // Distance to the line halfway between two centres. With centres 400 m apart and a place 150 m
    // from the nearer on the line between them, (250² - 150²) / 800 = 50 m. A gap of 0 means that
    // no second block was found.
    parcel.blockEdge = gap > 0 ? (second - nearest) / (2 * gap) : 0;
    parcel.edge = std::min({(u - i) * length, (i + 1 - u) * length, (v - j) * block.width,
                            (j + 1 - v) * block.width, parcel.blockEdge});
    return parcel;
}
