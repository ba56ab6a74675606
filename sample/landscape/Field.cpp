/*
 * Blends grid values into a smooth surface with cubic B-splines: a place is split into a cell and
 * a fraction, the fraction gives weights for a patch of 4 x 4 nodes, and the weighted values are
 * summed. Indices that may leave the grid are clamped to its border, which makes the outermost
 * values go on outside. The surface evens out the nodes instead of passing through them: at a
 * node, its own value counts only 4/9. Smoothing works in place, while coarsening and refining
 * return new grids with the same origin.
 */
#include "sample/landscape/Field.h"

#include <algorithm>
#include <array>

namespace {

/// How much the four nodes around a place count, \a t from the second one: a cubic B-spline.
std::array<double, 4> weights(double t)
{
    // The four add up to 1 for every t, which keeps a constant field constant. At t = 0 they are
    // 1/6, 4/6, 1/6 and 0, so the fourth node comes in without a jump.
    const double s = 1 - t;
    return {s * s * s / 6, (3 * t * t * t - 6 * t * t + 4) / 6, (3 * s * s * s - 6 * s * s + 4) / 6,
            t * t * t / 6};
}

// Derivatives of weights() by t. They add up to 0, so a level field has no gradient; at t = 0 they
// are -1/2, 0, 1/2 and 0.
std::array<double, 4> slopes(double t)
{
    const double s = 1 - t;
    return {-s * s / 2, (3 * t * t - 4 * t) / 2, (4 * s - 3 * s * s) / 2, t * t / 2};
}

struct Cell
{
    int first; ///< of the four nodes
    double t;

    // With floor, t stays between 0 and 1 for negative x too: 5.25 gives the nodes 4 to 7 and t =
    // 0.25, -0.5 gives first = -2 and t = 0.5.
    explicit Cell(double x) : first(int(std::floor(x)) - 1), t(x - std::floor(x)) {}
};

} // namespace

Field::Field(int size, double spacing, const P2D &origin, float value)
    : m_size(size), m_spacing(spacing), m_origin(origin),
      m_values(std::size_t(size) * std::size_t(size), value)
{
}

// A place beyond the grid gets a node on the border, so a caller to whom this matters has to
// compare the node's position with p.
int Field::nearestNode(const P2D &p) const
{
    const auto index = [&](double x) {
        return std::clamp(int(std::lround(x / m_spacing)), 0, m_size - 1);
    };
    return index(p.y - m_origin.y) * m_size + index(p.x - m_origin.x);
}

float Field::clamped(int column, int row) const
{
    return m_values[std::size_t(std::clamp(row, 0, m_size - 1)) * std::size_t(m_size)
                    + std::size_t(std::clamp(column, 0, m_size - 1))];
}

double Field::at(const P2D &p) const
{
    const Cell x((p.x - m_origin.x) / m_spacing), y((p.y - m_origin.y) / m_spacing);
    const auto wx = weights(x.t), wy = weights(y.t);
    double sum = 0;
    for (int j = 0; j < 4; ++j) {
        for (int i = 0; i < 4; ++i)
            sum += wx[i] * wy[j] * clamped(x.first + i, y.first + j);
    }
    return sum;
}

V2D Field::gradient(const P2D &p) const
{
    const Cell x((p.x - m_origin.x) / m_spacing), y((p.y - m_origin.y) / m_spacing);
    const auto wx = weights(x.t), wy = weights(y.t), sx = slopes(x.t), sy = slopes(y.t);
    V2D sum;
    for (int j = 0; j < 4; ++j) {
        for (int i = 0; i < 4; ++i)
            sum += V2D(sx[i] * wy[j], wx[i] * sy[j]) * clamped(x.first + i, y.first + j);
    }
    // Slopes are per node step until here; the division makes them per metre.
    return sum / m_spacing;
}

