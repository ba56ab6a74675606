/*
 * Writes picture files of many formats into a folder and loads them back through loadPicture(),
 * loadPictureTopDown() and the single readers. The two loaders choose a reader by file name and
 * can differ in row order, so both are checked against a picture that is red above and blue below.
 * Further tests go through the sample layouts of TIFF and PNG, the permuted rows and the keys. Two
 * kinds of state are shared by the whole process, the blob loader and the shuffle table, and a
 * test has to set them before it loads.
 */
#include "resources/pictures/PictureLoader.h"

#include "resources/pictures/ShuffleTable.h"
#include "tests/platform/Jp2File.h"
#include "tests/resources/PictureFiles.h"

#include <gtest/gtest.h>

namespace {

const std::string key = "Schluessel";

// googletest builds a new fixture for each test, so each has its own folder object.
struct PictureLoaderTest : testing::Test
{
    PictureFolder folder;
};

// Ignores the name, so "a.blob" below needs no file on disk.
std::unique_ptr<RawPicture> redOverBlueFromContainer(const std::string &)
{
    return std::make_unique<RawPicture>(redOverBlue());
}

} // namespace

TEST_F(PictureLoaderTest, everyEntryPointDeliversItsRowOrder)
{
    const RawPicture picture = redOverBlue();
    writeTiff(folder.path("a.tif"), picture);
    folder.write("a.png", encodePng(picture));
    folder.write("a.pne", encodePng(picture));
    folder.write("a.epf", encodeJpegScrambled(picture, 95, key));
    folder.write("a.jpg", encodeJpeg(picture, 95));
    folder.write("a.bmp", makeBmp(picture));
    const auto sample = [&](int x, int y, int k) { return picture.row(y)[3 * x + k]; };
    ASSERT_TRUE(writeJp2(folder.path("a.jp2"), picture.width, picture.height, 3, sample));
    // The content is the same as in a.jp2, yet both loaders refuse it, so the name decides.
    ASSERT_TRUE(writeJp2(folder.path("a.jpc"), picture.width, picture.height, 3, sample));
    setBlobPictureLoader(redOverBlueFromContainer);

    enum Order { None, RedFirst, BlueFirst };
    struct Case
    {
        const char *name;
        Order tiles, single;
    };
    // For TIFF and PNG the tile loader delivers the bottom row first and the other loader the top
    // row. A scrambled JPEG comes bottom first from both, and JPEG, BMP and JP2 come top first
    // from both. Only the tile loader knows blobs.
    const Case cases[] = {
        {"a.tif", BlueFirst, RedFirst}, {"a.png", BlueFirst, RedFirst},
        {"a.pne", BlueFirst, RedFirst}, {"a.epf", BlueFirst, BlueFirst},
        {"a.jpg", RedFirst, RedFirst},  {"a.bmp", RedFirst, RedFirst},
        {"a.jp2", RedFirst, RedFirst},  {"a.jpc", None, None},
        {"a.blob", RedFirst, None},     {"missing.png", None, None},
        {"missing.bmp", None, None},    {"missing.tif", None, None},
        {"missing.epf", None, None},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        const bool isScrambled = isEpfName(c.name);
        const auto check = [](const std::unique_ptr<RawPicture> &result, Order order) {
            // A failed ASSERT leaves only the lambda, so the other loader and the remaining cases
            // still run.
            ASSERT_EQ(bool(result), order != None);
            if (!result)
                return;
            EXPECT_EQ(result->channels, 3);
            // Both ends are checked, because a picture that is all blue would pass a test of one
            // end for one of the orders.
            EXPECT_EQ(isRed(*result, 0), order == RedFirst);
            EXPECT_EQ(isRed(*result, result->height - 1), order == BlueFirst);
        };
        // The key is passed for scrambled names only, since with a key the loaders would also
        // change the pixels of other formats.
        check(loadPicture(folder.path(c.name), isScrambled ? key : ""), c.tiles);
        check(loadPictureTopDown(folder.path(c.name), isScrambled ? key : ""), c.single);
    }
    // The loader is global and would stay set for later tests. Without it a blob name gives no
    // picture.
    setBlobPictureLoader(nullptr);
    EXPECT_EQ(loadPicture("a.blob"), nullptr);
}

TEST_F(PictureLoaderTest, namesAreTakenInTheListedSpellingsOnly)
{
    EXPECT_TRUE(isTiffName("a.tif") && isTiffName("a.Tiff") && isTiffName("a.TIFF"));
    // Names are compared with a list of spellings, not without regard to case, and a bare
    // extension is no picture name.
    EXPECT_FALSE(isTiffName("a.tIf") || isTiffName(".tif") || isTiffName(".tiff"));
    EXPECT_TRUE(isBlobName("a.blOb"));
    EXPECT_FALSE(isBlobName("a.Blob"));
}

