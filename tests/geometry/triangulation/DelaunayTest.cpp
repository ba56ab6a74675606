/*
 * Checks triangle meshes in the plane while points and constrained edges are inserted, removed,
 * sifted by loops and refined. A test usually triangulates a list of points, changes the mesh, and
 * then looks at properties that hold for any correct result: sound links, empty circumcircles, the
 * total area, and the number and length of constrained edges. Triangle counts follow from Euler's
 * formula, 2n - 2 - h for n vertices of which h are on the border. Point sets are either fixed or
 * drawn from a seeded generator, so a failure can be repeated.
 */
#include "geometry/triangulation/ConstrDelMesh2D.h"
#include "tests/geometry/MeshChecks.h"

namespace {

const std::vector<P2D> square = {{0, 0}, {10, 0}, {10, 10}, {0, 10}};

std::vector<P2D> generate(int count, const std::function<P2D(int)> &point)
{
    std::vector<P2D> points;
    for (int i = 0; i < count; ++i)
        points.push_back(point(i));
    return points;
}

std::vector<P2D> randomPoints(int count)
{
    Random random(7);
    // The braces fix the order of the two draws, x before y. Parentheses would leave it to the
    // compiler, and the points could differ between builds.
    return generate(count, [&](int) { return P2D{random.next() / 32.0, random.next() / 32.0}; });
}

Ref<ConstrDelMesh2D> triangulate(const std::vector<P2D> &points, bool withGrid = true)
{
    auto mesh = makeRef<ConstrDelMesh2D>();
    if (withGrid)
        mesh->buildQuadtreeGrid({{0, 0}, {100, 100}}, 2);
    mesh->insert(*toVertices(points));
    return mesh;
}

/// No unconstrained edge has the vertex beyond it inside its triangle's circle.
testing::AssertionResult isDelaunay(const DelaunayMesh2D &mesh)
{
    for (const MeshEl *triangle : liveElements(mesh.getMeshElList())) {
        const Circ2D circle = mesh.getTriangle(*triangle).getCircumcircle();
        for (int edge = 0; edge < 3; ++edge) {
            // Border edges have nothing beyond them, and constrained edges may break the circle
            // rule, so both are passed over. Checking the remaining edges against their direct
            // neighbours is enough: if each is locally Delaunay, the whole triangulation is.
            const NeighbourInfo across = triangle->getNeighbourInfo(edge);
            if (across.isBorder() || across.flag)
                continue;
            // The shared edge starts at across.edge in the neighbour, so the corner before it is
            // the one opposite the edge.
            const int beyond = across.element->getVertex(across.element->before(across.edge));
            if (circle.relation(mesh.getPoint2D(beyond)) == 1)
                return testing::AssertionFailure() << "vertex " << beyond << " is in a circle";
        }
    }
    return isTriangulation(mesh);
}

struct Constraints
{
    int count = 0;
    double length = 0;

    explicit Constraints(const Mesh2D &mesh)
    {
        for (const MeshEl *triangle : liveElements(mesh.getMeshElList())) {
            for (int edge = 0; edge < 3; ++edge) {
                const NeighbourInfo info = triangle->getNeighbourInfo(edge);
                // An inner edge is met twice, once from each side and in opposite directions. Only
                // the side where the start has the lower number counts it; a border edge is met
                // once and always counts.
                if (info.flag && (info.isBorder() || info.startVertex() < info.endVertex())) {
                    ++count;
                    length += mesh.getTriangle(*triangle).getEdge(edge)->length();
                }
            }
        }
    }
};

double greatestRadius(const Mesh2D &mesh)
{
    double radius = 0;
    for (const MeshEl *triangle : mesh.getMeshElList())
        radius = std::max(radius, mesh.getTriangle(*triangle).circumradius());
    return radius;
}

} // namespace

