/*
 * Locates points relative to circles and triangles, and intersects or clips triangles with
 * segments, other triangles and boxes. Tr2D::set() stores the vertices, the squared cosines of the
 * corners and the orientation, and drops the edges and the circumcircle, which are rebuilt from
 * the vertices when next asked for. The squared cosines later steer inCircle() and
 * getCircumcircle() to the corner that computes best. Point location works on offsets from the
 * point to the vertices, while segment queries go through the cached edges, with clipSegment()
 * combining both.
 */
#include "base/shapes/Tr2D.h"

#include "base/LumError.h"
#include "base/shapes/BBox2D.h"

#include <algorithm>
#include <tuple>
#include <vector>

namespace {

// isDegenerate() compares the area itself with this, Bary() and getCircumcircle() a determinant
// that is twice the area.
constexpr double degeneratedArea = 1e-12;
constexpr double degreesPerRadian = 57.29577952383886;

int next(int vertex)
{
    return (vertex + 1) % 3;
}

/// Squared cosine of the angle between u and v; 0 when one of them is next to nothing.
double squaredCosine(const V2D &u, const V2D &v)
{
    // Squaring avoids the root but loses the sign: 60 and 120 degrees both give 0.25, and a right
    // angle gives 0, the least value.
    const double lengths = dot(u, u) * dot(v, v);
    const double product = dot(u, v);
    return lengths <= baseEpsilon ? 0 : product * product / lengths;
}

/// The side of an axis on which an offset lies, as bits: 1 right, 2 left, 4 below, 8 above.
int regionOf(const V2D &offset, double epsilon)
{
    // An offset within the tolerance on an axis sets no bit for it, so 0 means that the point
    // coincides with the vertex. The offset (0.5, -2) gives 4 + 1 = 5.
    int region = 0;
    if (offset.y > epsilon)
        region |= 8;
    else if (offset.y < -epsilon)
        region |= 4;
    if (offset.x > epsilon)
        region |= 1;
    else if (offset.x < -epsilon)
        region |= 2;
    return region;
}

/// On which side the origin lies of the edge from \a u to \a v: -1 left, 1 right, 0 on its line.
/// An edge that stays on one side of an axis can't pass through the origin and is never 0.
int sideOfOrigin(const V2D &u, const V2D &v, int regionU, int regionV, double epsilon)
{
    const int common = regionU & regionV;
    if (regionU == regionV || common == 0) {
        // The cross product is the distance of the origin from the edge's line times the edge
        // length, so the tolerance is multiplied by that length instead of dividing.
        const double twiceArea = cross(u, v);
        const double limit = epsilon * (v - u).length();
        return twiceArea > limit ? -1 : twiceArea < -limit ? 1 : 0;
    }
    // A region has at most one bit for each axis, and equal regions were handled above, so exactly
    // one bit is shared here and the running direction decides. From (1, 2) to (-1, 3) the edge
    // passes above the origin towards the left, which leaves the origin on its left: -1.
    switch (common) {
    case 8:
        return (regionV & 2) || (regionU & 1) ? -1 : 1;
    case 4:
        return (regionV & 2) || (regionU & 1) ? 1 : -1;
    case 2:
        return (regionV & 4) || (regionU & 8) ? -1 : 1;
    default:
        return (regionV & 4) || (regionU & 8) ? 1 : -1;
    }
}

/// The in-circle determinant of four points, evaluated around \a c.
double inCircleDeterminant(const P2D &a, const P2D &b, const P2D &c, const P2D &d)
{
    // Taking c as the origin keeps the products small when the points lie close together but far
    // from (0, 0).
    const V2D A = a - c, B = b - c, Q = d - c;
    return 0.5 * (dot(B, B) * cross(Q, A) + dot(A, A) * cross(B, Q) + dot(Q, Q) * cross(A, B));
}

/// The parameters in which start + t * direction meets the circle, larger one first.
int solveCircle(const Circ2D &circle, const Segment2D &segment, double t[2])
{
    const V2D d = segment.getEnd() - segment.getStart(), f = segment.getStart() - circle.centre;
    // Coefficients of |f + t * d|^2 = radius^2. For the unit circle around (0, 0) and the segment
    // from (-2, 0) to (2, 0) they are 16, -16 and 3, which gives t = 0.75 and 0.25.
    const double a = dot(d, d), b = 2 * dot(d, f), c = dot(f, f) - circle.radius * circle.radius;
    const double discriminant = b * b - 4 * a * c;
    if (a == 0 || discriminant <= -baseEpsilon)
        return 0;
    // A discriminant within the tolerance of zero counts as tangency: both parameters become
    // exactly equal, which segmentHits() relies on to report the point once.
    const double root = discriminant < baseEpsilon ? 0 : std::sqrt(discriminant);
    t[0] = (root - b) / (2 * a);
    t[1] = (-b - root) / (2 * a);
    return 2;
}

/// Cuts off what lies beyond one side of a box: the polygon keeps where sign * (p[axis] - border)
/// is not positive.
std::vector<P2D> cutPolygon(const std::vector<P2D> &polygon, int axis, double border, double sign)
{
    std::vector<P2D> kept;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const P2D &p = polygon[i], &q = polygon[(i + 1) % polygon.size()];
        const double beyondP = sign * (p[axis] - border), beyondQ = sign * (q[axis] - border);
        if (beyondP <= 0)
            kept.push_back(p);
        // Both comparisons are strict, so a vertex lying on the border is kept once by the test
        // above and not added again as a crossing. With -1 and 3 beyond the border the crossing
        // lies at -1 / -4 = 0.25 of the edge.
        if ((beyondP < 0 && beyondQ > 0) || (beyondP > 0 && beyondQ < 0)) {
            P2D crossing = p + (beyondP / (beyondP - beyondQ)) * (q - p);
            // Rounding could leave the point slightly off the border; setting the coordinate puts
            // it exactly there.
            crossing[axis] = border;
            kept.push_back(crossing);
        }
    }
    return kept;
}

} // namespace

