#pragma once

#include "base/Random.h"
#include "geometry/mesh/Mesh2D.h"
#include "geometry/triangulation/Cavity.h"
#include "geometry/triangulation/VertexQuadtreeGrid.h"

#include <functional>

/// Triangles in the plane, among which points are found and inserted. Counter-clockwise when new.
/// Points less than 1e-6 from a vertex or an edge count as lying on it.
///
/// Operations that take the lists \a added and \a removed, either of which may be null, fill them
/// with the triangles that they make and replace. Replaced triangles stay in the element list,
/// marked as deleted, up to the next compaction: by default that is the next insertion.
class TriangleMesh2D : public Mesh2D
{
public:
    /// For a quadtree grid: it then serves from a few vertices to a million.
    static constexpr int usualCellsPerSide = 10;

    /// After so many changes deleted triangles leave the list and are freed; never for 0 or less.
    int compactPeriod = 1;
    int changeCount = 0;
    /// The mesh is convex: a walk that reaches the border proves that the point lies outside.
    bool exactWalk = false;

    TriangleMesh2D() { orientation = Tr2D::CounterClockwise; }
    explicit TriangleMesh2D(const Mesh2D &source); ///< whose elements must be triangles
    TriangleMesh2D(const TriangleMesh2D &source);  ///< without index and quadtree grid
    TriangleMesh2D &operator=(const TriangleMesh2D &) = delete;
    /// A rectangle between two opposite corners, of \a rows times \a columns vertices, at least 2
    /// each.
    TriangleMesh2D(const P2D &a, const P2D &b, int rows, int columns,
                   Tr2D::Orientation orientation);
    Ref<Mesh> newInstance() const override { return makeRef<TriangleMesh2D>(); }
    MeshType getClassType() const override { return MeshType("TriangleMesh2D"); }

    /// Lets location start near its point, from now on; also builds the vertex index.
    void buildQuadtreeGrid(const BBox2D &box, int cellsPerSide);
    void buildQuadtreeGridFromBounds(int cellsPerSide);
    const VertexQuadtreeGrid *getQuadtreeGrid() const { return m_quadtreeGrid.get(); }

    /// A point outside has its border edge only with exactWalk.
    MeshLocation getSurroundingEl(const P2D &p, MeshEl *start = nullptr) const override;
    /// From triangle to triangle towards \a p, up to the border or, if asked, a constrained edge.
    MeshLocation walk(const P2D &p, MeshEl *start, bool stopAtConstrained) const;
    /// Tries every triangle. Between two vertices that are one step of a float apart, its
    /// tolerance can put \a p in the wrong one, or in none.
    MeshLocation searchAll(const P2D &p) const;

    /// Takes a vertex of the array into the triangulation. Returns its number, that of a vertex
    /// which is there already, or -1.
    int insert(int vertex, MeshElList *added = nullptr, MeshElList *removed = nullptr,
               MeshEl *start = nullptr);
    /// The same for a new vertex, which stays in the array only when it is taken.
    int insertVertex(const GrVertex &vertex, MeshElList *added = nullptr,
                     MeshElList *removed = nullptr, MeshEl *start = nullptr);
    int insertPoint(const P2D &p, MeshElList *added = nullptr, MeshElList *removed = nullptr,
                    MeshEl *start = nullptr);

    /// The two steps of an insertion: what a vertex at \a p replaces, and the fan of triangles
    /// around it in their place. fillCavity() uses the old triangles again.
    virtual Cavity computeCavity(const P2D &p, const MeshLocation &location) const;
    bool fillCavity(int vertex, const Cavity &cavity);
    bool fillCavityListed(int vertex, const Cavity &cavity, MeshElList *added, MeshElList *removed);

    /// Only a DelaunayMesh2D has an answer to these.
    virtual void computeCavityShared(const P2D &, const MeshLocation &, Cavity &) const {}
    virtual int cavitySize(const P2D &, MeshEl * /*start*/) const { return 0; }
    virtual bool inCircle(int, int, int, int) const { return false; }

