/*
 * Answers distance, containment and intersection questions for triangles in space, including those
 * whose vertices collapse into a segment or a point. set() settles which of the three kinds
 * applies and drops the cached edges, plane and circumsphere, which const accessors rebuild when
 * next asked. closestPoint() carries locate(), the largest-distance methods and the sphere test.
 * Lines and segments are first cut with the triangle's plane, and sqrDistance() then tells whether
 * the cut lies on the triangle. Two triangles are compared by the spans they cover on the common
 * line of their planes.
 */
#include "base/shapes/Tr3D.h"

#include "base/shapes/BoundingBox3D.h"
#include "base/shapes/PlanarFrame3D.h"

#include <algorithm>
#include <cstdio>
#include <tuple>

namespace {

constexpr double degreesPerRadian = 57.29577952383886;
constexpr double onTriangle = baseEpsilon * baseEpsilon; ///< as a squared distance

bool isInside(const V3D &bary)
{
    // The smallest weight decides. The tolerance lets border points pass, so (0.5, 0.5, 0) is
    // inside, while the (-1, -1, -1) of barycentric() fails.
    return std::min({bary.x, bary.y, bary.z}) >= -baseEpsilon;
}

/// The piece of a line that a triangle covers, as positions along the line's direction.
struct Span
{
    // The limits start the wrong way round, so the first point added sets both ends and a span
    // without points fails the overlap test in intersection().
    double from = HUGE_VAL, to = -HUGE_VAL;
    P3D start, end;

    void add(const P3D &p, const V3D &direction)
    {
        const double t = dot(V3D(p), direction);
        if (t < from)
            from = t, start = p;
        if (t > to)
            to = t, end = p;
    }
};

/// Where the border of \a triangle meets \a plane, along the common line of both planes; an empty
/// span when all vertices lie on one side.
Span spanOnPlane(const Tr3D &triangle, const Plane3D &plane, const V3D &direction)
{
    Span span;
    for (int i = 0; i < 3; ++i) {
        const P3D a = triangle.getVertex(i), b = triangle.getVertex((i + 1) % 3);
        if (plane.side(a) == plane.side(b))
            continue;
        // The crossing divides the edge in the ratio of the two distances: with 1 at a and 3 at b
        // it lies a quarter of the way from a to b.
        const double fromA = std::abs(plane.signedDistance(a));
        const double fromB = std::abs(plane.signedDistance(b));
        span.add(a + fromA / (fromA + fromB) * (b - a), direction);
    }
    return span;
}

} // namespace

int Sphere3D::classify(const P3D &p) const
{
    // The surface is a shell reaching baseEpsilon to either side of the radius.
    const double d = distance(p, centre) - radius;
    return d > baseEpsilon ? 0 : d < -baseEpsilon ? 1 : 2;
}

int Sphere3D::classify(const Tr3D &triangle) const
{
    P3D closest;
    V3D bary;
    int location = 0;
    triangle.closestPoint(centre, closest, bary, location);
    // Only the closest point is judged, so 1 means that the triangle reaches into the sphere, not
    // that all of it lies inside.
    return classify(closest);
}

// The caches are left empty and get rebuilt on demand; the unique_ptr among them also rules out a
// defaulted copy.
Tr3D::Tr3D(const Tr3D &other)
    : RefCounter(other), ObmsMailbox(other), m_vertex(other.m_vertex), m_normal(other.m_normal),
      m_kind(other.m_kind)
{
}

// Neither base class is assigned, so the target keeps its own RefCounter and ObmsMailbox state.
// The caches must go because they describe the old vertices.
Tr3D &Tr3D::operator=(const Tr3D &other)
{
    m_vertex = other.m_vertex;
    m_normal = other.m_normal;
    m_kind = other.m_kind;
    m_edges.reset();
    m_plane.reset();
    m_circumsphere.reset();
    return *this;
}

