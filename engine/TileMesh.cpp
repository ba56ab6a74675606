/*
 * Builds the vertices and index lists of one tile from its grid of heights. The surface comes
 * first, one vertex a sample, row by row from the north-west; the skirt relies on that numbering
 * to find the border. Each border edge then gets either a piece of skirt among the triangles or,
 * where the region ends, a deeper piece in the curtain. clip needs a mesh without a skirt.
 */
#include "engine/TileMesh.h"

#include "base/algebra/Vector.h"

#include <algorithm>
#include <cmath>

namespace {

/// The surface normal at a sample, from its neighbours as far as there are any.
V3D slopeNormal(const HeightGrid &heights, int column, int row, double cellWidth, double cellHeight)
{
    // A hole at either sample makes the rise not a number; the ground then counts as level in that
    // direction.
    const auto slope = [&](int c1, int r1, int c2, int r2, double length) {
        const double rise = heights.at(c2, r2) - heights.at(c1, r1);
        return std::isnan(rise) || length == 0 ? 0 : rise / length;
    };
    // At the edge of the grid the sample stands in for its absent neighbour, and the distance
    // shrinks to one cell.
    const int west = std::max(column - 1, 0), east = std::min(column + 1, heights.columns() - 1);
    const int north = std::max(row - 1, 0), south = std::min(row + 1, heights.rows() - 1);
    // With cells 10 m wide and the east sample 4 m above the west one, the slope is 4 / 20 = 0.2
    // and the normal points along (-0.2, 0, 1). Rows count southwards while y grows northwards, so
    // the other slope runs from south to north.
    return V3D(-slope(west, row, east, row, (east - west) * cellWidth),
               -slope(column, south, column, north, (south - north) * cellHeight), 1)
        .getNormalized();
}

// Goes by the middle of the edge, so that one which only touches the rim with its end stays out:
// with 10 m cells its middle is 5 m inside.
bool isAtRim(const TileMesh::Vertex &a, const TileMesh::Vertex &b, const BBox2D &region)
{
    constexpr double near = 0.5; // metres
    const double x = (a.x + b.x) / 2, y = (a.y + b.y) / 2;
    return std::min({x - region.min.x, region.max.x - x, y - region.min.y, region.max.y - y})
           < near;
}

} // namespace

TileMesh::TileMesh(const HeightGrid &heights, const std::vector<float> &normals, const BBox2D &box,
                   double skirtDepth, const BBox2D &region)
{
    addSurface(heights, normals, box);
    if (skirtDepth > 0)
        addSkirt(heights.columns(), heights.rows(), float(skirtDepth), region);
}

void TileMesh::addSurface(const HeightGrid &heights, const std::vector<float> &normals,
                          const BBox2D &box)
{
    const int columns = heights.columns(), rows = heights.rows();
    const double cellWidth = box.width() / (columns - 1), cellHeight = box.height() / (rows - 1);
    vertices.reserve(columns * rows + 2 * (columns + rows));
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            Vertex vertex;
            vertex.x = float(box.min.x + column * cellWidth);
            vertex.y = float(box.max.y - row * cellHeight);
            vertex.z = heights.at(column, row);
            vertex.u = float(column) / (columns - 1);
            vertex.v = float(row) / (rows - 1);
            if (normals.empty()) {
                const V3D normal = slopeNormal(heights, column, row, cellWidth, cellHeight);
                std::transform(&normal.x, &normal.x + 3, vertex.normal,
                               [](double component) { return float(component); });
            } else {
                // The vertex is not in the list yet, so the list's size is the index of the
                // current sample.
                std::copy_n(&normals[3 * vertices.size()], 3, vertex.normal);
            }
            // Holes get a vertex too: row * columns + column has to stay the index of a sample.
            vertices.push_back(vertex);
        }
    }
    for (int row = 0; row + 1 < rows; ++row) {
        for (int column = 0; column + 1 < columns; ++column) {
            const int northWest = row * columns + column, southWest = northWest + columns;
            addTriangle(triangles, northWest, southWest, southWest + 1);
            addTriangle(triangles, northWest, southWest + 1, northWest + 1);
        }
    }
}

void TileMesh::addSkirt(int columns, int rows, float depth, const BBox2D &region)
{
    // Counter-clockwise from the north-west corner, so that the skirt faces outwards.
    std::vector<int> border;
    // Each loop leaves its last corner to the next one: 3 x 3 samples give 0, 3, 6, 7, 8, 5, 2, 1.
    for (int row = 0; row < rows - 1; ++row)
        border.push_back(row * columns);
    for (int column = 0; column < columns - 1; ++column)
        border.push_back((rows - 1) * columns + column);
    for (int row = rows - 1; row > 0; --row)
        border.push_back(row * columns + columns - 1);
    for (int column = columns - 1; column > 0; --column)
        border.push_back(column);

    // The lowered copy of border[i] lies at first + i. Edges at the rim get theirs as well, or
    // this numbering would slip.
    const int first = int(vertices.size()), count = int(border.size());
    for (int index : border)
        addLowered(index, depth);
    const auto hang = [this](std::vector<unsigned short> &list, int a, int b, int belowA,
                             int belowB) {
        addTriangle(list, a, belowA, belowB);
        addTriangle(list, a, belowB, b);
    };
    const float abyss = float(region.width());
    for (int i = 0; i < count; ++i) {
        const int next = (i + 1) % count;
        const int a = border[i], b = border[next];
        if (isAtRim(vertices[a], vertices[b], region))
            hang(curtain, a, b, addLowered(a, abyss), addLowered(b, abyss));
        else
            hang(triangles, a, b, first + i, first + next);
    }
}

int TileMesh::addLowered(int index, float depth)
{
    Vertex lowered = vertices[index];
    lowered.z -= depth;
    vertices.push_back(lowered);
    return int(vertices.size()) - 1;
}

void TileMesh::clip(const BBox2D &area)
{
    // First and last vertex are opposite corners only while no skirt follows the surface. They are
    // copied because the loop moves them.
    const Vertex northWest = vertices.front(), southEast = vertices.back();
    const float width = southEast.x - northWest.x, height = northWest.y - southEast.y;
    // The picture coordinates follow the moved corner: when a tile from x 0 to 100 is cut at 25,
    // its west side gets u = 0.25.
    for (Vertex &vertex : vertices) {
        vertex.x = std::clamp(vertex.x, float(area.min.x), float(area.max.x));
        vertex.y = std::clamp(vertex.y, float(area.min.y), float(area.max.y));
        vertex.u = (vertex.x - northWest.x) / width;
        vertex.v = (northWest.y - vertex.y) / height;
    }
}

/// Triangles at holes are left out.
void TileMesh::addTriangle(std::vector<unsigned short> &list, int a, int b, int c) const
{
    if (std::isnan(vertices[a].z + vertices[b].z + vertices[c].z))
        return;
    for (int index : {a, b, c})
        list.push_back(static_cast<unsigned short>(index));
}
