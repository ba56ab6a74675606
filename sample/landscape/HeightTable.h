#pragma once

#include "resources/files/HeightfieldData.h"
#include "sample/painting/RegionTile.h"

/// The heights of the sample landscape at the corners of the finest tiles' cells, from which the
/// tiles of all levels are taken.
class HeightTable
{
public:
    static constexpr double noHeight = -9999; ///< outside the data

    HeightTable(const Landscape &landscape, int levels);

    /// \a origin: the south-west corner of the data in the grid of the edition.
    HeightfieldData tile(const RegionTile &tile, const P2D &origin) const;
    double lowest() const;
    double highest() const;

private:
    static constexpr int cells = 16; ///< on a tile's side

    double at(int column, int row) const;
    double cellError(int x, int y, int step) const;

    const int m_side; ///< cells
    const double m_spacing;
    std::vector<float> m_heights; ///< row 0 in the north
};
