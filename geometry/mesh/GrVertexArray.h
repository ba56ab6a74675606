#pragma once

#include "base/RefCounter.h"
#include "geometry/mesh/GrVertex.h"
#include "geometry/mesh/MeshFile.h"

#include <cstdio>
#include <vector>

/// The vertices of a mesh: records of floats, packed so that OpenGL can draw from data().
/// Failures are reported through LumError; the accessors report nothing.
class GrVertexArray : public RefCounter
{
public:
    GrVertexArray(int count, int mode, int dimension); ///< all values 0
    GrVertexArray(const GrVertexArray &source);
    /// \a source in another layout; the dimension -1 keeps its own.
    GrVertexArray(const GrVertexArray &source, int mode, int dimension);
    GrVertexArray &operator=(const GrVertexArray &) = default;
    void copyFrom(const GrVertexArray &source);
    void convert(int mode, int dimension);

    const GrVertexLayout &layout() const { return m_layout; }
    int mode() const { return m_layout.mode; }
    int dimension() const { return m_layout.dimension; }
    int count() const { return m_count; }
    const float *data() const { return m_data.data(); }

    int capacity() const { return int(m_data.size() / m_layout.recordLength); }
    void setGrowStep(int records); ///< 10 when new, at least 1
    void shrinkToFit();

    /// These append; false when memory is exhausted.
    bool AddVert(const float *record);
    bool AddVert(const P2D &p) { return AddVert(P3D(p.x, p.y, 0)); }
    bool AddVert(const P3D &p);
    bool addVertex(const P3D &position, const V3D &normal, const P2D &texCoord,
                   const ColorRGBA &color, float alpha, float intensity, int md);
    bool addVertex(const GrVertexArray &source, int index);

    /// With \a adapt the array takes the layout of a vertex that has more attributes or
    /// coordinates, and a vertex that has fewer is filled up with zeros; without, the layouts must
    /// agree. 0 for a wrong layout or index, -1 when memory is exhausted.
    int addGrVertex(const GrVertex &vertex, bool adapt);          ///< else the new index
    int setVertex(int index, const GrVertex &vertex, bool adapt); ///< else 1; the array grows

    bool remVertex(int index);
    /// The position and the attributes that both arrays have.
    bool copyVertex(const GrVertexArray &source, int sourceIndex, int index);
    GrVertex getVertex(int index) const;
    /// Position and the attributes in \a modeMask agree within 1e-6.
    bool equalVertices(int i, int j, int modeMask) const;
    /// \a out must have the array's layout.
    void AffinComb(int i, int j, int k, const V3D &weights, GrVertex &out) const;

    /// What is not there reads as 0, but for alpha and intensity, which read as 1.
    P3D getPoint(int index) const;
    P2D getPoint2D(int index) const
    {
        if (!isIndex(index))
            return {};
        return {record(index)[0], dimension() > 1 ? record(index)[1] : 0};
    }
    P4D getPoint4D(int index) const; ///< (0, 0, 0, 1) out of range
    double getX(int index) const { return getPoint2D(index).x; }
    V3D getNormal(int index) const { return vertexOrNothing(index).getNormal(); }
    P2D getTexCoord(int index) const { return vertexOrNothing(index).getTexCoord(); }
    ColorRGBA getColor(int index) const { return vertexOrNothing(index).getColor(); }
    float getAlpha(int index) const { return valueOrOne(index, m_layout.alphaOffset); }
    float getIntensity(int index) const { return valueOrOne(index, m_layout.intensityOffset); }
    int getMd(int index) const { return vertexOrNothing(index).getMd(); }

    /// False when there is no such vertex or attribute.
    bool setPoint(int index, const P4D &p) { return setPosition(index, {p.x, p.y, p.z, p.w}); }
    bool setPoint(int index, const P3D &p) { return setPosition(index, {p.x, p.y, p.z}); }
    bool setPoint(int index, const P2D &p) { return setPosition(index, {p.x, p.y}); }
    bool setPoint(int index, double x) { return setPosition(index, {x}); }
    bool setNormal(int index, const V3D &normal);
    bool setTexCoord(int index, const P2D &texCoord);
    bool setColor(int index, float red, float green, float blue);
    bool setAlpha(int index, float alpha);
    bool setIntensity(int index, float intensity);
    bool setMd(int index, int md);

    /// The vertex block of a mesh file. A failure in the block's header leaves the array as it was,
    /// a later one leaves it empty.
    bool writeAscii(FILE *file) const;
    bool writeBinary(FILE *file) const;
    MeshFile::Result readAscii(FILE *file);
    MeshFile::Result readBinary(FILE *file);

private:
    bool isIndex(int index) const { return index >= 0 && index < m_count; }
    float *record(int index) { return m_data.data() + std::size_t(index) * m_layout.recordLength; }
    const float *record(int index) const
    {
        return m_data.data() + std::size_t(index) * m_layout.recordLength;
    }
    GrVertex vertexOrNothing(int index) const;
    float valueOrOne(int index, int offset) const;
    bool setPosition(int index, std::initializer_list<double> coordinates);
    bool setAttribute(int index, int offset, std::initializer_list<double> values);

    bool setCapacity(long long records);
    bool allocate(int count, const char *where);
    void copyRecords(const GrVertexArray &source, const char *where);
    bool takeLayoutOf(const GrVertex &vertex, bool adapt);
    void store(int index, const GrVertex &vertex);
    MeshFile::Result readRecordLines(class MeshFileReader &reader, int count);
    MeshFile::Result readRecordWords(class MeshFileReader &reader, int count);

    GrVertexLayout m_layout;
    std::vector<float> m_data;
    int m_count = 0;
    int m_growStep = 10;
};