TEST(TriangleMeshTest, aGridFindsAndTakesPointsWhereverTheyLie)
{
    struct Case
    {
        P2D point;
        MeshLocation::Kind kind;
        int vertex, triangles, borderVertices;
    };
    // The grid has steps of 0.5 and 1, with 24 vertices, 28 triangles and 18 border vertices. A
    // point inside a triangle or on an inner edge adds two triangles, one on a border edge adds
    // one triangle and one border vertex. The point below the grid sees two border edges: it adds
    // two triangles and takes the place of (0.5, 0) on the border. A point almost on vertex 9
    // returns that vertex, and NAN changes nothing.
    const Case cases[] = {
        {{0.3, 0.1}, MeshLocation::Inside, 24, 30, 18},
        {{0.5, 0.5}, MeshLocation::OnEdge, 24, 30, 18},
        {{0, 0.5}, MeshLocation::OnEdge, 24, 29, 19},
        {{0.5, 1.0000005}, MeshLocation::OnVertex, 9, 28, 18},
        {{0.4, -1}, MeshLocation::Outside, 24, 30, 18},
        {{NAN, 1}, MeshLocation::Outside, -1, 28, 18},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(testing::Message() << c.point.x << ' ' << c.point.y);
        TriangleMesh2D grid({0, 0}, {1, 7}, 3, 8, Tr2D::CounterClockwise);
        EXPECT_EQ(grid.getSurroundingEl(c.point).kind, c.kind);
        EXPECT_EQ(grid.insertPoint(c.point), c.vertex);
        EXPECT_EQ(grid.getNumVertices(), c.vertex == 24 ? 25 : 24);
        EXPECT_EQ(countElements(grid), c.triangles);
        EXPECT_EQ(grid.getBorderEl(0)->getNumVertices(), c.borderVertices);
        EXPECT_TRUE(isTriangulation(grid));
    }
    EXPECT_TRUE(isTriangulation(TriangleMesh2D({0, 0}, {1, 7}, 3, 8, Tr2D::Clockwise)));
    EXPECT_REPORT(TriangleMesh2D({0, 0}, {1, 7}, 1, 8, Tr2D::Clockwise), "not possible");
    EXPECT_EQ(TriangleMesh2D().getSurroundingEl({0, 0}).element, nullptr);
}

TEST(DelaunayTest, theOrderOfInsertionIsFixed)
{
    Random random;
    // The generator starts from its default seed, so a change to the generator or to the shuffling
    // shows up here before it alters meshes elsewhere.
    EXPECT_EQ(DelaunayMesh2D::insertionOrder(5, random), std::vector({3, 2, 4, 1, 0}));
}

TEST(DelaunayTest, randomPointsGiveTheirDelaunayTriangulationInEveryRun)
{
    const auto points = randomPoints(2000);
    for (bool withGrid : {false, true}) {
        Ref<ConstrDelMesh2D> mesh;
        EXPECT_NO_REPORT(mesh = triangulate(points, withGrid));
        EXPECT_TRUE(isDelaunay(*mesh));
        EXPECT_EQ(countElements(*mesh), 2 * 2000 - 2 - mesh->getBorderEl(0)->getNumVertices());
        // A second run must give the same triangles in the same order, not merely an equivalent
        // mesh.
        EXPECT_EQ(mesh->getMeshElIndices(), triangulate(points, withGrid)->getMeshElIndices());
    }
}

TEST(DelaunayTest, degenerateInputGivesASoundMeshOrItsReport)
{
    struct Case
    {
        const char *name;
        std::vector<P2D> points;
        int triangles;
        std::string report;
    };
    // An empty report means that none may appear. The 49 points on one line leave 48 gaps, each
    // forming a triangle with the single point off it. The circle's 500 points span 6.25 radians,
    // less than a full turn, and all are on the border, which gives 500 - 2 triangles. Among the
    // points without numbers three usable ones remain, enough for one triangle. The far outlier
    // brings a report but still gets its triangle.
    const Case cases[] = {
        {"nothing", {}, 0, ""},
        {"all equal", {{1, 1}, {1, 1}, {1, 1}}, 0, "Vertices are coincident"},
        {"collinear", generate(50, [](int i) { return P2D(i, 2 * i); }), 0,
         "Vertices are collinear"},
        {"all but one collinear", generate(50, [](int i) { return P2D(i, i == 7); }), 48, ""},
        {"one repeated", {{0, 0}, {1, 0}, {0, 1}, {1, 0}}, 1, "vertex is coincident"},
        {"a regular grid", generate(900, [](int i) { return P2D(i % 30 * 0.1, i / 30 * 0.1); }),
         2 * 29 * 29, ""},
        {"a circle",
         generate(500, [](int i) { return P2D(std::cos(i * 0.0125), std::sin(i * 0.0125)); }), 498,
         ""},
        {"no numbers",
         {{NAN, 0}, {0, 0}, {1, 0}, {0, INFINITY}, {0, 1}},
         1,
         "Can't insert vertex 0"},
        {"a far outlier", {{0, 0}, {1, 0}, {0, 1e9}}, 1, "Out of memory"},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        Ref<ConstrDelMesh2D> mesh;
        const std::string reports = reportsOf([&] { mesh = triangulate(c.points); });
        EXPECT_TRUE(c.report.empty() ? reports.empty() : reports.find(c.report) != reports.npos)
            << reports;
        EXPECT_EQ(countElements(*mesh), c.triangles);
        EXPECT_TRUE(isTriangulation(*mesh));
    }
}

