#pragma once

#include "geometry/triangulation/DelaunayMesh2D.h"

/// The Delaunay triangulation of a region between loops: insert the loops' vertices, insert their
/// edges, and sift out the triangles that lie outside. insertLoops() does all three.
class ConstrDelMesh2D : public DelaunayMesh2D
{
public:
    ConstrDelMesh2D() { exactWalk = false; }
    explicit ConstrDelMesh2D(const Mesh2D &source) : DelaunayMesh2D(source) {}
    /// A rectangle as in TriangleMesh2D, with a constrained outline.
    ConstrDelMesh2D(const P2D &a, const P2D &b, int rows, int columns,
                    Tr2D::Orientation orientation);
    Ref<Mesh> newInstance() const override { return makeRef<ConstrDelMesh2D>(); }
    MeshType getClassType() const override { return MeshType("ConstrDelMesh2D"); }

    /// For an empty mesh; the \a loops name \a vertices. False, and reported, when these make no
    /// triangle, when an edge of a loop can't be inserted, or when the loops are a tangle of many
    /// thousand crossings.
    bool insertLoops(const GrVertexArray &vertices, const MeshElList &loops);
    /// Deletes the triangles whose centroid lies inside an even number of \a loops, counted from
    /// \a parity on. When any are deleted, no edge stays constrained.
    void sift(const GrVertexArray &vertices, const MeshElList &loops, int parity);

    /// Leads the border through the unused \a vertex, inside or outside the mesh, in place of the
    /// edge that runs from \a from to \a to in its triangle. New triangles get the \a region. 1
    /// when done, 0 when the border can't go there, -1 for wrong arguments.
    int replaceEdge(int from, int vertex, int to, MeshElList *added = nullptr, int region = 0);

    /// Inserts vertices until no circumradius is above \a maxRadius, and splits border and
    /// constrained edges for that. Free vertices that get too close to these leave the
    /// triangulation. Where sharp angles keep asking for more, it stops at a multiple of the
    /// vertices that the size needs.
    void refine(double maxRadius);

private:
    class Refinement;

    NeighbourInfo findBorderEdge(int from, int to) const;
    int moveBorderInwards(int from, int vertex, int to, const MeshLocation &location,
                          MeshElList &added);
    bool cutOffBorderEdge(int from, int vertex, int to);
};
