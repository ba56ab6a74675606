/*
 * Measures a bounded piece of a line: many queries work on the infinite line first and then
 * compare distances to the two ends with the length. The line is built when first asked for and
 * dropped by set(), through which clipToBox() changes the ends too, so that ends, length and line
 * agree. segmentDistance() starts from the closest points of the two lines and falls back on the
 * ends when one of these points lies off its segment.
 */
#include "base/shapes/LineSegment3D.h"

#include "base/shapes/Plane3D.h"

#include <algorithm>

void LineSegment3D::set(const P3D &start, const P3D &end)
{
    m_start = start;
    m_end = end;
    m_length = ::distance(start, end);
    m_line.reset();
}

P3D LineSegment3D::getEndpoint(int index) const
{
    return index == 0 ? m_start : index == 1 ? m_end : P3D();
}

const Line3D &LineSegment3D::getLine() const
{
    // The reference returned is good only until the next set().
    if (!m_line)
        m_line.emplace(m_start, m_end);
    return *m_line;
}

int LineSegment3D::contains(const P3D &p) const
{
    P3D foot;
    if (getLine().distance(p, foot) >= baseEpsilon)
        return 0;
    const double toStart = ::distance(foot, m_start), toEnd = ::distance(foot, m_end);
    // A foot beyond one end is farther than the length from the other: on a length of 10, a foot 2
    // past the end has toStart = 12.
    if (toStart > m_length + baseEpsilon || toEnd > m_length + baseEpsilon)
        return 0;
    if (toStart < baseEpsilon || toEnd < baseEpsilon)
        return 2;
    return toStart <= m_length - baseEpsilon && toEnd <= m_length - baseEpsilon;
}

double LineSegment3D::parameterOf(const P3D &p) const
{
    if (!contains(p))
        return -1;
    // The tolerance of contains() lets the result pass 1 slightly just beyond the end; a zero
    // length gives 0 instead of 0/0.
    return m_length > 0 ? ::distance(p, m_start) / m_length : 0;
}

double LineSegment3D::closestPoint(const P3D &p, P3D &foot, int &inside) const
{
    foot = getLine().project(p);
    const double toStart = ::distance(foot, m_start), toEnd = ::distance(foot, m_end);
    inside = toStart <= m_length && toEnd <= m_length;
    if (!inside)
        foot = toEnd <= toStart ? m_end : m_start;
    return ::distance(p, foot);
}

double LineSegment3D::distance(const P3D &p, P3D &foot) const
{
    int inside = 0;
    return closestPoint(p, foot, inside);
}

double LineSegment3D::farthestEndpoint(const P3D &p, P3D &end) const
{
    const double toStart = ::distance(p, m_start), toEnd = ::distance(p, m_end);
    end = toEnd > toStart ? m_end : m_start;
    return std::max(toStart, toEnd);
}

int LineSegment3D::relation(const LineSegment3D &other) const
{
    const V3D d1 = m_end - m_start, d2 = other.m_end - other.m_start;
    const V3D normal = cross(d1, d2);
    if (normal.length() <= baseEpsilon) {
        // Both segments are asked, because one may lie wholly within the other, and then only the
        // inner one's ends are contained.
        const bool isTouching = contains(other.m_start) || contains(other.m_end)
                                || other.contains(m_start) || other.contains(m_end);
        return isTouching ? 3 : 0;
    }
    if (std::abs(dot(normal, other.m_start - m_start)) > baseEpsilon)
        return 0;

    const V3D m1 = cross(normal, d1).getNormalized(), m2 = cross(normal, d2).getNormalized();
    const double otherEnds = dot(m1, other.m_end - m_start) * dot(m1, other.m_start - m_start);
    const double ownEnds = dot(m2, m_end - other.m_start) * dot(m2, m_start - other.m_start);
    // A product is positive when both ends of one segment lie on the same side of the other's
    // line. (0,0,0)-(4,0,0) and (1,-1,0)-(1,2,0) give -2 and -3, a crossing; a product near zero
    // means an end on the line, which gives 3.
    if (otherEnds > baseEpsilon || ownEnds > baseEpsilon)
        return 0;
    return std::abs(otherEnds) >= baseEpsilon && std::abs(ownEnds) >= baseEpsilon ? 1 : 3;
}

