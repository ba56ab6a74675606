#pragma once

#include "geoobjects/draping/PathQuadTile.h"

class LinkedPathPoint;

/// A line, cut into the tiles of the terrain on every level. The 3D view draws the pieces of those
/// tiles that the terrain has drawn, so the line always lies on the ground that is shown. Tiles
/// exist only where the line passes. Grid coordinates throughout.
class PathQuadtree
{
public:
    PathQuadtree() { reset(); }

    /// Drops all tiles, as setBox() does.
    void reset();
    void setBox(const BBox2D &box);
    int getLevels() const { return m_levels; } ///< the deepest level
    void setLevels(int levels) { m_levels = levels; }

    /// 0 and null outside the box or the levels.
    unsigned tileKey(const P2D &position, int level) const;
    PathQuadTile *findTile(const P2D &position, int level)
    {
        return getTile(tileKey(position, level));
    }
    PathQuadTile *getTile(unsigned key) { return m_root->find(key, true); }
    PathQuadTile &getRoot() const { return *m_root; }
    bool hasTile(unsigned key) const { return m_root->find(key, false); }

    /// Cuts in what of the line lies within the box. The points must be in no segment yet.
    void addLine(const std::vector<LinkedPathPoint *> &points);

private:
    void addRun(const std::vector<LinkedPathPoint *> &points);
    PathSegment *walk(PathSegment *segment, const P2D &from, const P2D &to, int level);

    BBox2D m_box;
    int m_levels = 0;
    std::unique_ptr<PathQuadTile> m_root;
};
