#pragma once

#include "base/algebra/Vector.h"

class Line3D;
class LineSegment3D;
class Tr3D;

/// The points x with normal * x + d = 0. Points that span no plane give the null plane (all zero).
///
/// Meetings are coded alike everywhere: 0 none, 1 a crossing, 2 a segment touches with one end,
/// 3 the other thing lies in the plane (the point then stays zero).
class Plane3D
{
public:
    V3D normal;
    double d = 0;

    Plane3D() = default;
    Plane3D(const P3D &p0, const P3D &p1, const P3D &p2) { set(p0, p1, p2); }
    Plane3D(const V3D &normal, const P3D &point) { set(normal, point); }
    Plane3D(const P3D &point, const V3D &a, const V3D &b) { set(point, a, b); }
    explicit Plane3D(const Tr3D &triangle);

    void set(double nx, double ny, double nz, double offset); ///< as they are
    void set(const P3D &p0, const P3D &p1, const P3D &p2);
    void set(const V3D &normal, const P3D &point);
    void set(const P3D &point, const V3D &a, const V3D &b);
    void offset(double x) { d += x; }

    int isNull() const;
    double signedDistance(const P3D &p) const { return dot(normal, V3D(p)) + d; }
    int side(const P3D &p) const; ///< -1 where the normal points to, 1 behind, 0 on the plane
    int contains(const P3D &p) const { return side(p) == 0; }
    double distance(const P3D &p, P3D &foot) const;

    int isParallel(const Line3D &line) const;
    int contains(const Line3D &line) const;
    int relation(const Line3D &line) const;
    int intersection(const Line3D &line, P3D &p) const;

    /// 3 the same plane, 0 parallel. Planes with opposite normals count as parallel.
    int relation(const Plane3D &other) const;
    int intersection(const Plane3D &other, Line3D &line) const;

    int contains(const LineSegment3D &segment) const;
    int crosses(const LineSegment3D &segment) const;
    int intersection(const LineSegment3D &segment, P3D &p) const;

    int contains(const Tr3D &triangle) const;
    /// Cuts the triangle into two or three pieces of its orientation and returns their number. One
    /// that the plane does not cut gives 0; when the plane just touches a vertex, \a t1 is a copy.
    int split(const Tr3D &triangle, Tr3D &t1, Tr3D &t2, Tr3D &t3) const;
};
