#pragma once

#include "base/algebra/Vector.h"

class LineSegment3D;
class Plane3D;

/// An infinite line of space: a point and a unit direction. Two equal points, or a zero direction,
/// give the null line, whose direction is zero.
class Line3D
{
public:
    V3D direction;
    P3D point;

    Line3D() = default;
    Line3D(const P3D &a, const P3D &b) { set(a, b); }
    Line3D(const P3D &point, const V3D &direction);
    explicit Line3D(const LineSegment3D &segment);

    void set(const P3D &a, const P3D &b);

    int isNull() const;
    int contains(const P3D &p) const;
    double sqrDistance(const P3D &p) const;
    double distance(const P3D &p) const { return std::sqrt(sqrDistance(p)); }
    double distance(const P3D &p, P3D &foot) const;
    P3D project(const P3D &p) const;

    int relation(const Line3D &other) const; ///< 1 they meet, 3 the same line, 0 neither
    /// \a found is 1 with a meeting point, 3 for the same line, else 0.
    P3D intersection(const Line3D &other, int &found) const;

    int relation(const Plane3D &plane) const; ///< 1 crossing, 3 in the plane, 0 parallel
    /// The line as a ray from its point on: 1 it heads for the plane, 3 it lies in it, else 0.
    int rayRelation(const Plane3D &plane) const;
    P3D intersection(const Plane3D &plane, int &code) const; ///< the code of relation()
};

/// The distance of two lines; when both pointers are given they get the closest points.
double lineDistance(const Line3D &l1, const Line3D &l2, P3D *q1 = nullptr, P3D *q2 = nullptr);
