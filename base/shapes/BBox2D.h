#pragma once

#include "base/algebra/Vector.h"

class Circ2D;
class Segment2D;
class Tr2D;

/// An axis-parallel box of two dimensions, a plain value. When new it is empty: its extremes are
/// infinite, so that it contains nothing and grows from the first point on. Every operation has a
/// result; comparisons allow 1e-6 unless they say otherwise.
///
/// Corners count counter-clockwise from the minimum, sides 0 bottom, 1 right, 2 top, 3 left.
class BBox2D
{
public:
    P2D min, max;
    P2D lowerRight, upperLeft; ///< follow from min and max; every operation keeps them up to date

    // Defined here for the hosts of the plug-in, which link nothing of it.
    BBox2D() : min(HUGE_VAL, HUGE_VAL), max(-HUGE_VAL, -HUGE_VAL) {}
    BBox2D(const P2D &a, const P2D &b) ///< in any order
        : min(minP2D(a, b)), max(maxP2D(a, b))
    {
        updateCorners();
    }
    BBox2D(const P2D &a, const P2D &b, const P2D &c) : BBox2D(a, b) { extend(c); }
    explicit BBox2D(const Tr2D &triangle);

    void extend(const P2D &p)
    {
        min = minP2D(min, p);
        max = maxP2D(max, p);
        updateCorners();
    }
    void extend(float x, float y) { extend(P2D(x, y)); }
    void extend(const BBox2D &other);

    double width() const { return max.x - min.x; }
    double height() const { return max.y - min.y; }
    bool isEmpty() const { return min.x > max.x; }
    P2D getCorner(int index) const;
    P2D getPoint(int index) const; ///< 0 min, 1 max

    /// Where \a p lies outside: 1 right, 2 left, 4 below, 8 above; 0 inside.
    int outcode(const P2D &p) const;

    int contains(const P2D &p) const;
    int containsStrictly(const P2D &p) const;
    int containsBoth(const P2D pair[2]) const;
    int containsBothStrictly(const P2D pair[2]) const;
    int containsInAxes(const P2D &p, int mode) const; ///< 1 y, 2 x, 3 both, 4 as contains()
    int isDisjoint(const BBox2D &other) const;
    /// Cautious: 0 now and then for a triangle that passes close by.
    int isDisjoint(const Tr2D &triangle) const;
    int isDisjoint(const P2D &a, const P2D &b, const P2D &c) const;
    int isDisjoint(const P2D &a, const P2D &b, const P2D &c, const Tr2D &triangle) const;
    /// Which quadrants the triangle's edge lines cut off: 1 upper left, 2 upper right,
    /// 4 lower left, 8 lower right.
    int cutQuadrants(const Tr2D &triangle) const;
    /// Whether the circle's centre lies beyond a corner of the box grown by its radius.
    int isInCornerRegion(const Circ2D &circle) const;

    /// Cuts the segment to the box; 0 when it misses it.
    int clip(P2D &a, P2D &b) const;
    int clip(Segment2D &segment) const;
    /// Cuts the segment from \a p along (dx, dy) and tells for each end where it crosses the
    /// border: parameter, point, outcode bit, side, and whether that is a corner.
    void clipLine(const P2D &p, const double &dx, const double &dy, double &t1, double &t2,
                  P2D &hit1, P2D &hit2, int &count, int &code1, int &code2, int &side1, int &side2,
                  int &corner1, int &corner2) const;
    /// Where that segment crosses diagonal 1 (rising) or 2 (falling).
    P2D crossDiagonal(const P2D &p, const int &diagonal, const double &dx, const double &dy,
                      double &t, int &ok) const;

private:
    void updateCorners()
    {
        lowerRight = {max.x, min.y};
        upperLeft = {min.x, max.y};
    }
};

BBox2D intersectBoxes(const BBox2D &a, const BBox2D &b); ///< empty when they do not meet
BBox2D uniteBoxes(const BBox2D &a, const BBox2D &b);