    void clear() override;
    bool remapMeshElVertices(const IndexMap &map) override;
    /// Elements that are no triangles are a failure; links that only one side knows are dropped.
    MeshFile::Result readTopology(FILE *file, MeshFile::Format format) override;

protected:
    struct BorderEdge
    {
        int start;
        NeighbourInfo inside;
    };
    /// Of the triangle beyond an edge.
    using TriangleTest = std::function<bool(const NeighbourInfo &)>;

    bool isSoundElement(const MeshEl &element) const override;

    /// The side of a triangle's edge, by Line2D::side(), that lies outside the triangle.
    int outerSide() const { return orientation == Tr2D::Clockwise ? -1 : 1; }
    /// Whether \a p makes a triangle of the mesh's orientation with this edge of a cavity.
    bool isFacing(const NeighbourInfo &edge, const P2D &p) const;
    /// For each vertex a triangle at or near it, for a start; none without a quadtree grid. In a
    /// large mesh this is much faster than one by one, as the waits for memory overlap.
    MeshElList findStarts(const std::vector<int> &vertices) const;
    MeshEl *newTriangle(int a, int b, int c) const;
    MeshEl *newBorder(const std::vector<BorderEdge> &edges) const; ///< linked to the triangles

    /// Like searchAll(), but without the tolerance, which among slivers puts a point on the wrong
    /// edge. With exactWalk, a point outside gets the nearest border edge that it sees.
    MeshLocation locateExactly(const P2D &p) const;

    /// Whether a point less than 1e-6 from the line of a border edge can see that edge.
    enum Sight { Tolerant, Exact };
    /// The triangles at \a location, and those around them that are \a inTheWay.
    void growCavity(const P2D &p, const MeshLocation &location, const TriangleTest &inTheWay,
                    Cavity &cavity, Sight sight = Tolerant) const;
    /// The same, but unusable unless a fan around \a p fills it.
    void growFanCavity(const P2D &p, const MeshLocation &location, const TriangleTest &inTheWay,
                       Cavity &cavity, Sight sight = Tolerant) const;
    /// One triangle for each edge of the boundary, linked to it and to each other, in \a fan.
    void makeFan(int vertex, const Cavity &cavity, bool reuse, MeshElList &fan) const;
    /// The cavity's border gets the \a edges in place of those that the cavity takes.
    void replaceBorderEdges(const Cavity &cavity, std::vector<BorderEdge> edges);
    /// Enters new triangles in list and index, marks the old ones as deleted, and counts a change.
    void replaceTriangles(const MeshElList &old, const MeshElList &made, MeshElList *added,
                          MeshElList *removed);
    void fileVertex(int vertex); ///< in the quadtree grid, when there is one
    /// Builds the vertex index anew and takes vertices without a triangle out of the quadtree grid.
    void forgetUnusedVertices();
    void compact();
    void compactWhenDue();

    std::unique_ptr<VertexQuadtreeGrid> m_quadtreeGrid;
    mutable Random m_random;

private:
    void buildGrid(const P2D &a, const P2D &b, int rows, int columns);
    void dropOneSidedLinks();
    MeshLocation classify(const P2D &p, MeshEl &triangle) const;
    MeshLocation onEdge(const P2D &p, MeshEl &triangle, int edge) const;
    enum BorderEdges { All, Visible };
    MeshLocation findNearestBorder(const P2D &p, BorderEdges among) const;
    MeshLocation locateAlongBorder(const P2D &p) const;
    MeshEl *findStartNear(const P2D &p, MeshEl *given) const;
    MeshEl *pickRandomTriangle() const;
    void seedAtEdge(const MeshLocation &location, Cavity &cavity) const;
    void seedAtVisibleBorder(const P2D &p, const MeshLocation &location, Sight sight,
                             Cavity &cavity) const;
    void takeIntoCavity(MeshEl &triangle, int entryEdge, Cavity &cavity) const;
    void closeFan(int vertex, const Cavity &cavity, const MeshElList &fan);

    /// Working areas, kept for their room.
    mutable std::vector<NeighbourInfo> m_front;
    MeshElList m_fan;
};