int Circ2D::relation(const P2D &p) const
{
    const double d = distance(centre, p) - radius;
    return d > baseEpsilon ? 0 : d < -baseEpsilon ? 1 : 2;
}

int Circ2D::countSegmentHits(const Segment2D &segment) const
{
    double t[2];
    const int count = solveCircle(*this, segment, t);
    // The tolerance applies to the parameter and so grows with the segment: at length 100 it
    // allows 0.0001 beyond an end.
    return int(std::count_if(
        t, t + count, [](double value) { return value >= -baseEpsilon && value <= 1.000001; }));
}

int Circ2D::segmentHits(const Segment2D &segment, P2D &first, P2D &second) const
{
    double t[2];
    if (solveCircle(*this, segment, t) == 0)
        return 0;

    const V2D direction = segment.getEnd() - segment.getStart();
    const auto isOnSegment = [](double value) { return value > -baseEpsilon && value < 1.000001; };
    int count = 0;
    // The larger parameter belongs to first, the smaller to second, and each is written only if
    // its crossing counts. For the unit circle around (0, 0) and the segment from (-2, 0) to (0,
    // 0) the parameters are 1.5 and 0.5, so the result is 1 with the point (-1, 0) in second.
    if (isOnSegment(t[0])) {
        first = segment.getStart() + t[0] * direction;
        ++count;
    }
    if (isOnSegment(t[1]) && t[1] != t[0]) {
        second = segment.getStart() + t[1] * direction;
        ++count;
    }
    return count;
}

int Circ2D::isIntersecting(const Circ2D &) const
{
    LumError(4, "Circ2D::isIntersecting()", "Not implemented");
    return 0;
}

int Circ2D::isIntersecting(const Tr2D &) const
{
    LumError(4, "Circ2D::isIntersecting()", "Not implemented");
    return 0;
}

Tr2D::Tr2D(const P2D &a, const P2D &b, const P2D &c, int orientation)
{
    set(a, b, c, orientation);
}

// The edges are held by a unique_ptr and can't be shared, so the copy starts without edges and
// circumcircle and builds its own on demand.
Tr2D::Tr2D(const Tr2D &other)
    : m_vertex(other.m_vertex), m_cosSq(other.m_cosSq), m_orientation(other.m_orientation)
{
}

// The cached edges and circumcircle describe the old vertices and must be dropped; pointers
// obtained from getEdge() before the assignment are no longer valid.
Tr2D &Tr2D::operator=(const Tr2D &other)
{
    m_vertex = other.m_vertex;
    m_cosSq = other.m_cosSq;
    m_orientation = other.m_orientation;
    m_edges.reset();
    m_circumcircle.reset();
    return *this;
}

void Tr2D::set(const P2D &a, const P2D &b, const P2D &c, int orientation)
{
    m_vertex = {a, b, c};
    for (int i = 0; i < 3; ++i) {
        const P2D &corner = m_vertex[i];
        m_cosSq[i] = squaredCosine(m_vertex[next(i)] - corner, m_vertex[next(next(i))] - corner);
    }
    // A given orientation is stored unchecked. It has to match the vertices, because inCircle()
    // interprets the sign of its determinant by it.
    if (orientation == Unknown)
        orientation = cross(b - a, c - a) > 0 ? CounterClockwise : Clockwise;
    m_orientation = orientation;
    m_edges.reset();
    m_circumcircle.reset();
}

