/*
 * Keeps vertices as equal records in one float vector and handles growth, conversion, editing and
 * lookup. The vector's size gives the capacity and m_count the part in use, so records from
 * m_count on are spare. The layout must be set before any space is requested, since it fixes the
 * record length. Adding and replacing pass through store, which clears a record, copies what the
 * layouts share and raises the count. Growth may move the buffer, so a pointer from data() does
 * not outlast it.
 */
#include "geometry/mesh/GrVertexArray.h"

#include "base/LumError.h"

#include <algorithm>
#include <climits>
#include <new>

GrVertexArray::GrVertexArray(int count, int mode, int dimension) : m_layout(mode, dimension)
{
    allocate(count, "GrVertexArray::GrVertexArray( int, int)");
}

// The copy starts with a reference count of its own; the source's owners do not hold it.
GrVertexArray::GrVertexArray(const GrVertexArray &source) : RefCounter()
{
    copyRecords(source, "GrVertexArray::GrVertexArray( GrVertexArray&)");
}

GrVertexArray::GrVertexArray(const GrVertexArray &source, int mode, int dimension)
    : m_layout(mode, dimension == -1 ? source.dimension() : dimension),
      m_growStep(source.m_growStep)
{
    // Only vertices in use are carried over, not spare capacity. If memory runs out the count is 0
    // and the loop does nothing.
    allocate(source.m_count, "GrVertexArray::GrVertexArray( GrVertexArray&, int)");
    for (int i = 0; i < m_count; ++i)
        copyVertex(source, i, i);
}

void GrVertexArray::copyFrom(const GrVertexArray &source)
{
    // Copying onto itself would wipe the records, because allocate clears them before the source
    // is read.
    if (&source != this)
        copyRecords(source, "GrVertexArray::GrVertexArray(GrVertexArray&)");
}

void GrVertexArray::copyRecords(const GrVertexArray &source, const char *where)
{
    m_layout = source.m_layout;
    m_growStep = source.m_growStep;
    // Space is claimed here, where a shortage is caught and reported; the assignment below then
    // fits into the buffer. On failure the array stays empty, with the source's layout.
    if (!allocate(source.capacity(), where))
        return;
    m_data = source.m_data;
    m_count = source.m_count;
}

void GrVertexArray::convert(int mode, int dimension)
{
    *this = GrVertexArray(*this, mode, dimension);
}

// Sets the number of records, not of floats, and leaves m_count alone. On failure the old records
// are still there. The caller keeps m_count within the new capacity.
bool GrVertexArray::setCapacity(long long records)
{
    if (records > INT_MAX)
        return false;
    try {
        m_data.resize(std::size_t(records) * m_layout.recordLength);
    } catch (const std::bad_alloc &) {
        return false;
    }
    return true;
}

bool GrVertexArray::allocate(int count, const char *where)
{
    // Clearing first makes resize fill every record with zeros instead of keeping old values.
    m_data.clear();
    const bool isAllocated = setCapacity(std::max(count, 0));
    if (!isAllocated)
        LumError(7, where, "Out of memory");
    // Taken from the capacity, so it is 0 after a failure.
    m_count = capacity();
    return isAllocated;
}

void GrVertexArray::setGrowStep(int records)
{
    m_growStep = std::max(records, 1);
}

void GrVertexArray::shrinkToFit()
{
    // Spare records are dropped first, since shrink_to_fit only gives back memory beyond the
    // vector's size.
    setCapacity(m_count);
    m_data.shrink_to_fit();
}

bool GrVertexArray::AddVert(const float *values)
{
    const GrVertex vertex(m_layout, values); // they may lie in the buffer that is about to move
    // Grows while one record is still free: at capacity 10 and step 10, the tenth vertex brings it
    // to 20. 0LL makes the sum long long, so that it cannot overflow before setCapacity checks it.
    if (m_count + 1 >= capacity() && !setCapacity(0LL + capacity() + m_growStep)) {
        LumError(7, "GrVertexArray::AddVert( float*)", "Out of memory");
        return false;
    }
    store(m_count, vertex);
    return true;
}

