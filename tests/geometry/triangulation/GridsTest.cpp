/*
 * Checks the search structures around triangulation: a grid of quadtrees for vertices, the cell
 * layout, a grid that tells inside from outside, and the front structures that are split by a
 * wall. Small regular point sets make the expected cells and counts easy to work out by hand.
 * Several tests place points exactly on cell borders, corners or edges, where rounding or a wrong
 * comparison would show first.
 */
#include "geometry/mesh/Polygons.h"
#include "geometry/triangulation/InPolygonGrid2D.h"
#include "geometry/triangulation/TriangulateGrid2D.h"
#include "geometry/triangulation/TriangulateMatrix2D.h"
#include "geometry/triangulation/VertexQuadtreeGrid.h"
#include "tests/geometry/MeshChecks.h"

namespace {

Mesh2D lattice(int columns, int rows)
{
    Mesh2D points;
    for (int i = 0; i < columns * rows; ++i)
        points.makeVertexArray().AddVert(P2D(i % columns, i / columns));
    return points;
}

} // namespace

TEST(QuadtreeGridTest, splitsGrowsAndMergesAgain)
{
    const Mesh2D points = lattice(7, 3);
    GrVertexArray &vertices = *points.getVertexArray();
    VertexQuadtreeGrid grid({{0, 0}, {100, 50}}, 4);
    // Four cells on the shorter side of 50 make square cells of 12.5, so the longer side gets
    // eight. All 21 lattice points fall into the first cell and make it split.
    EXPECT_EQ(grid.layout().count(), 8 * 4);
    for (int i = 0; i < 21; ++i)
        grid.addVertex(vertices, i);
    EXPECT_EQ(grid.findLeaf({1, 1})->level(), 1);

    // The second point lies at (-1, 181.25). One column to the left and 15 rows of 12.5 are needed
    // to hold it, which gives 9 by 15 cells.
    for (const P2D &p : {P2D(100, 50), P2D(-1, 50 + 10.5 * 12.5)}) {
        vertices.AddVert(p);
        grid.addVertex(vertices, vertices.count() - 1);
    }
    EXPECT_EQ(grid.layout().count(), 9 * 15);
    EXPECT_TRUE(grid.removeVertex(vertices, 21)); // filed on what was the border

    // Two removals bring the crowded cell down to 19 vertices, and its quarters merge back into
    // one leaf.
    EXPECT_TRUE(grid.removeVertex(vertices, 20) && grid.removeVertex(vertices, 0));
    int listed = 0;
    for (int vertex = grid.findLeaf({1, 1})->head; vertex >= 0; vertex = grid.nextInLeaf(vertex))
        ++listed;
    EXPECT_EQ(listed, 19);
    EXPECT_EQ(grid.findLeaf({1, 1})->level(), 0);
    EXPECT_REPORT(grid.removeVertex(vertices, 0), "Vertex does not belong to quadtree");
}

TEST(QuadtreeGridTest, aBoxWithoutExtentStillHasCells)
{
    const Mesh2D points = lattice(2, 2);
    for (const BBox2D &box : {BBox2D({0, 0}, {5, 0}), BBox2D({1, 1}, {1, 1}), BBox2D()}) {
        VertexQuadtreeGrid grid(box, 4);
        EXPECT_EQ(grid.layout().count(), 16);
        for (int i = 0; i < 4; ++i)
            grid.addVertex(*points.getVertexArray(), i);
        // Vertex 3 lies at (1, 1) and was added last, so it leads its leaf's list even when the
        // others share that leaf.
        EXPECT_EQ(grid.findLeaf({1, 1})->head, 3);
    }
}

