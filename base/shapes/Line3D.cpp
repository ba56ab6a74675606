/*
 * Answers how a line lies to points, planes and other lines, mostly through cross products of unit
 * directions. The constructors and set() normalise the direction, and projections and distances
 * rely on that length of 1. A null line keeps a zero direction, so project() returns its point and
 * distances are measured to it.
 */
#include "base/shapes/Line3D.h"

#include "base/shapes/LineSegment3D.h"
#include "base/shapes/Plane3D.h"

namespace {

/// The index of the component of largest magnitude, the first one of equals.
int largestComponent(const V3D &v)
{
    const V3D a = v.getAbsolute();
    return a.x >= a.y && a.x >= a.z ? 0 : a.y >= a.z ? 1 : 2;
}

} // namespace

Line3D::Line3D(const P3D &point, const V3D &direction) : direction(direction), point(point)
{
    if (!isNull())
        this->direction.normalize();
}

Line3D::Line3D(const LineSegment3D &segment) : Line3D(segment.getStart(), segment.getEnd()) {}

void Line3D::set(const P3D &a, const P3D &b)
{
    point = a;
    direction = b - a;
    if (a != b)
        direction.normalize();
}

int Line3D::isNull() const
{
    return direction == V3D();
}

int Line3D::contains(const P3D &p) const
{
    return cross(direction, point - p) == V3D();
}

double Line3D::sqrDistance(const P3D &p) const
{
    return squaredDistance(p, project(p));
}

double Line3D::distance(const P3D &p, P3D &foot) const
{
    foot = project(p);
    return ::distance(p, foot);
}

P3D Line3D::project(const P3D &p) const
{
    return point + dot(direction, p - point) * direction;
}

int Line3D::relation(const Line3D &other) const
{
    const V3D normal = cross(direction, other.direction);
    if (normal != V3D())
        return dot(point - other.point, normal) == 0.0;
    return cross(point - other.point, direction) == V3D() ? 3 : 0;
}

P3D Line3D::intersection(const Line3D &other, int &found) const
{
    const V3D normal = cross(direction, other.direction), way = other.point - point;
    const int axis = largestComponent(normal);
    found = 0;
    // For parallel lines the returned point means nothing, even when found is 3.
    if (std::abs(normal[axis]) <= baseEpsilon) {
        if (cross(way, direction) == V3D())
            found = 3;
        return {};
    }

    // Crossing the equation of the two lines with one direction removes that line's unknown; the
    // largest component is the most accurate divisor. The x axis and the line through (3, -2, 0)
    // along y give t = 3 and otherT = 2, both at (3, 0, 0).
    const double t = cross(way, other.direction)[axis] / normal[axis];
    const double otherT = cross(way, direction)[axis] / normal[axis];
    const P3D here = point + t * direction, there = other.point + otherT * other.direction;
    // One component is enough: the two points agree in the other two by construction, so skew
    // lines differ along this axis alone.
    if (std::abs(here[axis] - there[axis]) > baseEpsilon)
        return {};
    found = 1;
    return here;
}

int Line3D::relation(const Plane3D &plane) const
{
    return isNull() ? 0 : plane.relation(*this);
}

int Line3D::rayRelation(const Plane3D &plane) const
{
    const int relationToPlane = relation(plane);
    if (relationToPlane != 1)
        return relationToPlane;
    const double here = plane.signedDistance(point);
    const double ahead = plane.signedDistance(point + direction);
    // Either the plane lies within the first unit or the ray comes closer: distances 5 and 4.5
    // give 1, 5 and 5.5 give 0. A ray that starts on the plane and leaves it gets 3.
    if (here * ahead < 0 || std::abs(here) > std::abs(ahead))
        return 1;
    return std::abs(here) < baseEpsilon ? 3 : 0;
}

P3D Line3D::intersection(const Plane3D &plane, int &code) const
{
    P3D p;
    code = plane.intersection(*this, p);
    return p;
}

double lineDistance(const Line3D &l1, const Line3D &l2, P3D *q1, P3D *q2)
{
    const V3D normal = cross(l1.direction, l2.direction), way = l2.point - l1.point;
    const double squaredLength = dot(normal, normal);
    // Nearly parallel lines have no single closest pair, and the divisions below would fail; l2's
    // point and its foot serve instead.
    if (squaredLength < baseEpsilon * baseEpsilon) {
        P3D foot;
        const double distance = l1.distance(l2.point, foot);
        if (q1 && q2) {
            *q1 = foot;
            *q2 = l2.point;
        }
        return distance;
    }
    if (q1 && q2) {
        *q1 = l1.point + dot(cross(way, l2.direction), normal) / squaredLength * l1.direction;
        *q2 = l2.point + dot(cross(way, l1.direction), normal) / squaredLength * l2.direction;
    }
    return std::abs(dot(way, normal)) / std::sqrt(squaredLength);
}
