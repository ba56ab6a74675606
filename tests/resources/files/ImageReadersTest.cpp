/*
 * Writes small pictures in several file formats and reads regions of them back through the
 * matching readers. Most tests create a file in a scratch folder, open it with its header already
 * read, and compare single pixels of what executeRegionRead returns. The pictures are chosen so
 * that a pixel's colour shows where it came from, which exposes flipped rows, shifted windows and
 * swapped channels. Borders, scaling, format conversion, tiles in blob files and unreadable files
 * are covered as well.
 */
#include "base/blobObject.h"
#include "mapdata/blobHashTable.h"
#include "resources/files/CImageFileResourceBLOBPNE.h"
#include "resources/files/CImageFileResourceBMP.h"
#include "resources/files/CImageFileResourceECW.h"
#include "resources/files/CImageFileResourceJPG.h"
#include "resources/files/CImageFileResourcePNG.h"
#include "resources/files/CImageFileResourceTIFF.h"
#include "resources/files/EcwContainers.h"
#include "resources/pictures/PictureLoader.h"
#include "resources/pictures/ShuffleTable.h"
#include "tests/platform/Jp2File.h"
#include "tests/resources/PictureFiles.h"

#include <gtest/gtest.h>

namespace {

struct ImageReadersTest : testing::Test
{
    PictureFolder folder;

    // Opening succeeds even for a file that is missing or is no picture, as the last test relies
    // on. A test that needs a usable picture has to look at its size or at a region.
    template <class Reader>
    std::unique_ptr<Reader> open(const std::string &name)
    {
        auto reader = std::make_unique<Reader>();
        FileOpenOptions options;
        options.fileName = folder.path(name);
        options.waitForHeader = true;
        EXPECT_TRUE(reader->open(options));
        return reader;
    }
};

// The width and height include the border on both sides, so 256 pixels with a border of 1 need a
// request for 258.
ImageRegionRequest request(PixelFormat format, int width, int height, int border = 0)
{
    ImageRegionRequest result;
    result.format = format;
    result.width = width;
    result.height = height;
    result.borderX = result.borderY = border;
    return result;
}

// Pixels lie row by row with their channels together, so the offset is (y * width + x) * channels.
// There is no range check: x and y must lie inside the region, border included, and the region
// must be loaded, as pixels is null otherwise.
Bytes pixel(const ImageRegionResult &region, int x, int y)
{
    const int channels = channelsOfFormat(region.format);
    const auto first = region.pixels->begin() + (y * region.width + x) * channels;
    return Bytes(first, first + channels);
}

} // namespace

TEST_F(ImageReadersTest, tiffPicturesLieInsideARing)
{
    RawPicture picture = *RawPicture::create(256, 256, 4);
    for (size_t i = 0; i < picture.pixels.size(); ++i)
        picture.pixels[i] = uint8_t(10 * (i % 4 + 1));
    writeTiff(folder.path("a.tif"), picture);
    const auto image = open<CImageFileResourceTIFF>("a.tif");
    EXPECT_TRUE(image->isRGBA());
    EXPECT_EQ(image->getWidth(), 256);
    // Less the ring of one pixel, 258 leaves the full 256 and 130 leaves 128, half the size. So
    // the ring has to keep its width and its white when the picture inside is scaled.
    for (int size : {258, 130}) {
        const auto region = image->executeRegionRead(request(PixelFormat::rgba, size, size, 1));
        ASSERT_TRUE(region.loaded);
        for (int i = 0; i < size; ++i) {
            ASSERT_EQ(pixel(region, i, 0), Bytes({255, 255, 255, 255}));
            ASSERT_EQ(pixel(region, size - 1, i), Bytes({255, 255, 255, 255}));
        }
        EXPECT_EQ(pixel(region, 1, 1), Bytes({10, 20, 30, 40}));
        EXPECT_EQ(pixel(region, size - 2, size - 2), Bytes({10, 20, 30, 40}));
    }
    // The colour 10, 20, 30 becomes the luminance 20, and the alpha of 40 is carried over
    // unchanged.
    const auto grey = image->executeRegionRead(request(PixelFormat::luminanceAlpha, 256, 256));
    EXPECT_EQ(pixel(grey, 5, 5), Bytes({20, 40}));
}

