/*
 * Measures points against lines and segments, and finds where two segments meet. A segment hands
 * questions of side and distance to its line, whose unit normal makes the value at a point a
 * signed distance, and adds checks against its own length. intersects() classifies a contact
 * first; intersection() and overlap() start from its result and then pick the points.
 */
#include "base/shapes/Segment2D.h"

#include <algorithm>

Line2D::Line2D(const P2D &p, const P2D &q)
{
    if (p == q)
        return;
    // For a direction (dx, dy) the normal is (dy, -dx), pointing right: from (0, 0) to (2, 0) it
    // becomes (0, -1) once normalized, and (1, 3) gets the distance -3.
    m_a = q.y - p.y;
    m_b = p.x - q.x;
    m_c = -(q.x * m_a) - (q.y * m_b);
    normalize();
}

Line2D::Line2D(const Segment2D &segment) : Line2D(segment.getStart(), segment.getEnd()) {}

void Line2D::normalize()
{
    const double norm = std::sqrt(m_a * m_a + m_b * m_b);
    if (norm <= baseEpsilon)
        return;
    m_a /= norm;
    m_b /= norm;
    m_c /= norm;
}

int Line2D::side(const P2D &p) const
{
    const double d = distance(p);
    return d < -baseEpsilon ? -1 : d > baseEpsilon ? 1 : 0;
}

int Line2D::isNotParallel(const Line2D &other) const
{
    return std::abs(other.m_b * m_a - m_b * other.m_a) >= baseEpsilon;
}

P2D Line2D::intersect(const Line2D &other, int &status) const
{
    const double det = other.m_b * m_a - m_b * other.m_a;
    if (std::abs(det) < baseEpsilon) {
        // Comparing c suffices for lines of the same direction; the line x = 1 taken upwards and
        // downwards has c = -1 and 1, hence 0.
        status = std::abs(other.m_c - m_c) <= baseEpsilon ? 3 : 0;
        return {};
    }
    status = 1;
    return {(m_b * other.m_c - other.m_b * m_c) / det, (m_c * other.m_a - m_a * other.m_c) / det};
}

bool Line2D::isZero() const
{
    return std::abs(m_a) <= baseEpsilon && std::abs(m_b) <= baseEpsilon
           && std::abs(m_c) <= baseEpsilon;
}

void Segment2D::set(const P2D &start, const P2D &end)
{
    m_start = start;
    m_end = end;
    m_length = ::distance(start, end);
    // The line of the old ends must go, or getLine() would keep returning it. References handed
    // out earlier end here.
    m_line.reset();
}

P2D Segment2D::getPoint(int index) const
{
    return index == 0 ? m_start : index == 1 ? m_end : P2D();
}

const Line2D &Segment2D::getLine() const
{
    if (!m_line)
        m_line.emplace(m_start, m_end);
    return *m_line;
}

int Segment2D::contains(const P2D &p) const
{
    // A point on the line but past one end is farther than the length from the other end, so both
    // distances are checked. The zero line is excluded first because its side() is 0 everywhere.
    return !getLine().isZero() && side(p) == 0 && ::distance(p, m_start) <= m_length + baseEpsilon
           && ::distance(p, m_end) <= m_length + baseEpsilon;
}

int Segment2D::intersects(const Segment2D &other) const
{
    if (isDegenerate() || other.isDegenerate())
        return 0;

    const double d1 = getLine().distance(other.m_start), d2 = getLine().distance(other.m_end);
    const double d3 = other.getLine().distance(m_start), d4 = other.getLine().distance(m_end);
    const auto isNull = [](double d) { return std::abs(d) < baseEpsilon; };

    // Collinear segments that share just an end also get 3, since the four distances vanish there
    // too; overlap() then finds one point.
    if (contains(other.m_start) || contains(other.m_end) || other.contains(m_start)
        || other.contains(m_end))
        return isNull(d1) && isNull(d2) && isNull(d3) && isNull(d4) ? 3 : 2;
    constexpr double clearlyOpposite = -baseEpsilon * baseEpsilon;
    return d1 * d2 < clearlyOpposite && d3 * d4 < clearlyOpposite;
}

P2D Segment2D::intersection(const Segment2D &other, int &type) const
{
    type = intersects(other);
    if (type == 0)
        return {};
    // Ends are returned as they are stored, without rounding from a computed crossing. Collinear
    // segments must be settled here as well, because their lines have no single crossing.
    if (contains(other.m_start))
        return other.m_start;
    if (contains(other.m_end))
        return other.m_end;
    if (other.contains(m_start))
        return m_start;
    if (other.contains(m_end))
        return m_end;
    int status = 0;
    return getLine().intersect(other.getLine(), status);
}

int Segment2D::overlap(const Segment2D &other, P2D out[2]) const
{
    if (intersects(other) != 3)
        return 0;

    int count = 0;
    const auto add = [&](const Segment2D &holder, const P2D &p) {
        if (count < 2 && holder.contains(p) && (count == 0 || out[0] != p))
            out[count++] = p;
    };
    add(other, m_start);
    add(other, m_end);
    add(*this, other.m_start);
    add(*this, other.m_end);
    return count;
}

double Segment2D::distance(const P2D &p) const
{
    P2D nearest;
    return distance(p, nearest);
}

double Segment2D::distance(const P2D &p, P2D &nearest) const
{
    const Line2D &line = getLine();
    const double d = line.distance(p);
    const P2D foot = p - d * V2D(line.getA(), line.getB());
    const double toStart = ::distance(foot, m_start), toEnd = ::distance(foot, m_end);
    // A foot farther than the length from either end lies outside the segment. For (0, 0) to (2,
    // 0) and p = (3, 4) the foot is (3, 0), so the nearest point is (2, 0).
    if (toStart > m_length || toEnd > m_length) {
        nearest = toEnd <= toStart ? m_end : m_start;
        return ::distance(p, nearest);
    }
    nearest = foot;
    return std::abs(d);
}

int areCollinear(const P2D &a, const P2D &b, const P2D &c)
{
    const double toB = squaredDistance(c, b), toA = squaredDistance(c, a),
                 between = squaredDistance(a, b);
    // The line goes through the two points farthest apart, where its direction is best defined,
    // and the third is tested against it.
    if (between > std::max(toB, toA))
        return Line2D(a, b).side(c) == 0;
    return toB <= toA ? Line2D(c, a).side(b) == 0 : Line2D(c, b).side(a) == 0;
}
