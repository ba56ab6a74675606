/*
 * Applies translations, scalings, rotations and their products to points and directions, and
 * compares the results with hand-computed values or with the same steps taken one by one. The
 * three constants are the building blocks that the tests combine. Where a transformation cannot be
 * built or inverted, the tests also catch the error text through reported() and expect the
 * identity as the substitute.
 */
#include "base/algebra/Trans.h"
#include "tests/base/Reported.h"

#include <gtest/gtest.h>

namespace {

const Trans scaling(Trans_scale, V3D(2, 3, 4));
const Trans shift(Trans_translation, V3D(1, 2, 3));
const Trans quarterTurn(Trans_rotation, V3D(0, 0, 1), M_PI / 2);

} // namespace

TEST(TransTest, movesPointsAndTurnsDirections)
{
    EXPECT_EQ(quarterTurn * V3D(1, 0, 0), V3D(0, 1, 0));
    EXPECT_EQ(scaling * V3D(1, 1, 1), V3D(2, 3, 4));
    EXPECT_EQ(shift * P3D(1, 1, 1), P3D(2, 3, 4));
    EXPECT_EQ(shift * V3D(1, 1, 1), V3D(1, 1, 1));
    P2D p(1, 0);
    // The right factor acts first: the turn takes (1, 0) to (0, 1), then the shift adds (1, 2).
    // The other order would end at (-2, 2).
    transform(shift * quarterTurn, p);
    EXPECT_EQ(p, P2D(1, 3));
}

/// Every pair of kinds: the short ways must agree with one step after the other, both ways.
TEST(TransTest, aProductIsOneStepAfterTheOtherAndKnowsItsInverse)
{
    const Trans rigid = shift * quarterTurn, general = scaling * rigid;
    const Trans all[] = {Trans(), scaling, shift, quarterTurn, rigid, general};
    const P3D p(5, -6, 7);
    const V3D v(5, -6, 7);
    for (const Trans &a : all) {
        for (const Trans &b : all) {
            SCOPED_TRACE(testing::Message() << a.type << " after " << b.type);
            const Trans product = a * b;
            EXPECT_EQ(product * p, a * (b * p));
            EXPECT_EQ(product * v, a * (b * v));
            EXPECT_EQ(invtrans(product, product * p), p);
            EXPECT_EQ(product.getInvers() * (product * p), p);
        }
    }
    EXPECT_EQ(rigid.type, Trans_rigid);
    EXPECT_EQ((shift * rigid).type, Trans_rigid);
    EXPECT_EQ((shift * shift).type, Trans_translation);
    EXPECT_EQ((scaling * quarterTurn).type, Trans_general);
}

TEST(TransTest, aScalingToNothingHasNoInverse)
{
    // A negative factor counts as not invertible, just like a zero one.
    for (const V3D &factors : {V3D(2, 0, 1), V3D(-1, 1, 1)}) {
        const Trans flat(Trans_scale, factors);
        const std::string text = reported([&] {
            EXPECT_EQ(flat.getInvers().type, Trans_identity);
            EXPECT_EQ((flat * scaling).getInvers().type, Trans_identity);
        });
        EXPECT_EQ(text, "\nError in Trans::getInvers(): Transformation not invertable\n"
                        "\nError in Trans::getInvers(): Transformation not invertable\n");
        // Without an inverse the vector comes back unchanged.
        EXPECT_EQ(invtrans(flat, V3D(1, 1, 1)), V3D(1, 1, 1));
    }
}

TEST(TransTest, whatCannotBeBuiltIsTheIdentity)
{
    EXPECT_EQ(Trans(Trans_rotation, V3D(), 1).type, Trans_identity);
    const std::string text = reported([] {
        // A rotation needs an angle and a scaling takes none, so both calls end in the identity
        // and the point stays put.
        EXPECT_EQ(Trans(Trans_rotation, V3D(1, 1, 1)) * P3D(1, 2, 3), P3D(1, 2, 3));
        EXPECT_EQ(Trans(Trans_scale, V3D(1, 1, 1), 2) * P3D(1, 2, 3), P3D(1, 2, 3));
    });
    EXPECT_EQ(text,
              "\nError in Trans::Trans( Trans_type, V3D&): Trans_type not supported\n"
              "\nError in Trans::Trans( Trans_type, V3D&, double): Trans_type not supported\n");
}
