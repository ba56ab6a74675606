#pragma once

#include "base/shapes/LineSegment3D.h"
#include "base/shapes/Plane3D.h"

#include <array>
#include <memory>
#include <optional>

class Tr3D;

/// A sphere, a plain value.
class Sphere3D
{
public:
    P3D centre;
    double radius = 0;

    Sphere3D() = default;
    Sphere3D(const P3D &c, double r) : centre(c), radius(r) {}
    void set(const P3D &c, double r) { *this = Sphere3D(c, r); }
    void setRadius(double r) { radius = r; }

    int classify(const P3D &p) const; ///< 0 outside, 1 inside, 2 on the surface
    /// By the triangle's closest point: 1 inside, 2 on the surface, 0 outside.
    int classify(const Tr3D &triangle) const;
};

/// A triangle of space. Edges, plane and circumsphere are built on first use and kept until the
/// vertices change. One thread at a time. Of collinear vertices only the segment between the first
/// two counts; when those two coincide, the third changes places with the first.
class Tr3D : public RefCounter, public ObmsMailbox
{
public:
    enum Kind { Point = 1, Segment = 2, Proper = 3 };
    enum Location { Outside = 0, Face = 1, OnEdge = 2, AtVertex = 3 };

    Tr3D() = default; ///< all vertices at the origin
    Tr3D(const P3D &a, const P3D &b, const P3D &c) { Tr3D::set(a, b, c); }
    Tr3D(const Tr3D &other);
    Tr3D &operator=(const Tr3D &other);

    virtual void set(const P3D &a, const P3D &b, const P3D &c);

    int getKind() const { return m_kind; }
    P3D getVertex(int index) const;
    const V3D &getNormal() const { return m_normal; } ///< zero unless the triangle is proper
    const LineSegment3D *getEdge(int index) const;    ///< null for any index but 0 to 2
    const Plane3D &getPlane() const;
    const Sphere3D &getCircumsphere() const;

    double area() const;
    P3D centroid() const;
    double cosAngle(int index) const;
    double angle(int index) const; ///< degrees
    void angleRange(double &min, double &max) const;
    P3D pointAt(double u, double v, double w) const;

    /// (-1, -1, -1) for a point off the triangle's plane or line.
    V3D barycentric(const P3D &p) const;
    double closestPoint(const P3D &p, P3D &closest, V3D &bary, int &location) const;
    double sqrDistance(const P3D &p) const;
    double distance(const P3D &p) const { return std::sqrt(sqrDistance(p)); }
    int locate(const P3D &p) const; ///< the Location of a point of the triangle, else 0

    /// The largest distance of the segment's points to this triangle, with the winning point and
    /// its closest one. A distance of 0 leaves the outputs alone.
    double maxDistance(const LineSegment3D &segment, P3D &closest, P3D &onSegment, V3D &bary,
                       int &location) const;
    double maxEdgeDistance(const Tr3D &other, P3D &closest, P3D &onEdge, V3D &bary) const;
    double maxDistance(const Tr3D &other, P3D &closest, P3D &onEdge, V3D &bary) const;

    int intersects(const Tr3D &other) const; ///< 0 for coplanar triangles
    /// 0 none, 1 the common segment goes to \a p and \a q, 2 the triangles are coplanar.
    int intersection(const Tr3D &other, P3D &p, P3D &q) const;
    int intersects(const LineSegment3D &segment) const;
    int intersects(const Line3D &line) const;
    int intersection(const Line3D &line, P3D &p) const;
    /// The line as a ray from its point on: 1 ahead, 3 in the plane, 0 no hit.
    int isHitByRay(const Line3D &line) const;

private:
    using Edges = std::array<LineSegment3D, 3>;

    const Edges &edges() const;

    std::array<P3D, 3> m_vertex;
    V3D m_normal;
    int m_kind = Point;
    mutable std::unique_ptr<Edges> m_edges;
    mutable std::optional<Plane3D> m_plane;
    mutable std::optional<Sphere3D> m_circumsphere;
};
