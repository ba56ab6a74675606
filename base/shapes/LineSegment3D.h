#pragma once

#include "base/RefCounter.h"
#include "base/shapes/Line3D.h"

#include <optional>

class Plane3D;

/// A stamp by which callers mark objects they have seen. It belongs to the object: copies start
/// with 0 and an assignment leaves it alone.
class ObmsMailbox
{
public:
    int stamp = 0;

    ObmsMailbox() = default;
    ObmsMailbox(const ObmsMailbox &) {}
    ObmsMailbox &operator=(const ObmsMailbox &) { return *this; }
};

/// A segment of space that knows its length and builds its line on first use. One shorter than
/// 1e-6 is degenerate.
class LineSegment3D : public RefCounter, public ObmsMailbox
{
public:
    LineSegment3D() = default;
    LineSegment3D(const P3D &start, const P3D &end) { set(start, end); }

    void set(const P3D &start, const P3D &end);

    const P3D &getStart() const { return m_start; }
    const P3D &getEnd() const { return m_end; }
    P3D getEndpoint(int index) const; ///< 0 start, 1 end
    double getLength() const { return m_length; }
    V3D getDirection() const { return (m_end - m_start).getNormalized(); }
    const Line3D &getLine() const;
    int isDegenerate() const { return m_length < baseEpsilon; }

    int contains(const P3D &p) const;       ///< 0 no, 1 inside, 2 at an end
    double parameterOf(const P3D &p) const; ///< 0 at the start to 1 at the end, -1 off the segment
    /// The distance to the segment; \a inside is 1 when the closest point is the foot of the
    /// perpendicular, 0 when it is an end.
    double closestPoint(const P3D &p, P3D &foot, int &inside) const;
    double distance(const P3D &p, P3D &foot) const;
    double farthestEndpoint(const P3D &p, P3D &end) const;

    int relation(const LineSegment3D &other) const; ///< 0 they do not meet, 1 crossing, 3 touching
    /// Where this segment meets the other's whole line: \a found 1, 3 for the same line, or 0.
    P3D intersection(const LineSegment3D &other, int &found) const;
    P3D intersection(const Line3D &line, int &found) const;
    P3D intersection(const Plane3D &plane, int &code) const;

    /// Cuts the segment to the box and writes the part's parameters; a segment that misses the box
    /// becomes zero, with t0 = 1 and t1 = 0.
    bool clipToBox(const P3D &min, const P3D &max, double &t0, double &t1);

private:
    P3D m_start, m_end;
    double m_length = 0;
    mutable std::optional<Line3D> m_line;
};

int collinear(const P3D &p, const P3D &q, const P3D &r);

/// The distance of two segments. The pointers may be null, each pair together: the closest points,
/// and for each segment where its point lies: 1 inside, 2 or 0 at an end.
double segmentDistance(const LineSegment3D &s1, const LineSegment3D &s2, P3D *p1 = nullptr,
                       P3D *p2 = nullptr, int *where1 = nullptr, int *where2 = nullptr);
