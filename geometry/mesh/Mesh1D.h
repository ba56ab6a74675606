/*
 * Gives vertices a single coordinate, kept as x in the vertex array; without an array, values read
 * as 0.
 */
#pragma once

#include "geometry/mesh/VertexMesh.h"

/// A mesh whose vertices are numbers.
class Mesh1D : public VertexMesh
{
public:
    Mesh1D() : VertexMesh(1) {}
    Ref<Mesh> newInstance() const override { return makeRef<Mesh1D>(); }
    MeshType getClassType() const override { return MeshType("Mesh1D"); }

    double getValue(int i) const { return m_vertexArray ? m_vertexArray->getX(i) : 0; }
};
