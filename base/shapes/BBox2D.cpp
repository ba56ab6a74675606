/*
 * Tests points, boxes, triangles and circles against an axis-parallel box and cuts lines at its
 * border. Clipping rests on outcodes, with one bit for each side that a point lies beyond: ends
 * that share a bit cannot reach the box, and other ends are moved from border to border with a new
 * outcode after each move. The point tests allow for baseEpsilon, so a point on the border is
 * inside unless the test is strict. Y grows upwards; corners and sides are numbered
 * counter-clockwise from the lower left corner and the bottom.
 */
#include "base/shapes/BBox2D.h"

#include "base/shapes/Tr2D.h"

namespace {

enum Region { Right = 1, Left = 2, Below = 4, Above = 8 };

/// Puts \a p, which lies in \a region, onto that side's border, along the line through \a on with
/// the direction (dx, dy). A line that hardly moves on an axis keeps the coordinate on it.
void moveToBorder(P2D &p, int region, const BBox2D &box, const P2D &on, double dx, double dy)
{
    if (region & (Above | Below)) {
        // The region has to be a single bit, or the comparison with Above fails. Through (0, 0)
        // with the direction (5, 20) and the top at 10, x becomes 10 * (5 / 20) = 2.5.
        const double y = region == Above ? box.max.y : box.min.y;
        p = {std::abs(dy) > baseEpsilon ? on.x + (y - on.y) * (dx / dy) : p.x, y};
    } else {
        const double x = region == Right ? box.max.x : box.min.x;
        p = {x, std::abs(dx) > baseEpsilon ? on.y + (x - on.x) * (dy / dx) : p.y};
    }
}

int sideOfRegion(int region)
{
    // Side i runs from corner i to corner i + 1 of getCorner(): bottom 0, right 1, top 2, left 3.
    return region == Right ? 1 : region == Left ? 3 : region == Below ? 0 : 2;
}

/// The region that a line with the direction (dx, dy) enters at a corner of the box.
int regionBeyondCorner(int corner, double dx, double dy, int region)
{
    // Two regions meet at a corner, and a way out to the right or left goes first: at the upper
    // right corner the direction (1, 1) gives Right and (-1, 1) gives Above.
    const bool isAtRight = corner == 1 || corner == 2, isAtTop = corner >= 2;
    if (isAtRight ? dx > 0 : dx < 0)
        return isAtRight ? Right : Left;
    const bool leavesVertically = isAtTop ? dy > 0 : dy < 0;
    if (leavesVertically && (isAtRight || dx > 0))
        return isAtTop ? Above : Below;
    return region;
}

/// One end of a clipped line: where it meets the border, as clipLine() reports it.
struct BorderHit
{
    P2D point;
    double t = -1;
    int region = -1, side = -1, corner = 0;
};

BorderHit findBorderHit(const BBox2D &box, const P2D &end, const P2D &p, double dx, double dy)
{
    BorderHit hit;
    hit.point = end;
    int outcode = box.outcode(end);
    // A point moved to the top may still lie left or right of the box, so the outcode is taken
    // again after each move. The region kept is that of the last move.
    for (int region : {Above, Below, Left, Right}) {
        if (!(outcode & region))
            continue;
        hit.region = region;
        moveToBorder(hit.point, region, box, p, dx, dy);
        const V2D way = hit.point - p;
        // The direction is not zero here: clipLine() gets this far only if p and its other end
        // have different outcodes.
        const bool isBehind = dx * way.x < 0 || dy * way.y < 0;
        hit.t = isBehind ? -1 : way.length() / std::sqrt(dx * dx + dy * dy);
        outcode = box.outcode(hit.point);
    }
    if (hit.region < 0)
        return hit;

    // The side is fixed before the corner test. At a corner it names the border last moved to,
    // while region may change to the one the line enters.
    hit.side = sideOfRegion(hit.region);
    for (int corner : {0, 2, 1, 3}) {
        if (hit.point != box.getCorner(corner))
            continue;
        hit.corner = 1;
        hit.region = regionBeyondCorner(corner, dx, dy, hit.region);
        break;
    }
    return hit;
}

} // namespace

BBox2D::BBox2D(const Tr2D &triangle)
    : BBox2D(triangle.getVertex(0), triangle.getVertex(1), triangle.getVertex(2))
{
}

void BBox2D::extend(const BBox2D &other)
{
    min = minP2D(min, other.min);
    max = maxP2D(max, other.max);
    updateCorners();
}

P2D BBox2D::getCorner(int index) const
{
    switch (index) {
    case 0:
        return min;
    case 1:
        return {max.x, min.y};
    case 2:
        return max;
    case 3:
        return {min.x, max.y};
    }
    return {};
}

P2D BBox2D::getPoint(int index) const
{
    return index == 0 ? min : index == 1 ? max : P2D();
}

int BBox2D::outcode(const P2D &p) const
{
    // Opposite bits exclude each other in a box with min <= max, so a point has at most two bits,
    // and 0 means the same as contains().
    return (p.x > max.x + baseEpsilon ? Right : 0) | (p.x < min.x - baseEpsilon ? Left : 0)
           | (p.y < min.y - baseEpsilon ? Below : 0) | (p.y > max.y + baseEpsilon ? Above : 0);
}

