/*
 * Encodes small pictures in memory, decodes them again and compares sizes, rows and single
 * samples, mostly with a picture whose upper half is red and lower half blue, so that a flipped
 * row order shows. Some files are altered between the two steps, to see that a decoder returns
 * nullptr instead of a picture. The remaining tests check the arithmetic of halving, scaling and
 * naming tiles against numbers worked out by hand. Output is captured where a refusal is expected
 * to print something.
 */
#include "resources/pictures/PictureCodec.h"

#include "base/shapes/BoundingBox3D.h"
#include "resources/pictures/JpegCodec.h"
#include "resources/pictures/Keystream.h"
#include "resources/pictures/PngCodec.h"
#include "tests/resources/PictureFiles.h"
#include "tests/support/PngRemarks.h"

#include <gtest/gtest.h>

#include <sstream>

#include <sys/resource.h>
#include <zlib.h>

namespace {

// The given pixels replace the allocated buffer, so there must be width * height of them.
RawPicture grey(int width, int height, const Bytes &pixels)
{
    RawPicture picture = *RawPicture::create(width, height, 1);
    picture.pixels = pixels;
    return picture;
}

} // namespace

TEST(PictureCodecTest, aScrambledPictureComesBackInTheSameRowOrder)
{
    const RawPicture picture = redOverBlue(4);
    Bytes bytes = encodeJpegScrambled(picture, 90, "geheim");
    testing::internal::CaptureStderr();
    EXPECT_EQ(decodeJpegMemory(bytes.data(), bytes.size(), true), nullptr);
    testing::internal::GetCapturedStderr();

    // The keystream is applied by XOR, so a second pass with the same key, from the first byte on,
    // restores the JPEG in place.
    keystreamXor(bytes.data(), bytes.size(), "geheim");
    const auto back = decodeJpegMemory(bytes.data(), bytes.size(), true);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->channels, 3);
    EXPECT_TRUE(isRed(*back, 0));
    EXPECT_FALSE(isRed(*back, 31));
}

TEST(PictureCodecTest, incompressiblePicturesFitTheirOutput)
{
    RawPicture noise = *RawPicture::create(256, 256, 1);
    // A fixed start value gives the same noise on each run, and the unsigned product wraps by
    // definition.
    uint32_t state = 1;
    for (uint8_t &pixel : noise.pixels)
        pixel = uint8_t((state = state * 214013 + 2531011) >> 16);
    const Bytes bytes = encodeJpeg(noise, 100);
    // The JPEG exceeds 65536 + 5000 bytes, so an output buffer sized by the pixel count would be
    // too small.
    EXPECT_GT(bytes.size(), noise.pixels.size() + 5000);
    const auto back = decodeJpegMemory(bytes.data(), bytes.size(), true);
    ASSERT_TRUE(back);
    EXPECT_NEAR(back->pixels[1000], noise.pixels[1000], 4);
}

TEST(PictureCodecTest, aHugePictureFromATinyFileIsRefused)
{
    Bytes png = encodePng(redOverBlue());
    Bytes jpeg = encodeJpeg(redOverBlue(), 90);
    const Bytes size = {0x00, 0x00, 0xFF, 0xFF};
    // In a PNG the width is at byte 16 and the height at byte 20, big-endian, so both become
    // 65535.
    std::copy(size.begin(), size.end(), png.begin() + 16);
    std::copy(size.begin(), size.end(), png.begin() + 20);
    // The checksum covers the 4 type bytes and 13 data bytes of the header chunk. Without a
    // matching one the file would be refused as damaged, before its size matters.
    const uint32_t checksum = uint32_t(crc32(0, png.data() + 12, 17));
    for (size_t i = 0; i < 4; ++i)
        png[29 + i] = uint8_t(checksum >> (24 - 8 * i));
    const Bytes frame = {0xFF, 0xC0};
    auto at = std::search(jpeg.begin(), jpeg.end(), frame.begin(), frame.end());
    // Marker, length and precision take 5 bytes, then come height and width. Both become 0xF0F0 =
    // 61680, still under libjpeg's own limit of 65500.
    std::fill(at + 5, at + 9, uint8_t(0xF0));
    testing::internal::CaptureStderr();
    EXPECT_EQ(decodePngMemory(png.data(), png.size()), nullptr);
    EXPECT_EQ(decodeJpegMemory(jpeg.data(), jpeg.size(), true), nullptr);
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(RawPicture::create(70000, 70000, 1), nullptr);
    // The product of two negative sides is positive, so the sides themselves have to be checked.
    EXPECT_EQ(RawPicture::create(-5, -5, 3), nullptr);
}