TEST_F(ImageReadersTest, everyReaderServesEveryFormatWithAndWithoutABorder)
{
    const RawPicture picture = redOverBlue();
    // The table has to be built before lookup is used. Row i of the permuted picture takes the row
    // that lookup names for i, and the PNE reader must undo this, or the red check near the top
    // could meet a blue row.
    ShuffleTable::build(1);
    RawPicture permuted = picture;
    for (int i = 0; i < picture.height; ++i) {
        const uint8_t *row = picture.row(ShuffleTable::lookup(picture.height, i));
        std::copy(row, row + picture.rowBytes(), permuted.row(i));
    }
    writeTiff(folder.path("a.tif"), picture);
    folder.write("a.jpg", encodeJpeg(picture, 95));
    folder.write("a.png", encodePng(picture));
    folder.write("a.pne", encodePng(permuted));
    folder.write("a.bmp", makeBmp(picture));
    folder.write("b.bmp", makeBmp(picture, 32, true));
    ASSERT_TRUE(writeJp2(folder.path("a.jp2"), 16, 32, 3,
                         [&](int x, int y, int k) { return picture.row(y)[3 * x + k]; }));

    const std::pair<const char *, std::unique_ptr<CImageFileResource>> images[] = {
        {"TIFF", open<CImageFileResourceTIFF>("a.tif")},
        {"JPEG", open<CImageFileResourceJPG>("a.jpg")},
        {"PNG", open<CImageFileResourcePNG>("a.png")},
        {"PNE", open<CImageFileResourcePNE>("a.pne")},
        {"BMP", open<CImageFileResourceBMP>("a.bmp")},
        {"top-down BMP", open<CImageFileResourceBMP>("b.bmp")},
        {"JPEG 2000", open<CImageFileResourceECW>("a.jp2")},
    };
    for (const auto &[kind, image] : images) {
        SCOPED_TRACE(kind);
        EXPECT_EQ(image->getWidth(), 16);
        EXPECT_EQ(image->getHeight(), 32);
        for (const PixelFormat format : {PixelFormat::rgba, PixelFormat::rgb,
                                         PixelFormat::luminanceAlpha, PixelFormat::luminance}) {
            // Unscaled, unscaled inside a ring, shrunk, and enlarged inside a ring: 40 by 50 with
            // a border of 1 leaves 38 by 48 for the picture.
            for (const auto &[width, height, border] :
                 {std::tuple(16, 32, 0), {18, 34, 1}, {8, 8, 0}, {40, 50, 1}}) {
                const auto region =
                    image->executeRegionRead(request(format, width, height, border));
                ASSERT_TRUE(region.loaded);
                // The second row inside the border lies in the red half at all four sizes. The
                // margin of 20 in the checks leaves room for JPEG losses and for scaling.
                const Bytes top = pixel(region, width / 2, border + 1);
                const bool isColoured = channelsOfFormat(format) > 2;
                EXPECT_NEAR(top[0], isColoured ? 255 : 70, 20);
                EXPECT_LT(isColoured ? top[2] : 0, 20);
                // Formats with two or four channels end with alpha, which must be opaque although
                // the source has none. With one or three channels there is nothing to check.
                EXPECT_TRUE(channelsOfFormat(format) % 2 != 0 || top.back() == 255);
            }
        }
        // A border of 1 on both sides uses up all of 2 by 2 and leaves no room for the picture, so
        // the request has to fail.
        EXPECT_FALSE(image->executeRegionRead(request(PixelFormat::rgb, 2, 2, 1)).loaded);
    }
}

TEST_F(ImageReadersTest, theNameOfAPictureMayEndWithABlank)
{
    // The blank belongs to the name on disk. The reader must be chosen as if the name ended in
    // .jpg, in any letter case, while the file is opened under its full name.
    folder.write("a.JPG ", encodeJpeg(redOverBlue(), 95));
    FileOpenOptions options;
    options.fileName = folder.path("a.JPG ");
    const auto image = createImageFileResource(options);
    ASSERT_TRUE(image && image->open(options));
    EXPECT_TRUE(image->executeRegionRead(request(PixelFormat::rgb, 16, 32)).loaded);
}

TEST_F(ImageReadersTest, aGreyJpegCountsAsRgb)
{
    RawPicture grey = *RawPicture::create(8, 8, 1);
    std::fill(grey.pixels.begin(), grey.pixels.end(), uint8_t(100));
    folder.write("a.jpg", encodeJpeg(grey, 95));
    const auto image = open<CImageFileResourceJPG>("a.jpg");
    EXPECT_TRUE(image->isRGB());
    EXPECT_EQ(pixel(image->executeRegionRead(request(PixelFormat::rgb, 8, 8)), 3, 3),
              Bytes({100, 100, 100}));
}