P2D Tr2D::getVertex(int index) const
{
    return index >= 0 && index < 3 ? m_vertex[index] : P2D();
}

const Tr2D::Edges &Tr2D::edges() const
{
    if (!m_edges) {
        m_edges = std::make_unique<Edges>();
        for (int i = 0; i < 3; ++i)
            (*m_edges)[i].set(m_vertex[i], m_vertex[next(i)]);
    }
    return *m_edges;
}

const Segment2D *Tr2D::getEdge(int index) const
{
    return index >= 0 && index < 3 ? &edges()[index] : nullptr;
}

const Line2D *Tr2D::getEdgeLine(int index) const
{
    const Segment2D *edge = getEdge(index);
    return edge ? &edge->getLine() : nullptr;
}

V2D Tr2D::getEdgeNormal(int index) const
{
    if (index < 0 || index > 2)
        return {};
    // Turning the edge clockwise by a right angle gives the normal. For (0, 0), (1, 0), (0, 1) and
    // index 0 the edge is (-1, 1) and the result (1, 1), away from vertex 0.
    const V2D edge = m_vertex[next(next(index))] - m_vertex[next(index)];
    return {edge.y, -edge.x};
}

double Tr2D::signedArea() const
{
    const auto &[a, b, c] = m_vertex;
    return 0.5 * (a.x * (b.y - c.y) + b.x * (c.y - a.y) + c.x * (a.y - b.y));
}

int Tr2D::isDegenerate() const
{
    return std::abs(signedArea()) <= degeneratedArea;
}

P2D Tr2D::centroid() const
{
    const auto &[a, b, c] = m_vertex;
    return {(a.x + b.x + c.x) / 3, (a.y + b.y + c.y) / 3};
}

double Tr2D::inradius() const
{
    const double a = distance(m_vertex[0], m_vertex[1]), b = distance(m_vertex[1], m_vertex[2]),
                 c = distance(m_vertex[2], m_vertex[0]);
    const double s = (a + b + c) / 2;
    // Heron's area divided by s, drawn under one root: sides 3, 4, 5 give s = 6 and the radius 1.
    // The lower limit of 0 catches rounding in flat triangles.
    return s > 0 ? std::sqrt(std::max(0.0, (s - a) * (s - b) * (s - c) / s)) : 0;
}

double Tr2D::cosAngle(int index) const
{
    if (index < 0 || index > 2)
        return 0;
    const V2D u = m_vertex[next(index)] - m_vertex[index];
    const V2D v = m_vertex[next(next(index))] - m_vertex[index];
    const double lengths = u.length() * v.length();
    // Rounding can push the quotient just past 1, where acos() has no result, hence the clamp.
    // Sides that are too short count as an angle of 0.
    return lengths < baseEpsilon ? 1 : std::clamp(dot(u, v) / lengths, -1.0, 1.0);
}

double Tr2D::angle(int index) const
{
    return std::acos(cosAngle(index)) * degreesPerRadian;
}

void Tr2D::minMaxAngle(double &min, double &max) const
{
    const double a = angle(0), b = angle(1);
    std::tie(min, max) = std::minmax({a, b, 180 - a - b});
}

V3D Tr2D::Bary(const P2D &p) const
{
    const auto &[a, b, c] = m_vertex;
    const double det = b.x * c.y + a.x * b.y + c.x * a.y - b.x * a.y - a.x * c.y - c.x * b.y;
    if (std::abs(det) <= degeneratedArea) {
        LumError(4, "Tr2D::Bary()", "Triangle degenerated\n");
        return {};
    }
    const double l0 = (p.x * b.y + p.y * c.x + b.x * c.y - p.y * b.x - p.x * c.y - c.x * b.y) / det;
    const double l1 = (p.y * a.x + c.x * a.y + p.x * c.y - p.x * a.y - p.y * c.x - a.x * c.y) / det;
    // The third coordinate is taken from the sum, which is therefore 1 up to rounding.
    // locateBary() recognises the (0, 0, 0) of a degenerate triangle by its different sum.
    return {l0, l1, 1 - l0 - l1};
}

int Tr2D::locate(const P2D &p) const
{
    return locateWithin(p, baseEpsilon);
}

int Tr2D::locateExact(const P2D &p) const
{
    return locateWithin(p, 0);
}

