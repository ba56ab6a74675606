/*
 * Builds space meshes from plane or one-dimensional ones and computes vertex normals. The
 * constructors let VertexMesh take over the elements and then fill in vertex data;
 * calcMeshElMormals first sums face normals per vertex and then stores them in the vertex array.
 */
#include "geometry/mesh/Mesh3D.h"

#include "base/LumError.h"

Mesh3D::Mesh3D(const Mesh2D &source)
    : VertexMesh(source, GrVertexMode::Color | GrVertexMode::Normal | GrVertexMode::Texture, 3)
{
    for (int i = 0; i < m_vertexArray->count(); ++i) {
        m_vertexArray->setPoint(i, source.getPoint2D(i));
        m_vertexArray->setTexCoord(i, source.getPoint2D(i));
        m_vertexArray->setColor(i, 1, 1, 1);
    }
}

Mesh3D::Mesh3D(const Mesh1D &source)
    : VertexMesh(source, GrVertexMode::Normal | GrVertexMode::Texture, 3)
{
    for (int i = 0; i < m_vertexArray->count(); ++i)
        m_vertexArray->setTexCoord(i, {source.getValue(i), 0});
}

void Mesh3D::setPoint3D(int i, const P3D &p)
{
    if (m_vertexArray)
        m_vertexArray->setPoint(i, p);
}

void Mesh3D::calcMeshElMormals(int factor)
{
    if (!m_vertexArray)
        return;
    std::vector<V3D> sums(getNumVertices());
    for (const MeshEl *element : m_meshEls) {
        if (!element || element->getNumVertices() > 4 || !isSoundElement(*element))
            continue;
        if (element->getNumVertices() <= 2) {
            LumError(0, "Mesh3D::calcMeshElMormals", "Not a Polygon");
            continue;
        }
        const auto corner = [&](int i) { return getPoint3D(element->getVertex(i)); };
        // Left at its full length, twice the area of the corner triangle, which gives the
        // weighting: legs of 1 and 2 at a right angle add a vector of length 2.
        const V3D normal = cross(corner(1) - corner(0), corner(2) - corner(0));
        for (int i = 0; i < 3; ++i)
            sums[element->getVertex(i)] += normal;
    }
    // Normals need room in the array; the other bits of the mode are passed on unchanged.
    if (!(getVertexMode() & GrVertexMode::Normal))
        m_vertexArray->convert(getVertexMode() | GrVertexMode::Normal, -1);
    for (int i = 0; i < getNumVertices(); ++i)
        m_vertexArray->setNormal(i, sums[i].getNormalized() * factor);
}