void Tr3D::set(const P3D &a, const P3D &b, const P3D &c)
{
    const V3D normal = cross(b - a, c - a);
    const double length = normal.length();
    m_vertex = {a, b, c};
    m_edges.reset();
    m_plane.reset();
    m_circumsphere.reset();
    // The length is twice the area, so a tiny triangle or a thin sliver can fall below the
    // tolerance just as collinear vertices do.
    if (length > baseEpsilon) {
        m_kind = Proper;
        m_normal = normal / length;
        return;
    }
    const bool isPoint = ::distance(b, c) < baseEpsilon && ::distance(b, a) < baseEpsilon;
    m_kind = isPoint ? Point : Segment;
    m_normal = {};
    // edges() and barycentric() run the segment from vertex 0 to vertex 1, which would have no
    // length here: (p, p, q) is stored as (q, p, p).
    if (m_kind == Segment && a == b)
        std::swap(m_vertex[0], m_vertex[2]);
}

P3D Tr3D::getVertex(int index) const
{
    return index >= 0 && index < 3 ? m_vertex[index] : P3D();
}

const Tr3D::Edges &Tr3D::edges() const
{
    if (!m_edges) {
        m_edges = std::make_unique<Edges>();
        for (int i = 0; i < 3; ++i) {
            // A segment fills all three slots with the same edge, so loops over the edges need no
            // special case and slot 0 is the segment itself.
            const int from = m_kind == Segment ? 0 : i;
            (*m_edges)[i].set(m_vertex[from], m_vertex[(from + 1) % 3]);
        }
    }
    return *m_edges;
}

// The pointer leads into the edge cache and is valid only until set() or an assignment drops it.
const LineSegment3D *Tr3D::getEdge(int index) const
{
    return index >= 0 && index < 3 ? &edges()[index] : nullptr;
}

const Plane3D &Tr3D::getPlane() const
{
    if (!m_plane)
        m_plane.emplace(*this);
    return *m_plane;
}

const Sphere3D &Tr3D::getCircumsphere() const
{
    if (m_circumsphere)
        return *m_circumsphere;

    const auto &[a, b, c] = m_vertex;
    if (m_kind == Point) {
        m_circumsphere.emplace(a, 0);
    } else if (m_kind == Segment) {
        m_circumsphere.emplace(midpoint(a, b), ::distance(a, b) / 2);
    } else {
        // The circumcentre is found in the triangle's own plane and carried back to space, which
        // gives the smallest sphere through the three vertices.
        const PlanarFrame3D frame(a, b, c);
        const Tr2D flat(frame.toLocal(a), frame.toLocal(b), frame.toLocal(c));
        m_circumsphere.emplace(frame.toWorld(flat.circumcentre()), flat.circumradius());
    }
    return *m_circumsphere;
}

double Tr3D::area() const
{
    return cross(m_vertex[1] - m_vertex[0], m_vertex[2] - m_vertex[0]).length() / 2;
}

P3D Tr3D::centroid() const
{
    const auto &[a, b, c] = m_vertex;
    return {(a.x + b.x + c.x) / 3, (a.y + b.y + c.y) / 3, (a.z + b.z + c.z) / 3};
}

double Tr3D::cosAngle(int index) const
{
    if (index < 0 || index > 2)
        return 0;
    const V3D u = m_vertex[(index + 1) % 3] - m_vertex[index];
    const V3D v = m_vertex[(index + 2) % 3] - m_vertex[index];
    // A side without length has no direction to divide by. angle() turns this 0 into 90 degrees,
    // as it does for an index out of range.
    if (u.length() < baseEpsilon || v.length() < baseEpsilon)
        return 0;
    // Rounding can push the quotient just past 1, where std::acos would return NaN.
    return std::clamp(dot(u, v) / (u.length() * v.length()), -1.0, 1.0);
}

double Tr3D::angle(int index) const
{
    return std::acos(cosAngle(index)) * degreesPerRadian;
}

void Tr3D::angleRange(double &min, double &max) const
{
    const double a = angle(0), b = angle(1);
    std::tie(min, max) = std::minmax({a, b, 180 - a - b});
}

// The reverse of barycentric(). The weights are used as given, so they must add up to 1 for the
// point to lie in the triangle's plane.
P3D Tr3D::pointAt(double u, double v, double w) const
{
    return P3D(u * V3D(m_vertex[0]) + v * V3D(m_vertex[1]) + w * V3D(m_vertex[2]));
}

