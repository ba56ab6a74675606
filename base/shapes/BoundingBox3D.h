#pragma once

#include "base/algebra/Vector.h"

#include <memory>
#include <vector>

class Tr3D;

/// An axis-aligned box of three dimensions, a plain value. When new it is empty: its extremes are
/// infinite, and the first point it is extended by makes it that point. Comparisons allow 1e-6.
///
/// Corners 0 to 3 go around the bottom counter-clockwise from the minimum, 4 to 7 lie above them.
class BoundingBox3D
{
public:
    P3D min, max;
    int tag0 = -1, tag1 = -1; ///< the caller's marks; a copy starts without them

    BoundingBox3D();
    BoundingBox3D(const P3D &a, const P3D &b); ///< in any order
    BoundingBox3D(const P3D &a, const P3D &b, const P3D &c);
    BoundingBox3D(const BoundingBox3D &other); ///< without the other's faces
    BoundingBox3D &operator=(const BoundingBox3D &other);
    ~BoundingBox3D();
    static BoundingBox3D fromPoints(const P3D &a, const P3D &b) { return {a, b}; }
    static BoundingBox3D fromThreePoints(const P3D &a, const P3D &b, const P3D &c)
    {
        return {a, b, c};
    }

    int isEmpty() const;
    int contains(const P3D &p) const;
    int contains(const BoundingBox3D &other) const;
    int containsStrictly(const P3D &p) const;
    int containsStrictly(const BoundingBox3D &other) const;
    int isSeparated(const BoundingBox3D &other) const;
    int isSeparated(const Tr3D &triangle) const;
    int isSeparated(const P3D &a, const P3D &b, const P3D &c) const;
    /// Where \a p lies outside: 1, 2 beyond max.x, min.x; 4, 8 beyond min.y, max.y;
    /// 16, 32 beyond max.z, min.z.
    int outcode(const P3D &p) const;

    double sizeX() const { return max.x - min.x; }
    double sizeY() const { return max.y - min.y; }
    double sizeZ() const { return max.z - min.z; }
    P3D getCorner(int index) const;
    V3D getMax() const { return V3D(max); }

    void extend(const P3D &p);
    void extend(float x, float y, float z);
    void extend(const BoundingBox3D &other);

    /// Twelve triangles that cover the six faces. Once built they follow every extend().
    void buildFaces();
    bool facesBuilt() const { return !m_faces.empty(); }
    const std::vector<Tr3D> &faces() const { return m_faces; }

private:
    std::vector<Tr3D> m_faces;
};

BoundingBox3D intersection(const BoundingBox3D &a, const BoundingBox3D &b);
BoundingBox3D unite(const BoundingBox3D &a, const BoundingBox3D &b);