int BBox2D::contains(const P2D &p) const
{
    return min.x - baseEpsilon <= p.x && p.x <= max.x + baseEpsilon && min.y - baseEpsilon <= p.y
           && p.y <= max.y + baseEpsilon;
}

int BBox2D::containsStrictly(const P2D &p) const
{
    return containsInAxes(p, 3);
}

int BBox2D::containsBoth(const P2D pair[2]) const
{
    return contains(pair[0]) && contains(pair[1]);
}

int BBox2D::containsBothStrictly(const P2D pair[2]) const
{
    return containsStrictly(pair[0]) && containsStrictly(pair[1]);
}

int BBox2D::containsInAxes(const P2D &p, int mode) const
{
    const bool isInX = min.x + baseEpsilon <= p.x && p.x <= max.x - baseEpsilon;
    const bool isInY = min.y + baseEpsilon <= p.y && p.y <= max.y - baseEpsilon;
    // Mode 1 looks at y alone, 2 at x alone and 3 at both, all strictly; 4 lets the border count.
    // Any other mode tests nothing and answers 1.
    switch (mode) {
    case 1:
        return isInY;
    case 2:
        return isInX;
    case 3:
        return isInX && isInY;
    case 4:
        return contains(p);
    }
    return 1;
}

int BBox2D::isDisjoint(const BBox2D &other) const
{
    // Boxes that touch or lie no more than baseEpsilon apart are not disjoint.
    return other.max.x + baseEpsilon < min.x || other.max.y + baseEpsilon < min.y
           || max.x + baseEpsilon < other.min.x || max.y + baseEpsilon < other.min.y;
}

int BBox2D::isDisjoint(const Tr2D &triangle) const
{
    return isDisjoint(triangle.getVertex(0), triangle.getVertex(1), triangle.getVertex(2),
                      triangle);
}

int BBox2D::isDisjoint(const P2D &a, const P2D &b, const P2D &c) const
{
    return isDisjoint(a, b, c, Tr2D(a, b, c));
}

// The triangle has to be built from a, b and c in this order, since its edge line i is paired with
// the vertices i and i + 1.
int BBox2D::isDisjoint(const P2D &a, const P2D &b, const P2D &c, const Tr2D &triangle) const
{
    if (contains(a) || contains(b) || contains(c))
        return 0;

    const P2D vertex[] = {a, b, c};
    for (int edge = 0; edge < 3; ++edge) {
        if (isDisjoint(BBox2D(vertex[edge], vertex[(edge + 1) % 3])))
            continue;
        // An edge meets the box if their extents overlap and its line has corners on both sides.
        // With 0 or 4 corners on the negative side the line passes the box by.
        int left = 0;
        for (int corner = 0; corner < 4; ++corner)
            left += triangle.getEdgeLine(edge)->side(getCorner(corner)) < 0;
        if (left > 0 && left < 4)
            return 0;
    }
    // With no vertex inside and no edge across, the box lies wholly within the triangle or wholly
    // apart from it, so its centre decides for all of it.
    return triangle.locate(interpolate(min, 0.5, max)) == 0;
}

int BBox2D::cutQuadrants(const Tr2D &triangle) const
{
    const P2D centre = interpolate(min, 0.5, max);
    // The order left, top, right, bottom has to match the names bound to isCut at the end.
    const P2D middle[] = {
        {min.x, centre.y}, {centre.x, max.y}, {max.x, centre.y}, {centre.x, min.y}};
    bool isCut[4] = {};
    int total = 0;
    // Three cuts are enough to stop: any three of the four set all four bits of the result.
    for (int edge = 0; edge < 3 && total < 3; ++edge) {
        const P2D a = triangle.getVertex(edge), b = triangle.getVertex((edge + 1) % 3);
        if (outcode(a) & outcode(b))
            continue;
        const Line2D line(a, b);
        const int centreSide = line.side(centre);
        for (int i = 0, marked = 0; i < 4 && marked < 2 && total < 3; ++i) {
            // A middle on another side than the centre means that the line passes between the two
            // and so through the quadrants on both sides of that half axis.
            if (isCut[i] || line.side(middle[i]) == centreSide)
                continue;
            isCut[i] = true;
            ++marked;
            ++total;
        }
    }
    const auto [left, top, right, bottom] = isCut;
    // Bits 1 and 2 are the upper left and upper right quadrant, 4 and 8 the lower ones. Cuts at
    // the top and right give 1 + 2 + 8 = 11. The result is 0 if no half axis is cut, even when the
    // triangle lies within one quadrant.
    return (left || top ? 1 : 0) | (top || right ? 2 : 0) | (left || bottom ? 4 : 0)
           | (right || bottom ? 8 : 0);
}