TEST_F(PictureLoaderTest, tiffPicturesOfEveryLayout)
{
    struct Case
    {
        const char *layout;
        TiffLayout tiff;
        int channels, hasAlpha;
    };
    // Four samples count as having alpha even if the file does not declare the fourth as extra.
    // With two extra samples the fifth is dropped, and the four that remain are reported without
    // alpha.
    const Case cases[] = {
        {"plain RGB", {3, 0}, 3, 0},
        {"four samples, none declared as extra", {4, 0}, 4, 1},
        {"one extra sample", {4, 1}, 4, 1},
        {"two extra samples", {5, 2}, 4, 0},
        {"four samples of 16 bits", {4, 1, 16}, 4, 1},
        {"four samples in tiles", {4, 1, 8, true}, 4, 1},
        {"four samples in planes", {4, 1, 8, false, true}, 4, 1},
        {"four colours", {4, 0, 8, false, false, PHOTOMETRIC_SEPARATED}, 4, 1},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.layout);
        writeTiff(folder.path("a.tif"), 5, 3, c.tiff);
        const auto picture = readTiffPicture(folder.path("a.tif"), true);
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->channels, c.channels);
        EXPECT_EQ(picture->hasAlpha, c.hasAlpha);
        // One sample from the first row and one from the last show that tiles, planes and 16 bits
        // end up in the same interleaved 8-bit order.
        EXPECT_EQ(picture->row(0)[0], 10);
        EXPECT_EQ(picture->row(2)[1], 31);
    }
}

TEST_F(PictureLoaderTest, fourColoursInOtherLayoutsStayInsideThePicture)
{
    for (const TiffLayout &layout : {TiffLayout{4, 0, 16, false, false, PHOTOMETRIC_SEPARATED},
                                     TiffLayout{4, 0, 8, true, false, PHOTOMETRIC_SEPARATED},
                                     TiffLayout{4, 0, 8, false, true, PHOTOMETRIC_SEPARATED}}) {
        writeTiff(folder.path("a.tif"), 5, 3, layout);
        const auto picture = readTiffPicture(folder.path("a.tif"), true);
        // These layouts may be refused. If a picture comes, it must have exactly 60 bytes, and its
        // colours are not checked.
        EXPECT_TRUE(!picture || picture->pixels.size() == 5 * 3 * 4);
    }
}

TEST_F(PictureLoaderTest, pngPicturesOfEveryColourTypeAreEightBitsASample)
{
    struct Case
    {
        const char *kind;
        int type, depth;
        Bytes row; ///< two pixels
        bool transparent;
        int channels;
        Bytes first; ///< what the first pixel becomes
    };
    // Samples under 8 bits are packed from the high bit down: 0x40 holds the palette indices 0 and
    // 1, and 0x30 starts with the grey value 3, which becomes 3 * 17 = 51. Samples of 16 bits come
    // as byte pairs and shrink to one byte. Grey is widened to three channels, but grey with alpha
    // keeps its two. A transparent colour adds an alpha channel.
    const Case cases[] = {
        {"palette", PNG_COLOR_TYPE_PALETTE, 8, {0, 1}, false, 3, {10, 20, 30}},
        {"palette with transparency", PNG_COLOR_TYPE_PALETTE, 8, {0, 1}, true, 4, {10, 20, 30, 0}},
        {"palette of one bit", PNG_COLOR_TYPE_PALETTE, 1, {0x40}, false, 3, {10, 20, 30}},
        {"grey", PNG_COLOR_TYPE_GRAY, 8, {7, 8}, false, 3, {7, 7, 7}},
        {"grey of one bit", PNG_COLOR_TYPE_GRAY, 1, {0x80}, false, 3, {255, 255, 255}},
        {"grey of four bits", PNG_COLOR_TYPE_GRAY, 4, {0x30}, false, 3, {51, 51, 51}},
        {"grey with alpha", PNG_COLOR_TYPE_GRAY_ALPHA, 8, {7, 9, 8, 9}, false, 2, {7, 9}},
        {"RGBA", PNG_COLOR_TYPE_RGB_ALPHA, 8, {1, 2, 3, 4, 5, 6, 7, 8}, false, 4, {1, 2, 3, 4}},
        {"grey, black is none", PNG_COLOR_TYPE_GRAY, 8, {0, 8}, true, 4, {0, 0, 0, 0}},
        {"RGB, black is none", PNG_COLOR_TYPE_RGB, 8, {0, 0, 0, 1, 2, 3}, true, 4, {0, 0, 0, 0}},
        {"RGB of 16 bits",
         PNG_COLOR_TYPE_RGB,
         16,
         {255, 255, 0, 0, 128, 128, 0, 0, 0, 0, 0, 0},
         false,
         3,
         {255, 0, 128}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.kind);
        const Bytes png = makePng(2, 1, c.type, c.depth, c.row, c.transparent);
        const auto picture = readPngPicture(folder.write("a.png", png), false, true);
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->channels, c.channels);
        EXPECT_EQ(Bytes(picture->row(0), picture->row(0) + c.channels), c.first);

        // The memory decoder delivers three channels for each of these types, so alpha is gone
        // here.
        const auto rgb = decodePngMemory(png.data(), png.size());
        ASSERT_TRUE(rgb);
        ASSERT_EQ(rgb->channels, 3);
        // Grey with alpha has only two expected values, and the second is alpha. Blue must then
        // equal the grey value, the first one.
        const uint8_t last = c.first.size() < 3 ? c.first[0] : c.first[2];
        EXPECT_EQ(rgb->row(0)[0], c.first[0]);
        EXPECT_EQ(rgb->row(0)[2], last);
    }
}

