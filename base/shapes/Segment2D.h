#pragma once

#include "base/algebra/Vector.h"

#include <optional>

class Segment2D;

/// A straight line a x + b y + c = 0 with a unit normal, so that its value at a point is the signed
/// distance: positive to the right of the direction from the first to the second point. Two equal
/// points give the zero line, on which every point lies.
class Line2D
{
public:
    Line2D() = default;
    Line2D(const P2D &p, const P2D &q);
    explicit Line2D(const Segment2D &segment);

    void normalize();

    double distance(const P2D &p) const { return m_a * p.x + m_b * p.y + m_c; }
    int side(const P2D &p) const; ///< -1 left, 1 right, 0 on the line
    int isNotParallel(const Line2D &other) const;
    /// \a status: 1 the lines meet, 3 the same equation, 0 parallel; (0, 0) without a crossing.
    P2D intersect(const Line2D &other, int &status) const;

    bool isZero() const;
    double getA() const { return m_a; }
    double getB() const { return m_b; }

private:
    double m_a = 0, m_b = 0, m_c = 0;
};

/// A segment that knows its length and builds its line on first use. One shorter than 1e-6 is
/// degenerate: it contains nothing and meets nothing.
class Segment2D
{
public:
    Segment2D() = default;
    Segment2D(const P2D &start, const P2D &end) { set(start, end); }

    void set(const P2D &start, const P2D &end);

    const P2D &getStart() const { return m_start; }
    const P2D &getEnd() const { return m_end; }
    P2D getPoint(int index) const; ///< 0 start, 1 end
    double length() const { return m_length; }
    const Line2D &getLine() const;
    int isDegenerate() const { return m_length < baseEpsilon; }

    int side(const P2D &p) const { return getLine().side(p); }
    int contains(const P2D &p) const;
    /// 0 no contact, 1 proper crossing, 2 touching, 3 collinear overlap.
    int intersects(const Segment2D &other) const;
    /// One common point, with the result of intersects() in \a type.
    P2D intersection(const Segment2D &other, int &type) const;
    /// The ends of a collinear overlap; returns how many there are (0 to 2).
    int overlap(const Segment2D &other, P2D out[2]) const;

    double distance(const P2D &p) const;
    double distance(const P2D &p, P2D &nearest) const;

private:
    P2D m_start, m_end;
    double m_length = 0;
    mutable std::optional<Line2D> m_line;
};

int areCollinear(const P2D &a, const P2D &b, const P2D &c);