TEST(DelaunayTest, staysDelaunayWhileItsVerticesAreRemovedOneByOne)
{
    for (bool withGrid : {false, true}) {
        const auto mesh = triangulate(randomPoints(200), withGrid);
        int left = 200;
        for (int vertex = 0; vertex < 200; ++vertex) {
            // Only a removal that returns 1 lowers the count. Vertex numbers stay valid while
            // others go, so the loop can use the original ones.
            EXPECT_NO_REPORT(left -= mesh->removePoint(vertex) == 1);
            ASSERT_TRUE(isDelaunay(*mesh)) << vertex;
            ASSERT_EQ(countElements(*mesh), 2 * left - 2 - mesh->getBorderEl(0)->getNumVertices());
        }
        // The last few vertices may refuse to go, so the test allows up to five to remain.
        EXPECT_LE(left, 5);
        EXPECT_REPORT(mesh->removePoint(0), "Vertex does not belong to triangulation");
    }
}

TEST(DelaunayTest, aMeshWithAMisplacedVertexStaysLinkedWhilePointsAreRemoved)
{
    // Triangles fold over, and vertices fall on each other and into line with constrained edges.
    for (int moved = 0; moved < 9; ++moved) {
        for (int place = 0; place < 25; ++place) {
            // The vertices lie at 0, 2 and 4 in both directions, and the moved one visits
            // positions from -2 to 6 in steps of 2. It therefore lands on other vertices as well
            // as outside the mesh. For even places the diagonal from (0, 0) to (4, 4) is
            // constrained.
            ConstrDelMesh2D mesh({0, 0}, {4, 4}, 3, 3, Tr2D::CounterClockwise);
            if (place % 2 == 0)
                mesh.insertEdge(0, 8);
            mesh.buildVertexIndex();
            mesh.getVertexArray()->setPoint(moved, P2D(place / 5 * 2 - 2, place % 5 * 2 - 2));
            for (int vertex : {0, 5, 4, 1, 2, 3, 6, 7, 8}) {
                reportsOf([&] { mesh.removePoint(vertex); });
                // With folded triangles neither area nor circles mean anything, so only the links
                // between neighbours are checked. Reports are expected here and ignored.
                ASSERT_TRUE(isLinked(mesh)) << moved << " at " << place << ", without " << vertex;
            }
        }
    }
}

TEST(ConstrainedEdgeTest, crossingDiagonalsMeetInANewVertex)
{
    const auto mesh = triangulate(square);
    EXPECT_TRUE(mesh->insertEdge(0, 2) && mesh->insertEdge(1, 3));
    // The crossing at (5, 5) cuts each diagonal in two. With four constrained edges ending there,
    // the new vertex cannot be removed.
    EXPECT_EQ(Constraints(*mesh).count, 4);
    EXPECT_EQ(mesh->getPoint2D(4), P2D(5, 5));
    EXPECT_EQ(areaOf(*mesh), 100);
    EXPECT_REPORT(mesh->removePoint(4), "cannot remove point (1) !");
}