TEST_F(PictureLoaderTest, interlacedPngPicturesAreWhole)
{
    Bytes rows;
    // 9 * 9 * 3 = 243 stays below 256, so no two bytes are equal and any misplaced one is noticed.
    // A side of 9 also reaches one pixel beyond the 8 by 8 pattern of PNG interlacing.
    for (int i = 0; i < 9 * 9 * 3; ++i)
        rows.push_back(uint8_t(i));
    const Bytes png = makePng(9, 9, PNG_COLOR_TYPE_RGB, 8, rows, false, true);
    const auto picture = readPngPicture(folder.write("a.png", png), false, true);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->pixels, rows);
}

TEST_F(PictureLoaderTest, permutedRowsComeBackInPictureOrder)
{
    const int height = 1500; // more than one block of the table
    auto stored = RawPicture::create(1, height, 3);
    // The table is static, so it has to be built before the lookups here and before the permuted
    // file is read.
    ShuffleTable::build(4711, 1024);
    std::vector<bool> isUsed(height);
    bool isPermuted = false;
    for (int i = 0; i < height; ++i) {
        // Tells which picture row is stored at place i. Each row must turn up exactly once, or
        // rows would be lost on reading.
        const int row = ShuffleTable::lookup(height, i);
        ASSERT_TRUE(row >= 0 && row < height && !isUsed[size_t(row)]);
        isUsed[size_t(row)] = true;
        isPermuted |= row != i;
        // Each stored row carries its own picture row in two bytes, low byte first: 1499 is stored
        // as 219 and 5, as 219 + 5 * 256 = 1499.
        stored->row(i)[0] = uint8_t(row);
        stored->row(i)[1] = uint8_t(row >> 8);
    }
    // A table that leaves each row in place would pass the checks above as well.
    EXPECT_TRUE(isPermuted);

    const std::string file = folder.write("a.pne", encodePng(*stored));
    // The second argument asks for the rows to be put back, so row y must now carry the number y.
    // With false they stay as stored.
    const auto picture = readPngPicture(file, true, true);
    const auto plain = readPngPicture(file, false, true);
    ASSERT_TRUE(picture && plain);
    EXPECT_EQ(plain->pixels, stored->pixels);
    for (int y = 0; y < height; ++y)
        ASSERT_EQ(picture->row(y)[0] + 256 * picture->row(y)[1], y);
}

TEST_F(PictureLoaderTest, aKeyDescramblesOtherPicturesFromTheBottomOrTheTop)
{
    const std::string file = folder.write("a.bmp", makeBmp(redOverBlue()));
    const auto plain = loadPicture(file);
    // A BMP is not scrambled, so here the key is applied to the decoded pixels and makes them
    // unreadable. That allows the direction of the keystream to be tested.
    auto bottomUp = loadPicture(file, key);
    auto topDown = loadPictureTopDown(file, key);
    ASSERT_TRUE(plain && bottomUp && topDown);

    // loadPicture() starts the keystream at the last row. XORing that row alone from the beginning
    // of the stream must therefore give the same bytes.
    Bytes lastRow(plain->row(31), plain->row(31) + plain->rowBytes());
    keystreamXor(lastRow.data(), lastRow.size(), key);
    EXPECT_TRUE(std::equal(lastRow.begin(), lastRow.end(), bottomUp->row(31)));
    keystreamXorPictureBottomUp(*bottomUp, key);
    EXPECT_EQ(bottomUp->pixels, plain->pixels);
    // loadPictureTopDown() starts at the first row instead, so the other function is needed to
    // undo it.
    keystreamXorPicture(*topDown, key);
    EXPECT_EQ(topDown->pixels, plain->pixels);
}

