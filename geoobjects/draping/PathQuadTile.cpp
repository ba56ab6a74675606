/*
 * Cuts a line into the tiles of a quadtree on demand and draws what runs through one of them.
 * find() climbs from the wanted key to this tile and splits its way back down; split() gives each
 * child index ranges of points, empty ones for edges that merely cross. getSegments() turns the
 * ranges into pieces once, drapeSegments() lays them on the terrain and drawSegments() draws the
 * result, so draping must come first.
 */
#include "geoobjects/draping/PathQuadTile.h"

#include "engine/TileKey.h"
#include "geoobjects/drawing/Ribbon.h"

#include <algorithm>

namespace {

/// How much of the way lies before it passes the end of the span that it heads for; 1 or more: all.
double shareWithin(double from, double to, double low, double high)
{
    // Without any way the division would be by zero. Otherwise, going from 2 to 10 in a span from
    // 0 to 6 gives (6 - 2) / 8 = 0.5.
    if (from == to)
        return 1;
    return ((to > from ? high : low) - from) / (to - from);
}

} // namespace

PathQuadTile *PathQuadTile::find(unsigned key)
{
    if (key <= m_key)
        return key == m_key ? this : nullptr;
    PathQuadTile *parent = find(TileKey::parent(key));
    if (!parent)
        return nullptr;
    if (!std::exchange(parent->m_isSplit, true))
        parent->split();
    return parent->m_children[TileKey::indexInParent(key)].get();
}

void PathQuadTile::split()
{
    const P2D middle = TileKey::childBox(m_box, 0).lowerRight;
    const auto childAt = [&](const P2D &p) { return (p.x >= middle.x) + 2 * (p.y <= middle.y); };
    for (int index = 0; index < 4; ++index) {
        auto child = std::make_unique<PathQuadTile>(TileKey::child(m_key, index),
                                                    TileKey::childBox(m_box, index));
        for (const PathStretch &stretch : m_stretches) {
            const std::vector<P2D> &points = stretch.run->points;
            // Say that of six points 2 and 3 lie in the child: i = 1 tests the edge 0-1, i = 2
            // runs on to 4 and adds {2, 4}, i = 5 tests the edge 4-5. The index end is included
            // for the edge that leaves this tile.
            for (int i = stretch.begin; i <= stretch.end; ++i) {
                const int begin = i;
                while (i < stretch.end && childAt(points[i]) == index)
                    ++i;
                const bool isOnTheWay = i > 0 && i < int(points.size());
                if (i > begin || (isOnTheWay && child->isCrossed(points[i - 1], points[i])))
                    child->addStretch({stretch.run, begin, i});
            }
        }
        if (!child->m_stretches.empty())
            m_children[index] = std::move(child);
    }
}

V2D PathQuadTile::sharesToBorders(const P2D &from, const P2D &to) const
{
    return {shareWithin(from.x, to.x, m_box.min.x, m_box.max.x),
            shareWithin(from.y, to.y, m_box.min.y, m_box.max.y)};
}

P2D PathQuadTile::exitPoint(const P2D &from, const P2D &to) const
{
    const V2D shares = sharesToBorders(from, to);
    // From (5, 5) to (25, 15) in a tile from 0 to 10 the shares are 0.25 and 0.5. The border that
    // is reached first counts, which gives (10, 7.5).
    return from + (to - from) * std::clamp(std::min(shares.x, shares.y), 0., 1.);
}

/// Whether some of the straight line lies in the tile, more than a point.
bool PathQuadTile::isCrossed(const P2D &from, const P2D &to) const
{
    const V2D ahead = sharesToBorders(from, to), back = sharesToBorders(to, from);
    const double begin = 1 - std::min({back.x, back.y, 1.});
    const double end = std::min({ahead.x, ahead.y, 1.});
    // An edge parallel to a border has the share 1 on the other axis even when it runs beside the
    // tile, so the boxes are compared too.
    return begin < end && !m_box.isDisjoint(BBox2D(from, to));
}

const std::vector<PathSegment> &PathQuadTile::getSegments()
{
    if (m_segments.empty()) {
        m_segments.reserve(m_stretches.size());
        for (const PathStretch &stretch : m_stretches)
            m_segments.emplace_back(*this, stretch);
    }
    return m_segments;
}

void PathQuadTile::drapeSegments(const QuadTreeMediator &terrain, int terrainTileHandle)
{
    if (std::exchange(m_isDraped, true))
        return;
    getSegments();
    for (PathSegment &segment : m_segments)
        segment.drape(terrain, terrainTileHandle);
    // A list recorded before this has none of the new vertices.
    m_list.clear();
}

void PathQuadTile::drawSegments(const PathDrawStyle &style, double widthFactor)
{
    m_list.draw([&] {
        const Ribbon ribbon(style, widthFactor);
        ribbon.useBandColor();
        std::vector<Ribbon::Arrow> arrows;
        for (const PathSegment &segment : m_segments) {
            if (segment.getVertices().size() < 2)
                continue;
            ribbon.drawBand(segment.getVertices(), tolerance());
            segment.addArrows(arrows);
        }
        ribbon.drawArrows(arrows);
    });
}

void PathQuadTile::deleteDisplayLists()
{
    m_list.clear();
    for (const auto &child : m_children) {
        if (child)
            child->deleteDisplayLists();
    }
}
