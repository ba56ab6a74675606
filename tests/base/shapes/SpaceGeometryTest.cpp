/*
 * Checks lines, planes, segments and triangles in space, with inputs placed so that results follow
 * from simple sums or 3-4-5 triangles. The constant triangle has legs of length 2 and lies in the
 * plane z = 0, which is also the constant plane, so heights above it can be read off as z. Results
 * come as return codes plus output arguments, and the tests check both, including what the outputs
 * hold when nothing was found.
 */
#include "base/shapes/PlanarFrame3D.h"
#include "base/shapes/Tr3D.h"

#include <gtest/gtest.h>

namespace {

const Tr3D corner({0, 0, 0}, {2, 0, 0}, {0, 2, 0});
const Plane3D ground({0, 0, 1}, P3D());

} // namespace

TEST(Line3DTest, tellsHowTwoLinesMeet)
{
    const Line3D x(P3D(0, 0, 0), P3D(5, 0, 0));
    int found = -1;
    // Found is 1 for a crossing, 0 for lines that pass each other at different heights and 3 for
    // the same line, even when it is given backwards.
    EXPECT_EQ(x.intersection(Line3D(P3D(3, -1, 0), P3D(3, 1, 0)), found), P3D(3, 0, 0));
    EXPECT_EQ(found, 1);
    x.intersection(Line3D(P3D(3, -1, 1), P3D(3, 1, 1)), found);
    EXPECT_EQ(found, 0);
    x.intersection(Line3D(P3D(7, 0, 0), P3D(3, 0, 0)), found);
    EXPECT_EQ(found, 3);
    EXPECT_EQ(x.relation(Line3D(P3D(0, -1, 0), P3D(0, 1, 0))), 1);
    EXPECT_TRUE(Line3D(P3D(1, 1, 1), P3D(1, 1, 1)).isNull());

    P3D p, q;
    // The two pointers receive the feet of the common perpendicular. They may be left out, as in
    // the parallel case below, where many pairs of points are equally near.
    EXPECT_NEAR(lineDistance(x, Line3D(P3D(3, -1, 2), P3D(3, 1, 2)), &p, &q), 2, 1e-12);
    EXPECT_EQ(p, P3D(3, 0, 0));
    EXPECT_EQ(q, P3D(3, 0, 2));
    EXPECT_NEAR(lineDistance(x, Line3D(P3D(3, 4, 0), P3D(9, 4, 0))), 4, 1e-12);
}

TEST(Plane3DTest, knowsSidesLinesAndOtherPlanes)
{
    // The side the normal points to is -1, not 1.
    EXPECT_EQ(ground.side({0, 0, 1}), -1);
    EXPECT_EQ(ground.side({0, 0, -1}), 1);
    EXPECT_TRUE(Plane3D(P3D(0, 0, 0), P3D(1, 1, 1), P3D(2, 2, 2)).isNull());

    Line3D line;
    // The planes z = 0 and x = 3 meet in a line along y, so any y will do for the point tested
    // next.
    ASSERT_EQ(ground.intersection(Plane3D({1, 0, 0}, P3D(3, 0, 0)), line), 1);
    EXPECT_TRUE(line.contains({3, 7, 0}));
    EXPECT_EQ(ground.intersection(Plane3D({0, 0, 1}, P3D(0, 0, 2)), line), 0);

    // Only what lies ahead of the start counts: the second ray climbs away from the plane that its
    // line would meet behind it.
    EXPECT_EQ(Line3D(P3D(0, 0, 1), V3D(0, 1, -1)).rayRelation(ground), 1);
    EXPECT_EQ(Line3D(P3D(0, 0, 1), V3D(0, 1, 1)).rayRelation(ground), 0);
}

