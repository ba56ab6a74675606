/*
 * Checks lines, segments, triangles and circles in the plane against results that can be worked
 * out by hand. Many answers are small integer codes, and the tables fix what each code means, so
 * renumbering one breaks the rows here. Several tests repeat a question with the points in reverse
 * order or the two shapes exchanged, because the answer must not depend on that. The constant
 * right triangle with legs of length 1 serves most of the triangle tests.
 */
#include "base/shapes/BBox2D.h"
#include "base/shapes/Tr2D.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

const Tr2D corner(P2D(0, 0), P2D(1, 0), P2D(0, 1));

// Sums the cross products of neighbouring corners, with the last one joined to the first. The
// result is positive for counterclockwise corners and negative for clockwise ones, which lets the
// caller check the order too; no corners give 0.
double polygonArea(const float *xy, int count)
{
    double twice = 0;
    for (int i = 0; i < count; ++i) {
        const float *p = xy + 2 * i, *q = xy + 2 * ((i + 1) % count);
        twice += p[0] * q[1] - q[0] * p[1];
    }
    return twice / 2;
}

} // namespace

TEST(Line2DTest, knowsItsSidesAndCrossings)
{
    // The line points along +x: its right side is 1 and its left side -1, while the distance has
    // no sign.
    const Line2D axis(P2D(0, 0), P2D(1, 0));
    EXPECT_EQ(axis.side({0, -1}), 1);
    EXPECT_EQ(axis.side({0, 1}), -1);
    EXPECT_DOUBLE_EQ(axis.distance({7, -3}), 3);
    EXPECT_TRUE(Line2D(P2D(1, 1), P2D(1, 1)).isZero());

    int status = -1;
    // From (2, -1) to (3, 1) the line passes y = 0 halfway, at x = 2.5. Status 1 is a crossing, 0
    // means parallel and 3 the same line.
    EXPECT_EQ(axis.intersect(Line2D(P2D(2, -1), P2D(3, 1)), status), P2D(2.5, 0));
    EXPECT_EQ(status, 1);
    axis.intersect(Line2D(P2D(0, 1), P2D(1, 1)), status);
    EXPECT_EQ(status, 0);
    // The points that define the two lines do not overlap, but lines are endless, so they
    // coincide.
    axis.intersect(Line2D(P2D(5, 0), P2D(9, 0)), status);
    EXPECT_EQ(status, 3);
}

TEST(Segment2DTest, tellsHowTwoSegmentsMeet)
{
    struct Case
    {
        const char *name;
        Segment2D a, b;
        int type;
        P2D common;
    };
    // Type 1 is a crossing inside both, 2 a touch at an end, 3 a shared stretch and 0 nothing in
    // common, with a default point. A segment shrunk to a point gives 0 even when it lies on the
    // other.
    const Case cases[] = {
        {"crossing", {{0, 0}, {2, 2}}, {{0, 2}, {2, 0}}, 1, {1, 1}},
        {"touching", {{0, 0}, {2, 0}}, {{1, 0}, {1, 5}}, 2, {1, 0}},
        {"overlapping", {{0, 0}, {2, 0}}, {{1, 0}, {3, 0}}, 3, {1, 0}},
        {"on one line, apart", {{0, 0}, {1, 0}}, {{2, 0}, {3, 0}}, 0, {}},
        {"beside", {{0, 0}, {1, 0}}, {{2, -1}, {2, 1}}, 0, {}},
        {"a point", {{0, 0}, {2, 0}}, {{1, 0}, {1, 0}}, 0, {}},
    };
    for (const Case &c : cases) {
        int type = -1;
        EXPECT_EQ(c.a.intersection(c.b, type), c.common) << c.name;
        EXPECT_EQ(type, c.type) << c.name;
        // Asked the other way round, the type must be the same.
        EXPECT_EQ(c.b.intersects(c.a), c.type) << c.name;
    }

    // The stretches from 0 to 2 and from 1 to 3 share 1 to 2; the order of the two ends is part of
    // the check.
    P2D ends[2];
    ASSERT_EQ(cases[2].a.overlap(cases[2].b, ends), 2);
    EXPECT_EQ(ends[0], P2D(2, 0));
    EXPECT_EQ(ends[1], P2D(1, 0));
}

