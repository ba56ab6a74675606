#pragma once

#include "base/shapes/Tr3D.h"
#include "geometry/GeoObject.h"
#include "geometry/surfaces/Domain2D.h"

/// Refines the parameter net of a surface where its flat triangles stray most from the surface,
/// until all keep to a tolerance. A derived class measures that. Tells of its progress on standard
/// output.
///
/// Leading vertices of the start mesh that have an md are the domain's border, each loop with an md
/// of its own. Those without a triangle are put back into the border, with their alpha as their
/// error.
class ApproxStruct : public GeoObject, public RefCounter
{
public:
    enum ErrorMode {
        AtSameParameters = 0, ///< the distance to the triangle's point of the same parameters
        ToTriangle = 1,       ///< the distance to the triangle
        ByAttributes = 2,     ///< compareRecords()
    };
    /// A triangle of the net, its image in space, and the surface's vertices at its corners.
    struct Triangle
    {
        Tr2D plane;
        Tr3D space;
        std::array<GrVertex, 3> records;

        Triangle() = default;
        Triangle(const Tr2D &parameters, const std::array<GrVertex, 3> &corners);
    };

    int vertexMode = 0, vertexDim = 3; ///< of the surface's vertices, the records
    int rebuildPeriod = 1000;          ///< so often replaced triangles are freed

    virtual GeoType getClassType() const { return GeoType("ApproxStruct"); }
    virtual void setDomain(Domain2D *domain) { m_domain = Ref<Domain2D>::share(domain); }
    /// The record of the start mesh's next vertex, in place of getVertexRecord().
    virtual void addVertexRecord(const GrVertex &record, double *statistics = nullptr);

    /// Refines \a startMesh in place or, without one, a mesh of its own. False for another \a mode
    /// than an ErrorMode, and for records of another layout than was set.
    bool run(double tolerance, int mode, ConstrDelMesh2D *startMesh);
    virtual bool approximate(double tolerance, ConstrDelMesh2D *startMesh);
    ConstrDelMesh2D *getMesh() const { return m_mesh.get(); }
    GrVertexArray *getResults() const
    {
        return m_results.get();
    } ///< a record for each of its vertices

    /// Puts a border vertex between its nearest neighbours in the mesh. As replaceEdge(); -1 also
    /// for a vertex that is not waiting for that.
    int insertEdgeVertex(int vertex, ConstrDelMesh2D &mesh, MeshElList &added);
    /// Triangulates \a polygon and refines its border.
    virtual Ref<ConstrDelMesh2D> adaptPolygon(PolygonalDomain2D &polygon);
    /// Leads the border through the points of splitBorderEdge(); returns the border elements.
    virtual MeshElList refineBorder(ConstrDelMesh2D &mesh);
    virtual Ref<GrVertexArray> makeResultArray(const Mesh2D &polygon) const;

    /// What a derived class supplies.
    virtual GrVertex getVertexRecord(const P2D &) const { return {}; }
    /// The greatest error in \a triangle, where it is, and the surface's record there.
    virtual double getMax(MeshEl &triangle, P2D &point, GrVertex &record);
    virtual P2D getMaxFlip();
    virtual std::vector<Triangle> getTriangles() const { return {}; } ///< the finest that it knows

protected:
    virtual void prepare() {}
    virtual void initializeAdapMesh(); ///< for a run without start mesh
    virtual void setMesh(ConstrDelMesh2D *mesh, GrVertexArray *results);
    /// New points for an edge of the border, in their order from its start.
    virtual std::vector<P2D> splitBorderEdge(const Segment2D &) { return {}; }
    virtual double compareRecords(const GrVertex & /*interpolated*/,
                                  const GrVertex & /*exact*/) const
    {
        return 0;
    }
    /// \a statistics holds its count first; this adds a sample of 0.
    virtual void countSample(double *statistics) const;

    /// A border with vertices of its own takes no others.
    bool isBarred(const P2D &p, MeshEl &triangle) const;
    void loadTriangle(const MeshEl &triangle); ///< makes it the one that errors are measured in
    virtual double getError(const P2D &p, const GrVertex &exact); ///< -1 outside
    double getErrorAt(const V3D &barycentric, const GrVertex &exact) const;

    Ref<Domain2D> m_domain;
    Ref<ConstrDelMesh2D> m_mesh;
    Triangle m_triangle;

private:
    class Refinement;

    struct BorderVertex
    {
        int loop;
        float importance;
        bool isInserted = false;
    };

    bool hasOwnLayout(const GrVertex &record) const;
    void findBorderVertices();
    bool makeStartResults();
    int findInsertedNeighbour(int vertex, int direction) const;

    Ref<GrVertexArray> m_results;
    std::vector<GrVertex> m_vertexRecords;
    std::vector<BorderVertex> m_borderVertices; ///< by vertex number
    ErrorMode m_errorMode = AtSameParameters;
};