TEST(Plane3DTest, cutsTrianglesIntoPiecesThatCoverThem)
{
    struct Case
    {
        const char *name;
        Plane3D plane;
        int pieces;
    };
    // A cut across two edges leaves a triangle and a quadrangle, which is halved, making 3 pieces.
    // A cut through a vertex and the opposite edge gives 2. Touching a vertex, missing the
    // triangle or lying in its plane is no cut and gives 0.
    const Case cases[] = {
        {"across two edges", {{1, 0, 0}, P3D(0.5, 0, 0)}, 3},
        {"across the others", {{0, 1, 0}, P3D(0, 0.5, 0)}, 3},
        {"around the first vertex", {{1, 1, 0}, P3D(0.5, 0, 0)}, 3},
        {"through a vertex", {{1, -1, 0}, P3D(0, 0, 0)}, 2},
        {"at a vertex", {{1, 1, 0}, P3D(0, 0, 0)}, 0},
        {"beside it", {{1, 0, 0}, P3D(5, 0, 0)}, 0},
        {"in it", ground, 0},
    };
    for (const Case &c : cases) {
        Tr3D piece[3];
        // Fatal on a mismatch, because the loop below relies on the count to know which pieces
        // were filled.
        ASSERT_EQ(c.plane.split(corner, piece[0], piece[1], piece[2]), c.pieces) << c.name;
        double area = 0;
        for (int i = 0; i < c.pieces; ++i) {
            area += piece[i].area();
            // The same normal shows that no piece has been turned over, and the sum of the areas
            // that nothing is lost or doubled.
            EXPECT_EQ(piece[i].getNormal(), corner.getNormal()) << c.name;
        }
        EXPECT_NEAR(area, c.pieces ? corner.area() : 0, 1e-9) << c.name;
    }
}

TEST(PlanarFrame3DTest, mapsThePlaneToItsOwnCoordinates)
{
    PlanarFrame3D frame(V3D(1, 2, 3), P3D(4, 5, 6));
    EXPECT_NEAR(dot(frame.u, frame.v), 0, 1e-12);
    // A point that is already in the plane must survive the way to local coordinates and back.
    EXPECT_EQ(frame.toWorld(frame.toLocal(frame.toWorld({3, -2}))), frame.toWorld({3, -2}));

    // The box is in local coordinates. The second point fails because it has left the plane,
    // although the box has not changed.
    frame.box = BBox2D(P2D(0, 0), P2D(1, 1));
    EXPECT_TRUE(frame.containsInBox(frame.toWorld({0.5, 0.5})));
    EXPECT_FALSE(frame.containsInBox(frame.toWorld({0.5, 0.5}) + V3D(0, 0, 1)));
    // A copied frame starts with an empty box instead of taking over that of its source.
    EXPECT_TRUE(PlanarFrame3D(frame).box.isEmpty());
}

TEST(LineSegment3DTest, knowsItsPoints)
{
    const LineSegment3D segment({0, 0, 0}, {4, 0, 0});
    // 1 is inside, 2 at an end within the tolerance and 0 off the segment.
    EXPECT_EQ(segment.contains({1, 0, 0}), 1);
    EXPECT_EQ(segment.contains({5e-7, 0, 0}), 2);
    EXPECT_EQ(segment.contains({5, 0, 0}), 0);
    EXPECT_DOUBLE_EQ(segment.parameterOf({1, 0, 0}), 0.25);
    // -1 stands for a point off the segment, so it must not be used as a position.
    EXPECT_EQ(segment.parameterOf({1, 1, 0}), -1);

    P3D foot;
    int inside = -1;
    // The foot would be x = 7, past the end, so the end (4, 0, 0) is taken: 3 across and 4 up give
    // 5, and inside becomes 0.
    EXPECT_DOUBLE_EQ(segment.closestPoint({7, 4, 0}, foot, inside), 5);
    EXPECT_EQ(foot, P3D(4, 0, 0));
    EXPECT_EQ(inside, 0);
}

