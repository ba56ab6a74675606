/*
 * Turns the part of a line in one tile into points ready to draw. The constructor gathers the
 * points and the crossings of the tile's borders, simplifies them and adds an overhang at both
 * ends. drape() makes vertices on the terrain from the result, and addArrows() reads the
 * simplified points again.
 */
#include "geoobjects/draping/PathSegment.h"

#include "core/TerrainPoint.h"
#include "engine/QuadTreeMediator.h"
#include "geoobjects/draping/PathQuadTile.h"
#include "geoobjects/draping/Simplify.h"

#include <algorithm>

namespace {

constexpr double shortestEdge = 0.05; ///< metres

/// One metre beyond the \a end of a line of two points or more: neighbouring pieces overlap.
template <class Iterator>
P2D overhang(Iterator end, size_t count)
{
    // A doubled end point gives no direction, so the point next to the pair is used.
    const bool isDouble = count > 2 && distance(end[0], end[1]) < 0.001;
    const V2D outwards = end[0] - end[isDouble ? 2 : 1];
    return end[0] + (outwards.length() < 0.01 ? V2D(1, 0) : outwards / outwards.length());
}

} // namespace

PathSegment::PathSegment(const PathQuadTile &tile, const PathStretch &stretch)
    : m_comesFromOutside(stretch.comesFromOutside()), m_goesOn(stretch.goesOn())
{
    const auto &[points, isKept] = *stretch.run;
    std::vector<P2D> line;
    std::vector<size_t> kept;
    if (m_comesFromOutside)
        line.push_back(tile.entryPoint(points[stretch.begin - 1], points[stretch.begin]));
    for (int i = stretch.begin; i < stretch.end; ++i) {
        // The index counts in line, where the entry point may come first, not in the run.
        if (isKept[i])
            kept.push_back(line.size());
        line.push_back(points[i]);
    }
    if (m_goesOn)
        line.push_back(tile.exitPoint(points[stretch.end - 1], points[stretch.end]));
    // One point gives no direction for an overhang, so m_simplified stays empty.
    if (line.size() < 2)
        return;

    m_simplified = simplifyLine(line, tile.tolerance(), kept);
    m_simplified.insert(m_simplified.begin(), overhang(line.begin(), line.size()));
    m_simplified.push_back(overhang(line.rbegin(), line.size()));
}

void PathSegment::drape(const QuadTreeMediator &terrain, int terrainTileHandle)
{
    m_vertices.clear();
    terrain.drapeLine(terrainTileHandle, m_simplified, m_vertices);
    const auto areClose = [](const P3D &a, const P3D &b) { return distance(a, b) < shortestEdge; };
    m_vertices.erase(std::unique(m_vertices.begin(), m_vertices.end(), areClose), m_vertices.end());
}

void PathSegment::addArrows(std::vector<Ribbon::Arrow> &arrows) const
{
    // Neither the overhangs nor the tile's borders are points of the line.
    const size_t end = m_simplified.size() - (m_goesOn ? 2 : 1);
    // With overhang, entry, a, b, exit, overhang the size is 6 and end is 4, so i takes 2 and 3,
    // which are a and b. Both neighbours exist for each.
    for (size_t i = m_comesFromOutside ? 2 : 1; i < end; ++i) {
        arrows.push_back(
            {getTerrainPoint(m_simplified[i]),
             getTerrainPoint(m_simplified[i + 1]) - getTerrainPoint(m_simplified[i - 1])});
    }
}
