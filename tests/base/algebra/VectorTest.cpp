/*
 * Checks the 2D, 3D and homogeneous vector and point types on their edge cases: lengths near zero,
 * comparison tolerance, division by a zero weight, ties and failed parsing. Cases that report an
 * error run inside reported(), which hands back the printed text for comparison.
 */
#include "base/algebra/Vector.h"
#include "base/algebra/Trans.h"
#include "tests/base/Reported.h"

#include <gtest/gtest.h>

#include <sstream>

TEST(VectorTest, normalisesAllButNullVectors)
{
    V2D small(1e-10, 0);
    small.normalize();
    EXPECT_EQ(small.x, 1);

    V3D null(1e-7, 0, 0);
    // A refused normalize() returns the length it found and leaves the vector as it was, while
    // getNormalized() gives a zero x.
    const std::string text = reported([&] { EXPECT_EQ(null.normalize(), 1e-7); });
    EXPECT_EQ(text, "\nError in V3D::normalize(): Can't normalize; length <= epsilon.\n");
    EXPECT_EQ(null.x, 1e-7);
    EXPECT_NE(reported([&] { EXPECT_EQ(null.getNormalized().x, 0); }), "");
    EXPECT_NE(reported([] { EXPECT_EQ(V2D().getNormalized().x, 0); }), "");
}

TEST(VectorTest, theToleranceIsPartOfAVectorButNotOfAPoint)
{
    EXPECT_TRUE(V3D() == V3D(1e-6, 0, 0));
    EXPECT_FALSE(P3D() == P3D(1e-6, 0, 0));
    EXPECT_TRUE(P2D() == P2D(5e-7, 0));
}

TEST(VectorTest, projectsHomogeneousPoints)
{
    // The last coordinate is the divisor: (2, 4, 2) becomes (1, 2).
    EXPECT_EQ(P2D(P3D(2, 4, 2)), P2D(1, 2));
    EXPECT_EQ(P3D(P4D()), P3D(0, 0, 0));
    EXPECT_EQ(reported([] { EXPECT_EQ(P2D(P3D(1, 1, 0)), P2D(0, 0)); }),
              "\nError in P3D::op P2D(): Can't normalize\n");
}

TEST(VectorTest, anglesRunCounterClockwise)
{
    // The steps cross all four quadrants, so angle() has to count from 0 up to 2π and not jump to
    // negative values after 180 degrees.
    for (int degrees = 0; degrees < 360; degrees += 15) {
        const double angle = degrees * M_PI / 180;
        EXPECT_NEAR(V2D(3 * std::cos(angle), 3 * std::sin(angle)).angle(), angle, 1e-7) << degrees;
    }
}

TEST(VectorTest, refractsAndReflects)
{
    const V3D normal(0, 0, 1), direction = V3D(1, 0, 1).getNormalized();
    V3D refracted(7, 7, 7);
    EXPECT_EQ(direction.refract(normal, 1, refracted), 0);
    EXPECT_EQ(refracted, -direction);
    // At 45 degrees the sine is 0.707; times 1.5 it is 1.06, above 1, so no refracted ray exists.
    EXPECT_EQ(direction.refract(normal, 1.5f, refracted), 1);
    EXPECT_EQ(refracted, -direction); // total reflection writes nothing
    EXPECT_EQ(direction.reflect(normal), V3D(direction.x, 0, -direction.z));
}

TEST(VectorTest, findsExtremesAndPerpendiculars)
{
    EXPECT_EQ(V3D(1, -3, 3).maxMagnitudeIndex(), 2); // a tie goes to the later one
    EXPECT_EQ(V3D(1, -3, 2).maxMagnitudeIndex(), 1);
    EXPECT_EQ(V3D(1, 1, 3).minMagnitudeIndex(), 1);
    for (const V3D &v : {V3D(2, 3, 4), V3D(0, 3, 4), V3D(0, 0, 4)}) {
        EXPECT_NEAR(dot(v, v.perpendicular()), 0, 1e-12);
        EXPECT_FALSE(v.perpendicular().isNull());
    }
    // The weight belongs to the first point: 0.25 * 0 + 0.75 * 10 = 7.5.
    EXPECT_EQ(interpolate(P2D(0, 0), 0.25, P2D(10, 0)), P2D(7.5, 0));
}

TEST(VectorTest, pointsGoThroughTextStreams)
{
    P2D p(1, 1);
    std::istringstream in(" ( 2.5 , -3 ) (4;5)");
    EXPECT_TRUE(in >> p);
    EXPECT_EQ(p, P2D(2.5, -3));
    // The semicolon is no separator, so reading fails and p keeps its value.
    EXPECT_FALSE(in >> p);
    EXPECT_EQ(p, P2D(2.5, -3));

    std::ostringstream out;
    out << P3D(1.5, -2, 0);
    EXPECT_EQ(out.str(), "(1.5,-2,0)");
}