TEST(LineSegment3DTest, relatesToOthers)
{
    const LineSegment3D segment({0, 0, 0}, {4, 0, 0});
    struct Case
    {
        const char *name;
        LineSegment3D other;
        int relation;
        double distance;
    };
    // Relation 1 is a crossing, 3 a touch at an end and 0 no contact. "parallel, further on" is
    // measured between the nearest ends, (4, 0, 0) and (7, 4, 0), so it is 5 and not the 4 between
    // the lines.
    const Case cases[] = {
        {"crossing", {{2, -2, 0}, {2, 2, 0}}, 1, 0},
        {"touching", {{2, 0, 0}, {2, 2, 0}}, 3, 0},
        {"above", {{2, -2, 3}, {2, 2, 3}}, 0, 3},
        {"parallel", {{0, 2, 0}, {4, 2, 0}}, 0, 2},
        {"parallel, further on", {{7, 4, 0}, {9, 4, 0}}, 0, 5},
        {"beyond the end", {{6, -2, 0}, {6, 2, 0}}, 0, 2},
    };
    for (const Case &c : cases) {
        EXPECT_EQ(segment.relation(c.other), c.relation) << c.name;
        EXPECT_NEAR(segmentDistance(segment, c.other), c.distance, 1e-9) << c.name;
    }
    EXPECT_TRUE(collinear({0, 0, 0}, {3, 0, 0}, {1, 0, 0}));
}

TEST(LineSegment3DTest, isCutToABox)
{
    LineSegment3D segment({-1, 0.5, 0.5}, {2, 0.5, 0.5});
    double t0 = 0, t1 = 0;
    // The segment is shortened in place, while t0 and t1 refer to its old length: from x = -1 to
    // 2, the box begins after 1 of 3 units and ends after 2.
    ASSERT_TRUE(segment.clipToBox({0, 0, 0}, {1, 1, 1}, t0, t1));
    EXPECT_NEAR(t0, 1 / 3., 1e-12);
    EXPECT_NEAR(t1, 2 / 3., 1e-12);
    EXPECT_EQ(segment.getStart(), P3D(0, 0.5, 0.5));
    EXPECT_NEAR(segment.getLength(), 1, 1e-12);

    // A miss is told by t0 > t1 and also shrinks the segment to length 0, so it can't be used for
    // another try.
    EXPECT_FALSE(segment.clipToBox({5, 5, 5}, {6, 6, 6}, t0, t1));
    EXPECT_EQ(t0, 1);
    EXPECT_EQ(t1, 0);
    EXPECT_EQ(segment.getLength(), 0);
}

TEST(Tr3DTest, knowsDegenerateKinds)
{
    EXPECT_EQ(Tr3D({1, 1, 1}, {1, 1, 1}, {1, 1, 1}).getKind(), Tr3D::Point);
    // Two equal vertices leave a segment from x = 0 to 3. Distances are then taken to it: (7, 3,
    // 0) is 4 past the end and 3 aside, which makes 5.
    const Tr3D flat({0, 0, 0}, {0, 0, 0}, {3, 0, 0});
    EXPECT_EQ(flat.getKind(), Tr3D::Segment);
    EXPECT_EQ(flat.getEdge(1)->getLength(), 3);
    EXPECT_DOUBLE_EQ(flat.distance({1, 2, 0}), 2);
    EXPECT_DOUBLE_EQ(flat.distance({7, 3, 0}), 5);
}

TEST(Tr3DTest, findsTheClosestPoint)
{
    struct Case
    {
        const char *name;
        P3D p, closest;
        int location;
    };
    // (2, 2, 1) lies above the outside of the long edge x + y = 2, whose nearest point is (1, 1,
    // 0). For (5, -1, 2) the feet on both nearby edges fall past their shared vertex.
    const Case cases[] = {
        {"above the face", {0.5, 0.5, 3}, {0.5, 0.5, 0}, Tr3D::Face},
        {"beside an edge", {1, -2, 0}, {1, 0, 0}, Tr3D::OnEdge},
        {"beside the long edge", {2, 2, 1}, {1, 1, 0}, Tr3D::OnEdge},
        {"beyond a vertex", {5, -1, 2}, {2, 0, 0}, Tr3D::AtVertex},
    };
    for (const Case &c : cases) {
        P3D closest;
        V3D bary;
        int location = 0;
        const double expected = distance(c.p, c.closest);
        EXPECT_NEAR(corner.closestPoint(c.p, closest, bary, location), expected, 1e-12) << c.name;
        EXPECT_NEAR(corner.distance(c.p), expected, 1e-12) << c.name;
        EXPECT_EQ(closest, c.closest) << c.name;
        EXPECT_EQ(location, c.location) << c.name;
        // The weights must lead back to the closest point, not to the foot in the plane.
        EXPECT_EQ(corner.pointAt(bary.x, bary.y, bary.z), c.closest) << c.name;
    }
    // Two millionths off the plane is too far; three times -1 means no weights.
    EXPECT_EQ(corner.barycentric({0.5, 0.5, 2e-6}), V3D(-1, -1, -1));
    EXPECT_EQ(corner.getCircumsphere().centre, P3D(1, 1, 0));
}