TEST(PictureCodecTest, decodersScaleDownToWhatIsNeeded)
{
    const Bytes png = encodePng(redOverBlue()), jpeg = encodeJpeg(redOverBlue(), 95);
    const struct
    {
        NeededSize needed;
        int pngWidth, jpegWidth;
    } cases[] = {
        {{16, 32}, 16, 16}, {{9, 9}, 16, 16}, {{5, 5}, 5, 8}, {{4, 8}, 4, 4}, {{1, 1}, 1, 2}};
    for (const auto &c : cases) {
        SCOPED_TRACE(c.needed.width);
        for (const bool topRowFirst : {true, false}) {
            PngReadOptions options;
            options.topRowFirst = topRowFirst;
            options.needed = c.needed;
            const auto fromPng = decodePng(png.data(), png.size(), options);
            const auto fromJpeg =
                decodeJpeg(jpeg.data(), jpeg.size(), topRowFirst, JpegColours::Rgb, c.needed);
            ASSERT_TRUE(fromPng && fromJpeg);
            EXPECT_EQ(fromPng->width, c.pngWidth);
            EXPECT_EQ(fromJpeg->width, c.jpegWidth);
            for (const RawPicture *picture : {fromPng.get(), fromJpeg.get()}) {
                EXPECT_EQ(isRed(*picture, 0), topRowFirst);
                EXPECT_EQ(isRed(*picture, picture->height - 1), !topRowFirst);
            }
        }
    }
    PngReadOptions small;
    small.needed = {1, 1};
    testing::internal::CaptureStderr();
    // The closing chunk takes 12 bytes, so the cut also removes 8 bytes of the chunk before it.
    EXPECT_EQ(decodePng(png.data(), png.size() - 20, small), nullptr) << "its end is missing";
    testing::internal::GetCapturedStderr();
}

TEST(PictureCodecTest, aSmallerPictureTakesNoColourFromWhatIsTransparent)
{
    RawPicture picture = *RawPicture::create(2, 2, 4);
    picture.pixels = {200, 100, 50, 255, 0, 0, 0, 0, 200, 100, 50, 255, 0, 0, 0, 0};
    const Bytes png = encodePng(picture);
    PngReadOptions small;
    small.needed = {1, 1};
    // Colours are weighted by alpha, so the clear black pixels do not darken 200 to 100. Alpha
    // itself is the plain mean, 510 / 4 = 127.
    EXPECT_EQ(decodePng(png.data(), png.size(), small)->pixels, Bytes({200, 100, 50, 127}));
}

TEST(PictureCodecTest, remarksInAPngFileTakeNoMemory)
{
    const auto peak = [] {
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss / 1024;
    };
    const Bytes plain = encodePng(redOverBlue());
    const QByteArray png = withRemarks(
        QByteArray(reinterpret_cast<const char *>(plain.data()), int(plain.size())), 200);
    // The peak never falls, so it is read after the file has been built. Only what decoding adds
    // is then measured.
    const auto before = peak();
    EXPECT_TRUE(decodePngMemory(reinterpret_cast<const uint8_t *>(png.data()), size_t(png.size())));
    EXPECT_LT(peak() - before, 50) << "megabytes";
}

TEST(PictureCodecTest, halvingTakesTheMeanRoundedDown)
{
    // 11 / 4 = 2.
    EXPECT_EQ(halveImage(grey(2, 2, {1, 2, 3, 5}))->pixels, Bytes({2}));
    const auto odd =
        halveImage(grey(5, 3, {0, 0, 10, 20, 99, 0, 0, 30, 40, 99, 99, 99, 99, 99, 99}));
    EXPECT_EQ(odd->width, 2);
    EXPECT_EQ(odd->pixels, Bytes({0, 25}));
    EXPECT_EQ(halveImage(grey(1, 4, {1, 3, 5, 7}))->pixels, Bytes({2, 6}));
    EXPECT_EQ(halveImage(grey(4, 1, {1, 3, 5, 7}))->pixels, Bytes({2, 6}));

    std::unique_ptr<RawPicture> level = RawPicture::create(1024, 256, 3);
    std::string sizes;
    while (level->width > 1 || level->height > 1) {
        // A side that has reached 1 stays there while the other goes on, so the loop ends.
        level = halveImage(*level);
        sizes += std::to_string(level->width) + "x" + std::to_string(level->height) + " ";
    }
    EXPECT_EQ(sizes, "512x128 256x64 128x32 64x16 32x8 16x4 8x2 4x1 2x1 1x1 ");
}

TEST(PictureCodecTest, scalingBlendsAllButTheLastRow)
{
    const RawPicture picture = grey(4, 3, {0, 100, 0, 100, 50, 50, 50, 50, 0, 100, 0, 100});
    EXPECT_EQ(scalePicture(4, 3, picture)->pixels, picture.pixels);
    const auto doubled = scalePicture(8, 6, picture);
    EXPECT_EQ(doubled->row(0)[1], 50);
    // Row 4 falls on the last source row, where the left neighbour is taken as it is. Blending as
    // in row 0 would give 50.
    EXPECT_EQ(doubled->row(4)[1], 0);
    EXPECT_EQ(doubled->row(5)[3], 100);
    testing::internal::CaptureStdout();
    EXPECT_EQ(scalePicture(1 << 20, 1 << 20, picture), nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Not enough mem for pic-scaling !!\n");
}

TEST(PictureCodecTest, tileNamesAndBoxLines)
{
    EXPECT_EQ(makeTileName(0, 0, 0), "aaaaa");
    // Base 26 with a as 0: 27 = 1 * 26 + 1 gives "bb", 3 gives "ad" and 2 gives "c".
    EXPECT_EQ(makeTileName(27, 3, 2), "bbadc");
    EXPECT_EQ(makeTileName(675, 675, 25), "zzzzz");

    std::ostringstream out;
    writeBoxCorners(out, nullptr);
    const BoundingBox3D box(P3D(4, 5, 6), P3D(1, 2, 3.5));
    writeBoxCorners(out, &box);
    // A null box prints two zero corners, and a real one its lower corner first, whichever way
    // round it was built.
    EXPECT_EQ(out.str(), "(0,0,0)\n(0,0,0)\n(1,2,3.5)\n(4,5,6)\n");
}
