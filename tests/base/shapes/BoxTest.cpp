/*
 * Pins down how the 2D and 3D bounding boxes grow, compare, clip and intersect, above all at their
 * borders, where a tolerance of about a millionth decides. The two constant unit boxes are shared
 * by the tests and stay unchanged, so a test that grows a box or builds its faces makes one of its
 * own. Tables of cases feed the clipping tests, and each row's name is printed when its check
 * fails.
 */
#include "base/shapes/BBox2D.h"
#include "base/shapes/BoundingBox3D.h"
#include "base/shapes/Tr2D.h"
#include "base/shapes/Tr3D.h"

#include <gtest/gtest.h>

namespace {

const BBox2D unitSquare(P2D(0, 0), P2D(1, 1));
const BoundingBox3D unitCube(P3D(0, 0, 0), P3D(1, 1, 1));

} // namespace

TEST(BBox2DTest, growsFromNothingAndKeepsItsCorners)
{
    // A default box holds no point, not even the origin, and is disjoint from other boxes
    // whichever of the two is asked.
    BBox2D box;
    EXPECT_TRUE(box.isEmpty());
    EXPECT_FALSE(box.contains({0, 0}));
    EXPECT_TRUE(box.isDisjoint(unitSquare) && unitSquare.isDisjoint(box));

    // The first point becomes both min and max. The second, (1, 4), lowers x to 1 and raises y to
    // 4, so min (1, 1) is a point that was never added.
    box.extend(P2D(3, 1));
    EXPECT_EQ(box.min, box.max);
    box.extend(P2D(1, 4));
    // An empty box must add nothing; otherwise its initial limits would leak into the result.
    box.extend(BBox2D());
    EXPECT_EQ(box.min, P2D(1, 1));
    EXPECT_EQ(box.max, P2D(3, 4));
    EXPECT_EQ(box.lowerRight, P2D(3, 1));
    EXPECT_EQ(box.upperLeft, P2D(1, 4));
}

TEST(BBox2DTest, allowsAMillionthAroundItsBorder)
{
    // The border is widened by a tolerance between 0.9e-6 and 2e-6.
    EXPECT_TRUE(unitSquare.contains({1 + 0.9e-6, 0}));
    EXPECT_FALSE(unitSquare.contains({1 + 2e-6, 0}));
    // The strict test moves the border inwards instead: half a millionth inside still counts as on
    // it.
    EXPECT_FALSE(unitSquare.containsStrictly({0.5e-6, 0.5}));
    EXPECT_FALSE(unitSquare.isDisjoint(BBox2D(P2D(1, 0), P2D(2, 1))));
    EXPECT_TRUE(unitSquare.isDisjoint(BBox2D(P2D(1 + 2e-6, 0), P2D(2, 1))));
}

TEST(BBox2DTest, commonPartsMayBeFlatOrMissing)
{
    // Boxes that share the edge x = 1 have a common part of zero width, which is not the same as
    // an empty box. Only a real gap gives an empty one.
    const BBox2D touching = intersectBoxes(unitSquare, BBox2D(P2D(1, 0), P2D(2, 1)));
    EXPECT_EQ(touching.min, P2D(1, 0));
    EXPECT_EQ(touching.max, P2D(1, 1));
    EXPECT_TRUE(intersectBoxes(unitSquare, BBox2D(P2D(2, 0), P2D(3, 1))).isEmpty());
}

