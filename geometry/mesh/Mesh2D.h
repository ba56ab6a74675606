#pragma once

#include "base/shapes/BBox2D.h"
#include "geometry/mesh/Mesh1D.h"

/// Where a point lies in a plane mesh.
struct MeshLocation
{
    enum Kind {
        Outside = 0, ///< beyond edge \a index of the border \a element, or not found: null
        Inside = 1,
        OnEdge = 2,
        OnVertex = 3,  ///< \a index is its position in the element
        SplitEdge = 4, ///< never found, only given: the point is to take the place of this edge
    };

    MeshEl *element = nullptr;
    int index = 0;
    Kind kind = Outside;
};

/// A mesh in the plane.
class Mesh2D : public VertexMesh
{
public:
    Tr2D::Orientation orientation = Tr2D::Unknown; ///< of its elements

    Mesh2D() : VertexMesh(2) {}
    /// The source's elements over as many vertices, all at the origin.
    explicit Mesh2D(const Mesh1D &source) : VertexMesh(source, 0, 2) {}
    Ref<Mesh> newInstance() const override { return makeRef<Mesh2D>(); }
    MeshType getClassType() const override { return MeshType("Mesh2D"); }

    P2D getPoint2D(int i) const { return m_vertexArray ? m_vertexArray->getPoint2D(i) : P2D(); }
    void getBoundingBox2D(BBox2D &box) const; ///< of all vertices, used or not
    /// Of the first three vertices of \a element.
    Tr2D getTriangle(const MeshEl &element, Tr2D::Orientation known = Tr2D::Unknown) const;
    double getSignedArea(const MeshEl &element) const; ///< positive when counter-clockwise

    /// The first element that holds \a p, within 1e-6, as Inside. \a start is a hint.
    virtual MeshLocation getSurroundingEl(const P2D &p, MeshEl *start = nullptr) const;

    void invertOrientation() override;
    bool writeGeometry(FILE *file, MeshFile::Format format) const override;

private:
    bool holds(const MeshEl &element, const P2D &p) const;
};
