#pragma once

#include "base/shapes/BBox2D.h"
#include "geoobjects/draping/PathSegment.h"

#include <array>
#include <memory>

/// One tile of a line's quadtree, with the pieces of the line that run through it. Its key is that
/// of the terrain tile in the same place (see TileKey).
class PathQuadTile
{
public:
    using Segments = std::vector<std::unique_ptr<PathSegment>>;

    PathQuadTile(unsigned key, const BBox2D &box) : m_key(key), m_box(box) {}

    unsigned getKey() const { return m_key; }
    const BBox2D &getBox() const { return m_box; }
    /// The tile of that key at or below this one; null for key 0, and without \a create for a tile
    /// that the line does not reach.
    PathQuadTile *find(unsigned key, bool create);
    /// 0 beyond the border of the quadtree. Rows count from the north.
    unsigned neighbourKey(int dx, int dy) const;

    /// Where the straight line comes into the tile and where it leaves; its ends when they lie in
    /// it.
    P2D entryPoint(const P2D &from, const P2D &to) const { return exitPoint(to, from); }
    P2D exitPoint(const P2D &from, const P2D &to) const;
    /// The key of the tile that the line enters next; 0 when it ends here or leaves the quadtree.
    unsigned exitTowards(const P2D &from, const P2D &to) const;
    /// What lies nearer than this to a simplified line can't be seen on this level.
    double tolerance() const { return m_box.width() / 200; }

    PathSegment *addSegment(PathSegment *previous);
    const Segments &getSegments() const { return m_segments; }
    /// Lays the pieces on that terrain tile, unless they lie there already.
    void drapeSegments(const QuadTreeMediator &terrain, int terrainTileHandle);
    void drawSegments(const PathDrawStyle &style, double widthFactor);
    void deleteDisplayLists(); ///< also of the tiles below

private:
    V2D sharesToBorders(const P2D &from, const P2D &to) const;

    unsigned m_key;
    BBox2D m_box;
    std::array<std::unique_ptr<PathQuadTile>, 4> m_children;
    Segments m_segments;
    bool m_isDrapeNeeded = false;
};
