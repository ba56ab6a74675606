#pragma once

#include "base/algebra/Vector.h"
#include "geoobjects/drawing/Ribbon.h"

#include <vector>

class PathQuadTile;
class QuadTreeMediator;

/// A line as far as it lies on the terrain without a break. Grid coordinates.
struct PathRun
{
    std::vector<P2D> points;
    std::vector<bool> isKept; ///< stays however much the line is simplified
};

/// Where a run goes through a tile: its points from \a begin up to \a end lie in there. It comes
/// from the point before them and goes on to the one behind, where the run has these.
struct PathStretch
{
    const PathRun *run;
    int begin, end;

    bool comesFromOutside() const { return begin > 0; }
    bool goesOn() const { return end < int(run->points.size()); }
};

/// The piece of a line that runs through one tile, ready to be drawn.
class PathSegment
{
public:
    /// With the places where it enters and leaves the tile, simplified to what the tile can show,
    /// and a little longer at both ends.
    PathSegment(const PathQuadTile &tile, const PathStretch &stretch);

    const std::vector<P2D> &getSimplifiedPoints() const { return m_simplified; } ///< grid

    /// Lays the simplified points on the heights of that terrain tile.
    void drape(const QuadTreeMediator &terrain, int terrainTileHandle);
    const std::vector<P3D> &getVertices() const { return m_vertices; } ///< scene

    void addArrows(std::vector<Ribbon::Arrow> &arrows) const; ///< one at each of the line's points

private:
    bool m_comesFromOutside, m_goesOn;
    std::vector<P2D> m_simplified;
    std::vector<P3D> m_vertices;
};