int BBox2D::isInCornerRegion(const Circ2D &circle) const
{
    const P2D &m = circle.centre;
    const double reach = circle.radius - baseEpsilon;
    // The centre has to be out of reach on both axes. For a box from 0 to 10 and radius 2, (-3,
    // -3) gives 1 but (-3, 5) gives 0, so 0 does not mean that the circle meets the box.
    return (m.x < min.x - reach || m.x > max.x + reach)
           && (m.y < min.y - reach || m.y > max.y + reach);
}

int BBox2D::clip(P2D &a, P2D &b) const
{
    int outcodeA = outcode(a), outcodeB = outcode(b);
    if (!(outcodeA | outcodeB))
        return 1;
    if (outcodeA & outcodeB)
        return 0;

    // Taken once from the original ends, so the slope stays the same however short the segment
    // gets.
    const V2D direction = b - a;
    for (int region : {Above, Below, Left, Right}) {
        if (outcodeB & region) {
            // In a box from 0 to 10, with a at (5, 5) and b at (25, 15), b moves to the top at
            // (15, 10) and later to the right side at (10, 7.5). On a miss the ends may have been
            // moved too, although the result is 0.
            moveToBorder(b, region, *this, a, direction.x, direction.y);
            outcodeB = outcode(b);
        }
        if (outcodeA & region) {
            moveToBorder(a, region, *this, b, direction.x, direction.y);
            outcodeA = outcode(a);
        }
    }
    return outcodeA == 0;
}

int BBox2D::clip(Segment2D &segment) const
{
    P2D a = segment.getStart(), b = segment.getEnd();
    const int isVisible = clip(a, b);
    // The segment is set only if an end has moved, which can also happen when the result is 0.
    if (a != segment.getStart() || b != segment.getEnd())
        segment.set(a, b);
    return isVisible;
}

void BBox2D::clipLine(const P2D &p, const double &dx, const double &dy, double &t1, double &t2,
                      P2D &hit1, P2D &hit2, int &count, int &code1, int &code2, int &side1,
                      int &side2, int &corner1, int &corner2) const
{
    const P2D q = p + V2D(dx, dy);
    const int outcode1 = outcode(p), outcode2 = outcode(q);
    hit1 = p;
    hit2 = q;
    code1 = code2 = side1 = side2 = -1;
    corner1 = corner2 = 0;
    if (!(outcode1 | outcode2)) {
        // t counts along p + t * (dx, dy), so the untouched ends have 0 and 1.
        t1 = 0;
        t2 = 1;
        return;
    }
    t1 = t2 = -1;
    if (outcode1 & outcode2)
        return;

    // An end inside the box keeps its point with t and codes at -1. In a box from 0 to 10, p = (5,
    // 5) with the direction (10, 0) gives hit2 = (10, 5), t2 = 0.5, code2 = 1 and side2 = 1.
    const BorderHit first = findBorderHit(*this, p, p, dx, dy);
    const BorderHit second = findBorderHit(*this, q, p, dx, dy);
    hit1 = first.point, t1 = first.t, code1 = first.region, side1 = first.side;
    hit2 = second.point, t2 = second.t, code2 = second.region, side2 = second.side;
    corner1 = first.corner, corner2 = second.corner;
    count = (code1 != -1) + (code2 != -1);
    // A line that passes a corner outside ends up on the extension of a border. This shows only in
    // the outcode after the moves.
    if (outcode(hit1) != 0)
        t1 = t2 = -1;
}

P2D BBox2D::crossDiagonal(const P2D &p, const int &diagonal, const double &dx, const double &dy,
                          double &t, int &ok) const
{
    // For another number t and ok keep the values they had.
    if (diagonal != 1 && diagonal != 2)
        return {};

    const P2D &start = diagonal == 1 ? min : upperLeft;
    const V2D along(width(), diagonal == 1 ? height() : -height()), direction(dx, dy);
    const double det = cross(direction, along);
    ok = 0;
    t = -1;
    if (std::abs(det) <= baseEpsilon)
        return p;
    // Solves p + t * direction = start + u * along by cross products; offset is u times the width.
    // In a box from 0 to 10, p = (0, 4) with the direction (10, 0) meets diagonal 1 at t = 40 /
    // 100 = 0.4, in (4, 4).
    t = cross(start - p, along) / det;
    const double offset = cross(start - p, direction) / det * width();
    if (offset < -baseEpsilon || offset > width() + baseEpsilon)
        return p;
    // Crossings at either end of the way from p do not count. They return a default point with ok
    // = 0, while t keeps its computed value.
    if (t < baseEpsilon || t > 0.999999)
        return {};
    const P2D crossing = p + t * direction;
    ok = containsStrictly(crossing);
    return crossing;
}

BBox2D intersectBoxes(const BBox2D &a, const BBox2D &b)
{
    const P2D low = maxP2D(a.min, b.min), high = minP2D(a.max, b.max);
    // Boxes that only touch give a box without width or height; a gap gives the default box. No
    // baseEpsilon is allowed for here, unlike in isDisjoint().
    return low.x <= high.x && low.y <= high.y ? BBox2D(low, high) : BBox2D();
}

BBox2D uniteBoxes(const BBox2D &a, const BBox2D &b)
{
    BBox2D box = a;
    box.extend(b);
    return box;
}
