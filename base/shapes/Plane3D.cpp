/*
 * Fits planes to points or directions and tells how points, lines, segments, other planes and
 * triangles lie relative to them. The geometric set() overloads end in the one taking a direction
 * and a point, which scales the normal to length 1, so that signedDistance() is a true distance.
 * side() reduces that distance to a sign, on which the segment and triangle queries rest. split()
 * also uses the segment intersection to find its cutting points.
 */
#include "base/shapes/Plane3D.h"

#include "base/shapes/Line3D.h"
#include "base/shapes/LineSegment3D.h"
#include "base/shapes/Tr3D.h"

namespace {

/// Makes \a piece a triangle with the orientation of \a whole.
void setPiece(Tr3D &piece, const Tr3D &whole, const P3D &a, const P3D &b, const P3D &c)
{
    piece.set(a, b, c);
    if (dot(piece.getNormal(), whole.getNormal()) < 0)
        piece.set(a, c, b);
}

} // namespace

Plane3D::Plane3D(const Tr3D &triangle)
    : Plane3D(triangle.getVertex(0), triangle.getVertex(1), triangle.getVertex(2))
{
}

// Nothing is scaled here, so the caller must pass a unit normal if distances are to come out
// right.
void Plane3D::set(double nx, double ny, double nz, double offset)
{
    normal = {nx, ny, nz};
    d = offset;
}

void Plane3D::set(const P3D &p0, const P3D &p1, const P3D &p2)
{
    set(cross(p1 - p0, p2 - p0), p0);
}

void Plane3D::set(const V3D &direction, const P3D &point)
{
    const double length = direction.length();
    // A direction no longer than the tolerance, as from collinear points, gives the zero normal
    // instead of a division by almost nothing; d then becomes zero too, which isNull() recognises.
    normal = length > baseEpsilon ? direction / length : V3D();
    d = -dot(normal, V3D(point));
}

void Plane3D::set(const P3D &point, const V3D &a, const V3D &b)
{
    set(cross(a, b), point);
}

int Plane3D::isNull() const
{
    return normal == V3D() && std::abs(d) <= baseEpsilon;
}

int Plane3D::side(const P3D &p) const
{
    const double distance = signedDistance(p);
    // The sign is turned round: a signed distance of 2 gives -1, one of -2 gives 1.
    return std::abs(distance) < baseEpsilon ? 0 : distance > 0 ? -1 : 1;
}

double Plane3D::distance(const P3D &p, P3D &foot) const
{
    const double distance = signedDistance(p);
    foot = p - distance * normal;
    return std::abs(distance);
}

int Plane3D::isParallel(const Line3D &line) const
{
    return std::abs(dot(normal, line.direction)) < baseEpsilon;
}

int Plane3D::contains(const Line3D &line) const
{
    return relation(line) == 3;
}

int Plane3D::relation(const Line3D &line) const
{
    if (!isParallel(line))
        return 1;
    return side(line.point) == 0 ? 3 : 0;
}

int Plane3D::intersection(const Line3D &line, P3D &p) const
{
    const int code = relation(line);
    p = {};
    if (code == 1) {
        // A step t along the line changes the signed distance by t * dot(normal, direction). From
        // (0, 0, 2) along (0, 0, -1) to the plane z = 0, t is -2 / -1 = 2. Code 1 keeps the
        // divisor away from zero.
        const double t = -signedDistance(line.point) / dot(normal, line.direction);
        p = line.point + t * line.direction;
    }
    return code;
}

int Plane3D::relation(const Plane3D &other) const
{
    if (std::abs(std::abs(dot(normal, other.normal)) - 1) >= baseEpsilon)
        return 1;
    return std::abs(d - other.d) < baseEpsilon ? 3 : 0;
}