TEST(CellLayoutTest, aSegmentPassesItsCellsAndNoOthers)
{
    using Cells = std::vector<CellLayout::Cell>;
    const CellLayout layout({{0, 0}, {4, 4}}, 4, 4);
    EXPECT_EQ(layout.cellsAlong({0.5, 0.5}, {2.5, 1.5}), Cells({{0, 0}, {1, 0}, {1, 1}, {2, 1}}));
    // This line runs exactly through the corners (2, 1) and (1, 2) and steps diagonally without
    // touching the cells beside them. With the extra argument, the cells on both sides of a corner
    // count too.
    EXPECT_EQ(layout.cellsAlong({2.5, 0.5}, {0.5, 2.5}), Cells({{2, 0}, {1, 1}, {0, 2}}));
    EXPECT_EQ(layout.cellsAlong({0.5, 0.5}, {1.5, 1.5}, true).size(), 4u);
}

TEST(InPolygonGridTest, raysThroughVerticesAndAlongEdgesCountRight)
{
    const std::vector<P2D> corners = {{0, 0}, {6, 0}, {8, 2}, {6, 4}, {5, 2},
                                      {4, 4}, {3, 3}, {2, 3}, {1, 4}, {0, 4}};
    InPolygonGrid2D grid({{0, 0}, {4, 4}}, 4, 4); // has to grow
    for (std::size_t i = 0; i < corners.size(); ++i)
        grid.addSegment(corners[i], corners[(i + 1) % corners.size()]);
    const Polygon2D polygon(corners);
    // The samples step by 0.5 from (-1, -1) to (9, 5), so many fall on corners and level edges.
    // The polygon's own search serves as the independent answer.
    for (int i = 0; i < 21 * 13; ++i) {
        const P2D p(i % 21 * 0.5 - 1, i / 21 * 0.5 - 1);
        EXPECT_EQ(grid.isInside(p), polygon.getSurroundingEl(p).element != nullptr)
            << p.x << ' ' << p.y;
    }
}

TEST(TriangulateStructureTest, theRingOfASquareRunsClockwise)
{
    TriangulateGrid2D rings(Polygon2D({{0, 0}, {1, 0}, {1, 1}, {0, 1}}), TriangulateGrid2D::Rings);
    FrontNode &node = *rings.getFrontNode(0);
    EXPECT_EQ(rings.ringMode, TriangulateGrid2D::OneRing);
    EXPECT_EQ(rings.ringOrientation(node), 2);
    EXPECT_NEAR(node.angle, 90, 1e-6);
    EXPECT_EQ(rings.chooseBaseNode(node), &node);
    EXPECT_NE(rings.getThird(node, *node.next), nullptr);
    // Turning the edge round asks for a third node on the outer side, where there is none.
    EXPECT_EQ(rings.getThird(*node.next, node), nullptr);
}

TEST(TriangulateStructureTest, aWallPartsTheNodesBetweenTwoHalves)
{
    using Structure = TriangulateStructure2D;
    const Mesh2D points = lattice(25, 12);
    TriangulateMatrix2D matrix(points, Structure::PointSet);
    TriangulateGrid2D grid(points, Structure::PointSet);
    auto direction = Structure::Horizontal, next = direction;
    double x = 0;
    // The points are 25 wide and 12 high, so the wall cuts the longer extent at x = 12.
    ASSERT_TRUE(matrix.chooseWall(direction, next, x));
    EXPECT_EQ(direction, Structure::Vertical);
    EXPECT_EQ(x, 12);

    for (Structure *whole : std::vector<Structure *>{&matrix, &grid}) {
        Structure::Half left, right;
        whole->split(left, right, direction);
        const auto countOthers = [](Structure &half) {
            const SearchWindow all = half.windowOfRange(half.columnStart(), half.columnEnd() - 1,
                                                        half.rowStart(), half.rowEnd() - 1);
            return half.collectAllInWindow(all, *half.getFrontNode(0)).size();
        };
        // Nodes at x = 12 go to the right. Node 0 at (0, 0) is left out of the count and belongs
        // to the left half, so only that side is one short: 143 against 156.
        EXPECT_EQ(countOthers(*left), 12u * 12 - 1);
        EXPECT_EQ(countOthers(*right), 13u * 12);
    }
}
