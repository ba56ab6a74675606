/*
 * Checks how mesh elements are linked to each other and to their borders, and that the links hold
 * while a mesh is copied, cleaned up or cut. Small meshes are put together by makeMesh() or taken
 * from regular grids, so that borders, vertices and indices can be counted by hand. After each
 * change the helpers from MeshChecks.h go over the whole mesh, since a wrong link seldom shows in
 * the counts alone.
 */
#include "geometry/mesh/Polygons.h"
#include "geometry/mesh/ProjTexMesh.h"
#include "geometry/triangulation/TriangleMesh2D.h"
#include "tests/geometry/MeshChecks.h"

namespace {

// The elements are only stored, not linked: a test has to call establishNeighbourInfos() before it
// asks for borders. The vertex indices are not checked here.
Mesh2D makeMesh(const std::vector<P2D> &points, const std::vector<std::vector<int>> &polygons)
{
    Mesh2D mesh;
    mesh.setVertexArray(toVertices(points));
    for (const std::vector<int> &vertices : polygons) {
        MeshEl *element = mesh.newMeshElN(int(vertices.size()));
        for (std::size_t i = 0; i < vertices.size(); ++i)
            element->setVertex(int(i), vertices[i]);
        mesh.getMeshElList().append(element);
    }
    return mesh;
}

} // namespace

TEST(TopologyTest, coincidentVerticesJoinElementsOnlyWhenAsked)
{
    Mesh2D mesh =
        makeMesh({{0, 0}, {1, 0}, {0, 1}, {9, 9}, {0, 1}, {1, 0}, {1, 1}}, {{0, 1, 2}, {4, 5, 6}});
    ASSERT_TRUE(mesh.establishNeighbourInfos(0));
    EXPECT_EQ(mesh.getNumBorders(), 2);
    // Vertices 4 and 5 lie on 2 and 1, so comparing positions makes the two triangles share an
    // edge. One border of 4 vertices then runs around both.
    ASSERT_TRUE(mesh.establishNeighbourInfos(1));
    ASSERT_EQ(mesh.getNumBorders(), 1);
    EXPECT_EQ(mesh.getBorderEl(0)->getNumVertices(), 4);

    EXPECT_TRUE(mesh.removeDoubleVertices(1));
    EXPECT_EQ(mesh.removeUnusedVertices(), 1);
    // Vertex 4 has become 2 and 5 has become 1. Without the unused point (9,9) the old vertex 6
    // moves up to index 3.
    EXPECT_EQ(mesh.getMeshElIndices(), std::vector({0, 1, 2, -1, 2, 1, 3, -1}));
    EXPECT_TRUE(isLinked(mesh));
}

TEST(TopologyTest, aCopyIsLinkedInItselfAndCanBeTurnedOver)
{
    const TriangleMesh2D grid({0, 0}, {2, 3}, 3, 4, Tr2D::CounterClockwise);
    Mesh2D copy;
    const Mesh2D &same = copy = grid;
    // Assigns the mesh to itself through the reference, which must leave its contents as they
    // were.
    copy = same;
    copy.invertOrientation();
    EXPECT_TRUE(isTriangulation(copy));
    EXPECT_NEAR(areaOf(copy), -6, 1e-6);
    EXPECT_TRUE(isTriangulation(grid));

    Mesh3D lifted(copy);
    lifted.calcMeshElMormals(-1);
    // The copy runs clockwise, so its plain normals point down, and the factor -1 turns them up.
    EXPECT_EQ(lifted.getVertexArray()->getNormal(5), V3D(0, 0, 1));
}

TEST(TopologyTest, degeneratedEdgesAndElementsFallAway)
{
    Mesh2D mesh = makeMesh({{0, 0}, {1, 0}, {0, 1}, {1, 1}}, {{0, 0, 1, 2}, {2, 1, 1}, {2, 1, 3}});
    mesh.establishNeighbourInfos(0);
    mesh.removeDegeneratedEdges();
    // The sliver 2 1 1 shrinks to the edge between the other two elements and goes, so those two
    // must now be linked to each other. The order of the elements is not kept.
    EXPECT_EQ(mesh.getMeshElIndices(), std::vector({2, 1, 3, -1, 0, 1, 2, -1}));
    EXPECT_TRUE(isLinked(mesh));
}