TEST(BBox2DTest, clipsSegments)
{
    struct Case
    {
        const char *name;
        P2D a, b;
        int isVisible;
        P2D clippedA, clippedB;
    };
    // Invisible segments keep their ends. "out at the top" reaches y = 1 halfway, at x = 0.5 + 0.5
    // * 0.5 = 0.75. The last row starts within the tolerance and ends beyond it, yet must stay
    // visible.
    const Case cases[] = {
        {"inside", {0.2, 0.2}, {0.8, 0.4}, 1, {0.2, 0.2}, {0.8, 0.4}},
        {"to the left", {-2, 0}, {-1, 1}, 0, {-2, 0}, {-1, 1}},
        {"upright", {0.5, -3}, {0.5, 5}, 1, {0.5, 0}, {0.5, 1}},
        {"level", {-1, 0.25}, {2, 0.25}, 1, {0, 0.25}, {1, 0.25}},
        {"through two corners", {-1, -1}, {2, 2}, 1, {0, 0}, {1, 1}},
        {"out at the top", {0.5, 0.5}, {1, 1.5}, 1, {0.5, 0.5}, {0.75, 1}},
        {"almost level along the top", {0.5, 1 + 0.9e-6}, {0.6, 1 + 1.5e-6}, 1, {0.5, 1}, {0.6, 1}},
    };
    for (const Case &c : cases) {
        Segment2D segment(c.a, c.b);
        // The segment is cut in place, so its ends are read only after this call.
        EXPECT_EQ(unitSquare.clip(segment), c.isVisible) << c.name;
        EXPECT_LT(distance(segment.getStart(), c.clippedA), 2e-6) << c.name;
        EXPECT_LT(distance(segment.getEnd(), c.clippedB), 2e-6) << c.name;
    }
    // At x = 0 the line is already at y = 0.5 + 2 / 1.5 = 1.83, above the square, although the
    // bounding box of the segment overlaps it.
    P2D a(-1, 0.5), b(0.5, 2.5);
    EXPECT_FALSE(unitSquare.clip(a, b)) << "past a corner";
}

TEST(BBox2DTest, tellsWhereALineLeavesIt)
{
    struct Case
    {
        const char *name;
        P2D p;
        V2D direction;
        double t1, t2;
        P2D hit2;
        int code2, side2, corner2;
    };
    // The times count in lengths of the direction: (0.5, 0.5) + 0.25 * (2, 2) = (1, 1). A start
    // inside the box has no entry, which is told by t1 = -1, not by the crossing behind it.
    const Case cases[] = {
        {"out at the right", {0.5, 0.5}, {1, 0}, -1, 0.5, {1, 0.5}, 1, 1, 0},
        {"out through a corner", {0.5, 0.5}, {2, 2}, -1, 0.25, {1, 1}, 1, 2, 1},
        {"across", {-1, 0.5}, {4, 0}, 0.25, 0.5, {1, 0.5}, 1, 1, 0},
    };
    for (const Case &c : cases) {
        // Reset for each row, so that a value left by the row before cannot pass.
        double t1 = 0, t2 = 0;
        P2D hit1, hit2;
        int count = 0, code1 = 0, code2 = 0, side1 = 0, side2 = 0, corner1 = 0, corner2 = 0;
        unitSquare.clipLine(c.p, c.direction.x, c.direction.y, t1, t2, hit1, hit2, count, code1,
                            code2, side1, side2, corner1, corner2);
        EXPECT_NEAR(t1, c.t1, 1e-9) << c.name;
        EXPECT_NEAR(t2, c.t2, 1e-9) << c.name;
        EXPECT_EQ(hit2, c.hit2) << c.name;
        EXPECT_EQ(code2, c.code2) << c.name;
        EXPECT_EQ(side2, c.side2) << c.name;
        EXPECT_EQ(corner2, c.corner2) << c.name;
        // A start inside gives one hit, a start before the box gives two.
        EXPECT_EQ(count, c.t1 < 0 ? 1 : 2) << c.name;
    }
}

TEST(BBox2DTest, findsTheCrossingWithADiagonal)
{
    const BBox2D wide(P2D(0, 0), P2D(4, 1));
    double t = 0;
    int ok = 0;
    // The direction is (0, 2): (2, -1) + 0.75 * (0, 2) = (2, 0.5), the centre of the box.
    EXPECT_EQ(wide.crossDiagonal({2, -1}, 1, 0, 2, t, ok), P2D(2, 0.5));
    EXPECT_TRUE(ok);
    EXPECT_NEAR(t, 0.75, 1e-9);
    // At x = 5 the line runs past the box, whose right side is x = 4.
    wide.crossDiagonal({5, -1}, 2, 0, 2, t, ok);
    EXPECT_FALSE(ok);
}