TEST(Segment2DTest, measuresToItsNearestPoint)
{
    const Segment2D segment({0, 0}, {2, 0});
    P2D nearest;
    // The foot of (3, 1) on the line would be x = 3, past the end, so the end (2, 0) is nearest,
    // at a distance of sqrt(1 + 1).
    EXPECT_DOUBLE_EQ(segment.distance({3, 1}, nearest), std::sqrt(2));
    EXPECT_EQ(nearest, P2D(2, 0));
    EXPECT_DOUBLE_EQ(segment.distance({1, 1}, nearest), 1);
    EXPECT_EQ(nearest, P2D(1, 0));
    // The tolerance reaches sideways as well as past the ends, but not as far as 2e-6.
    EXPECT_TRUE(segment.contains({1, 0.9e-6}));
    EXPECT_FALSE(segment.contains({2 + 2e-6, 0}));
    EXPECT_TRUE(areCollinear({0, 0}, {5, 5}, {2, 2}));
    EXPECT_FALSE(areCollinear({0, 0}, {5, 5}, {2, 2.1}));
}

TEST(Tr2DTest, measuresItself)
{
    EXPECT_EQ(corner.getOrientation(), Tr2D::CounterClockwise);
    EXPECT_DOUBLE_EQ(corner.signedArea(), 0.5);
    // The weights follow the order of the vertices and add up to 1: 1 - 0.25 - 0.25 = 0.5 for the
    // first.
    EXPECT_EQ(corner.Bary({0.25, 0.25}), V3D(0.5, 0.25, 0.25));
    // With a right angle, the circumcentre is the middle of the long side.
    EXPECT_EQ(corner.circumcentre(), P2D(0.5, 0.5));
    EXPECT_DOUBLE_EQ(corner.circumradius(), std::sqrt(0.5));
    // Edge 0 is the one opposite vertex 0. Its normal is not scaled to length 1.
    EXPECT_EQ(corner.getEdgeNormal(0), V2D(1, 1)) << "outwards";

    double min = 0, max = 0;
    corner.minMaxAngle(min, max);
    EXPECT_NEAR(min, 45, 1e-6);
    EXPECT_NEAR(max, 90, 1e-6);
}

TEST(Tr2DTest, anglesOfAlmostFlatTrianglesAreNumbers)
{
    // The third point lies on the first edge, so only rounding gives the triangle an area. An arc
    // cosine is NaN as soon as rounding pushes its argument beyond 1.
    for (int i = 1; i < 200; ++i) {
        const P2D end(i * 0.37, i * 0.11);
        const Tr2D flat(P2D(0, 0), end, interpolate(P2D(0, 0), 0.3, end));
        for (int vertex = 0; vertex < 3; ++vertex)
            ASSERT_FALSE(std::isnan(flat.angle(vertex)));
    }
}

TEST(Tr2DTest, locatesPointsInBothOrientations)
{
    struct Case
    {
        P2D p;
        int location;
    };
    // The codes are 3 for a vertex, 2 for an edge, 1 for inside and 0 for outside. (0.5, 0.5e-6)
    // counts as on the edge by tolerance, while (2, 0) is on the line of an edge but past its end.
    const Case cases[] = {{{0, 0}, 3},      {{1, 0}, 3},        {{0.5, 0}, 2}, {{0.5, 0.5}, 2},
                          {{0, 0.5}, 2},    {{0.3, 0.3}, 1},    {{9, 9}, 0},   {{0.6, 0.6}, 0},
                          {{-0.1, 0.5}, 0}, {{0.5, 0.5e-6}, 2}, {{2, 0}, 0},   {{0.5, -1e-3}, 0}};
    const Tr2D clockwise(P2D(0, 0), P2D(0, 1), P2D(1, 0));
    for (const Case &c : cases) {
        EXPECT_EQ(corner.locate(c.p), c.location) << c.p.x << ' ' << c.p.y;
        EXPECT_EQ(clockwise.locate(c.p), c.location) << c.p.x << ' ' << c.p.y;
    }
    // Without the tolerance the same point is simply inside.
    EXPECT_EQ(corner.locateExact({0.5, 0.5e-6}), 1);
}