TEST(TopologyTest, aCutLeavesBordersAroundWhatStays)
{
    struct Case
    {
        const char *name;
        std::vector<int> triangles;
        int borders, vertices;
    };
    // Each cell of the 3 by 3 grid holds two triangles, numbered cell by cell, so 8 and 9 are the
    // middle cell. Only the corner cut leaves a vertex without a triangle, hence 15 instead of 16.
    // Cutting the middle row leaves two pieces with one border each.
    const Case cases[] = {
        {"a hole", {8, 9}, 2, 16},       {"a notch", {2, 3}, 1, 16},
        {"a corner", {0, 1}, 1, 15},     {"right through", {6, 7, 8, 9, 10, 11}, 2, 16},
        {"two notches", {3, 14}, 1, 16},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        TriangleMesh2D grid({0, 0}, {3, 3}, 4, 4, Tr2D::CounterClockwise);
        // Built before the cut, so that the search at the end shows whether the quadtree still
        // fits the remaining triangles. The point searched for lies in the last cell, which no
        // case removes.
        grid.buildQuadtreeGridFromBounds(2);
        MeshElList region;
        for (int triangle : c.triangles)
            region.append(grid.getMeshEl(triangle));
        grid.cutMeshEls(region);
        EXPECT_TRUE(isTriangulation(grid));
        EXPECT_EQ(grid.getNumBorders(), c.borders);
        EXPECT_EQ(grid.getNumVertices(), c.vertices);
        EXPECT_NO_REPORT(EXPECT_EQ(grid.getSurroundingEl({2.9, 2.7}).kind, MeshLocation::Inside));
    }
}

TEST(TopologyTest, theStarOfAVertexRunsFromBorderToBorder)
{
    const TriangleMesh2D grid({0, 0}, {2, 2}, 3, 3, Tr2D::CounterClockwise);
    MeshElList star;
    grid.getMeshElsAtVertex(star, 4);
    EXPECT_EQ(star.count(), 6);
    // Vertex 4 is the centre of the grid, so no border passes through it.
    EXPECT_EQ(grid.getBorderElAtVertex(4, star[0]), nullptr);
    grid.getMeshElsAtVertex(star, 1, grid.getMeshEl(2));
    ASSERT_EQ(star.count(), 3);
    // The given triangle only tells where to begin looking. At a border vertex the star still
    // starts at the border, which puts that triangle second.
    EXPECT_EQ(star[1], grid.getMeshEl(2));
    EXPECT_EQ(grid.getBorderElAtVertex(1, star[2]), grid.getBorderEl(0));
}

TEST(TopologyTest, aPolygonHoldsItsInsideAndItsEdges)
{
    // The notch reaches down to (2, 2), so (2, 3) is outside although it is within the bounding
    // box. The point (2, 0) lies on an edge and counts as held.
    const Polygon2D notched({{0, 0}, {4, 0}, {4, 4}, {2, 2}, {0, 4}});
    for (const auto &[p, isHeld] :
         {std::pair(P2D(1, 2), true), {{2, 0}, true}, {{2, 3}, false}, {{-1, 2}, false}})
        EXPECT_EQ(notched.getSurroundingEl(p).element != nullptr, isHeld) << p.x << ' ' << p.y;
}

TEST(TopologyTest, aTextureChainFollowsRedirectsAndDropsAnEmptyEnd)
{
    ProjTexMesh mesh;
    mesh.setVertexArray(makeRef<GrVertexArray>(1, GrVertexMode::Texture, 3));
    // Entry 0 leads on to entry 1, which redirects to entry 2. That end is dropped until its
    // vertex is given texture coordinates.
    mesh.texCoords = {{-1, 1, 0}, {2, -1, 0}, {-1, -1, 0}};
    PtrArray<ProjTexMesh::TexCoord> chain;
    mesh.getTexCoordChain(0, chain);
    EXPECT_EQ(chain.count(), 1);
    mesh.getVertexArray()->setTexCoord(0, {0.5, 0});
    mesh.getTexCoordChain(0, chain);
    EXPECT_EQ(chain.at(1), mesh.getTexCoord(2));
    EXPECT_REPORT(mesh.getTexCoord(3), "no valid index");
}