bool GrVertexArray::AddVert(const P3D &p)
{
    GrVertex vertex(mode(), dimension());
    vertex.setPoint(p);
    return AddVert(vertex.values());
}

bool GrVertexArray::addVertex(const P3D &position, const V3D &normal, const P2D &texCoord,
                              const ColorRGBA &color, float alpha, float intensity, int md)
{
    GrVertex vertex(mode(), dimension());
    vertex.setPoint(position);
    vertex.setNormal(normal);
    vertex.setTexCoord(texCoord);
    vertex.setColor(color.r, color.g, color.b);
    vertex.setAlpha(alpha);
    vertex.setIntensity(intensity);
    vertex.setMd(md);
    return AddVert(vertex.values());
}

bool GrVertexArray::addVertex(const GrVertexArray &source, int i)
{
    if (!source.isIndex(i)) {
        LumError(4, "GrVertexArray::addVertex( GrVertexArray)", "Index out of range");
        return false;
    }
    if (source.m_layout == m_layout)
        return AddVert(source.record(i));
    // Reading through the accessors gives alpha and intensity the value 1 where the source has
    // none, whereas addGrVertex would fill in 0.
    return addVertex(source.getPoint(i), source.getNormal(i), source.getTexCoord(i),
                     source.getColor(i), source.getAlpha(i), source.getIntensity(i),
                     source.getMd(i));
}

// Must run before the capacity is checked, because a conversion changes the record length and
// drops spare records.
bool GrVertexArray::takeLayoutOf(const GrVertex &vertex, bool adapt)
{
    const GrVertexLayout &wanted = vertex.layout();
    if (!adapt && wanted != m_layout) {
        LumError(4, "GrVertexArray::setVertex()",
                 wanted.mode != mode() ? "Vertex has wrong mode" : "Vertex has wrong dimension");
        return false;
    }
    // The array takes exactly the vertex's layout, not the union: if it has Normal and the vertex
    // only Color, it ends up with Color alone.
    if ((wanted.mode & ~mode()) || wanted.dimension > dimension())
        convert(wanted.mode, wanted.dimension);
    return true;
}

// The index must lie below the capacity. It may lie beyond the count, which then rises to take in
// the records between.
void GrVertexArray::store(int index, const GrVertex &vertex)
{
    // A reused record may hold old values, and copyCommon skips what the vertex lacks.
    std::fill_n(record(index), m_layout.recordLength, 0.0f);
    m_layout.copyCommon(record(index), vertex.layout(), vertex.values());
    m_count = std::max(m_count, index + 1);
}

int GrVertexArray::addGrVertex(const GrVertex &vertex, bool adapt)
{
    if (!takeLayoutOf(vertex, adapt))
        return 0;
    if (m_count >= capacity() && !setCapacity(0LL + capacity() + m_growStep)) {
        LumError(4, "GrVertexArray::addGrVertex()", "Cannot allocate memory");
        return -1;
    }
    store(m_count, vertex);
    return m_count - 1;
}

int GrVertexArray::setVertex(int index, const GrVertex &vertex, bool adapt)
{
    if (index < 0) {
        LumError(4, "GrVertexArray::setVertex()", "Index out of Range");
        return 0;
    }
    if (!takeLayoutOf(vertex, adapt))
        return 0;
    // Rounds up to a whole number of steps: index 25 with step 10 gives 30 records.
    if (index >= capacity() && !setCapacity((index / m_growStep + 1LL) * m_growStep)) {
        LumError(4, "GrVertexArray::setGrVertex()", "Cannot allocate memory");
        return -1;
    }
    store(index, vertex);
    return 1;
}

bool GrVertexArray::remVertex(int index)
{
    if (!isIndex(index)) {
        LumError(4, "GrVertexArray::remVertex()", "Index out of Range");
        return false;
    }
    // After the decrement m_count is the index of the old last vertex. Removing 1 of 5 moves
    // records 2 to 4 down to 1 to 3, so later indices drop by one. Removing the last vertex moves
    // nothing and keeps the capacity.
    if (index < --m_count) {
        std::copy(record(index + 1), record(m_count + 1), record(index));
        setCapacity(m_count);
    }
    return true;
}

