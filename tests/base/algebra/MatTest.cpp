/*
 * Checks the matrices and vectors of free size and the transformations of the plane and of space.
 * Much of it is calculated from one 2 by 3 matrix whose results can be followed by hand. Operands
 * that do not fit are expected to be reported while the call still returns something harmless, so
 * the tests compare both the message and the result.
 */
#include "base/algebra/Mat.h"
#include "base/Random.h"
#include "base/algebra/M3D.h"
#include "base/algebra/M4D.h"
#include "tests/base/Reported.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

const double oneToSix[] = {1, 2, 3, 4, 5, 6};
// Filled by rows: 1 2 3 above 4 5 6.
const Mat wide(2, 3, oneToSix);

// A failed ASSERT leaves this function, so matrices of different size are not compared beyond
// their bounds.
void expectNear(const Mat &m, const Mat &n)
{
    ASSERT_EQ(m.rows(), n.rows());
    ASSERT_EQ(m.cols(), n.cols());
    for (int i = 0; i < m.rows(); ++i) {
        for (int j = 0; j < m.cols(); ++j)
            EXPECT_NEAR(m(i, j), n(i, j), 1e-9) << i << ' ' << j;
    }
}

} // namespace

TEST(MatTest, multipliesWhatFits)
{
    const VnD v(3, oneToSix, 3);
    // 1·1 + 2·2 + 3·3 = 14, and the second row gives 4 + 10 + 18 = 32.
    EXPECT_EQ((wide * v)[0], 14);
    EXPECT_EQ((wide * v)[1], 32);
    EXPECT_EQ((VnD(2, oneToSix, 2) * wide)[2], 15);
    const Mat square = wide * wide.transposed();
    EXPECT_EQ(square(0, 1), 32);
    EXPECT_EQ(square.spur(), 14 + 77);
    EXPECT_EQ((wide - wide + 2 * wide)(1, 2), 12);

    EXPECT_EQ(reported([&] { EXPECT_EQ((wide * VnD(2)).dimension(), 2); }),
              "\nError in Mat::op*(VnD): Wrong dimension\n");
    EXPECT_EQ(reported([&] { EXPECT_EQ((wide * wide).cols(), 3); }),
              "\nError in Mat::op*(Mat): wrong dimension\n");
    EXPECT_EQ(reported([&] { EXPECT_EQ(wide.spur(), 0); }),
              "\nError in Mat::spur:  : Mat not square\n");
    EXPECT_EQ(reported([&] { EXPECT_EQ(wide(2, 0), 0); }),
              "\nError in Mat::op(): Indices out of range\n");
}

TEST(MatTest, putsPartsOnlyWhereTheyFit)
{
    Mat m(4, 4);
    // Fills rows 2 to 3 and columns 1 to 3, which puts the 6 into the last corner.
    m.putSubmatrix(2, 1, wide);
    EXPECT_EQ(m(3, 3), 6);
    expectNear(m.getSubmatrix(2, 1, 2, 3), wide);
    EXPECT_EQ(reported([&] {
                  m.putSubmatrix(3, 1, wide);
                  m.putSubmatrix(0, -1, wide);
                  EXPECT_EQ(m.getSubmatrix(4, 0, 1, 1)(0, 0), 0);
              }),
              "\nError in Mat::putSubmatrix: Index too large\n"
              "\nError in Mat::putSubmatrix: Negative index! Not allowed.\n"
              "\nError in Mat::getSubmatrix: Index too large\n");
    // Written from column -1, the 2 of the part would have landed here.
    EXPECT_EQ(m(0, 0), 0);
}

TEST(MatTest, decomposesIntoSingularValues)
{
    Random random;
    Mat noise(6, 4);
    for (int i = 0; i < 6; ++i) {
        for (int j = 0; j < 4; ++j)
            noise.setCoeff(i, j, random.next() / 1000.0 - 16);
    }
    Mat dependent = noise;
    // The fourth column is a combination of the first two, so one singular value is zero. The
    // columns of u have to be orthonormal even then, and also for the zero matrix below.
    for (int i = 0; i < 6; ++i)
        dependent.setCoeff(i, 3, noise(i, 0) - 2 * noise(i, 1));

    for (const Mat &m : {Mat(2, 1.0), wide.transposed(), noise, dependent, Mat(3, 3)}) {
        Mat u, w, v;
        m.svdcmp(u, w, v);
        expectNear(u * w * v.transposed(), m);
        expectNear(u.transposed() * u, Mat(m.cols(), 1.0));
        expectNear(v.transposed() * v, Mat(m.cols(), 1.0));
        for (int i = 0; i < m.cols(); ++i)
            EXPECT_GE(w(i, i), 0);
    }
}