TEST(Tr2DTest, aSharedEdgeBelongsToOneTriangle)
{
    // A point on an edge shared by two triangles must be found in exactly one of them, or a mesh
    // would count it twice or not at all. The constant triangle gives up its long edge to this
    // neighbour but keeps its bottom edge against the next.
    const Tr2D other(P2D(1, 0), P2D(1, 1), P2D(0, 1));
    EXPECT_EQ(corner.locateHalfOpen({0.5, 0.5}), 0);
    EXPECT_EQ(other.locateHalfOpen({0.5, 0.5}), 1);
    const Tr2D below(P2D(0, 0), P2D(0, -1), P2D(1, 0));
    EXPECT_EQ(corner.locateHalfOpen({0.5, 0}), 1);
    EXPECT_EQ(below.locateHalfOpen({0.5, 0}), 0);
}

TEST(Tr2DTest, theCircumcircleHasAnInsideAndAnOutside)
{
    struct Case
    {
        P2D p;
        int result;
    };
    // The circle has radius 5 around the origin: 3² + 4² = 25 is on it (2), 3² + 3.9² = 24.21
    // inside (1) and 3² + 4.1² = 25.81 outside (0).
    const Case cases[] = {
        {{3, 4}, 2}, {{3, 3.9}, 1}, {{3, 4.1}, 0}, {{0, -5.1}, 0}, {{0, -4.9}, 1}};
    const Tr2D counterClockwise(P2D(5, 0), P2D(0, 5), P2D(-5, 0));
    const Tr2D clockwise(P2D(-5, 0), P2D(0, 5), P2D(5, 0));
    for (const Case &c : cases) {
        EXPECT_EQ(counterClockwise.inCircle(c.p), c.result) << c.p.x << ' ' << c.p.y;
        EXPECT_EQ(clockwise.inCircle(c.p), c.result) << c.p.x << ' ' << c.p.y;
    }

    // Whatever ordering is chosen for a triangle and a point, the answer is that of the circle.
    for (int i = 0; i < 500; ++i) {
        // Scattered but repeatable points, so a failing i can be run again.
        const auto at = [&](int k) {
            return P2D(std::sin(i * 1.7 + k * 2.3), std::cos(i * k + 0.7));
        };
        const Tr2D triangle(at(1), at(2), at(3));
        const P2D p = at(5);
        const double d = distance(triangle.circumcentre(), p) - triangle.circumradius();
        // A sliver has a poorly determined circle, and a point almost on the circle may rightly
        // give 2; neither can be compared with d.
        if (std::abs(triangle.signedArea()) < 1e-3 || std::abs(d) < 1e-6)
            continue;
        // The comparison becomes 1 for inside and 0 for outside, the same codes that inCircle
        // gives.
        EXPECT_EQ(triangle.inCircle(p), d < 0) << i;
    }
}

TEST(Tr2DTest, cutsSegments)
{
    struct Case
    {
        const char *name;
        Segment2D segment;
        int result, count;
        P2D a, b;
    };
    // Result 4 means cut by the border, 0 wholly inside, 1 outside and 2 along an edge. The ends
    // need not come in the direction of the segment: "across" runs to the right but gives the hit
    // on the long edge, x = 1 - 0.25 = 0.75, first.
    const Case cases[] = {
        {"across", {{-1, 0.25}, {2, 0.25}}, 4, 2, {0.75, 0.25}, {0, 0.25}},
        {"from inside out", {{0.25, 0.25}, {-1, 0.25}}, 4, 2, {0, 0.25}, {0.25, 0.25}},
        {"inside", {{0.1, 0.1}, {0.2, 0.3}}, 0, 2, {0.1, 0.1}, {0.2, 0.3}},
        {"outside", {{3, 3}, {4, 5}}, 1, 0, {}, {}},
        {"along an edge", {{-1, 0}, {0.5, 0}}, 2, 2, {0, 0}, {0.5, 0}},
    };
    for (const Case &c : cases) {
        int count = -1;
        P2D a, b;
        EXPECT_EQ(corner.clipSegment(c.segment, count, a, b), c.result) << c.name;
        EXPECT_EQ(count, c.count) << c.name;
        EXPECT_EQ(a, c.a) << c.name;
        EXPECT_EQ(b, c.b) << c.name;
    }
    EXPECT_TRUE(corner.isCrossedBy(cases[0].segment));
    EXPECT_FALSE(corner.isCrossedBy(cases[3].segment));
}

