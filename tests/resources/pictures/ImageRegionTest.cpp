/*
 * Asks for one small RGB picture in several formats, sizes and borders and compares the filled
 * bytes with expected ones. An empty expectation stands for a refused request, which must return
 * false and leave no pixels.
 */
#include "resources/pictures/ImageRegion.h"
#include "resources/pictures/RawPicture.h"

#include <gtest/gtest.h>

namespace {

TEST(ImageRegionTest, fillsTheRequestedSizeAndFormat)
{
    const auto picture = RawPicture::create(2, 1, 3);
    picture->pixels = {10, 20, 30, 40, 50, 60};

    struct Case
    {
        const char *name;
        PixelFormat format;
        int border, width, height, alpha;
        std::vector<unsigned char> expected;
    };
    // Scaling two pixels to one takes the mean, (10 + 40) / 2 = 25. In the ring, 4 by 3 less a
    // border of 1 on each side leaves 2 by 1 for the picture. A width of 2 leaves 0 and is
    // refused.
    const Case cases[] = {
        {"as it is", PixelFormat::rgb, 0, 2, 1, 255, {10, 20, 30, 40, 50, 60}},
        {"grey", PixelFormat::luminance, 0, 2, 1, 255, {20, 50}},
        {"alpha of the caller", PixelFormat::rgba, 0, 1, 1, 99, {25, 35, 45, 99}},
        {"in a ring",
         PixelFormat::luminance,
         1,
         4,
         3,
         255,
         {255, 255, 255, 255, 255, 20, 50, 255, 255, 255, 255, 255}},
        {"no room in the ring", PixelFormat::luminance, 1, 2, 3, 255, {}},
        {"no format", PixelFormat::automatic, 0, 2, 1, 255, {}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        ImageRegionRequest request;
        request.format = c.format;
        request.borderX = request.borderY = c.border;
        request.width = c.width;
        request.height = c.height;
        request.alpha = c.alpha;
        std::vector<unsigned char> pixels;
        EXPECT_EQ(fillRegion(request, *picture, pixels), !c.expected.empty());
        EXPECT_EQ(pixels, c.expected);
        // The same request with a temporary picture must agree. pixels still holds the first
        // result, so it has to be replaced, not extended.
        EXPECT_EQ(fillRegion(request, RawPicture(*picture), pixels), !c.expected.empty());
        EXPECT_EQ(pixels, c.expected);
    }
}

} // namespace