TEST(MatTest, refusesToDecomposeAWideMatrix)
{
    Mat u(1, 7.0), w, v;
    // This refusal goes to standard output, so reported() would not catch it.
    testing::internal::CaptureStdout();
    wide.svdcmp(u, w, v);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "SVDCMP: You must augment A with extra zero rows\n");
    EXPECT_EQ(u(0, 0), 7);
}

TEST(VnDTest, anIndexOutOfRangeHarmsNothing)
{
    VnD v(2, 5.0);
    v[2] = 9;
    v[-1] = 9;
    EXPECT_EQ(v[2], 0);
    EXPECT_EQ(v[-1], 0);
    // The scalar product 25 + 25 shows that neither write touched an element.
    EXPECT_EQ(v | v, 50);
}

TEST(VnDTest, goesThroughAFile)
{
    FILE *file = std::tmpfile();
    VnD(3, oneToSix, 3).write(file);
    std::rewind(file);
    VnD v(4, 7.0);
    v.read(file);
    std::fclose(file);
    // The vector keeps its dimension of 4, and the element missing from the file becomes 0 instead
    // of staying 7.
    EXPECT_EQ(v, VnD(4, std::begin({1.0, 2.0, 3.0, 0.0}), 4));
}

TEST(VnDTest, aShortVectorCannotBeNormalised)
{
    EXPECT_NEAR(VnD(2, 3.0).normalize().length(), 1, 1e-12);
    // The length of about 0.0007 already counts as null.
    EXPECT_EQ(reported([] { EXPECT_EQ(VnD(2, 0.0005).normalize().dimension(), 2); }),
              "\nError in VnD::normalize(): Can't normalize a null vector.\n");
}

TEST(M3DTest, turnsThePlaneAndBack)
{
    M3D m = M3D::rotation(1, 1, M_PI / 2);
    // Points turn about (1, 1), while directions ignore the centre. With the vector on the left
    // the matrix acts transposed, which turns the other way.
    EXPECT_EQ(m * P2D(2, 1), P2D(1, 2));
    EXPECT_EQ(m * V2D(1, 0), V2D(0, 1));
    EXPECT_EQ(V2D(1, 0) * m, V2D(0, -1));
    m.invert();
    EXPECT_EQ(m * P2D(1, 2), P2D(2, 1));
    m = M3D(0, 2, 0, 4, 0, 0, 0, 0, 1); // needs its rows exchanged
    m.invert();
    EXPECT_EQ(m * P2D(2, 4), P2D(1, 1));
}

TEST(M4DTest, turnsSpaceAndKnowsTheIdentity)
{
    const M4D aboutY = M4D::rotation(1, M_PI / 2);
    EXPECT_EQ(aboutY * V3D(0, 0, 1), V3D(1, 0, 0));
    EXPECT_EQ(V3D(0, 0, 1) * aboutY, V3D(-1, 0, 0));
    // A third of a turn about the diagonal carries the x axis to the y axis; the axis need not
    // have length 1.
    EXPECT_EQ(M4D::rotation(V3D(1, 1, 1), 2 * M_PI / 3) * V3D(1, 0, 0), V3D(0, 1, 0));

    // The right factor acts first: (4, 5, 6) turns to (6, 5, -4) and then moves to (7, 7, -1).
    M4D m = M4D::translation(1, 2, 3) * aboutY;
    const P3D moved = m * P3D(4, 5, 6);
    m.invert();
    EXPECT_EQ(m * moved, P3D(4, 5, 6));

    EXPECT_TRUE(M4D::translation(0, 0, 0).isIdentity());
    EXPECT_TRUE(M4D::rotation(0, 0).isIdentity());
    // Axes are numbered 0 to 2; another number gives the identity.
    EXPECT_TRUE(M4D::rotation(3, 1).isIdentity());
    EXPECT_FALSE(M4D::translation(0, 0, 1e-9).isIdentity());
}

TEST(M4DTest, writesItsElementsInRows)
{
    std::ostringstream out;
    out << M3D::translation(2.5, -1);
    EXPECT_EQ(out.str(), "1 0 2.5 0 1 -1 0 0 1");
}
