#include "geoobjects/draping/PathSegment.h"

#include "core/TerrainPoint.h"
#include "engine/QuadTreeMediator.h"
#include "geoobjects/draping/PathQuadTile.h"
#include "geoobjects/draping/Simplify.h"
#include "geoobjects/drawing/Ribbon.h"
#include "geoobjects/model/PathPoint.h"

#include <algorithm>

namespace {

constexpr double shortestEdge = 0.05; ///< metres

/// One metre beyond the \a end of a line of two points or more: neighbouring pieces overlap.
template <class Iterator>
P2D overhang(Iterator end, size_t count)
{
    const bool isDouble = count > 2 && distance(end[0], end[1]) < 0.001;
    const V2D outwards = end[0] - end[isDouble ? 2 : 1];
    return end[0] + (outwards.length() < 0.01 ? V2D(1, 0) : outwards / outwards.length());
}

} // namespace

PathSegment::PathSegment(PathQuadTile &tile, PathSegment *previous) : m_tile(&tile)
{
    if (!previous)
        return;
    previous->m_next = this;
    m_previousPoint =
        previous->m_ownPoints.empty() ? previous->m_previousPoint : previous->m_ownPoints.back();
}

void PathSegment::addPoint(const PathPoint &point)
{
    if (point.hasFlag(PathPoint::keptFlag))
        m_keptPoints.push_back(m_ownPoints.size());
    m_ownPoints.push_back(point.getPosition());
}

void PathSegment::refine(const std::optional<P2D> &nextPoint)
{
    std::vector<P2D> candidates = std::exchange(m_ownPoints, {});
    std::vector<size_t> kept = std::exchange(m_keptPoints, {});
    const bool isPassedThrough = candidates.empty();
    const P2D first = isPassedThrough ? *nextPoint : candidates.front();
    const P2D last = isPassedThrough ? *m_previousPoint : candidates.back();
    if (m_previousPoint) {
        candidates.insert(candidates.begin(), m_tile->entryPoint(*m_previousPoint, first));
        for (size_t &index : kept)
            ++index;
    }
    if (nextPoint)
        candidates.push_back(m_tile->exitPoint(last, *nextPoint));
    m_goesOn = nextPoint.has_value();
    if (candidates.size() < 2)
        return;

    m_simplified = simplifyLine(candidates, m_tile->tolerance(), kept);
    m_simplified.insert(m_simplified.begin(), overhang(candidates.begin(), candidates.size()));
    m_simplified.push_back(overhang(candidates.rbegin(), candidates.size()));
}

void PathSegment::drape(const QuadTreeMediator &terrain, int terrainTileHandle)
{
    m_vertices.clear();
    terrain.drapeLine(terrainTileHandle, m_simplified, m_vertices);
    const auto areClose = [](const P3D &a, const P3D &b) { return distance(a, b) < shortestEdge; };
    m_vertices.erase(std::unique(m_vertices.begin(), m_vertices.end(), areClose), m_vertices.end());
    deleteDisplayList();
}

void PathSegment::draw(const PathDrawStyle &style, double widthFactor)
{
    if (m_vertices.size() < 2)
        return;
    m_list.draw([&] {
        const Ribbon ribbon(style, widthFactor);
        ribbon.drawBand(m_vertices, m_tile->tolerance());

        // Neither the overhangs nor the tile's borders are points of the line.
        std::vector<Ribbon::Arrow> arrows;
        const size_t end = m_simplified.size() - (m_goesOn ? 2 : 1);
        for (size_t i = m_previousPoint ? 2 : 1; i < end; ++i) {
            arrows.push_back(
                {getTerrainPoint(m_simplified[i]),
                 getTerrainPoint(m_simplified[i + 1]) - getTerrainPoint(m_simplified[i - 1])});
        }
        ribbon.drawArrows(arrows);
    });
}
