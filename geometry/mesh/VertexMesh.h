#pragma once

#include "geometry/mesh/PolygonalMesh.h"

/// What Mesh1D, Mesh2D and Mesh3D have in common: their vertex numbers are those of a vertex array.
class VertexMesh : public PolygonalMesh
{
public:
    VertexMesh &operator=(const VertexMesh &source);

    GrVertexArray *getVertexArray() const final { return m_vertexArray.get(); } ///< null when new
    void setVertexArray(Ref<GrVertexArray> vertices) { m_vertexArray = std::move(vertices); }
    /// The vertex array, after an empty one without attributes has been made if there was none.
    GrVertexArray &makeVertexArray();

    int getVertexMode() const override { return m_vertexArray ? m_vertexArray->mode() : 0; }
    int getNumVertices() const override { return m_vertexArray ? m_vertexArray->count() : 0; }
    std::vector<float> getVerticesF() const override;
    std::vector<float> getNormalsF() const override;
    std::vector<float> getColorsF() const override;
    std::vector<float> getTexCoordsF() const override;
    bool remapVertices(const IndexMap &map) override;

    void setGrowStep(int step);
    void shrink(); ///< gives back the room that vertices and elements do not need

    bool writeGeometry(FILE *file, MeshFile::Format format) const override;
    /// Vertices with fewer coordinates than the mesh has dimensions are a failure.
    MeshFile::Result readGeometry(FILE *file, MeshFile::Format format) override;

protected:
    explicit VertexMesh(int dimension) : PolygonalMesh(dimension) {}
    VertexMesh(const VertexMesh &source);
    /// The source's elements over as many new vertices, all of whose values are 0.
    VertexMesh(const VertexMesh &source, int mode, int dimension);

    /// Makes the mesh one polygon over so many new vertices.
    void makePolygonWithVertices(int count);

    Ref<GrVertexArray> m_vertexArray;
};
