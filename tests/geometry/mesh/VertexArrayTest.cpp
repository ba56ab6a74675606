/*
 * Checks the packed float records of a vertex array: their order, their growth, and what happens
 * when vertices of another mode or dimension come in.
 */
#include "tests/geometry/MeshChecks.h"

using Mode = GrVertexMode;

TEST(VertexArrayTest, attributesLieBehindThePositionInTheirOrder)
{
    EXPECT_EQ(GrVertexLayout(Mode::Intensity | Mode::Color, 3).recordLength, 6);
    GrVertexArray vertices(0, Mode::Normal | Mode::Texture | Mode::Md, 2);
    vertices.addVertex({1, 2, 3}, {4, 5, 6}, {7, 8}, {}, 0.5, 0.5, 9);
    // Two dimensions drop the z of 3, and the arguments whose attributes are not in the mode are
    // left out.
    EXPECT_EQ(std::vector(vertices.data(), vertices.data() + 8),
              std::vector<float>({1, 2, 4, 5, 6, 7, 8, 9}));
    EXPECT_EQ(vertices.getAlpha(0), 1);
    EXPECT_EQ(vertices.getVertex(0).getAlpha(), 0);
    EXPECT_FALSE(vertices.setAlpha(0, 3));
    EXPECT_FALSE(vertices.setMd(1, 3));

    // Attributes in both modes keep their values, while y goes with the second dimension and the
    // new alpha starts at 0.
    vertices.convert(Mode::Texture | Mode::Alpha, 1);
    EXPECT_EQ(std::vector(vertices.data(), vertices.data() + 4), std::vector<float>({1, 7, 8, 0}));
}

TEST(VertexArrayTest, growsByItsStepAndCanAppendItsOwnVertices)
{
    GrVertexArray vertices(0, 0, 2);
    vertices.AddVert(P2D(5, 6));
    // The source lies in the array that is growing, so its values must outlive a move of the
    // storage.
    for (int i = 1; i < 10; ++i)
        vertices.addVertex(vertices, 0);
    EXPECT_EQ(vertices.capacity(), 20);
    vertices.setPoint(9, P2D(7, 8));
    vertices.remVertex(3);
    EXPECT_EQ(vertices.capacity(), 9);
    vertices.setGrowStep(0);
    // Index 11 is past the end, and the array must grow to take it even with a step of 0. Vertex 8
    // is the former 9, moved down by the removal.
    EXPECT_EQ(vertices.setVertex(11, vertices.getVertex(8), false), 1);
    EXPECT_EQ(vertices.getPoint2D(11), P2D(7, 8));
    EXPECT_REPORT(vertices.addVertex(vertices, -1), "Index out of range");
}

TEST(VertexArrayTest, adaptsToALargerVertexAndFillsUpASmallerOne)
{
    GrVertexArray vertices(1, 0, 2);
    GrVertex large(Mode::Alpha, 3);
    large.setAlpha(0.25);
    EXPECT_REPORT(vertices.addGrVertex(large, false), "Vertex has wrong mode");
    // With true the array takes on the alpha and the third dimension; with false the same vertex
    // is refused.
    EXPECT_EQ(vertices.addGrVertex(large, true), 1);
    EXPECT_EQ(vertices.addGrVertex(GrVertex(0, P2D(1, 2)), true), 2);
    EXPECT_EQ(vertices.getAlpha(1), 0.25);
    EXPECT_EQ(vertices.getPoint(2), P3D(1, 2, 0));
}

TEST(VertexArrayTest, aBlendedNormalHasTheLengthOne)
{
    GrVertex a(Mode::Normal, P2D(0, 0)), b(Mode::Normal, P2D(2, 4));
    a.setNormal({1, 0, 0});
    b.setNormal({0, 1, 0});
    EXPECT_EQ(AffinComb(a, 0.5, b).getPoint(), P3D(1, 2, 0));
    // The plain mean (0.5, 0.5, 0) has length 0.707 and is stretched back to 1.
    EXPECT_EQ(AffinComb(a, 0.5, b).getNormal(), V3D(0.7071068, 0.7071068, 0));
    EXPECT_REPORT(AffinComb(a, 0, GrVertex()), "Different modes");
}
