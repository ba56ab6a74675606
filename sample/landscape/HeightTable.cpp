/*
 * Samples the land once on a fine square raster and cuts tiles of each level out of it by taking
 * every step-th height. Because coarse and fine tiles read the same values, they agree at the
 * corners they share. Along with its heights a tile gets its bounding box and a measure of how far
 * its triangles stray from the raster. Rows run from north to south here, while positions count
 * northwards, so each conversion turns y around.
 */
#include "sample/landscape/HeightTable.h"

#include <algorithm>

// Five levels give 16 << 2 = 64 cells a side, 256 m each. There must be at least 3 levels for the
// shift, and m_side has to stay declared before m_spacing, which is computed from it.
HeightTable::HeightTable(const Landscape &landscape, int levels)
    : m_side(cells << (levels - 3)), m_spacing(Landscape::size / m_side)
{
    // Both ends are included: 64 cells have 65 corners, and at() counts on rows of m_side + 1.
    for (int row = 0; row <= m_side; ++row) {
        for (int column = 0; column <= m_side; ++column) {
            const P2D p(column * m_spacing, Landscape::size - row * m_spacing);
            m_heights.push_back(float(landscape.height(p)));
        }
    }
}

HeightfieldData HeightTable::tile(const RegionTile &tile, const P2D &origin) const
{
    const P2D corner = tile.northWest();
    // Raster cells per tile cell: with a spacing of 256 m, a tile of 8192 m has cells of 512 m and
    // a step of 2. It has to be at least 1, as cellError() divides by it.
    const int step = int(std::lround(tile.size() / cells / m_spacing));
    const int west = int(std::lround(corner.x / m_spacing));
    const int north = int(std::lround((Landscape::size - corner.y) / m_spacing));
    const auto isData = [&](int x, int y) {
        return std::min(x, y) >= 0 && std::max(x, y) <= m_side;
    };

    HeightfieldData data;
    data.heights.resize(cells + 1, cells + 1);
    // Starting from the opposite extremes lets the first real height replace both. Corners outside
    // the data are skipped below, so noHeight never gets into the box.
    double least = highest(), greatest = lowest();
    for (int row = 0; row <= cells; ++row) {
        for (int column = 0; column <= cells; ++column) {
            const int x = west + column * step, y = north + row * step;
            if (!isData(x, y)) {
                data.heights.set(column, row, noHeight);
                continue;
            }
            const double height = data.heights.set(column, row, at(x, y));
            least = std::min(least, height);
            greatest = std::max(greatest, height);
            // A cell belongs to its north-west corner, so the last row and column start none. With
            // its south-east corner inside the data as well, all heights that cellError() reads
            // exist.
            if (column < cells && row < cells && isData(x + step, y + step))
                data.v = std::max(data.v, cellError(x, y, step));
        }
    }
    const P2D southWest = origin + V2D(corner.x, corner.y - tile.size());
    data.box = {{southWest.x, southWest.y, least},
                {southWest.x + tile.size(), southWest.y + tile.size(), greatest}};
    return data;
}

// Goes through the whole table at each call, and tile() calls it and highest() once per tile.
double HeightTable::lowest() const
{
    return *std::min_element(m_heights.begin(), m_heights.end());
}

double HeightTable::highest() const
{
    return *std::max_element(m_heights.begin(), m_heights.end());
}

double HeightTable::at(int column, int row) const
{
    return m_heights[std::size_t(row * (m_side + 1) + column)];
}

/// How far the land leaves a cell that is drawn as two triangles, cut from its north-west to its
/// south-east corner.
double HeightTable::cellError(int x, int y, int step) const
{
    const double northWest = at(x, y), southEast = at(x + step, y + step);
    const double northEast = at(x + step, y), southWest = at(x, y + step);
    double error = 0;
    for (int j = 0; j <= step; ++j) {
        for (int i = 0; i <= step; ++i) {
            const double u = double(i) / step, v = double(j) / step;
            // Above the diagonal the triangle has the north-east corner, below it the south-west
            // one. With step 2, corners of 100 and 110 m in the north draw 105 m halfway; if the
            // table has 108 there, the error is 3. With step 1 only corners are compared and the
            // error is 0.
            const double drawn =
                u > v ? northWest + u * (northEast - northWest) + v * (southEast - northEast)
                      : northWest + v * (southWest - northWest) + u * (southEast - southWest);
            error = std::max(error, std::abs(at(x + i, y + j) - drawn));
        }
    }
    return error;
}
