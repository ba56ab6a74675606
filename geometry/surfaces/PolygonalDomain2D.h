#pragma once

#include "geometry/triangulation/ConstrDelMesh2D.h"

/// A region between polygon loops, which are its elements: loop 0 runs counter-clockwise around it,
/// all others clockwise around its holes.
///
///     PolygonalDomain2D domain;
///     const int loop = domain.addLoop(4);
///     for (int i = 0; i < 4; ++i)
///         domain.setLoopPoint(loop, i, corners[i]);
///     const auto mesh = domain.triangulate(Tr2D::CounterClockwise,
///     PolygonalDomain2D::FrontOnGrid);
class PolygonalDomain2D : public Mesh2D
{
public:
    enum Method : short {
        Delaunay = 0,             ///< of all vertices, also those on no loop
        DelaunayWithQuadtree = 1, ///< the same, faster for many
        FrontOnGrid = 2,          ///< of the loops' vertices
        FrontOnMatrix = 3,        ///< the same, for vertices on a lattice
        PlaneSweep = 4,           ///< not available
        DelaunayWall = 5,         ///< not available
    };

    Ref<Mesh> newInstance() const override { return makeRef<PolygonalDomain2D>(); }
    MeshType getClassType() const override { return MeshType("PolygonalDomain2D"); }

    int addLoop(int count); ///< of positions that are not set yet; returns its number
    /// Moves the vertex at that position, or makes one. False when there is no such position.
    bool setLoopPoint(int loop, int position, const P2D &p);
    bool setLoopVertex(int loop, int position, int vertex);
    P2D getLoopPoint(int loop, int position) const; ///< (0, 0) when it is not set

    /// The constrained Delaunay triangulation, over a copy of the vertices; null, and reported,
    /// when the loops are not as they should be. The Delaunay methods give counter-clockwise
    /// triangles always.
    Ref<ConstrDelMesh2D> triangulate(Tr2D::Orientation wanted, Method method);
    /// The same after each loop has lost all vertices that it can without getting in the way of
    /// another, those of the least alpha first and none of -100 or less. They stay in the vertex
    /// array.
    Ref<ConstrDelMesh2D> reduceAndTriangulate() const;

protected:
    bool isSoundElement(const MeshEl &element) const override;

private:
    int getLoopVertex(int loop, int position) const;
    bool checkLoops();
};