TEST_F(PictureLoaderTest, anEmptyKeyDescramblesNothing)
{
    Bytes bytes = {1, 2, 3};
    keystreamXor(bytes.data(), bytes.size(), "");
    EXPECT_EQ(bytes, Bytes({1, 2, 3}));
    const std::string file = folder.write("a.epf", encodeJpegScrambled(redOverBlue(), 90, key));
    EXPECT_EQ(loadPicture(file), nullptr);
    // Under a wrong key the bytes do not form a JPEG, so the result is nullptr and not a picture
    // of noise.
    EXPECT_EQ(loadPicture(file, "falsch"), nullptr);
}

TEST_F(PictureLoaderTest, scriptsUnderAPictureNameAreNotRun)
{
    const std::string target = folder.path("written.png");
    const std::string script = "push graphic-context\nviewbox 0 0 8 8\nimage over 0,0 0,0 '"
                               + folder.path("a.bmp") + "'\npop graphic-context\n";
    // The image that both scripts refer to exists and is valid, so a refusal cannot come from a
    // missing file.
    folder.write("a.bmp", makeBmp(redOverBlue()));
    const std::string svg = "<svg width='8' height='8'><image href='a.bmp'/></svg>";
    EXPECT_EQ(loadPictureTopDown(folder.write("a.mvg", Bytes(script.begin(), script.end()))),
              nullptr);
    EXPECT_EQ(loadPictureTopDown(folder.write("a.svg", Bytes(svg.begin(), svg.end()))), nullptr);
    // This names a colour instead of a file, and it too must give no picture.
    EXPECT_EQ(loadPictureTopDown("xc:red"), nullptr);
}

TEST_F(PictureLoaderTest, damagedFilesGiveNoPictureAndHarmNothing)
{
    RawPicture noise = *RawPicture::create(64, 64, 3);
    for (size_t i = 0; i < noise.pixels.size(); ++i)
        noise.pixels[i] = uint8_t(i * i / 7);
    Bytes scrambled = encodeJpegScrambled(noise, 90, key);
    writeTiff(folder.path("a.tif"), 64, 64, {});
    const std::pair<const char *, Bytes> files[] = {
        {"d.png", encodePng(noise)},
        {"d.jpg", encodeJpeg(noise, 90)},
        {"d.epf", scrambled},
        {"d.bmp", makeBmp(noise)},
        {"d.tif", *readFileBytes(folder.path("a.tif"))},
    };
    std::string delivered;
    testing::internal::CaptureStderr(); // the libraries report each file
    testing::internal::CaptureStdout();
    for (const auto &[name, whole] : files) {
        const std::string file = folder.path(name);
        for (size_t part = 0; part < 10; ++part) {
            // Part 0 is an empty file and part 9 holds 90 percent, so the whole file is never
            // among them.
            folder.write(name, Bytes(whole.begin(), whole.begin() + whole.size() * part / 10));
            const auto tile = loadPicture(file, isEpfName(name) ? key : "");
            const auto single = loadPictureTopDown(file, isEpfName(name) ? key : "");
            if ((tile || single) && !isTiffName(name)) // a TIFF comes as far as it was read
                delivered += std::string(name) + " cut at " + std::to_string(part) + "0 %, ";
        }
        for (size_t i = 0; i < 60; ++i) {
            Bytes damaged = whole;
            for (size_t k = 0; k < 3; ++k)
                damaged[(i * 7919 + k * 104729) % (k ? whole.size() : 200)] ^= uint8_t(1 + i);
            folder.write(name, damaged);
            // A damaged file may still give a picture, so the results are not looked at. The calls
            // only have to return.
            loadPicture(file, isEpfName(name) ? key : "");
            loadPictureTopDown(file, isEpfName(name) ? key : "");
        }
    }
    // Both captures end before the check, or the report of a failure would be swallowed with the
    // messages of the libraries.
    testing::internal::GetCapturedStdout();
    testing::internal::GetCapturedStderr();
    EXPECT_EQ(delivered, "");
}
