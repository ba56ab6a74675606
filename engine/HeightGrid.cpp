/*
 * Keeps a tile's height samples and computes the surface between them. interpolate() finds the
 * cell, picks one of its two triangles and weighs that triangle's corners; quarter() resamples
 * through it, so a child tile has the same surface as its parent. Holes travel through the sums as
 * NaN.
 */
#include "engine/HeightGrid.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace {

/// A corner without weight may be a hole.
double weighted(double weight, float height)
{
    // 0 times NaN is still NaN, so without this a hole would also swallow points on the edge
    // opposite to it.
    return weight == 0 ? 0 : weight * height;
}

/// The cell in which \a position (in cells) lies, and where in it.
std::pair<int, double> locate(double position, int samples)
{
    // On the far border of 5 samples, position 4 becomes cell 3 with 1 inside it, so the corner at
    // cell + 1 exists. This takes at least two samples.
    const int cell = std::clamp(int(position), 0, samples - 2);
    return {cell, std::clamp(position - cell, 0., 1.)};
}

} // namespace

HeightGrid::HeightGrid(int columns, int rows, std::vector<float> heights)
    : m_columns(columns), m_rows(rows), m_heights(std::move(heights))
{
    float lowest = std::numeric_limits<float>::infinity(), highest = -lowest;
    for (float height : m_heights) {
        if (std::isnan(height))
            continue;
        lowest = std::min(lowest, height);
        highest = std::max(highest, height);
    }
    if (lowest <= highest) {
        m_minimum = lowest;
        m_maximum = highest;
    }
}

bool HeightGrid::interpolate(double u, double v, double &height) const
{
    const auto [column, x] = locate(u * (m_columns - 1), m_columns);
    const auto [row, y] = locate(v * (m_rows - 1), m_rows);
    const float northWest = at(column, row), southEast = at(column + 1, row + 1);
    // The weights add up to 1: x = 0.75, y = 0.25 gives 0.25 north-west, 0.5 north-east and 0.25
    // south-east.
    const double sum = x >= y ? weighted(1 - x, northWest) + weighted(x - y, at(column + 1, row))
                                    + weighted(y, southEast)
                              : weighted(1 - y, northWest) + weighted(y - x, at(column, row + 1))
                                    + weighted(x, southEast);
    if (std::isnan(sum))
        return false;
    height = sum;
    return true;
}

HeightGrid HeightGrid::quarter(int index) const
{
    // Half of an odd number of cells is cut at half the spacing, so that every corner remains.
    const auto samplesOfHalf = [](int samples) {
        // 5 samples are 4 cells, so a half has 2 cells and 3 samples. 4 samples are 3 cells, so a
        // half gets 4 samples again.
        const int cells = samples - 1;
        return cells % 2 ? samples : cells / 2 + 1;
    };
    const int columns = samplesOfHalf(m_columns), rows = samplesOfHalf(m_rows);
    const double west = index & 1 ? 0.5 : 0, north = index & 2 ? 0.5 : 0;

    std::vector<float> heights;
    heights.reserve(columns * rows);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // Stays NaN when interpolate() finds a hole, so the quarter has it too.
            double height = std::numeric_limits<double>::quiet_NaN();
            interpolate(west + 0.5 * column / (columns - 1), north + 0.5 * row / (rows - 1),
                        height);
            heights.push_back(float(height));
        }
    }
    return {columns, rows, std::move(heights)};
}