P3D LineSegment3D::intersection(const LineSegment3D &other, int &found) const
{
    found = 0;
    return other.isDegenerate() ? P3D() : intersection(other.getLine(), found);
}

P3D LineSegment3D::intersection(const Line3D &line, int &found) const
{
    found = 0;
    if (isDegenerate())
        return {};
    const P3D p = getLine().intersection(line, found);
    if (found == 1 && !contains(p)) {
        found = 0;
        return {};
    }
    return p;
}

P3D LineSegment3D::intersection(const Plane3D &plane, int &code) const
{
    P3D p;
    code = isDegenerate() ? 0 : plane.intersection(*this, p);
    return p;
}

bool LineSegment3D::clipToBox(const P3D &min, const P3D &max, double &t0, double &t1)
{
    const V3D direction = m_end - m_start;
    bool isVisible = true;
    t0 = 0;
    t1 = 1;
    // p is the speed outward through a face, q the room left before it: p < 0 enters and raises
    // t0, p > 0 leaves and lowers t1, p = 0 runs parallel and needs q >= 0. From x = -1 to 3 in a
    // box 0..1, t0 becomes 0.25 and t1 0.5.
    const auto cut = [&](double p, double q) {
        if (p == 0)
            isVisible = isVisible && q >= 0;
        else if (p < 0)
            t0 = std::max(t0, q / p);
        else
            t1 = std::min(t1, q / p);
    };
    for (int i = 0; i < 3; ++i) {
        cut(-direction[i], m_start[i] - min[i]);
        cut(direction[i], max[i] - m_start[i]);
    }

    if (t1 < t0 || !isVisible) {
        t0 = 1;
        t1 = 0;
        set({}, {});
        return false;
    }
    set(m_start + t0 * direction, m_start + t1 * direction);
    return true;
}

int collinear(const P3D &p, const P3D &q, const P3D &r)
{
    constexpr double tolerance = 1e-12;
    const double qr = squaredDistance(r, q), pr = squaredDistance(r, p), pq = squaredDistance(p, q);
    // The longest side serves as the line, so that two coinciding points do not make it a null
    // line while the third differs.
    if (pq > std::max(qr, pr))
        return Line3D(p, q).distance(r) <= tolerance;
    return qr <= pr ? Line3D(r, p).distance(q) <= tolerance : Line3D(r, q).distance(p) <= tolerance;
}

double segmentDistance(const LineSegment3D &s1, const LineSegment3D &s2, P3D *p1, P3D *p2,
                       int *where1, int *where2)
{
    P3D q1, q2;
    double best = lineDistance(s1.getLine(), s2.getLine(), &q1, &q2);
    int code1 = s1.contains(q1), code2 = s2.contains(q2);
    if (!code1 || !code2) {
        // A closest point is off its segment, so a shortest way can be found from an end of one of
        // the two.
        best = HUGE_VAL;
        const auto tryEnd = [&](const LineSegment3D &segment, const P3D &end, bool isOfSecond) {
            P3D foot;
            int inside = 0;
            const double distance = segment.closestPoint(end, foot, inside);
            if (distance >= best)
                return;
            best = distance;
            q1 = isOfSecond ? foot : end;
            q2 = isOfSecond ? end : foot;
            // The end being tried gets 2, a foot that had to move to an end gets 0.
            code1 = isOfSecond ? inside : 2;
            code2 = isOfSecond ? 2 : inside;
        };
        tryEnd(s1, s2.getStart(), true);
        tryEnd(s1, s2.getEnd(), true);
        tryEnd(s2, s1.getStart(), false);
        tryEnd(s2, s1.getEnd(), false);
    }
    if (p1 && p2) {
        *p1 = q1;
        *p2 = q2;
    }
    if (where1 && where2) {
        *where1 = code1;
        *where2 = code2;
    }
    return best;
}
