/*
 * Adds a vertex array to a polygonal mesh and handles it in copies, renumbering, float exports and
 * files. The array may be missing: methods that need one make it, and the others test for it and
 * do nothing or return an empty result. Copying a mesh gives the copy an array of its own.
 */
#include "geometry/mesh/VertexMesh.h"

#include "base/LumError.h"

namespace {

Ref<GrVertexArray> copyOf(const GrVertexArray *vertices)
{
    return vertices ? makeRef<GrVertexArray>(*vertices) : nullptr;
}

/// \a size floats of each record from \a offset on, of which the records have \a present.
std::vector<float> extract(const GrVertexArray &vertices, int offset, int present, int size)
{
    // The values start at 0, so components that the records lack stay 0: a 2D point (4, 5)
    // extracted with size 3 becomes 4, 5, 0.
    std::vector<float> values(std::size_t(vertices.count()) * size);
    for (std::size_t i = 0; i < std::size_t(vertices.count()); ++i)
        std::copy_n(vertices.data() + i * vertices.layout().recordLength + offset,
                    std::min(present, size), values.begin() + i * size);
    return values;
}

std::vector<float> extractAttribute(const GrVertexArray *vertices, int GrVertexLayout::*attribute,
                                    int size)
{
    if (!vertices)
        return {};
    const int offset = vertices->layout().*attribute;
    // Offset 0 means that the records lack the attribute. The result then still has its full
    // length, filled with zeros, whereas a missing array gives an empty one.
    return extract(*vertices, offset, offset ? size : 0, size);
}

} // namespace

VertexMesh::VertexMesh(const VertexMesh &source)
    : PolygonalMesh(source), m_vertexArray(copyOf(source.getVertexArray()))
{
}

// Only the number of vertices is taken over into the new array here, not their values.
VertexMesh::VertexMesh(const VertexMesh &source, int mode, int dimension)
    : PolygonalMesh(source, dimension),
      m_vertexArray(makeRef<GrVertexArray>(source.getNumVertices(), mode, dimension))
{
}

VertexMesh &VertexMesh::operator=(const VertexMesh &source)
{
    // Without this test, assigning a mesh to itself would exchange its array for a copy, and
    // references from makeVertexArray could be left dangling.
    if (&source != this)
        m_vertexArray = copyOf(source.getVertexArray());
    PolygonalMesh::operator=(source);
    return *this;
}

GrVertexArray &VertexMesh::makeVertexArray()
{
    if (!m_vertexArray)
        m_vertexArray = makeRef<GrVertexArray>(0, 0, dimension());
    return *m_vertexArray;
}

void VertexMesh::makePolygonWithVertices(int count)
{
    // The old array is replaced, not resized. It has to be in place before makePolygon, which gets
    // its vertex count.
    m_vertexArray = makeRef<GrVertexArray>(count, 0, dimension());
    makePolygon(getNumVertices());
}

std::vector<float> VertexMesh::getVerticesF() const
{
    // Three floats come out for each vertex in any dimension; a fourth coordinate is dropped.
    return m_vertexArray ? extract(*m_vertexArray, 0, m_vertexArray->dimension(), 3)
                         : std::vector<float>();
}

std::vector<float> VertexMesh::getNormalsF() const
{
    return extractAttribute(getVertexArray(), &GrVertexLayout::normalOffset, 3);
}

std::vector<float> VertexMesh::getColorsF() const
{
    return extractAttribute(getVertexArray(), &GrVertexLayout::colorOffset, 3);
}

std::vector<float> VertexMesh::getTexCoordsF() const
{
    return extractAttribute(getVertexArray(), &GrVertexLayout::texCoordOffset, 2);
}

bool VertexMesh::remapVertices(const IndexMap &map)
{
    if (!m_vertexArray)
        return false;
    // The map gives the new place for each old vertex. Only vertices move here; the vertex numbers
    // in the elements are left as they are.
    auto moved =
        makeRef<GrVertexArray>(map.newCount, m_vertexArray->mode(), m_vertexArray->dimension());
    for (int i = 0; i < m_vertexArray->count(); ++i)
        moved->copyVertex(*m_vertexArray, i, map[i]);
    m_vertexArray = std::move(moved);
    return true;
}

void VertexMesh::setGrowStep(int step)
{
    if (m_vertexArray)
        m_vertexArray->setGrowStep(step);
    // Room for step more elements is reserved even when there is no vertex array.
    m_meshEls.reserve(m_meshEls.count() + step);
}

void VertexMesh::shrink()
{
    if (m_vertexArray)
        m_vertexArray->shrinkToFit();
    m_meshEls.shrinkToFit();
}

bool VertexMesh::writeGeometry(FILE *file, MeshFile::Format format) const
{
    if (!m_vertexArray)
        return false;
    return format == MeshFile::Binary ? m_vertexArray->writeBinary(file)
                                      : m_vertexArray->writeAscii(file);
}

MeshFile::Result VertexMesh::readGeometry(FILE *file, MeshFile::Format format)
{
    // The previous vertices are given up before reading, so a failure does not bring them back.
    m_vertexArray = makeRef<GrVertexArray>(0, 0, dimension());
    const auto result = format == MeshFile::Binary ? m_vertexArray->readBinary(file)
                                                   : m_vertexArray->readAscii(file);
    // The file may have more dimensions than the mesh, but not fewer: 3D vertices are accepted for
    // a 2D mesh, while 2D vertices for a 3D mesh are replaced by an empty array.
    if (m_vertexArray->dimension() >= dimension())
        return result;

    m_vertexArray = makeRef<GrVertexArray>(0, 0, dimension());
    LumError(4, "Mesh::read", "Dimensions are not identical");
    // A failure of the read itself takes precedence over the mismatch.
    return result ? result : MeshFile::BadStructure;
}
