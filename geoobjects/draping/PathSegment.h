#pragma once

#include "base/algebra/Vector.h"
#include "geoobjects/drawing/DisplayList.h"

#include <optional>
#include <vector>

class PathPoint;
class PathQuadTile;
class QuadTreeMediator;
struct PathDrawStyle;

/// The piece of a line that runs through one tile. It keeps positions of its own, so that it can
/// still be drawn while its line is being edited.
class PathSegment
{
public:
    /// \a previous is the piece before it on the same level, null where the line begins.
    PathSegment(PathQuadTile &tile, PathSegment *previous);

    PathQuadTile *getTile() const { return m_tile; }
    PathSegment *getNext() const { return m_next; }

    void addPoint(const PathPoint &point);
    /// The line's last point before this piece.
    const std::optional<P2D> &previousPoint() const { return m_previousPoint; }
    /// Ends the piece: with the places where it enters and leaves the tile, simplified to what the
    /// tile can show, and a little longer at both ends. \a nextPoint is where the line goes on to.
    void refine(const std::optional<P2D> &nextPoint);
    const std::vector<P2D> &getSimplifiedPoints() const { return m_simplified; } ///< grid

    /// Lays the simplified points on the heights of that terrain tile.
    void drape(const QuadTreeMediator &terrain, int terrainTileHandle);
    const std::vector<P3D> &getVertices() const { return m_vertices; } ///< scene

    /// A ribbon above the ground, with an arrow at each of the line's own points.
    void draw(const PathDrawStyle &style, double widthFactor);
    void deleteDisplayList() { m_list.clear(); }

private:
    PathQuadTile *m_tile;
    PathSegment *m_next = nullptr;
    std::optional<P2D> m_previousPoint;
    bool m_goesOn = false;

    std::vector<P2D> m_ownPoints;     ///< until refine()
    std::vector<size_t> m_keptPoints; ///< indices into them
    std::vector<P2D> m_simplified;
    std::vector<P3D> m_vertices;
    DisplayList m_list;
};