// Yields the surface of at(), but blends four grid rows into one line first and then takes four
// values of that line per place, instead of sixteen nodes each time. Needs at least one column,
// and a step above 0, because the last column sets the length of the line.
std::vector<float> Field::sample(const P2D &northWest, double step, int columns, int rows) const
{
    struct Column
    {
        int first; ///< in the line of blended rows
        std::array<float, 4> weights;
    };
    const int firstNode = Cell((northWest.x - m_origin.x) / m_spacing).first;
    std::vector<Column> across;
    for (int i = 0; i < columns; ++i) {
        const Cell x((northWest.x + i * step - m_origin.x) / m_spacing);
        const auto w = weights(x.t);
        across.push_back(
            {x.first - firstNode, {float(w[0]), float(w[1]), float(w[2]), float(w[3])}});
    }

    // With a spacing of 10 and places at 25, 30 and 35 from the origin, the first nodes are 1, 2
    // and 2, so the line holds the 1 + 4 nodes from 1 to 5.
    std::vector<float> line(std::size_t(across.back().first) + 4);
    std::vector<std::size_t> nodes;
    for (std::size_t i = 0; i < line.size(); ++i)
        nodes.push_back(std::size_t(std::clamp(firstNode + int(i), 0, m_size - 1)));

    std::vector<float> result;
    result.reserve(std::size_t(columns) * std::size_t(rows));
    for (int j = 0; j < rows; ++j) {
        const Cell y((northWest.y - j * step - m_origin.y) / m_spacing);
        const auto w = weights(y.t);
        const float *row[4];
        for (int k = 0; k < 4; ++k)
            row[k] = m_values.data()
                     + std::size_t(std::clamp(y.first + k, 0, m_size - 1)) * std::size_t(m_size);
        for (std::size_t i = 0; i < line.size(); ++i) {
            const std::size_t node = nodes[i];
            line[i] = float(w[0]) * row[0][node] + float(w[1]) * row[1][node]
                      + float(w[2]) * row[2][node] + float(w[3]) * row[3][node];
        }
        for (const Column &x : across) {
            const float *node = line.data() + x.first;
            result.push_back(x.weights[0] * node[0] + x.weights[1] * node[1]
                             + x.weights[2] * node[2] + x.weights[3] * node[3]);
        }
    }
    return result;
}

void Field::smooth(int passes)
{
    for (int pass = 0; pass < passes; ++pass) {
        // Neighbours must be read as they were before the pass, or nodes already smoothed would
        // leak into the next ones.
        const std::vector<float> before = m_values;
        for (int row = 0; row < m_size; ++row) {
            const auto line = [&](int j) {
                return before.data()
                       + std::size_t(std::clamp(j, 0, m_size - 1)) * std::size_t(m_size);
            };
            const float *south = line(row - 1), *here = line(row), *north = line(row + 1);
            float *out = m_values.data() + std::size_t(row) * std::size_t(m_size);
            for (int i = 0; i < m_size; ++i) {
                const float around = here[std::max(i - 1, 0)] + here[std::min(i + 1, m_size - 1)]
                                     + south[i] + north[i];
                // The shares add up to 1/2 + 4/8 = 1. A lone 1 among zeros becomes 0.5 and gives
                // 0.125 to each of its four neighbours.
                out[i] = here[i] / 2 + around / 8;
            }
        }
    }
}

Field Field::coarsened() const
{
    // 9 nodes a side become 5, the old 0, 2, 4, 6 and 8. With 8 nodes the fifth would be number 8
    // and is clamped to 7.
    Field coarse(m_size / 2 + 1, 2 * m_spacing, m_origin);
    for (int node = 0; node < coarse.count(); ++node)
        coarse[node] = clamped(2 * (node % coarse.m_size), 2 * (node / coarse.m_size));
    return coarse;
}

Field Field::refined() const
{
    Field fine(2 * m_size - 1, m_spacing / 2, m_origin);
    for (int node = 0; node < fine.count(); ++node) {
        const int column = node % fine.m_size, row = node / fine.m_size;
        // In an even column c1 equals c, in an odd one it is the next node. Fine column 3 in row 2
        // thus gets the mean of the nodes 1 and 2 of row 1, and a fine node on top of an old one
        // keeps its value.
        const int c = column / 2, r = row / 2, c1 = c + column % 2, r1 = r + row % 2;
        fine[node] = (clamped(c, r) + clamped(c1, r) + clamped(c, r1) + clamped(c1, r1)) / 4;
    }
    return fine;
}