TEST(BBox2DTest, meetsTriangles)
{
    // In the first two pairs one shape encloses the other and no edges cross, so a test of edges
    // alone would call them disjoint.
    const Tr2D around(P2D(-5, -5), P2D(10, -5), P2D(-5, 10));
    const Tr2D inside(P2D(0.2, 0.2), P2D(0.8, 0.2), P2D(0.2, 0.8));
    const Tr2D away(P2D(3, 3), P2D(4, 3), P2D(3, 4));
    EXPECT_FALSE(unitSquare.isDisjoint(around));
    EXPECT_FALSE(unitSquare.isDisjoint(inside));
    EXPECT_TRUE(unitSquare.isDisjoint(away));

    // The region above y = x + 0.25 misses only the lower right quadrant, bit 8. The region below
    // y = 0.25 meets the two lower ones, bits 4 and 8.
    const Tr2D aboveTheDiagonal(P2D(-1, -0.75), P2D(2, 2.25), P2D(-5, 5));
    EXPECT_EQ(unitSquare.cutQuadrants(aboveTheDiagonal), 1 | 2 | 4);
    const Tr2D lowerEdge(P2D(-1, 0.25), P2D(2, 0.25), P2D(0.5, -5));
    EXPECT_EQ(unitSquare.cutQuadrants(lowerEdge), 4 | 8);
}

TEST(BoundingBox3DTest, growsFromNothing)
{
    BoundingBox3D box;
    EXPECT_TRUE(box.isEmpty());
    EXPECT_FALSE(box.contains(P3D()));
    box.extend(P3D(2, 5, 1));
    EXPECT_FALSE(box.isEmpty());
    EXPECT_EQ(box.min, box.max);

    // The corners are sorted for each axis on its own; equal values, here z = 2, give a flat box.
    const BoundingBox3D unordered = BoundingBox3D::fromPoints({1, 5, 2}, {3, 0, 2});
    EXPECT_EQ(unordered.min, P3D(1, 0, 2));
    EXPECT_EQ(unordered.max, P3D(3, 5, 2));
}

TEST(BoundingBox3DTest, comparesWithItsTolerance)
{
    EXPECT_TRUE(unitCube.contains(P3D(0.5, 1 + 9e-7, 0.5)));
    EXPECT_FALSE(unitCube.contains(P3D(0.5, 1 + 2e-6, 0.5)));
    EXPECT_FALSE(unitCube.containsStrictly(P3D(0.5, 1 - 9e-7, 0.5)));
    // Each side passed adds its bit: 33 = 32 + 1 for a point beyond x and below z.
    EXPECT_EQ(unitCube.outcode({2, 0.5, -1}), 33);
    EXPECT_EQ(unitCube.outcode({0.5, 2, 2}), 8 | 16);
    // Corners are numbered from 0 to 7; a number past the end gives a default point.
    EXPECT_EQ(unitCube.getCorner(6), P3D(1, 1, 1));
    EXPECT_EQ(unitCube.getCorner(7), P3D(0, 1, 1));
    EXPECT_EQ(unitCube.getCorner(8), P3D());
}

TEST(BoundingBox3DTest, commonPartsMayBeFlatOrMissing)
{
    const BoundingBox3D flat = intersection(unitCube, BoundingBox3D({1, 0, 0}, {2, 1, 1}));
    EXPECT_FALSE(flat.isEmpty());
    EXPECT_EQ(flat.sizeX(), 0);
    EXPECT_TRUE(intersection(unitCube, BoundingBox3D({2, 0, 0}, {3, 1, 1})).isEmpty());
    EXPECT_EQ(unite(unitCube, BoundingBox3D({2, 0, 0}, {3, 1, 1})).max, P3D(3, 1, 1));
}

TEST(BoundingBox3DTest, facesFollowTheBoxAndAreNeverCopied)
{
    // Faces that are already built must move with the box: after the extension the side at x = 1
    // lies at x = 4. Twelve triangles are two for each of the six sides, with normals pointing
    // outwards.
    BoundingBox3D box = unitCube;
    box.buildFaces();
    box.extend(P3D(4, 1, 1));
    ASSERT_EQ(box.faces().size(), 12u);
    EXPECT_EQ(box.faces()[2].getVertex(0), P3D(4, 0, 0));
    EXPECT_EQ(box.faces()[2].getNormal(), V3D(1, 0, 0));
    EXPECT_EQ(box.faces()[4].getNormal(), V3D(0, -1, 0));

    double nearest = 1e20;
    for (const Tr3D &face : box.faces())
        nearest = std::min(nearest, face.distance({6, 0.5, 0.5}));
    EXPECT_NEAR(nearest, 2, 1e-12);

    // Both ways of copying are checked. The assignment matters because the target has faces of its
    // own, which must go as well.
    const BoundingBox3D copy = box;
    EXPECT_FALSE(copy.facesBuilt());
    box = copy;
    EXPECT_FALSE(box.facesBuilt());
}