int Plane3D::intersection(const Plane3D &other, Line3D &line) const
{
    const V3D direction = cross(normal, other.normal);
    for (int i = 0; i < 3; ++i) {
        // With coordinate i set to 0, the two plane equations leave two unknowns, solved by
        // Cramer's rule with direction[i] as determinant, so a component near zero has to be
        // skipped.
        if (std::abs(direction[i]) <= baseEpsilon)
            continue;
        const int j = (i + 1) % 3, k = (i + 2) % 3;
        P3D point; // the one where the line crosses the plane "coordinate i = 0"
        point[j] = (normal[k] * other.d - other.normal[k] * d) / direction[i];
        point[k] = (other.normal[j] * d - normal[j] * other.d) / direction[i];
        line = Line3D(point, direction);
        return 1;
    }
    line = {};
    return std::abs(d - other.d) < baseEpsilon ? 3 : 0;
}

int Plane3D::contains(const LineSegment3D &segment) const
{
    return side(segment.getStart()) == 0 && side(segment.getEnd()) == 0;
}

int Plane3D::crosses(const LineSegment3D &segment) const
{
    // The product is 1 when both ends lie strictly on the same side; an end on the plane makes it
    // 0 and counts as crossing.
    return side(segment.getStart()) * side(segment.getEnd()) != 1;
}

int Plane3D::intersection(const LineSegment3D &segment, P3D &p) const
{
    const P3D &start = segment.getStart(), &end = segment.getEnd();
    const int startSide = side(start), endSide = side(end);
    p = {};
    if (startSide == 0 && endSide == 0)
        return 3;
    if (startSide == 0 || endSide == 0) {
        p = startSide == 0 ? start : end;
        return 2;
    }
    if (startSide == endSide)
        return 0;
    const double atStart = signedDistance(start), atEnd = signedDistance(end);
    // The signed distances have opposite signs here, so the share lies between 0 and 1: 3 and -1
    // give 3 / 4 of the way.
    p = start + atStart / (atStart - atEnd) * (end - start);
    return 1;
}

int Plane3D::contains(const Tr3D &triangle) const
{
    return contains(triangle.getVertex(0)) && contains(triangle.getVertex(1))
           && contains(triangle.getVertex(2));
}

int Plane3D::split(const Tr3D &triangle, Tr3D &t1, Tr3D &t2, Tr3D &t3) const
{
    const Tr3D whole = triangle; // which may also be one of the results
    const auto vertex = [&](int i) { return whole.getVertex(i % 3); };
    const int sides[] = {side(vertex(0)), side(vertex(1)), side(vertex(2))};
    const auto crossing = [&](int i, int j) {
        P3D p;
        intersection(LineSegment3D(vertex(i), vertex(j)), p);
        return p;
    };

    const int onPlane = (sides[0] == 0) + (sides[1] == 0) + (sides[2] == 0);
    if (onPlane > 1)
        return 0;

    if (onPlane == 1) {
        const int v = sides[0] == 0 ? 0 : sides[1] == 0 ? 1 : 2;
        const int p = v == 0 ? 1 : 0, q = 3 - v - p;
        if (sides[p] == sides[q]) {
            t1 = whole;
            return 0;
        }
        const P3D x = crossing(p, q);
        setPiece(t1, whole, vertex(v), x, vertex(p));
        setPiece(t2, whole, vertex(v), x, vertex(q));
        return 2;
    }

    if (sides[0] == sides[1] && sides[1] == sides[2])
        return 0;
    const int alone = sides[1] == sides[2] ? 0 : sides[0] == sides[2] ? 1 : 2;
    const int p = (alone + 2) % 3, q = (alone + 1) % 3;
    const P3D x1 = crossing(p, alone), x2 = crossing(alone, q);
    setPiece(t1, whole, x1, x2, vertex(alone));
    setPiece(t2, whole, x1, x2, vertex(p));
    // Beyond the cut a quadrilateral is left, which is divided along the diagonal from x2 to
    // vertex p.
    setPiece(t3, whole, x2, vertex(q), vertex(p));
    return 3;
}