int Tr2D::locateWithin(const P2D &p, double epsilon) const
{
    V2D offset[3];
    int region[3];
    for (int i = 0; i < 3; ++i) {
        offset[i] = m_vertex[i] - p;
        region[i] = regionOf(offset[i], epsilon);
        if (region[i] == 0)
            return 3;
    }
    // A bit shared by the three offsets means that the whole triangle lies on one side of p along
    // an axis, so p is outside without further work.
    if (region[0] & region[1] & region[2])
        return 0;

    int left = 0, right = 0;
    for (int i = 0; i < 3; ++i) {
        const int j = next(i);
        const int side = sideOfOrigin(offset[i], offset[j], region[i], region[j], epsilon);
        left += side < 0;
        right += side > 0;
    }
    // A point inside has the three edges on the same hand, left or right depending on the
    // orientation, so either works.
    if (left == 3 || right == 3)
        return 1;
    // Two edges whose lines pass through p leave one side counted, and such lines meet at a
    // vertex.
    if (left + right == 1)
        return 3;
    // With one edge line through p, the other two edges must agree. For (0, 0), (4, 0), (0, 4) the
    // point (2, 0) gets left = 2 and lies on the edge; on the edge's extension they disagree and p
    // is outside.
    return left + right == 2 && left != 1 ? 2 : 0;
}

int Tr2D::locateBary(const P2D &p) const
{
    const V3D bary = Bary(p);
    if (std::abs(bary.x + bary.y + bary.z - 1) > baseEpsilon)
        return 0;
    const double least = std::min({bary.x, bary.y, bary.z});
    return least > baseEpsilon ? 1 : least >= -baseEpsilon ? 2 : 0;
}

int Tr2D::locateHalfOpen(const P2D &p) const
{
    const int here = locateBary(p);
    if (here != 2)
        return here;
    // Triangles sharing the edge test the same shifted point, so it falls to one of them.
    const int beside = locateBary(p + V2D(0.001, 0));
    if (beside != 2)
        return beside;
    // The shift stays on a horizontal edge, so the triangle above it gets the point. On the edge
    // from (0, 0) to (4, 0), a third vertex (0, 4) gives 0 < 4 and thus 1, while (0, -4) gives 0.
    return 3 * p.y < m_vertex[0].y + m_vertex[1].y + m_vertex[2].y;
}

double Tr2D::density(const P2D &p) const
{
    const double area = std::abs(signedArea());
    return area == 0 ? 0 : locateHalfOpen(p) / area;
}

int Tr2D::inCircle(const P2D &p) const
{
    // All orderings have the same determinant in exact arithmetic; the one whose angle at c comes
    // nearest to a right angle loses the least. Index 3 is p.
    struct Ordering
    {
        int a, b, c, d;
    };
    // These are the even permutations of the four indices, so the determinant keeps its sign.
    // Swapping a single pair would negate it and exchange inside and outside.
    static constexpr Ordering orderings[] = {
        {1, 2, 0, 3}, {2, 0, 1, 3}, {0, 1, 2, 3}, {2, 3, 0, 1}, {3, 0, 2, 1}, {0, 2, 3, 1},
        {3, 2, 1, 0}, {1, 3, 2, 0}, {2, 1, 3, 0}, {1, 0, 3, 2}, {0, 3, 1, 2}, {3, 1, 0, 2},
    };
    const P2D points[] = {m_vertex[0], m_vertex[1], m_vertex[2], p};

    const Ordering *best = nullptr;
    double bestKey = 0;
    for (const Ordering &o : orderings) {
        const P2D &c = points[o.c];
        const double key =
            o.d == 3 ? m_cosSq[o.c] : squaredCosine(points[o.a] - c, points[o.b] - c);
        if (!best || key < bestKey) {
            best = &o;
            bestKey = key;
        }
    }

    const double determinant =
        inCircleDeterminant(points[best->a], points[best->b], points[best->c], points[best->d]);
    if (std::abs(determinant) < 1e-18)
        return 2;
    // The determinant is negative inside a counter-clockwise triangle: (1, 0), (0, 1), (-1, 0)
    // with p = (0, 0) gives -1.
    return (determinant > 0) == (m_orientation == Clockwise);
}