TEST_F(ImageReadersTest, aBmpKeepsItsPixelsUntilTheyAreUnloaded)
{
    folder.write("a.bmp", makeBmp(redOverBlue(), 32));
    const auto image = open<CImageFileResourceBMP>("a.bmp");
    EXPECT_EQ(image->getSamplesPerPixel(), 4);
    // Opening reads only the header, which tells of 4 samples for 32 bits. The first region loads
    // the pixels and keeps them as RGB, so the count falls to 3 and the size is 16 * 32 * 3 = 1536
    // bytes. After unload the next read has to load them again.
    EXPECT_TRUE(image->isEmpty());
    EXPECT_TRUE(image->executeRegionRead(request(PixelFormat::rgb, 16, 32)).loaded);
    EXPECT_EQ(image->getSamplesPerPixel(), 3);
    EXPECT_EQ(image->sizeInBytes(), 16u * 32 * 3);
    image->unload();
    EXPECT_TRUE(image->isEmpty());
    EXPECT_TRUE(image->executeRegionRead(request(PixelFormat::rgb, 16, 32)).loaded);
}

TEST_F(ImageReadersTest, aLargePictureGivesItsWindowWithWhatLiesAroundIt)
{
    // Red holds the column and green the row, so a pixel names its own origin. This works as long
    // as the picture is at most 256 wide and high.
    const auto ramp = [](int x, int y, int k) { return k == 0 ? x : k == 1 ? y : 9; };
    const EcwContainers others; // their entries have names such as "a*1"
    ASSERT_TRUE(writeJp2(folder.path("a*1.jp2"), 200, 100, 3, ramp));
    const auto image = open<CImageFileResourceECW>("a*1.jp2");

    ImageRegionRequest inside = request(PixelFormat::rgb, 42, 22, 1);
    // Source corners are inclusive: 100 to 139 and 50 to 69 are 40 by 20 pixels, exactly what 42
    // by 22 leaves inside the border. Nothing is scaled, and the ring shows the true neighbours,
    // from 99, 49 to 140, 70.
    inside.srcX0 = 100, inside.srcY0 = 50, inside.srcX1 = 139, inside.srcY1 = 69;
    auto region = image->executeRegionRead(inside);
    ASSERT_TRUE(region.loaded);
    EXPECT_EQ(pixel(region, 1, 1), Bytes({100, 50, 9}));
    EXPECT_EQ(pixel(region, 0, 0), Bytes({99, 49, 9}));
    EXPECT_EQ(pixel(region, 41, 21), Bytes({140, 70, 9}));

    ImageRegionRequest corner = inside;
    // This window ends at the last column and row of the 200 by 100 picture. The ring still gets
    // true neighbours at the top left, but beyond the edge it repeats the last pixel, 199, 99.
    corner.srcX0 = 160, corner.srcY0 = 80, corner.srcX1 = 199, corner.srcY1 = 99;
    region = image->executeRegionRead(corner);
    ASSERT_TRUE(region.loaded);
    EXPECT_EQ(pixel(region, 0, 0), Bytes({159, 79, 9}));
    EXPECT_EQ(pixel(region, 40, 20), Bytes({199, 99, 9}));
    EXPECT_EQ(pixel(region, 41, 21), Bytes({199, 99, 9}));

    ImageRegionRequest half = request(PixelFormat::rgb, 40, 20);
    half.srcX1 = 19, half.srcY1 = 19;
    // Destination ends are exclusive, unlike the source ones: columns 20 up to 40 take the 20
    // source columns 0 to 19. The left half isn't covered and stays black.
    half.dstX0 = 20, half.dstX1 = 40, half.dstY1 = 20;
    region = image->executeRegionRead(half);
    ASSERT_TRUE(region.loaded);
    EXPECT_EQ(pixel(region, 19, 5), Bytes({0, 0, 0}));
    EXPECT_EQ(pixel(region, 20, 5), Bytes({0, 5, 9}));

    ImageRegionRequest outside = inside;
    outside.srcX1 = 400;
    EXPECT_FALSE(image->executeRegionRead(outside).loaded);
    EXPECT_NE(image->getLastError().find("Error setting view in file"), std::string::npos);
}