TEST(Tr2DTest, sharesAPolygonWithABox)
{
    struct Case
    {
        const char *name;
        Tr2D triangle;
        int count;
        double area;
    };
    // The polygon keeps the orientation of the triangle, hence the area of -1. The tip from below
    // is 0.25 wide at y = 0 and 0.5 high, so its area is 0.25 * 0.5 / 2 = 0.0625.
    const Case cases[] = {
        {"box in triangle", {{-9, -9}, {20, -9}, {-9, 20}}, 4, 1},
        {"the same, clockwise", {{-9, -9}, {-9, 20}, {20, -9}}, 4, -1},
        {"triangle in box", {{0.25, 0.25}, {0.75, 0.25}, {0.25, 0.75}}, 3, 0.125},
        {"a tip from below", {{0.25, -0.5}, {0.75, -0.5}, {0.5, 0.5}}, 3, 0.0625},
        {"one corner of the box", {{0.5, 0.5}, {3, 0.5}, {0.5, 3}}, 4, 0.25},
        {"apart", {{3, 3}, {4, 3}, {3, 4}}, 0, 0},
    };
    const BBox2D box(P2D(0, 0), P2D(1, 1));
    for (const Case &c : cases) {
        // Room for ten points. Each of the four sides can add at most one corner to the three, so
        // seven are enough.
        float xy[20] = {};
        EXPECT_EQ(c.triangle.clipToBox(box, xy), c.count) << c.name;
        EXPECT_NEAR(polygonArea(xy, c.count), c.area, 1e-6) << c.name;
    }
}

TEST(Tr2DTest, knowsWhetherItMeetsAnother)
{
    EXPECT_TRUE(corner.isDisjoint(Tr2D(P2D(2, 2), P2D(3, 2), P2D(2, 3))));
    EXPECT_FALSE(corner.isDisjoint(Tr2D(P2D(0.2, 0.2), P2D(3, 2), P2D(2, 3))));
    // A thin triangle pushed through the other: neither has a vertex inside the other, so only the
    // crossing edges reveal it.
    EXPECT_FALSE(corner.isDisjoint(Tr2D(P2D(-1, 0.4), P2D(2, 0.4), P2D(2, 0.5)))) << "edges only";
}

TEST(Circ2DTest, meetsPointsAndSegments)
{
    const Circ2D circle({0, 0}, 1);
    EXPECT_EQ(circle.relation({1 + 0.5e-6, 0}), 2);
    EXPECT_EQ(circle.relation({0.5, 0}), 1);
    EXPECT_EQ(circle.relation({2, 0}), 0);

    P2D first, second;
    const Segment2D through({-2, 0}, {2, 0}), tangent({-2, 1}, {2, 1}), halfway({0, 0}, {2, 0});
    // The hit farther along the segment comes first.
    ASSERT_EQ(circle.segmentHits(through, first, second), 2);
    EXPECT_EQ(first, P2D(1, 0));
    EXPECT_EQ(second, P2D(-1, 0));
    // Touching at (0, 1) gives one point here, but the plain count below takes it twice.
    EXPECT_EQ(circle.segmentHits(tangent, first, second), 1);
    EXPECT_EQ(circle.countSegmentHits(tangent), 2);
    EXPECT_EQ(circle.countSegmentHits(halfway), 1);
}
