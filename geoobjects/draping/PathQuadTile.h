#pragma once

#include "base/shapes/BBox2D.h"
#include "geoobjects/draping/PathSegment.h"
#include "geoobjects/drawing/DisplayList.h"

#include <array>
#include <memory>

struct PathDrawStyle;

/// One tile of a line's quadtree, with the pieces of the line that run through it. Its key is that
/// of the terrain tile in the same place (see TileKey). The tiles below it and its pieces are made
/// when they are first asked for.
class PathQuadTile
{
public:
    PathQuadTile(unsigned key, const BBox2D &box) : m_key(key), m_box(box) {}

    const BBox2D &getBox() const { return m_box; }
    void addStretch(const PathStretch &stretch) { m_stretches.push_back(stretch); }
    /// The tile of that key at or below this one; null where the line does not pass.
    PathQuadTile *find(unsigned key);

    /// Where the straight line comes into the tile and where it leaves; its ends when they lie in
    /// it.
    P2D entryPoint(const P2D &from, const P2D &to) const { return exitPoint(to, from); }
    P2D exitPoint(const P2D &from, const P2D &to) const;
    /// What lies nearer than this to a simplified line can't be seen on this level.
    double tolerance() const { return m_box.width() / 200; }

    const std::vector<PathSegment> &getSegments();
    /// Lays the pieces on that terrain tile, unless they lie there already.
    void drapeSegments(const QuadTreeMediator &terrain, int terrainTileHandle);
    void drawSegments(const PathDrawStyle &style, double widthFactor);
    void deleteDisplayLists(); ///< also of the tiles below

private:
    V2D sharesToBorders(const P2D &from, const P2D &to) const;
    bool isCrossed(const P2D &from, const P2D &to) const;
    void split();

    unsigned m_key;
    BBox2D m_box;
    std::vector<PathStretch> m_stretches;
    bool m_isSplit = false;
    std::array<std::unique_ptr<PathQuadTile>, 4> m_children;
    std::vector<PathSegment> m_segments;
    bool m_isDraped = false;
    DisplayList m_list;
};
