/*
 * Checks the domains that bound a surface: polygons, rectangles and loops of curves. The outer
 * loop has to run counterclockwise and each hole clockwise, and makeDomain() passes loops on as
 * given, so the order and direction of the points matter in every case. Meshes are judged by their
 * structure and by an area known beforehand, which reveals gaps and overlaps that a count would
 * not. Other tests feed in crossings, bad numbers and damaged files, and expect a report or a code
 * instead of a mesh.
 */
#include "geometry/mesh/SparseVector.h"
#include "geometry/surfaces/ParamSurface.h"
#include "geometry/surfaces/RectangleDomain2D.h"
#include "tests/geometry/DomainFiles.h"
#include "tests/geometry/MeshChecks.h"

namespace {

using Loop = std::vector<P2D>;
using Method = PolygonalDomain2D::Method;

const Loop square = {{0, 0}, {10, 0}, {10, 10}, {0, 10}};
// Runs clockwise, as a hole must, against the direction of the square around it.
const Loop hole = {{4, 4}, {4, 6}, {6, 6}, {6, 4}};

// The first loop is the outer one and the rest are holes. Nothing is checked or turned round here,
// so that wrong loops reach triangulate() as they are.
Ref<PolygonalDomain2D> makeDomain(const std::vector<Loop> &loops)
{
    auto domain = makeRef<PolygonalDomain2D>();
    for (const Loop &points : loops) {
        const int loop = domain->addLoop(int(points.size()));
        for (std::size_t i = 0; i < points.size(); ++i)
            domain->setLoopPoint(loop, int(i), points[i]);
    }
    return domain;
}

// Lays the parameter plane into space unchanged, so areas on the surface equal those in its
// domain.
struct Plane : ParamSurface
{
    P3D getPoint(const P2D &p) const override { return {p.x, p.y, 0}; }
};

/// Clockwise for a negative \a count.
Loop star(const P2D &centre, int count, double inner, double outer)
{
    Random random;
    Loop points;
    for (int i = 0; i < std::abs(count); ++i) {
        // A negative count makes the angle fall with i, which turns the loop round. With equal
        // radii the random part vanishes and the points lie on a circle.
        const double angle = 2 * M_PI * i / count,
                     radius = inner + (outer - inner) * random.next() / Random::max;
        points.push_back(centre + radius * V2D(std::cos(angle), std::sin(angle)));
    }
    return points;
}

} // namespace

TEST(PolygonalDomainTest, everyMethodFillsThePolygonExactly)
{
    const std::pair<const char *, std::vector<Loop>> cases[] = {
        {"a triangle", {{{0, 0}, {1, 0}, {0, 1}}}},
        {"a square", {square}},
        {"a square with a hole", {square, hole}},
        {"points in a row",
         {{{0, 0},
           {1, 0},
           {2, 0},
           {3, 0},
           {3, 1},
           {3, 2},
           {2, 2},
           {2, 1},
           {1, 1},
           {1, 2},
           {0, 2},
           {0, 1}}}},
        {"a circle", {star({0, 0}, 200, 5, 5)}},
        {"a jagged star with holes",
         {star({0, 0}, 300, 5, 20), star({2, 0}, -3, 1, 1), star({-2, 0}, -40, 0.5, 1.9)}},
    };
    for (const auto &[name, loops] : cases) {
        // The same expectations hold for all four methods, though each may choose other triangles.
        for (int method = 0; method < 4; ++method) {
            SCOPED_TRACE(name + (", method " + std::to_string(method)));
            const auto domain = makeDomain(loops);
            const auto mesh = domain->triangulate(Tr2D::CounterClockwise, Method(method));
            ASSERT_TRUE(mesh);
            EXPECT_TRUE(isTriangulation(*mesh));
            // A polygon with n vertices and h holes always splits into n + 2h - 2 triangles, and h
            // is one less than the number of loops. The square with its hole has 8 + 4 - 4 = 8.
            EXPECT_EQ(countElements(*mesh), domain->getNumVertices() + 2 * int(loops.size()) - 4);
            EXPECT_NEAR(areaOf(*mesh), areaOf(*domain), 1e-9);
        }
    }
    const auto clockwise = makeDomain({square, hole})->triangulate(Tr2D::Clockwise, Method(2));
    EXPECT_TRUE(isTriangulation(*clockwise));
    // Clockwise triangles have negative area: the 100 of the square less the 4 of the hole.
    EXPECT_EQ(areaOf(*clockwise), -96);
}

