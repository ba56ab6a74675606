/*
 * Runs the picture resampling functions on tiny byte buffers whose results can be worked out by
 * hand. Each call takes the source's channel count, size and pixels before the target's, and the
 * caller supplies a target buffer that is already large enough. The tests pin down rounding, edge
 * handling and what stays in the target when a call is refused.
 */
#include "resources/pictures/Resample.h"

#include <gtest/gtest.h>

namespace {

using Bytes = std::vector<unsigned char>;

TEST(ResampleTest, changesChannels)
{
    struct Case
    {
        Bytes from, to;
    };
    // Grey is copied into each colour channel, a missing alpha becomes 255, and alpha is dropped
    // if the target has none. Colour turns into grey with weights 1:2:1: (250 + 2 * 251 + 253) / 4
    // = 251.25, cut to 251.
    const Case cases[] = {
        {{7}, {7, 255}},
        {{7}, {7, 7, 7}},
        {{7}, {7, 7, 7, 255}},
        {{7, 99}, {7}},
        {{7, 99}, {7, 7, 7}},
        {{7, 99}, {7, 7, 7, 99}},
        {{10, 20, 30}, {20}},
        {{10, 20, 30}, {20, 255}},
        {{10, 20, 30}, {10, 20, 30, 255}},
        {{10, 20, 30, 40}, {20}},
        {{10, 20, 30, 40}, {20, 40}},
        {{10, 20, 30, 40}, {10, 20, 30}},
        {{250, 251, 253}, {251}}, // 251.25
        {{1, 2, 3, 4}, {1, 2, 3, 4}},
    };
    for (const Case &c : cases) {
        const int from = int(c.from.size()), to = int(c.to.size());
        SCOPED_TRACE(testing::Message() << from << " -> " << to);
        Bytes pixel(c.to.size());
        convertRow(from, to)(1, c.from.data(), pixel.data());
        EXPECT_EQ(pixel, c.to);
        // The variant for accumulated rows reads doubles instead of bytes. Fed with the same
        // values, it must give the same pixel as convertRow.
        const std::vector<double> sums(c.from.begin(), c.from.end());
        convertAccumulatedRow(from, to)(1, sums.data(), pixel.data());
        EXPECT_EQ(pixel, c.to);
    }
}

TEST(ResampleTest, takesTheMeanOfTheCoveredArea)
{
    struct Case
    {
        const char *name;
        int width, height;
        Bytes source;
        int newWidth, newHeight;
        Bytes expected;
    };
    // For "3 to 2" each new pixel covers one and a half old ones: (10 + 0.5 * 20) / 1.5 = 13.33
    // gives 13, and (0.5 * 20 + 30) / 1.5 = 26.67 gives 26. As fractions are cut, weights that add
    // up to slightly too little would turn the even 100 of the last case into 99.
    const Case cases[] = {
        {"3 to 2", 3, 1, {10, 20, 30}, 2, 1, {13, 26}},
        {"2 to 3", 2, 1, {10, 30}, 3, 1, {10, 20, 30}},
        {"2 to 3 down", 1, 2, {10, 30}, 1, 3, {10, 20, 30}},
        {"wider and lower", 2, 2, {10, 30, 20, 40}, 3, 1, {15, 25, 35}},
        {"a fraction is cut off",
         4,
         4,
         {1, 2, 0, 0, 4, 4, 0, 0, 8, 8, 9, 9, 8, 8, 9, 9},
         2,
         2,
         {2, 0, 8, 9}}, // 2.75
        {"an even area keeps its colour", 7, 3, Bytes(21, 100), 3, 2, Bytes(6, 100)},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        Bytes pixels(c.expected.size());
        EXPECT_TRUE(resampleArea(1, c.width, c.height, c.source.data(), 1, c.newWidth, c.newHeight,
                                 pixels.data()));
        EXPECT_EQ(pixels, c.expected);
    }
}

TEST(ResampleTest, takesTheNearestPixel)
{
    const Bytes source = {10, 20, 30, 40};
    Bytes pixels(4);
    // Halving the width takes columns 1 and 3, not 0 and 2. The second target channel is alpha,
    // filled with 255.
    EXPECT_TRUE(selectResampler(1)(1, 4, 1, source.data(), 2, 2, 1, pixels.data()));
    EXPECT_EQ(pixels, (Bytes{20, 255, 40, 255}));
}

TEST(ResampleTest, blendsFourPixels)
{
    const Bytes source = {0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 100, 110, 120, 130, 140, 150};
    Bytes same(16);
    EXPECT_TRUE(resampleBilinear(1, 4, 4, source.data(), 4, 4, same.data()));
    EXPECT_EQ(same, source);

    Bytes larger(64);
    EXPECT_TRUE(resampleBilinear(1, 4, 4, source.data(), 8, 8, larger.data()));
    // Index 9 is column 1 of row 1, which falls at 0.5, 0.5 in the source, so it is the plain mean
    // of four pixels. The last pixel falls beyond the final source column and row and keeps their
    // value.
    EXPECT_EQ(larger[9], 25); // between 0, 10, 40 and 50
    EXPECT_EQ(larger[63], 150);
}

TEST(ResampleTest, aHalvedPictureKeepsItsBorder)
{
    const Bytes source = {1, 1,  1,  1,  1,  1, // the ring
                          1, 10, 20, 30, 50, 1, // one row inside
                          1, 1,  1,  1,  1,  1};
    Bytes half(12);
    halvePixels(1, 6, 3, source.data(), half.data(), 1);
    // Only the inside is averaged: 10 and 20 give 15, 30 and 50 give 40. The new ring repeats the
    // nearest inside pixel, so the old ring of ones leaves no trace.
    EXPECT_EQ(half, (Bytes{15, 15, 40, 40, 15, 15, 40, 40, 15, 15, 40, 40}));
}

TEST(ResampleTest, refusesWhatItCannotConvert)
{
    const Bytes source(16, 1);
    Bytes pixels(16, 9);
    EXPECT_FALSE(resampleArea(5, 1, 1, source.data(), 3, 1, 1, pixels.data()));
    EXPECT_FALSE(resampleArea(3, 1, 1, source.data(), 0, 2, 2, pixels.data()));
    EXPECT_FALSE(resampleNearest(1, 0, 1, source.data(), 1, 2, 2, pixels.data()));
    // A refused call must not touch the target, so the nines are still there.
    EXPECT_EQ(pixels, Bytes(16, 9));
}

TEST(ResampleTest, cutsAPictureThatDoesNotFitTheCanvas)
{
    const Bytes source = {1, 2, 3, 4};
    Bytes canvas(9, 9);
    EXPECT_TRUE(placeInCanvas(1, 2, 2, source.data(), 3, 3, canvas.data(), 1, 0));
    EXPECT_EQ(canvas, (Bytes{0, 1, 2, 0, 3, 4, 0, 0, 0}));
    // With offset 2, -1 the first source row lies above the canvas and the 4 lies right of it, so
    // only the 3 remains. The rest is cleared to 0, including what the previous call had drawn.
    EXPECT_TRUE(placeInCanvas(1, 2, 2, source.data(), 3, 3, canvas.data(), 2, -1));
    EXPECT_EQ(canvas, (Bytes{0, 0, 3, 0, 0, 0, 0, 0, 0}));
}

} // namespace