TEST(ConstrainedEdgeTest, manyCrossingEdgesAllGetIn)
{
    const auto points = randomPoints(300);
    const auto mesh = triangulate(points);
    const double area = areaOf(*mesh);
    double length = 0;
    for (int i = 0; i < 60; i += 2) {
        reportsOf([&] { EXPECT_TRUE(mesh->insertEdge(i, i + 1)); });
        length += distance(points[i], points[i + 1]);
    }
    EXPECT_TRUE(isDelaunay(*mesh));
    // Crossings cut the edges into pieces but keep their total length. The margin covers the
    // rounding of the crossing points.
    EXPECT_NEAR(Constraints(*mesh).length, length, 1e-3);
    EXPECT_NEAR(areaOf(*mesh), area, 1e-6);
}

TEST(ConstrainedEdgeTest, aVertexThatTheChannelEnclosesStays)
{
    for (bool isOnAConstraint : {false, true}) {
        // Vertex 2 lies only 0.2 above the line from 0 to 1, and vertices 4 and 5 lie 0.2 below
        // it. Seven vertices with four on the border give 14 - 2 - 4 = 8 triangles, so a lost or
        // added vertex would show.
        const auto mesh =
            triangulate({{-10, 0}, {10, 0}, {0, 0.2}, {0, 6}, {-1, -0.2}, {1, -0.2}, {0, -30}});
        if (isOnAConstraint)
            mesh->insertEdge(2, 3);
        reportsOf([&] { EXPECT_TRUE(mesh->insertEdge(0, 1)); });
        EXPECT_TRUE(isDelaunay(*mesh));
        EXPECT_EQ(countElements(*mesh), 8);
        EXPECT_EQ(Constraints(*mesh).count, 1 + isOnAConstraint);
    }
}

TEST(ConstrainedEdgeTest, aLineThroughAVertexCanLoseItAndBeReleased)
{
    auto points = randomPoints(100);
    points.push_back({512, 512});
    const auto mesh = triangulate(points);
    // The line passes exactly through vertex 100 at (512, 512), which splits it into two
    // constrained edges. Removing that vertex joins them into one again.
    ASSERT_TRUE(mesh->insertEdge(P2D(200, 512), P2D(800, 512)));
    EXPECT_EQ(Constraints(*mesh).count, 2);
    EXPECT_EQ(mesh->removePoint(100), 1);
    EXPECT_EQ(Constraints(*mesh).count, 1);
    EXPECT_TRUE(mesh->releaseSegment({200, 512}, {800, 512}));
    EXPECT_EQ(Constraints(*mesh).count, 0);
    EXPECT_TRUE(isDelaunay(*mesh));
}

TEST(ConstrainedMeshTest, siftingKeepsTheInsideOrItsComplement)
{
    const auto vertices =
        toVertices({{0, 0}, {10, 0}, {10, 10}, {0, 10}, {4, 4}, {4, 6}, {6, 6}, {6, 4}});
    MeshEl4 outer(0, 1, 2, 3), hole(4, 5, 6, 7);
    MeshElList loops;
    loops.append(&outer);
    loops.append(&hole);
    // Parity 0 keeps the area between the loops, 100 - 4 = 96, and parity 1 keeps the inner square
    // of 2 by 2. The point (5, 5) is therefore found only with parity 1.
    for (const auto &[parity, area] : {std::pair(0, 96), {1, 4}}) {
        ConstrDelMesh2D mesh;
        mesh.insert(*vertices);
        mesh.sift(*vertices, loops, parity);
        EXPECT_EQ(areaOf(mesh), area);
        EXPECT_TRUE(isTriangulation(mesh));
        EXPECT_EQ(mesh.getSurroundingEl({5, 5}).element != nullptr, parity == 1);
    }
}

TEST(ConstrainedMeshTest, siftingFindsNoGapAtAnEdgeThatIsAllButLevel)
{
    // The centroid lies at the height 0, where the loop's right side has a step.
    const auto loopPoints = toVertices({{-9, -9}, {9, -9}, {9, 7e-7}, {8, 14e-7}, {8, 9}, {-9, 9}});
    MeshElN loop(6);
    for (int i = 0; i < 6; ++i)
        loop.setVertex(i, i);
    MeshElList loops;
    loops.append(&loop);
    const auto mesh = triangulate({{0, -1}, {1, 0}, {0, 1}});
    // A horizontal ray from (1/3, 0) passes just below the nearly level edge between the heights
    // 7e-7 and 14e-7. Miscounting its crossings would drop the triangle.
    mesh->sift(*loopPoints, loops, 0);
    EXPECT_EQ(countElements(*mesh), 1);
}

