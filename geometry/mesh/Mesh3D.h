#pragma once

#include "geometry/mesh/Mesh2D.h"

/// A mesh in space.
class Mesh3D : public VertexMesh
{
public:
    Mesh3D() : VertexMesh(3) {}
    /// The source in the plane z = 0: white, its points as texture coordinates, room for normals.
    explicit Mesh3D(const Mesh2D &source);
    /// The source's elements, all vertices at the origin: its values as the first texture
    /// coordinate, room for normals.
    explicit Mesh3D(const Mesh1D &source);
    Ref<Mesh> newInstance() const override { return makeRef<Mesh3D>(); }
    MeshType getClassType() const override { return MeshType("Mesh3D"); }

    P3D getPoint3D(int i) const { return m_vertexArray ? m_vertexArray->getPoint(i) : P3D(); }
    void setPoint3D(int i, const P3D &p);

    /// Gives each vertex the mean normal of the triangles and quadrilaterals that have it among
    /// their first three, weighted by area, of length 1 and multiplied by \a factor.
    void calcMeshElMormals(int factor);
};
