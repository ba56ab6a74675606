#pragma once

#include "geoobjects/draping/PathQuadTile.h"

#include <deque>

class PathPoint;

/// A line, cut into the tiles of the terrain on every level. The 3D view draws the pieces of those
/// tiles that the terrain has drawn, so the line always lies on the ground that is shown. Only what
/// is asked for is cut: a long edge crosses thousands of tiles, of which few are ever seen. Grid
/// coordinates throughout.
class PathQuadtree
{
public:
    PathQuadtree() { reset(); }

    /// Drops the line, as setBox() does.
    void reset();
    void setBox(const BBox2D &box);
    int getLevels() const { return m_levels; } ///< the deepest level
    void setLevels(int levels) { m_levels = levels; }

    /// Takes in what of the line lies within the box.
    void addLine(const std::vector<const PathPoint *> &points);

    /// Null where the line does not pass, and below the deepest level.
    PathQuadTile *findTile(unsigned key) const;
    PathQuadTile &getRoot() const { return *m_root; }

private:
    BBox2D m_box;
    int m_levels = 0;
    std::deque<PathRun> m_runs; ///< the tiles point at them
    std::unique_ptr<PathQuadTile> m_root;
};