TEST(Tr3DTest, measuresTheFarthestPointOfASegment)
{
    // The odd start value shows whether the call writes to it: with a distance of 0 it must not.
    P3D closest(9, 9, 9), onSegment;
    V3D bary;
    int location = 0;
    EXPECT_EQ(corner.maxDistance(LineSegment3D({0.1, 0.1, 0}, {0.5, 0.5, 0}), closest, onSegment,
                                 bary, location),
              0);
    EXPECT_EQ(closest, P3D(9, 9, 9)) << "outputs stay";
    EXPECT_DOUBLE_EQ(corner.maxDistance(LineSegment3D({0.1, 0.1, 1}, {0.5, 0.5, 4}), closest,
                                        onSegment, bary, location),
                     4);
    // The height rises from 1 to 4 along the segment, so its far end decides.
    EXPECT_EQ(onSegment, P3D(0.5, 0.5, 4));
}

TEST(Tr3DTest, crossesOtherTriangles)
{
    P3D p, q;
    // It meets the plane z = 0 along x = 0.5 from y = 0.5 to 9, and the other triangle ends there
    // at y = 1.5, leaving a common stretch of length 1.
    const Tr3D upright({0.5, 0.5, -1}, {0.5, 0.5, 1}, {0.5, 9, 0});
    ASSERT_EQ(corner.intersection(upright, p, q), 1);
    EXPECT_NEAR(distance(p, q), 1, 1e-9);
    EXPECT_NEAR(p.x, 0.5, 1e-9);

    // They share no more than the point (1, 1, 0), yet coplanar triangles that touch give 2.
    EXPECT_EQ(corner.intersection(Tr3D({1, 1, 0}, {5, 1, 0}, {1, 5, 0}), p, q), 2) << "coplanar";
    // At x = 1.9 one triangle covers y up to 0.1 and the other y from 1.5 to 1.9.
    const Tr3D beside({1.9, 1.9, -1}, {1.9, 1.9, 1}, {1.9, 1.5, 0});
    EXPECT_FALSE(corner.intersects(beside)) << "only the planes and the boxes meet";
}

TEST(Tr3DTest, isHitByLinesAndSegments)
{
    P3D p;
    // A line also hits what lies behind its start; the same start and direction taken as a ray,
    // further down, do not.
    EXPECT_TRUE(corner.intersection(Line3D(P3D(0.5, 0.5, 9), V3D(0, 0, 1)), p));
    EXPECT_EQ(p, P3D(0.5, 0.5, 0));
    EXPECT_FALSE(corner.intersects(Line3D(P3D(1.5, 1.5, 9), V3D(0, 0, 1))));
    EXPECT_EQ(corner.isHitByRay(Line3D(P3D(0.5, 0.5, 9), V3D(0, 0, -1))), 1);
    EXPECT_EQ(corner.isHitByRay(Line3D(P3D(0.5, 0.5, 9), V3D(0, 0, 1))), 0) << "behind the ray";
    EXPECT_TRUE(corner.intersects(LineSegment3D({0.5, 0.5, 1}, {0.5, 0.5, -1})));
    EXPECT_FALSE(corner.intersects(LineSegment3D({0.5, 0.5, 2}, {0.5, 0.5, 1})));
    EXPECT_TRUE(corner.intersects(LineSegment3D({-1, 0.5, 0}, {1, 0.5, 0}))) << "in the plane";
}
