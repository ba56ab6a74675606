#pragma once

#include "base/ColorRGBA.h"
#include "base/algebra/Vector.h"

#include <array>

/// The attributes that a vertex may have behind its position, in the order of its record. A mode is
/// a sum of them; one with both Intensity and Color loses Intensity.
struct GrVertexMode
{
    enum Bit {
        Intensity = 0x1,
        Color = 0x2,
        Normal = 0x4,
        Texture = 0x8,
        Alpha = 0x10,
        Md = 0x100, ///< a whole number for the owner's use
    };
    static constexpr int all = Intensity | Color | Normal | Texture | Alpha | Md;
};

/// Where position and attributes lie in a record of floats. An absent attribute has the offset 0.
struct GrVertexLayout
{
    struct Attribute
    {
        GrVertexMode::Bit bit;
        int size;         ///< floats
        const char *word; ///< in mesh files
        int GrVertexLayout::*offset;
    };
    static const std::array<Attribute, 6> attributes;
    static constexpr int maxDimension = 4;
    static constexpr int maxRecordLength = 14;

    int dimension = 3; ///< coordinates of the position, 1 to 4
    int mode = 0;
    int recordLength = 3;
    int intensityOffset = 0, colorOffset = 0, normalOffset = 0, texCoordOffset = 0, alphaOffset = 0,
        mdOffset = 0;

    GrVertexLayout() = default;
    GrVertexLayout(int mode, int dimension);

    bool operator==(const GrVertexLayout &other) const
    {
        return mode == other.mode && dimension == other.dimension;
    }
    bool operator!=(const GrVertexLayout &other) const { return !(*this == other); }

    /// Copies the coordinates and attributes that both layouts have into a record of this one.
    void copyCommon(float *record, const GrVertexLayout &sourceLayout, const float *source) const;
};

/// A vertex by itself, to be moved between arrays of different layouts and to be interpolated.
/// An absent attribute reads as 0 and ignores what it is set to.
class GrVertex
{
public:
    GrVertex() = default; ///< the origin of space, without attributes
    GrVertex(int mode, int dimension) : m_layout(mode, dimension) {}
    GrVertex(int mode, const P2D &position);
    GrVertex(const P2D &position, const GrVertex &attributes);
    /// \a source in another layout; the dimension -1 keeps its own.
    GrVertex(const GrVertex &source, int mode, int dimension);
    GrVertex(const GrVertexLayout &layout, const float *record);

    const GrVertexLayout &layout() const { return m_layout; }
    const float *values() const { return m_values.data(); }
    float *values() { return m_values.data(); }

    P3D getPoint() const;        ///< missing coordinates are 0
    void setPoint(const P3D &p); ///< as many coordinates as there are

    ColorRGBA getColor() const;
    V3D getNormal() const;
    P2D getTexCoord() const;
    float getAlpha() const { return get(m_layout.alphaOffset); }
    float getIntensity() const { return get(m_layout.intensityOffset); }
    int getMd() const;

    void setColor(float red, float green, float blue);
    void setNormal(const V3D &normal);
    void setTexCoord(const P2D &texCoord);
    void setAlpha(float alpha) { set(m_layout.alphaOffset, {alpha}); }
    void setIntensity(float intensity) { set(m_layout.intensityOffset, {intensity}); }
    void setMd(int md) { set(m_layout.mdOffset, {double(md)}); }

private:
    float get(int offset, int component = 0) const
    {
        return offset ? m_values[offset + component] : 0;
    }
    void set(int offset, std::initializer_list<double> values);

    GrVertexLayout m_layout;
    std::array<float, GrVertexLayout::maxRecordLength> m_values{};
};

/// Blends position and all attributes and gives the normal the length 1 again. Vertices of
/// different layouts are reported and give the default vertex.
GrVertex AffinComb(const GrVertex &a, double t, const GrVertex &b); ///< a up to 0, b from 1 on
GrVertex AffinComb(const GrVertex &a, const GrVertex &b, const GrVertex &c, const V3D &weights);

/// \a p as a vertex holds it: rounded to floats.
P2D asStored(const P2D &p);

/// An opaque colour from parts of 0 to 255.
inline ColorRGBA makeColor255(int red, int green, int blue)
{
    return {red / 255.0, green / 255.0, blue / 255.0};
}