TEST(ConstrainedMeshTest, theBorderMovesThroughANewVertex)
{
    struct Case
    {
        const char *name;
        P2D point;
        int result;
    };
    const Case cases[] = {
        {"just outside", {1.5, -0.1}, 1}, {"far outside", {1.5, -5}, 1},
        {"on the edge", {1.5, 0}, 1},     {"just inside", {1.5, 0.1}, 1},
        {"deep inside", {1.5, 2.4}, 1},   {"at an end", {1, 0}, -1},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        ConstrDelMesh2D mesh({0, 0}, {3, 3}, 4, 4, Tr2D::CounterClockwise);
        // The 16 grid vertices have the numbers 0 to 15, so the added point is 16. It is to
        // replace the border edge from vertex 4 at (1, 0) to vertex 8 at (2, 0) by two edges.
        mesh.getVertexArray()->AddVert(c.point);
        MeshElList added;
        reportsOf([&] { EXPECT_EQ(mesh.replaceEdge(4, 16, 8, &added, 7), c.result); });
        EXPECT_TRUE(isTriangulation(mesh));
        // The new border cuts off or adds a triangle with base 1. A point at height 2.4 costs 1.2,
        // one at -5 adds 2.5, and the refused case at height 0 leaves 9.
        EXPECT_NEAR(areaOf(mesh), 9 - c.point.y / 2, 1e-6);
        for (const MeshEl *triangle : added)
            EXPECT_TRUE(triangle->region == 7 && !triangle->deleted);
        EXPECT_REPORT(mesh.replaceEdge(5, 0, 6), "Edge (5, 6) is not on border");
    }
}

TEST(RefinementTest, makesAllTrianglesSmallAndKeepsAreaAndConstraints)
{
    for (double radius : {0.31, 0.7, 1.0, 2.7}) {
        SCOPED_TRACE(radius);
        const auto mesh =
            triangulate({{0, 0}, {10, 0}, {12, 7}, {0, 10}, {2, 2}, {8, 4}, {5, 0.2}});
        mesh->insertEdge(4, 5);
        const double area = areaOf(*mesh);
        EXPECT_NO_REPORT(mesh->refine(radius));
        EXPECT_TRUE(isDelaunay(*mesh));
        EXPECT_LE(greatestRadius(*mesh), radius);
        // This bound catches refinement that runs away. The area is 95, so a radius of 1 allows
        // fewer than 380 triangles.
        EXPECT_LT(mesh->getNumMeshEls(), 4 * area / (radius * radius));
        EXPECT_NEAR(areaOf(*mesh), area, 1e-4);
        // The constrained edge runs from (2, 2) to (8, 4), a length of √(36 + 4), and has to
        // survive its own splitting.
        EXPECT_NEAR(Constraints(*mesh).length, std::sqrt(40), 1e-5);
    }
}

TEST(RefinementTest, splitsAnEdgeOfMiddleLengthInThree)
{
    for (const auto &[length, parts] : {std::pair(3.0, 2), {3.5, 3}}) {
        const auto mesh = triangulate({{0, 0}, {length, 0}, {length / 2, 0.3}});
        mesh->refine(1);
        // Vertex 3 is the first one added. An edge of length 3 is halved at 1.5, while one of 3.5
        // gets its first cut at a third, about 1.167.
        EXPECT_EQ(mesh->getPoint2D(3), P2D(length / parts, 0));
        EXPECT_TRUE(isTriangulation(*mesh));
    }
    const auto mesh = triangulate(square);
    // A radius of zero or NAN could never be reached, so the call has to return without adding a
    // vertex.
    mesh->refine(0);
    mesh->refine(NAN);
    EXPECT_EQ(mesh->getNumVertices(), 4);
}