bool GrVertexArray::copyVertex(const GrVertexArray &source, int sourceIndex, int index)
{
    if (!source.isIndex(sourceIndex) || !isIndex(index))
        return false;
    // Attributes that the source lacks keep their values here.
    m_layout.copyCommon(record(index), source.m_layout, source.record(sourceIndex));
    return true;
}

GrVertex GrVertexArray::vertexOrNothing(int index) const
{
    // The default vertex has no attributes, so the accessors built on this read 0 for a bad index.
    return isIndex(index) ? GrVertex(m_layout, record(index)) : GrVertex();
}

GrVertex GrVertexArray::getVertex(int index) const
{
    if (!isIndex(index))
        LumError(4, "GrVertexArray::getVertex()", "Index out of Range");
    return vertexOrNothing(index);
}

bool GrVertexArray::equalVertices(int i, int j, int modeMask) const
{
    if (!isIndex(i) || !isIndex(j))
        return false;
    const auto agree = [&](int offset, int size) {
        return std::equal(record(i) + offset, record(i) + offset + size, record(j) + offset,
                          [](float a, float b) { return std::abs(a - b) <= baseEpsilon; });
    };
    // Mask bits that the array lacks are ignored. The position is compared whatever the mask, so a
    // mask of 0 compares it alone.
    for (const auto &attribute : GrVertexLayout::attributes) {
        if ((mode() & modeMask & attribute.bit)
            && !agree(m_layout.*attribute.offset, attribute.size))
            return false;
    }
    return agree(0, dimension());
}

void GrVertexArray::AffinComb(int i, int j, int k, const V3D &weights, GrVertex &out) const
{
    // A first corner of another layout is what gives the report and the default vertex.
    out = ::AffinComb(out.layout() == m_layout ? getVertex(i) : out, getVertex(j), getVertex(k),
                      weights);
}

P3D GrVertexArray::getPoint(int index) const
{
    const P4D p = getPoint4D(index);
    return {p.x, p.y, p.z};
}

P4D GrVertexArray::getPoint4D(int index) const
{
    if (!isIndex(index))
        return {};
    const auto at = [&](int axis) { return axis < dimension() ? record(index)[axis] : 0.0; };
    // A vertex with fewer than four coordinates gets w = 0, unlike the default returned for a bad
    // index.
    return {at(0), at(1), at(2), at(3)};
}

float GrVertexArray::valueOrOne(int index, int offset) const
{
    return isIndex(index) && offset ? record(index)[offset] : 1;
}

bool GrVertexArray::setPosition(int index, std::initializer_list<double> coordinates)
{
    if (!isIndex(index))
        return false;
    // The shorter side decides: four coordinates on a plane array write x and y, and two on a
    // spatial one leave z as it was.
    std::copy_n(coordinates.begin(), std::min(int(coordinates.size()), dimension()), record(index));
    return true;
}

bool GrVertexArray::setAttribute(int index, int offset, std::initializer_list<double> values)
{
    // Offset 0 is the position, so writing an absent attribute there would move the vertex.
    if (!isIndex(index) || !offset)
        return false;
    std::copy(values.begin(), values.end(), record(index) + offset);
    return true;
}

bool GrVertexArray::setNormal(int index, const V3D &normal)
{
    return setAttribute(index, m_layout.normalOffset, {normal.x, normal.y, normal.z});
}

bool GrVertexArray::setTexCoord(int index, const P2D &texCoord)
{
    return setAttribute(index, m_layout.texCoordOffset, {texCoord.x, texCoord.y});
}

bool GrVertexArray::setColor(int index, float red, float green, float blue)
{
    return setAttribute(index, m_layout.colorOffset, {red, green, blue});
}

bool GrVertexArray::setAlpha(int index, float alpha)
{
    return setAttribute(index, m_layout.alphaOffset, {alpha});
}

bool GrVertexArray::setIntensity(int index, float intensity)
{
    return setAttribute(index, m_layout.intensityOffset, {intensity});
}

bool GrVertexArray::setMd(int index, int md)
{
    return setAttribute(index, m_layout.mdOffset, {double(md)});
}