const Circ2D &Tr2D::getCircumcircle() const
{
    if (m_circumcircle)
        return *m_circumcircle;

    // The smallest squared cosine marks the corner nearest to a right angle, where the cross
    // product used as divisor is large relative to the sides.
    const int k = int(std::min_element(m_cosSq.begin(), m_cosSq.end()) - m_cosSq.begin());
    const P2D &corner = m_vertex[k];
    const V2D u = m_vertex[next(k)] - corner, w = m_vertex[next(next(k))] - corner;
    const double e = cross(u, w), hu = dot(u, u) / 2, hw = dot(w, w) / 2;
    m_circumcircle.emplace();
    // The centre's offset from the corner has the products hu with u and hw with w. For (0, 0),
    // (4, 0), (0, 2), e = 8, hu = 8 and hw = 2 give the centre (2, 1). A degenerate triangle keeps
    // the default circle with radius 0.
    if (std::abs(e) > degeneratedArea) {
        const P2D centre(corner.x - (hw * u.y - hu * w.y) / e,
                         corner.y + (hw * u.x - hu * w.x) / e);
        m_circumcircle->set(centre, distance(centre, m_vertex[0]));
    }
    return *m_circumcircle;
}

int Tr2D::isCrossedBy(const Segment2D &segment) const
{
    for (int i = 0; i < 3; ++i) {
        const int j = next(i);
        // Both tests are needed: the segment's line must separate the edge's ends, and the edge's
        // line the segment's ends. Since 0 differs from 1 and -1, touching counts too.
        if (segment.side(m_vertex[i]) == segment.side(m_vertex[j]))
            continue;
        const Line2D &edge = edges()[i].getLine();
        if (edge.side(segment.getStart()) != edge.side(segment.getEnd()))
            return 1;
    }
    return 0;
}

void Tr2D::edgeCrossings(const Segment2D &segment, int &count, P2D &a, P2D &b) const
{
    count = 0;
    a = b = {};
    for (const Segment2D &edge : edges()) {
        int type = 0;
        const P2D p = edge.intersection(segment, type);
        // A segment through a vertex meets two edges in the same point, which is counted once.
        if (type == 0 || count == 2 || (count == 1 && p == a))
            continue;
        (count == 0 ? a : b) = p;
        ++count;
    }
}

int Tr2D::clipSegment(const Segment2D &segment, int &count, P2D &a, P2D &b) const
{
    // Running along an edge has to be recognised first, because edgeCrossings() would report such
    // an overlap as ordinary points.
    for (const Segment2D &edge : edges()) {
        if (edge.intersects(segment) != 3)
            continue;
        P2D common[2];
        count = edge.overlap(segment, common);
        a = common[0];
        b = common[1];
        return 2;
    }

    edgeCrossings(segment, count, a, b);
    if (count == 2)
        return 4;

    // The loop below raises count, so the number of border points is kept for choosing the result.
    // With (0, 0), (4, 0), (0, 4), the segment from (1, 1) to (1, -1) crosses at (1, 0), then
    // gains its end (1, 1) and returns 4.
    const int crossings = count;
    for (const P2D &end : {segment.getStart(), segment.getEnd()}) {
        if (count == 2 || !locate(end) || (count == 1 && end == a))
            continue;
        (count == 0 ? a : b) = end;
        ++count;
    }
    if (crossings == 1)
        return 4;
    return count == 0 ? 1 : 0;
}

// The vertex tests find a triangle wholly inside the other, where no edges meet; the edge tests
// find triangles that cross without a vertex of either inside the other.
int Tr2D::isDisjoint(const Tr2D &other) const
{
    for (int i = 0; i < 3; ++i) {
        if (locate(other.m_vertex[i]) || other.locate(m_vertex[i]))
            return 0;
    }
    for (const Segment2D &edge : edges()) {
        for (const Segment2D &otherEdge : other.edges()) {
            if (edge.intersects(otherEdge))
                return 0;
        }
    }
    return 1;
}

int Tr2D::clipToBox(const BBox2D &box, float *out) const
{
    std::vector<P2D> polygon(m_vertex.begin(), m_vertex.end());
    for (int axis = 0; axis < 2; ++axis) {
        // Each of the four cuts works on the result of the one before and adds at most one vertex
        // to a convex polygon, hence 3 + 4 = 7.
        polygon = cutPolygon(polygon, axis, box.min[axis], -1);
        polygon = cutPolygon(polygon, axis, box.max[axis], 1);
    }

    int count = 0;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        // Repeated points are dropped, so a triangle that merely touches the box in a corner can
        // give 1 pair; fewer than 3 pairs enclose no area.
        if (i > 0 && (polygon[i] == polygon[i - 1] || polygon[i] == polygon[0]))
            continue;
        out[2 * count] = float(polygon[i].x);
        out[2 * count + 1] = float(polygon[i].y);
        ++count;
    }
    return count;
}
