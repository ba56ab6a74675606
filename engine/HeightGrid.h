#pragma once

#include <vector>

/// The heights of one tile in metres: a regular grid from border to border, row 0 in the north.
/// Holes are NaN. Between the samples the surface is the one that is drawn: each cell is cut from
/// its north-west to its south-east corner.
class HeightGrid
{
public:
    HeightGrid() : HeightGrid(2, 2, std::vector<float>(4)) {} ///< flat
    HeightGrid(int columns, int rows, std::vector<float> heights);

    int columns() const { return m_columns; }
    int rows() const { return m_rows; }
    float at(int column, int row) const { return m_heights[row * m_columns + column]; }

    /// \a u from west to east, \a v from north to south, 0 to 1. False in a hole.
    bool interpolate(double u, double v, double &height) const;
    /// The same surface over one quarter of the tile.
    HeightGrid quarter(int index) const;

    float minimum() const { return m_minimum; } ///< 0 when all is a hole
    float maximum() const { return m_maximum; }

private:
    int m_columns, m_rows;
    std::vector<float> m_heights;
    float m_minimum = 0, m_maximum = 0;
};