TEST(PolygonalDomainTest, sidesThatAreStraightButForRoundingLoseNothing)
{
    const int side = 13;
    // Each turn rounds the points differently, so some lie a trace inside their side and others a
    // trace outside. None of the thin triangles this causes may cost an element or raise a report.
    for (int turn = 0; turn < 100; ++turn) {
        const V2D along = 10 * V2D(std::cos(turn * 0.01), std::sin(turn * 0.01));
        Loop points = {{0, 0}};
        for (const V2D &step : {along, V2D(-along.y, along.x), -along, V2D(along.y, -along.x)}) {
            for (int i = 0; i < side; ++i)
                points.push_back(points.back() + step);
        }
        // The last step returns to the start, where rounding would leave a second point almost on
        // the first.
        points.pop_back();
        Ref<ConstrDelMesh2D> mesh;
        // Turns alternate between methods 0 and 1.
        EXPECT_NO_REPORT(
            mesh = makeDomain({points})->triangulate(Tr2D::CounterClockwise, Method(turn % 2)));
        ASSERT_TRUE(mesh && isTriangulation(*mesh)) << turn;
        EXPECT_NEAR(areaOf(*mesh), 130 * 130, 0.01) << turn;
    }
}

TEST(PolygonalDomainTest, sliversOfATurnedLatticeDoNotKeepAnEdgeOut)
{
    // Given as lattice coordinates, which the loop below turns and stretches by 10. Before that,
    // points in line are exactly in line; afterwards rounding decides on which side each one
    // falls.
    const std::pair<const char *, Loop> cases[] = {
        {"a sliver touches the start of an edge",
         {{-4, -4},
          {-2, -4},
          {0, -3},
          {1, -5},
          {1, -2},
          {2, -3},
          {1, 0},
          {4, 1},
          {3, 5},
          {1, 2},
          {1, 5},
          {0, 3},
          {-1, 3},
          {-1, 2},
          {-3, 0}}},
        {"a point is in line with a far edge of the border",
         {{0, 0},
          {1, 0},
          {2, 0},
          {3, 0},
          {4, 0},
          {5, 0},
          {6, 0},
          {7, 0},
          {11, 0},
          {13, 0},
          {10, 2}}},
    };
    for (const auto &[name, lattice] : cases) {
        SCOPED_TRACE(name);
        // 628 steps of 0.01 radians make about one full turn.
        for (int turn = 0; turn < 628; ++turn) {
            const V2D along = 10 * V2D(std::cos(turn * 0.01), std::sin(turn * 0.01));
            Loop points;
            for (const P2D &p : lattice)
                points.push_back(P2D() + p.x * along + p.y * V2D(-along.y, along.x));
            const auto domain = makeDomain({points});
            Ref<ConstrDelMesh2D> mesh;
            // Reports are accepted here, as long as a mesh with the right area comes out.
            reportsOf([&] { mesh = domain->triangulate(Tr2D::CounterClockwise, Method(0)); });
            ASSERT_TRUE(mesh) << turn;
            EXPECT_NEAR(areaOf(*mesh), areaOf(*domain), 0.01) << turn;
        }
    }
}

TEST(PolygonalDomainTest, aTangleOfCrossingsIsGivenUp)
{
    Loop points;
    // 401 is a prime number, so steps of 100 points around the circle visit all 401 before the
    // loop closes. With this many crossings the insertion has to stop with a report rather than go
    // on without end.
    for (int i = 0; i < 401; ++i) // each edge crosses half of the others
        points.emplace_back(std::cos(2 * M_PI * 100 * i / 401), std::sin(2 * M_PI * 100 * i / 401));
    EXPECT_REPORT(
        EXPECT_FALSE(makeDomain({points})->triangulate(Tr2D::CounterClockwise, Method(1))),
        "Possibly intersection found");
}

TEST(PolygonalDomainTest, aLoopWhoseEdgeCannotBeInsertedGivesNoMesh)
{
    const auto domain = makeDomain({{{0, 0}, {10, 0}, {NAN, 5}, {10, 10}, {0, 10}}});
    // insertLoops() is called directly because triangulate() rejects a loop with such a coordinate
    // by its direction, as the next test shows. The vertex named in the report is the one that is
    // not a number.
    EXPECT_REPORT(EXPECT_FALSE(ConstrDelMesh2D().insertLoops(*domain->getVertexArray(),
                                                             domain->getMeshElList())),
                  "Can't insert vertex 2");
}

