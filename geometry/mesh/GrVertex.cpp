/*
 * Computes where each attribute lies in a packed record of floats, and builds, converts and blends
 * single vertices on that basis. The attribute table drives both the layout constructor and
 * copyCommon, so offsets and copying follow one order. Vertex accessors go through the offsets,
 * where 0 means absent; that works because the position always fills at least slot 0.
 */
#include "geometry/mesh/GrVertex.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

#include <algorithm>
#include <climits>

// The order here fixes the order in every record, and so the binary file format too. The words end
// in a blank because writeAscii puts them out back to back.
const std::array<GrVertexLayout::Attribute, 6> GrVertexLayout::attributes = {{
    {GrVertexMode::Intensity, 1, "intensity ", &GrVertexLayout::intensityOffset},
    {GrVertexMode::Color, 3, "color ", &GrVertexLayout::colorOffset},
    {GrVertexMode::Normal, 3, "normal ", &GrVertexLayout::normalOffset},
    {GrVertexMode::Texture, 2, "textur ", &GrVertexLayout::texCoordOffset},
    {GrVertexMode::Alpha, 1, "alpha ", &GrVertexLayout::alphaOffset},
    {GrVertexMode::Md, 1, "md ", &GrVertexLayout::mdOffset},
}};

GrVertexLayout::GrVertexLayout(int wantedMode, int wantedDimension)
    : dimension(std::clamp(wantedDimension, 1, maxDimension)), mode(wantedMode & GrVertexMode::all),
      recordLength(dimension)
{
    // Dropping Intensity also bounds the record: 4 coordinates and 3 + 3 + 2 + 1 + 1 attribute
    // floats make the 14 of maxRecordLength.
    if (mode & GrVertexMode::Color)
        mode &= ~GrVertexMode::Intensity;
    // Attributes are packed without gaps. Color, Normal and Alpha behind 3 coordinates get the
    // offsets 3, 6 and 9, and recordLength ends at 10.
    for (const Attribute &attribute : attributes) {
        if (mode & attribute.bit) {
            this->*attribute.offset = recordLength;
            recordLength += attribute.size;
        }
    }
}

// Whatever the source lacks keeps its value in the record, so a caller that wants zeros there must
// clear the record first. The two records must not overlap.
void GrVertexLayout::copyCommon(float *record, const GrVertexLayout &sourceLayout,
                                const float *source) const
{
    std::copy_n(source, std::min(dimension, sourceLayout.dimension), record);
    for (const Attribute &attribute : attributes) {
        if (mode & sourceLayout.mode & attribute.bit)
            std::copy_n(source + sourceLayout.*attribute.offset, attribute.size,
                        record + this->*attribute.offset);
    }
}

GrVertex::GrVertex(int mode, const P2D &position) : GrVertex(mode, 2)
{
    setPoint({position.x, position.y, 0});
}

GrVertex::GrVertex(const P2D &position, const GrVertex &attributes)
    : GrVertex(attributes, attributes.m_layout.mode, 2)
{
    // Replaces the coordinates taken over from the other vertex; its attributes have already moved
    // to their offsets behind two coordinates.
    setPoint({position.x, position.y, 0});
}

GrVertex::GrVertex(const GrVertex &source, int mode, int dimension)
    : GrVertex(mode, dimension == -1 ? source.m_layout.dimension : dimension)
{
    m_layout.copyCommon(values(), source.m_layout, source.values());
}

GrVertex::GrVertex(const GrVertexLayout &layout, const float *record) : m_layout(layout)
{
    std::copy_n(record, layout.recordLength, values());
}

P3D GrVertex::getPoint() const
{
    const int dimension = m_layout.dimension;
    // The tests matter: in a vertex of one coordinate, m_values[1] may already belong to an
    // attribute.
    return {m_values[0], dimension > 1 ? m_values[1] : 0, dimension > 2 ? m_values[2] : 0};
}

void GrVertex::setPoint(const P3D &p)
{
    const float coordinates[] = {float(p.x), float(p.y), float(p.z)};
    std::copy_n(coordinates, std::min(m_layout.dimension, 3), values());
}

ColorRGBA GrVertex::getColor() const
{
    const int offset = m_layout.colorOffset;
    return {get(offset, 0), get(offset, 1), get(offset, 2)};
}

V3D GrVertex::getNormal() const
{
    const int offset = m_layout.normalOffset;
    return {get(offset, 0), get(offset, 1), get(offset, 2)};
}

P2D GrVertex::getTexCoord() const
{
    return {get(m_layout.texCoordOffset, 0), get(m_layout.texCoordOffset, 1)};
}

int GrVertex::getMd() const
{
    // The number is kept as a float, which is exact for whole numbers up to 2^24; 16777217 comes
    // back as 16777216.
    return truncateWithin(get(m_layout.mdOffset), INT_MIN, INT_MAX);
}

void GrVertex::setColor(float red, float green, float blue)
{
    set(m_layout.colorOffset, {red, green, blue});
}

void GrVertex::setNormal(const V3D &normal)
{
    set(m_layout.normalOffset, {normal.x, normal.y, normal.z});
}

void GrVertex::setTexCoord(const P2D &texCoord)
{
    set(m_layout.texCoordOffset, {texCoord.x, texCoord.y});
}

void GrVertex::set(int offset, std::initializer_list<double> values)
{
    // Without this test an absent attribute would overwrite the position. The caller passes as
    // many values as the attribute has floats.
    if (offset)
        std::copy(values.begin(), values.end(), m_values.begin() + offset);
}

GrVertex AffinComb(const GrVertex &a, double t, const GrVertex &b)
{
    // At the ends the vertex is returned unchanged, its normal not rescaled. Different layouts go
    // on to the general blend, which reports them.
    if (a.layout() == b.layout() && (t <= 0 || t >= 1))
        return t <= 0 ? a : b;
    return AffinComb(a, b, b, {1 - t, t, 0});
}

GrVertex AffinComb(const GrVertex &a, const GrVertex &b, const GrVertex &c, const V3D &weights)
{
    if (a.layout() != b.layout() || a.layout() != c.layout()) {
        LumError(4, "AffinComb(GrVertex ...", "Different modes");
        return {};
    }
    GrVertex blend = a;
    // Every float is blended alike, md included: 2 and 4 at equal weights give 3. The weights are
    // not made to sum to 1.
    for (int i = 0; i < a.layout().recordLength; ++i)
        blend.values()[i] = float(dot(weights, {a.values()[i], b.values()[i], c.values()[i]}));
    // A blend of unit normals is shorter than 1: halfway between (1, 0, 0) and (0, 1, 0) the
    // length is about 0.71.
    if (a.layout().mode & GrVertexMode::Normal)
        blend.setNormal(blend.getNormal().getNormalized());
    return blend;
}

P2D asStored(const P2D &p)
{
    const P3D stored = GrVertex(0, p).getPoint();
    return {stored.x, stored.y};
}