V3D Tr3D::barycentric(const P3D &p) const
{
    const V3D nowhere(-1, -1, -1);
    const auto &[a, b, c] = m_vertex;
    if (m_kind == Point)
        return ::distance(p, a) < baseEpsilon ? V3D(1, 0, 0) : nowhere;
    if (m_kind == Segment) {
        // The parameter is the weight of vertex 1: 0.25 gives (0.75, 0.25, 0). A result of -1 is
        // taken as a point off the segment's line.
        const double t = edges()[0].parameterOf(p);
        return t == -1 ? nowhere : V3D(1 - t, t, 0);
    }
    if (!getPlane().contains(p))
        return nowhere;
    // Each weight is a ratio of signed areas, and a proper triangle keeps the divisor above zero.
    // For a (0,0,0), b (4,0,0), c (0,2,0) and p (1,1,0), s is 16/64 and t is 32/64, which gives
    // (0.25, 0.25, 0.5).
    const V3D normal = cross(b - a, c - a);
    const double s = dot(cross(p - a, c - a), normal) / dot(normal, normal);
    const double t = dot(cross(b - a, p - a), normal) / dot(normal, normal);
    return {1 - s - t, s, t};
}

double Tr3D::closestPoint(const P3D &p, P3D &closest, V3D &bary, int &location) const
{
    if (m_kind == Point) {
        closest = m_vertex[0];
        bary = {1, 0, 0};
        const double distance = ::distance(p, closest);
        location = distance < baseEpsilon ? Face : AtVertex;
        return distance;
    }

    if (m_kind == Proper) {
        // The foot on the plane is the answer if it falls inside the triangle. Otherwise the edge
        // loop below overwrites closest, bary and location.
        const double distance = getPlane().distance(p, closest);
        bary = barycentric(closest);
        location = Face;
        if (isInside(bary))
            return distance;
    }

    double best = HUGE_VAL;
    for (const LineSegment3D &edge : edges()) {
        P3D foot;
        int inside = 0;
        const double distance = edge.closestPoint(p, foot, inside);
        if (distance >= best)
            continue;
        best = distance;
        closest = foot;
        location = inside ? OnEdge : AtVertex;
    }
    bary = barycentric(closest);
    return best;
}

double Tr3D::sqrDistance(const P3D &p) const
{
    if (m_kind == Point)
        return squaredDistance(p, m_vertex[0]);

    // Only a proper triangle has a normal. With the zero normal of a segment every outward test
    // below would pass.
    bool isAbove = m_kind == Proper;
    for (int i = 0; i < 3 && isAbove; ++i) {
        // The edge direction crossed with the normal points away from the triangle, so p is above
        // the face when it is beyond none of the three edges.
        const V3D outward = cross(edges()[i].getLine().direction, m_normal);
        isAbove = dot(outward, p - m_vertex[i]) <= baseEpsilon;
    }
    if (isAbove) {
        const double height = dot(m_normal, p - m_vertex[0]);
        return height * height;
    }

    double best = HUGE_VAL;
    for (const LineSegment3D &edge : edges()) {
        P3D foot;
        edge.distance(p, foot);
        best = std::min(best, squaredDistance(p, foot));
    }
    return best;
}

int Tr3D::locate(const P3D &p) const
{
    P3D closest;
    V3D bary;
    int location = 0;
    return closestPoint(p, closest, bary, location) < baseEpsilon ? location : Outside;
}

double Tr3D::maxDistance(const LineSegment3D &segment, P3D &closest, P3D &onSegment, V3D &bary,
                         int &location) const
{
    // The distance to a triangle is a convex function: it is largest at an end of the segment.
    double best = 0;
    for (const P3D &end : {segment.getStart(), segment.getEnd()}) {
        P3D foot;
        V3D footBary;
        int footLocation = 0;
        const double distance = closestPoint(end, foot, footBary, footLocation);
        // The strict comparison keeps the start of the segment on a tie and leaves the outputs
        // untouched while the distance is 0.
        if (distance <= best)
            continue;
        best = distance;
        closest = foot;
        onSegment = end;
        bary = footBary;
        location = footLocation;
    }
    return best;
}