TEST_F(ImageReadersTest, tilesInBlobFilesComeFromTheFirstFileThatHasThem)
{
    // The numbers are the source rectangle in the order x0, y0, x1, y1, after the prefix t that
    // the description gives. The request below asks for 3, 0, 7, 12 and must lead to this key.
    const char *key = "t_3_0_7_12.png";
    RawPicture tile = *RawPicture::create(4, 4, 3);
    for (const char *blob : {"one.blob", "two.blob"}) {
        // The first file gets tiles of 50 and the second of 100, so the value read back tells
        // which file it came from.
        std::fill(tile.pixels.begin(), tile.pixels.end(), uint8_t(tile.pixels[0] + 50));
        const Bytes png = encodePng(tile);
        blobObject data(folder.path(blob));
        const int index = data.append(png.data(), int(png.size()), true);
        blobHashTable keys;
        // The entry joins the hash of the key, the place that append returned and the MD5 words of
        // the key. It must be dumped under the blob's own name plus the suffix, where the reader
        // finds it.
        keys.insert({int32_t(lookup2(key)), index, md5Words(key)});
        ASSERT_TRUE(keys.dumpBinary(folder.path(blob) + ".xml.hashDump"));
    }
    const std::string text =
        "600 400\n2\n" + folder.path("one.blob") + "\r\n" + folder.path("two.blob") + "\r\nt\r\n";
    folder.write("a.blobpne", Bytes(text.begin(), text.end()));

    const auto image = open<CImageFileResourceBLOBPNE>("a.blobpne");
    EXPECT_EQ(image->getWidth(), 600);
    EXPECT_EQ(image->getHeight(), 400);
    ImageRegionRequest region = request(PixelFormat::luminance, 8, 8);
    region.srcX0 = 3, region.srcX1 = 7, region.srcY1 = 12;
    EXPECT_EQ(image->executeRegionRead(region).pixels->at(0), 50);
    // The image stays open while the first file disappears, so the next read must move on to the
    // second one and give 100.
    std::remove(folder.path("one.blob").c_str());
    EXPECT_EQ(image->executeRegionRead(region).pixels->at(0), 100);
    // Turns the key into t_4_0_7_12, which neither file has.
    region.srcX0 = 4;
    EXPECT_FALSE(image->executeRegionRead(region).loaded);

    // Without its directory the second file can't be searched, and the first is already gone. A
    // fresh reader must fail without putting an empty directory in its place.
    const std::string directory = folder.path("two.blob.blobDir");
    std::remove(directory.c_str());
    region.srcX0 = 3;
    EXPECT_FALSE(open<CImageFileResourceBLOBPNE>("a.blobpne")->executeRegionRead(region).loaded);
    EXPECT_FALSE(fileExists(directory)) << "reading makes no file";
}

TEST_F(ImageReadersTest, filesThatCantBeReadStayOpenWithoutASize)
{
    const std::string text = "This is no picture at all, though it is long enough for a header.";
    for (const char *name : {"a.tif", "a.jpg", "a.png", "a.ecw"})
        folder.write(name, Bytes(text.begin(), text.end()));
    folder.write("a.bmp", Bytes(20));
    struct Case
    {
        std::unique_ptr<CImageFileResource> image;
        const char *error;
    };
    const Case cases[] = {
        {open<CImageFileResourceTIFF>("a.tif"), "Invalid image"},
        {open<CImageFileResourceBMP>("a.bmp"), "invalid image"},
        {open<CImageFileResourceECW>("a.ecw"), "Could not open view for file '"},
        {open<CImageFileResourceJPG>("a.jpg"), ""},
        {open<CImageFileResourcePNG>("a.png"), ""},
        {open<CImageFileResourceTIFF>("no.tif"), "doesn't exist."},
        {open<CImageFileResourceBMP>("no.bmp"), "doesn't exist."},
        {open<CImageFileResourceECW>("no.ecw"), "doesn't exist."},
        {open<CImageFileResourceJPG>("no.jpg"), "doesn't exist."},
        {open<CImageFileResourcePNG>("no.png"), "doesn't exist."},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.image->getFileName());
        EXPECT_NE(c.image->getLastError().find(c.error), std::string::npos);
        EXPECT_EQ(c.image->getWidth(), 0);
        const auto region = c.image->executeRegionRead(request(PixelFormat::rgb, 8, 8));
        // Both flags must be false. A request that was merely dropped also has loaded false, but
        // keeps noError true.
        EXPECT_FALSE(region.loaded || region.noError);
    }
}