TEST(PolygonalDomainTest, whatIsNoPolygonIsReported)
{
    struct Case
    {
        std::vector<Loop> loops;
        int method;
        const char *report;
    };
    // Direction is checked first: a NaN area fails that check, while the flat loop with area 0
    // passes it and is caught later as a crossing. The last hole sticks out of the square at x =
    // 10. Of the method numbers, 4 has a report of its own and 7 is unknown.
    const Case cases[] = {
        {{}, 2, "Loop 0 not correctly set"},
        {{hole}, 0, "Loop 0 not ccw !"},
        {{square, square}, 0, "Loop 1 not cw !"},
        {{{{0, 0}, {NAN, 0}, {0, 1}}}, 3, "Loop 0 not ccw !"},
        {{{{0, 0}, {1, 0}, {2, 0}}}, 2, "Possibly intersection found"},
        {{{{0, 0}}}, 3, "Possibly intersection found"},
        {{square, {{8, 4}, {8, 6}, {12, 6}, {12, 4}}}, 2, "Possibly intersection found"},
        {{square, {{8, 4}, {8, 6}, {12, 6}, {12, 4}}}, 3, "Possibly intersection found"},
        {{square}, 4, "No planesweep algorithm"},
        {{square}, 7, "Triangulation method undefined"},
    };
    for (const Case &c : cases)
        EXPECT_REPORT(EXPECT_FALSE(makeDomain(c.loops)->triangulate(Tr2D::CounterClockwise,
                                                                    Method(c.method))),
                      c.report);
}

TEST(PolygonalDomainTest, reductionKeepsWhatIsMarkedAndWhatAHoleNeeds)
{
    const auto domain = makeDomain(
        {{{0, 0}, {5, -1}, {10, 0}, {10, 10}, {5, 19}, {0, 10}}, {{4, 11}, {5, 12}, {6, 11}}});
    GrVertexArray &vertices = *domain->getVertexArray();
    vertices.convert(GrVertexMode::Alpha, -1);
    // The value -100 marks a vertex that must stay. Vertices 1 and 4 carry no mark and may go.
    for (int corner : {0, 2, 3, 5})
        vertices.setAlpha(corner, -100);
    // Vertex 1 goes, and its triangle of area 5 below the square with it. Vertex 4 stays because
    // the hole lies in the triangle of area 45 that it spans above the square. The hole itself
    // takes away 1.
    EXPECT_EQ(areaOf(*domain->reduceAndTriangulate()), 100 + 45 - 1);
}

TEST(RectangleDomainTest, answersFromItsBoxWhicheverCornersAreGiven)
{
    // Both pairs are opposite corners of the unit square, given in other orders than lower left
    // and upper right.
    for (const auto &[a, b] : {std::pair(P2D(1, 1), P2D(0, 0)), {{0, 1}, {1, 0}}}) {
        const RectangleDomain2D domain(a, b);
        // The border has a small tolerance: half a millionth outside still counts as inside, two
        // millionths do not.
        EXPECT_TRUE(domain.isInside({1.0000005, 0.5}));
        EXPECT_FALSE(domain.isInside({1.000002, 0.5}));
        // A triangle with one corner in the box gives 1, one that encloses the whole box gives -1,
        // and one well away from it gives 0.
        EXPECT_EQ(domain.classifyTriangle({0.5, 0.5}, {5, 0}, {5, 5}), 1);
        EXPECT_EQ(domain.classifyTriangle({-9, -9}, {9, -9}, {0, 9}), -1);
        EXPECT_EQ(domain.classifyTriangle({5, 5}, {6, 5}, {5, 6}), 0);
        EXPECT_EQ(areaOf(*domain.getPolygon(0.1)), 1);
        EXPECT_EQ(areaOf(*domain.getNet(3, 5)), 1);
    }
    // Both corners lie on one vertical line, so there is no area and even a point between them is
    // outside.
    EXPECT_REPORT(EXPECT_FALSE(RectangleDomain2D({0, 0}, {0, 5}).isInside({0, 1})),
                  "points are collinear!");
    EXPECT_FALSE(Domain2D().isInside({0, 0}));
}

TEST(CurveDomainTest, isReadWithAllKindsOfCurve)
{
    Domain2D domain;
    EXPECT_NO_REPORT(ASSERT_EQ(readFromBytes(domain, archedDomainFile), MeshFile::Ok));
    EXPECT_TRUE(domain.isInside({2, 3.5}));
    // This is the centre of the circle that forms the hole.
    EXPECT_FALSE(domain.isInside({2, 1.5}));
    EXPECT_EQ(domain.classifyTriangle({-1, 1}, {5, 1}, {2, 9}), -1);
    EXPECT_EQ(domain.classifyTriangle({-1, 1}, {-2, 1}, {-3, 1}), 0);
    const auto net = domain.getNet(0.001);
    EXPECT_TRUE(isTriangulation(*net));
    EXPECT_NEAR(areaOf(*net), archedDomainArea, 0.05);

    domain.setNet(net.get());
    domain.normalize(2, 0, 2);
    // normalize(2, 0, 2) takes 2 off x and then halves, so the corner at 0 goes to -1. The kept
    // net must follow, and halving lengths quarters its area.
    EXPECT_EQ(domain.getBoundingBox2D().min, P2D(-1, 0));
    EXPECT_NEAR(areaOf(*domain.getKeptNet()), areaOf(*net) / 4, 1e-5);
}

