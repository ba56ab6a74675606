#pragma once

#include "geometry/triangulation/TriangleMesh2D.h"

/// A triangulation in which no vertex lies inside the circumcircle of a triangle, unless a
/// constrained edge hides it. The same input gives the same mesh in every run.
///
/// Inserting points takes time in the square of their number when all of them lie on the border or
/// on a few lines.
///
///     DelaunayMesh2D mesh;
///     mesh.buildQuadtreeGrid(box, mesh.usualCellsPerSide); // for many points
///     mesh.insert(vertices);
///     mesh.insertEdge(3, 7);
///     const std::vector<int> triangles = mesh.getMeshElIndices();
class DelaunayMesh2D : public TriangleMesh2D
{
public:
    DelaunayMesh2D() { exactWalk = true; }
    using TriangleMesh2D::TriangleMesh2D;
    Ref<Mesh> newInstance() const override { return makeRef<DelaunayMesh2D>(); }
    MeshType getClassType() const override { return MeshType("DelaunayMesh2D"); }

    /// Appends all \a vertices to the mesh's and inserts them, in insertionOrder(). One that can't
    /// be inserted is reported and left without triangles. False when they make no first triangle.
    bool insert(const GrVertexArray &vertices);
    using TriangleMesh2D::insert;
    static std::vector<int> insertionOrder(int count, Random &random);

    /// Takes a vertex out of the triangulation; it stays in the array. 1 when done, 0 when not,
    /// which is reported, and -1 for a vertex of a border of three. A vertex on a constrained edge
    /// goes to removePointOnConstrEdge(), which fills no lists.
    int removePoint(int vertex, MeshElList *added = nullptr, MeshElList *removed = nullptr,
                    MeshEl *start = nullptr);
    /// For a vertex between two constrained edges in one line, which become one.
    bool removePointOnConstrEdge(int vertex);

    /// Makes the segment between two vertices a constrained edge: several where it passes through
    /// vertices or crosses constrained edges, which get a new vertex there. \a star, the triangles
    /// around \a start, saves a search. A crossing is rounded to floats while the tolerance stays
    /// 1e-6: with large coordinates, edges that cross can fail, which is reported.
    bool insertEdge(int start, int end, MeshElList *added = nullptr, MeshElList *removed = nullptr,
                    const MeshElList *star = nullptr);
    /// Inserts the points first. When \a start can't be inserted, the mesh is written to the file
    /// "startpoint.mesh".
    bool insertEdge(const P2D &start, const P2D &end);
    /// Lifts the constraint from the edge between two points, if there is one, and makes the mesh
    /// Delaunay again. False when \a a, which is at \a location, is no vertex.
    bool releaseSegment(const P2D &a, const P2D &b, const MeshLocation *location = nullptr);

    /// Whether vertex \a k lies strictly inside the circumcircle of the triangle (i, j, l).
    bool inCircle(int i, int j, int k, int l) const override;
    /// How many triangles a vertex at \a p would replace; 0 outside and on a vertex.
    int cavitySize(const P2D &p, MeshEl *start) const override;
    Cavity computeCavity(const P2D &p, const MeshLocation &location) const override;
    void computeCavityShared(const P2D &p, const MeshLocation &location,
                             Cavity &cavity) const override;

    /// The two steps of splitting the edge at \a location at several \a points, given in their
    /// order along it, from either end. Their \a vertices need not be in the array yet.
    Cavity computeEdgeCavity(const std::vector<P2D> &points, const MeshLocation &location) const;
    bool fillEdgeCavity(std::vector<P2D> points, std::vector<int> vertices, const Cavity &cavity,
                        MeshElList *added, MeshElList *removed);

    /// A vertex that the channel of a new edge encloses, or -1.
    int findChannelVertex(const Cavity &channel) const;
    bool fillChannel(const Cavity &channel, MeshElList *added, MeshElList *removed);

protected:
    int circleTest(const MeshEl &triangle, const P2D &p) const; ///< as Tr2D::inCircle()
    MeshLocation findVertex(int vertex, MeshEl *start) const;   ///< a triangle that has it

private:
    class EdgeInsertion;

    bool makeFirstTriangle(const GrVertexArray &vertices, std::vector<int> &order);
    bool isInTheWay(const NeighbourInfo &edge, const P2D &p) const;
    bool insertAmongSlivers(int vertex);
    void insertInOrder(std::vector<int> order, int firstPosition, int vertexOffset);

    bool wouldFoldBorder(int vertex, const Cavity &star) const;
    std::optional<MeshElList> fillStar(const Cavity &star) const;
    std::optional<std::vector<int>> findEars(const std::vector<NeighbourInfo> &chain) const;
    std::optional<MeshElList> fillBorderChain(const Cavity &star);
    Cavity findHiddenByEdge(MeshEl &triangle, int edge) const;
    void restoreDelaunay(MeshEl &triangle, int edge);
    bool releaseEdge(int from, int to, MeshEl *atFrom = nullptr);
};
