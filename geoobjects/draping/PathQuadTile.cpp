#include "geoobjects/draping/PathQuadTile.h"

#include "engine/TileKey.h"

#include <algorithm>

namespace {

/// How much of the way lies before it passes the end of the span that it heads for; 1 or more: all.
double shareWithin(double from, double to, double low, double high)
{
    if (from == to)
        return 1;
    return ((to > from ? high : low) - from) / (to - from);
}

} // namespace

PathQuadTile *PathQuadTile::find(unsigned key, bool create)
{
    if (key <= m_key)
        return key == m_key ? this : nullptr;
    PathQuadTile *parent = find(TileKey::parent(key), create);
    if (!parent)
        return nullptr;
    const int index = TileKey::indexInParent(key);
    auto &child = parent->m_children[index];
    if (!child && create)
        child = std::make_unique<PathQuadTile>(key, TileKey::childBox(parent->m_box, index));
    return child.get();
}

unsigned PathQuadTile::neighbourKey(int dx, int dy) const
{
    const int level = TileKey::level(m_key);
    const auto [column, row] = TileKey::place(m_key);
    const auto isInside = [&](int index) { return index >= 0 && index < 1 << level; };
    return isInside(column + dx) && isInside(row + dy) ? TileKey::at(level, column + dx, row + dy)
                                                       : 0;
}

V2D PathQuadTile::sharesToBorders(const P2D &from, const P2D &to) const
{
    return {shareWithin(from.x, to.x, m_box.min.x, m_box.max.x),
            shareWithin(from.y, to.y, m_box.min.y, m_box.max.y)};
}

P2D PathQuadTile::exitPoint(const P2D &from, const P2D &to) const
{
    const V2D shares = sharesToBorders(from, to);
    return from + (to - from) * std::clamp(std::min(shares.x, shares.y), 0., 1.);
}

unsigned PathQuadTile::exitTowards(const P2D &from, const P2D &to) const
{
    const V2D shares = sharesToBorders(from, to);
    if (std::min(shares.x, shares.y) >= 1)
        return 0;
    return shares.x <= shares.y ? neighbourKey(to.x > from.x ? 1 : -1, 0)
                                : neighbourKey(0, to.y > from.y ? -1 : 1);
}

PathSegment *PathQuadTile::addSegment(PathSegment *previous)
{
    m_isDrapeNeeded = true;
    return m_segments.emplace_back(std::make_unique<PathSegment>(*this, previous)).get();
}

void PathQuadTile::drapeSegments(const QuadTreeMediator &terrain, int terrainTileHandle)
{
    if (!std::exchange(m_isDrapeNeeded, false))
        return;
    for (const auto &segment : m_segments)
        segment->drape(terrain, terrainTileHandle);
}

void PathQuadTile::drawSegments(const PathDrawStyle &style, double widthFactor)
{
    for (const auto &segment : m_segments)
        segment->draw(style, widthFactor);
}

void PathQuadTile::deleteDisplayLists()
{
    for (const auto &segment : m_segments)
        segment->deleteDisplayList();
    for (const auto &child : m_children) {
        if (child)
            child->deleteDisplayLists();
    }
}