TEST(CurveDomainTest, oneClosedCurveEnclosesItsArea)
{
    struct Case
    {
        const char *curve;
        double area, precision;
    };
    // The polygonal line closes by repeating its first point. The spline is a full circle of four
    // quarter arcs, whose corner points are scaled by their weight of 0.707. Its precision is the
    // circumference times the tolerance of the net, since the outline may be off by that much all
    // the way round.
    const Case cases[] = {
        {"PolygonalLine2D Polygon2D 5 0 (0,0) 1 (10,0) 2 (10,7) 3 (0,7) 4 (0,0)", 70, 1e-4},
        {"BSplineCurve2D D 2 R 1 k 12 0 0 0 .25 .25 .5 .5 .75 .75 1 1 1 Polygon3D 9 "
         "0 (1,0,1) 1 (.707107,.707107,.707107) 2 (0,1,1) 3 (-.707107,.707107,.707107) 4 (-1,0,1) "
         "5 (-.707107,-.707107,.707107) 6 (0,-1,1) 7 (.707107,-.707107,.707107) 8 (1,0,1)",
         M_PI, 2 * M_PI * 0.001},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.curve);
        const auto domain = makeRef<Domain2D>();
        reportsOf([&] { readFromBytes(*domain, domainFileWithin(c.curve)); });
        EXPECT_TRUE(domain->isInside({0.2, 0.3}));
        const auto net = domain->getNet(0.001);
        ASSERT_TRUE(net);
        EXPECT_NEAR(areaOf(*net), c.area, c.precision);
        // Tolerance 0 cannot be met on the circle, so this checks that refinement stops by itself.
        EXPECT_LT(domain->getNet(0)->getNumVertices(), 40);

        Plane surface;
        surface.setDomain(domain);
        // The net of the flat surface must reproduce the area found in the domain.
        EXPECT_NEAR(areaOf(*surface.getAdapBorderNet(0.001)), c.area, c.precision);
    }
}

TEST(CurveDomainTest, eachDamageHasItsCodeAndLeavesAUsableDomain)
{
    struct Case
    {
        const char *part, *by;
        int code;
    };
    // The domain has 4 curves, so index 4 is out of range and gives 256, whereas -1 is accepted in
    // a loop. A huge circle is accepted too, but two billion announced curves are refused with 4.
    const Case cases[] = {
        {"ascii", "binary", 256},
        {"curves 4", "lines 4", 256},
        {"curves 4", "curves 2000000000", 4},
        {"ENDCURVES", "endcurves", 64},
        {"Circle2D", "Oval2D", 64},
        {"6.28318530718", "628318530718", 256},
        {"(2,1.5) 0.5", "(2,1.5) 5e9", 0},
        {"    0 1 2", "    0 1 4", 256},
        {"    0 1 2", "    0 -1 2", 0},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.by);
        Domain2D domain;
        reportsOf([&] {
            EXPECT_EQ(readFromBytes(domain, replaced(archedDomainFile, c.part, c.by)), c.code);
            // Whatever the code was, the domain must still answer: a far point is outside, and
            // asking for a net must come back.
            EXPECT_FALSE(domain.isInside({9e9, 9e9}));
            domain.getNet(0.1);
        });
    }
}

TEST(CurveDomainTest, joinedDomainsLoseTheEdgeThatTheyShare)
{
    Domain2D joined;
    joined.setCurveMesh(makeRef<RectangleDomain2D>(P2D(0, 0), P2D(1, 1)).get());
    EXPECT_FALSE(joined.isInside({2, 0.5}));
    // The rectangles meet along x = 1. That edge disappears from both, so one loop remains with 4
    // + 4 - 2 = 6 vertices, and x = 2 is now inside.
    ASSERT_TRUE(joined.setCurveMesh(makeRef<RectangleDomain2D>(P2D(1, 0), P2D(3, 1)).get()));
    EXPECT_EQ(joined.getNumMeshEls(), 1);
    EXPECT_EQ(joined.getNumVertices(), 6);
    EXPECT_TRUE(isLinked(joined));
    EXPECT_TRUE(joined.isInside({2, 0.5}));
    EXPECT_EQ(areaOf(*joined.getPolygon()), 3);
}

TEST(CurveDomainTest, aTracedBorderHasAllItsEdges)
{
    Domain2D domain;
    readFromBytes(domain, archedDomainFile);
    std::vector<SparseVector::Loop> loops;
    // Traces the loops from the curves themselves. The outer border must come back with its 3
    // curves and the hole with its single circle.
    ASSERT_TRUE(
        SparseVector(domain, domain.getMeshElList()).establishNeighbourInfos(domain, loops));
    ASSERT_EQ(loops.size(), 2u);
    EXPECT_EQ(loops[0].size(), 3u);
    EXPECT_EQ(loops[1].size(), 1u);
}
