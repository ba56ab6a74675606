/*
 * Measures and combines axis-aligned boxes through their two extremes alone. Infinite extremes
 * stand for the empty box, so the comparisons need no special case for it. The face triangles are
 * a cache derived from the corners: buildFaces() fills it, extend() refills it once filled, and
 * copying or assigning drops it. Code that writes min or max directly must call buildFaces()
 * itself if the faces are in use.
 */
#include "base/shapes/BoundingBox3D.h"

#include "base/shapes/Tr3D.h"

#include <limits>

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();

// Two triangles a face, in the order min y, max x, max y, min x, bottom, top; opposite faces wind
// the same way.
constexpr int faceCorners[12][3] = {{0, 1, 5}, {0, 5, 4}, {1, 2, 6}, {1, 6, 5},
                                    {3, 2, 6}, {3, 6, 7}, {0, 3, 7}, {0, 7, 4},
                                    {0, 1, 2}, {0, 2, 3}, {4, 5, 6}, {4, 6, 7}};

/// Whether low + margin <= p <= high - margin on all axes.
bool isBetween(const P3D &low, const P3D &p, const P3D &high, double margin)
{
    // A negative margin widens the box, a positive one shrinks it. The negated test also turns
    // away NaN.
    for (int i = 0; i < 3; ++i) {
        if (!(low[i] + margin <= p[i] && p[i] <= high[i] - margin))
            return false;
    }
    return true;
}

} // namespace

BoundingBox3D::BoundingBox3D()
    : min(infinity, infinity, infinity), max(-infinity, -infinity, -infinity)
{
}

BoundingBox3D::BoundingBox3D(const P3D &a, const P3D &b) : min(minP3D(a, b)), max(maxP3D(a, b)) {}

BoundingBox3D::BoundingBox3D(const P3D &a, const P3D &b, const P3D &c)
    : min(minP3D(minP3D(a, b), c)), max(maxP3D(maxP3D(a, b), c))
{
}

BoundingBox3D::BoundingBox3D(const BoundingBox3D &other) : min(other.min), max(other.max) {}

BoundingBox3D &BoundingBox3D::operator=(const BoundingBox3D &other)
{
    min = other.min;
    max = other.max;
    tag0 = tag1 = -1;
    m_faces.clear();
    return *this;
}

BoundingBox3D::~BoundingBox3D() = default;

int BoundingBox3D::isEmpty() const
{
    return min.x == infinity;
}

int BoundingBox3D::contains(const P3D &p) const
{
    return isBetween(min, p, max, -baseEpsilon);
}

int BoundingBox3D::contains(const BoundingBox3D &other) const
{
    return contains(other.min) && contains(other.max);
}

int BoundingBox3D::containsStrictly(const P3D &p) const
{
    return isBetween(min, p, max, baseEpsilon);
}

int BoundingBox3D::containsStrictly(const BoundingBox3D &other) const
{
    return containsStrictly(other.min) && containsStrictly(other.max);
}

int BoundingBox3D::isSeparated(const BoundingBox3D &other) const
{
    for (int i = 0; i < 3; ++i) {
        if (max[i] + baseEpsilon < other.min[i] || other.max[i] + baseEpsilon < min[i])
            return 1;
    }
    return 0;
}

int BoundingBox3D::isSeparated(const Tr3D &triangle) const
{
    return isSeparated(triangle.getVertex(0), triangle.getVertex(1), triangle.getVertex(2));
}

// Tests only the triangle's own box: 1 is certain, but 0 can also come for a triangle that passes
// a corner of the box diagonally.
int BoundingBox3D::isSeparated(const P3D &a, const P3D &b, const P3D &c) const
{
    return isSeparated(BoundingBox3D(a, b, c));
}

int BoundingBox3D::outcode(const P3D &p) const
{
    return (p.x > max.x + baseEpsilon ? 1 : 0) | (p.x < min.x - baseEpsilon ? 2 : 0)
           | (p.y < min.y - baseEpsilon ? 4 : 0) | (p.y > max.y + baseEpsilon ? 8 : 0)
           | (p.z > max.z + baseEpsilon ? 16 : 0) | (p.z < min.z - baseEpsilon ? 32 : 0);
}

P3D BoundingBox3D::getCorner(int index) const
{
    if (index < 0 || index > 7)
        return {};
    // The low two bits go round the rectangle, the third picks the top: 6 gives around = 2, hence
    // max.x, max.y, max.z.
    const int around = index & 3;
    return {around == 1 || around == 2 ? max.x : min.x, around >= 2 ? max.y : min.y,
            index >= 4 ? max.z : min.z};
}

void BoundingBox3D::extend(const P3D &p)
{
    min = minP3D(min, p);
    max = maxP3D(max, p);
    if (facesBuilt())
        buildFaces();
}

void BoundingBox3D::extend(float x, float y, float z)
{
    extend(P3D(x, y, z));
}

void BoundingBox3D::extend(const BoundingBox3D &other)
{
    min = minP3D(min, other.min);
    max = maxP3D(max, other.max);
    if (facesBuilt())
        buildFaces();
}

void BoundingBox3D::buildFaces()
{
    m_faces.resize(12);
    for (int i = 0; i < 12; ++i) {
        const auto &[a, b, c] = faceCorners[i];
        m_faces[i].set(getCorner(a), getCorner(b), getCorner(c));
    }
}

BoundingBox3D intersection(const BoundingBox3D &a, const BoundingBox3D &b)
{
    const P3D low = maxP3D(a.min, b.min), high = minP3D(a.max, b.max);
    // Without this test the constructor would sort crossed extremes: 0..1 and 2..3 would give the
    // box 1..2. Boxes that just touch give a flat box; there is no tolerance here, unlike in
    // isSeparated().
    const bool isCommon = low.x <= high.x && low.y <= high.y && low.z <= high.z;
    return isCommon ? BoundingBox3D(low, high) : BoundingBox3D();
}

BoundingBox3D unite(const BoundingBox3D &a, const BoundingBox3D &b)
{
    BoundingBox3D box = a;
    box.extend(b);
    return box;
}