// One-way distance from the other triangle to this one. Looking at the edges is enough because the
// convex distance peaks at a vertex.
double Tr3D::maxEdgeDistance(const Tr3D &other, P3D &closest, P3D &onEdge, V3D &bary) const
{
    double best = 0;
    for (const LineSegment3D &edge : other.edges()) {
        P3D foot, end;
        V3D footBary;
        int location = 0;
        const double distance = maxDistance(edge, foot, end, footBary, location);
        if (distance <= best)
            continue;
        best = distance;
        closest = foot;
        onEdge = end;
        bary = footBary;
    }
    return best;
}

double Tr3D::maxDistance(const Tr3D &other, P3D &closest, P3D &onEdge, V3D &bary) const
{
    P3D otherClosest, otherOnEdge;
    V3D otherBary;
    // The farther of the two one-way distances wins. Here onEdge lies on this triangle while
    // closest and bary belong to the other; when fromThere is larger, the roles are swapped.
    const double fromHere = other.maxEdgeDistance(*this, closest, onEdge, bary);
    const double fromThere = maxEdgeDistance(other, otherClosest, otherOnEdge, otherBary);
    if (fromThere <= fromHere)
        return fromHere;
    closest = otherClosest;
    onEdge = otherOnEdge;
    bary = otherBary;
    return fromThere;
}

int Tr3D::intersects(const Tr3D &other) const
{
    P3D p, q;
    return intersection(other, p, q) == 1;
}

int Tr3D::intersection(const Tr3D &other, P3D &p, P3D &q) const
{
    const Plane3D &plane = getPlane(), &otherPlane = other.getPlane();
    // Triangles in the same plane give 2 before the box test, so 2 does not say that they overlap.
    const int relation = plane.relation(otherPlane);
    if (relation != 1)
        return relation == 3 ? 2 : 0;
    const BoundingBox3D box(m_vertex[0], m_vertex[1], m_vertex[2]);
    if (box.isSeparated(other))
        return 0;
    if (plane.contains(other) || otherPlane.contains(*this))
        return 2;

    const V3D direction = cross(plane.normal, otherPlane.normal).getNormalized();
    const Span own = spanOnPlane(*this, otherPlane, direction);
    const Span others = spanOnPlane(other, plane, direction);
    // The overlap runs from the later start to the earlier end: spans 1 to 4 and 3 to 6 share 3 to
    // 4. The tolerance below lets triangles that just touch count.
    const Span &later = own.from > others.from ? own : others;
    const Span &earlier = own.to < others.to ? own : others;
    if (!(later.from <= earlier.to + baseEpsilon))
        return 0;
    p = later.start;
    q = earlier.end;
    return 1;
}

int Tr3D::intersects(const LineSegment3D &segment) const
{
    P3D p;
    const int code = getPlane().intersection(segment, p);
    if (code != 3)
        return code != 0 && sqrDistance(p) < onTriangle;

    const auto &[a, b, c] = m_vertex;
    // A segment within the plane has no single cut point, so the test moves into the plane's own
    // two coordinates.
    const PlanarFrame3D frame(a, b, c);
    const Tr2D flat(frame.toLocal(a), frame.toLocal(b), frame.toLocal(c));
    return flat.isCrossedBy(
        Segment2D(frame.toLocal(segment.getStart()), frame.toLocal(segment.getEnd())));
}

int Tr3D::intersects(const Line3D &line) const
{
    P3D p;
    return intersection(line, p);
}

int Tr3D::intersection(const Line3D &line, P3D &p) const
{
    const int code = getPlane().intersection(line, p);
    if (code == 3)
        std::fputs("Line and Plane coplanar\n", stderr);
    // A line within the plane counts as a miss, and p is a hit only when this returns 1.
    return code == 1 && sqrDistance(p) < onTriangle;
}

int Tr3D::isHitByRay(const Line3D &line) const
{
    // Once the line is known to hit the triangle, its relation to the plane tells on which side of
    // the ray's start the hit lies.
    return intersects(line) ? line.rayRelation(getPlane()) : 0;
}
