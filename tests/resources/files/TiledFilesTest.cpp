/*
 * Writes tiled pictures and height fields to a temporary folder and reads them back through
 * CFileManager. Tests either use the QTF and QTHF writers or build a container entry by entry with
 * writeContainer, which allows damaged or unusual contents. A header must be written and its
 * writer closed before openFile is called; the handle it returns then goes into readTile or
 * readHeights, which wait for the answer. Besides good data, the tests tell missing, damaged and
 * deleted files apart by the flags in the results.
 */
#include "resources/files/CFileManager.h"
#include "resources/files/QtfWriter.h"
#include "resources/files/QthfWriter.h"
#include "tests/resources/PictureFiles.h"

#include "tests/platform/Jp2File.h"

#include <gtest/gtest.h>

namespace {

struct TiledFilesTest : testing::Test
{
    QTemporaryDir dir;
    CFileManager &files = *CFileManager::instance();

    std::string path(const std::string &name) const
    {
        return dir.path().toStdString() + '/' + name;
    }

    // Asks with the priority required, so the request can't be dropped under load and a result
    // without pixels points to the file or the tile.
    ImageRegionResult readTile(FileHandle file, const char *tile, int width, int height,
                               PixelFormat format = PixelFormat::rgb)
    {
        ImageRegionRequest request;
        request.format = format;
        request.width = width;
        request.height = height;
        request.tileName = tile;
        request.priority = ImageRegionRequest::required;
        return files.requestRegion(file, request).get();
    }

    std::shared_ptr<HeightfieldData> readHeights(FileHandle file, const char *tile,
                                                 bool wantHeights = true, bool wantNormals = false)
    {
        // The closing 1 is the priority, which makes the request a required one. The tests use the
        // returned tile without a check for null, even where the file has no such tile.
        return files.requestTile(file, {tile, wantHeights, wantNormals, 1}).get();
    }

    /// A tiled file whose container is written entry by entry.
    void writeContainer(const std::map<std::string, std::string> &entries)
    {
        // The container and its list keep the same names, so a second call in a test replaces the
        // first set of entries. An ASSERT that fails in here leaves only this helper, and the test
        // goes on.
        TileContainerWriter container;
        std::string list = "tiles.list";
        ASSERT_TRUE(container.open(path("tiles.any"), list));
        for (const auto &[key, text] : entries)
            ASSERT_TRUE(container.write(key, {text.begin(), text.end()}));
        ASSERT_TRUE(container.close());
    }
};

QtfHeader pictureHeader(const char *extension)
{
    QtfHeader header;
    header.width = 1024;
    header.height = 512;
    header.tileFileExtension = extension;
    header.tileFilePrefix = "map_";
    header.modelBox = BBox2D(P2D(3450000.5, 5680000), P2D(3458192, 5688192));
    header.quadtreeBox = BBox2D(P2D(3450000, 5680000), P2D(3458192, 5688192));
    header.tileWidth = header.tileHeight = 256;
    header.maxQuadtreeDepth = 3;
    return header;
}

TEST_F(TiledFilesTest, picturesComeBackTileByTile)
{
    for (const char *extension : {"PNG", "jpg"}) {
        SCOPED_TRACE(extension);
        QtfWriter writer;
        const std::string name = path(extension) + ".qtf";
        ASSERT_TRUE(writer.open(name, pictureHeader(extension)));
        ASSERT_TRUE(writer.addTile("3", redOverBlue()));
        // The file is complete only after close, so it must not be opened for reading earlier.
        ASSERT_TRUE(writer.close());

        const FileHandle file = files.openFile(name, true);
        EXPECT_EQ(files.getImageWidth(file), 1024);
        EXPECT_EQ(files.getQtfTileWidth(file), 256);
        EXPECT_EQ(files.getQtfMaxDepth(file), 3);
        EXPECT_NEAR(files.getQtfModelBox(file).min.x, 3450000.5, 0.01);
        EXPECT_EQ(files.getQtfQuadtreeBox(file).max.y, 5688192);
        // Asking a picture file for a height-field property gives 0, not an error.
        EXPECT_EQ(files.getQthfMaxDepth(file), 0);

        const ImageRegionResult tile = readTile(file, "3", 8, 16);
        ASSERT_TRUE(tile.loaded);
        // The first byte is the red of the top left pixel and the last one the blue of the bottom
        // right pixel. Together they show that neither the rows nor the channels are reversed.
        EXPECT_GT(tile.pixels->front(), 200); // red above
        EXPECT_GT(tile.pixels->back(), 200);  // blue below
        EXPECT_EQ(readTile(file, "3", 16, 32, PixelFormat::rgba).pixels->at(3), 255);
        // A tile that isn't in the file is an error, not a read that was left out.
        EXPECT_FALSE(readTile(file, "23", 8, 16).noError);
        files.deleteFile(file);
        // The old handle may still be used after the file is deleted; it answers with nothing
        // loaded.
        EXPECT_FALSE(readTile(file, "3", 8, 16).loaded);
    }
}

TEST_F(TiledFilesTest, windowTilesAreCutFromLargePictures)
{
    // Four colours in quarters: red, green above, blue, white below.
    ASSERT_TRUE(writeJp2(path("large.jp2"), 64, 64, 3, [](int x, int y, int band) {
        static constexpr int colours[4][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 1}};
        // The row picks the pair and the column the colour within it: at 40, 10 the index is 0 * 2
        // + 1, which is green.
        return colours[(y >= 32) * 2 + (x >= 32)][band] * 255;
    }));
    const Bytes picture = *readFileBytes(path("large.jp2"));
    QtfHeader header = pictureHeader("ecw");
    header.tileFilePrefix.clear();
    // The window descriptions come from this container in both passes. Only dataBlobName changes:
    // it names the container that holds large.jp2, or is left empty so that the copy in the
    // header's folder is used.
    header.blobName = "tiles.list";

    for (const char *dataList : {"tiles.list", ""}) {
        SCOPED_TRACE(*dataList ? "in a container" : "beside the header");
        // The numbers are x0, y0, x1, y1 with inclusive ends: 32 0 63 31 is the upper right
        // quarter, and 0 32 31 63 the lower left one. Tile 23 lacks two numbers and tile 33 names
        // a picture that doesn't exist, so neither may load.
        writeContainer({{"3.txt", "large.jp2 32 0 63 31\n"},
                        {"13.txt", "large.jp2 0 32 31 63"}, // without a line end
                        {"23.txt", "large.jp2 0 32\n"},
                        {"33.txt", "none.jp2 0 0 31 31\n"},
                        {"large.jp2", {picture.begin(), picture.end()}}});
        header.dataBlobName = dataList;
        const std::string name = path(*dataList ? "a.qtf" : "b.qtf");
        ASSERT_TRUE(header.write(name));

        const FileHandle file = files.openFile(name);
        const ImageRegionResult green = readTile(file, "3", 16, 16);
        ASSERT_TRUE(green.loaded);
        // Looks at the green byte of the pixel at 8, 8, offset (8 * 16 + 8) * 3 + 1. White has a
        // high green too, so the low blue in the next check is what rules out the neighbouring
        // quarter.
        EXPECT_GT(green.pixels->at(8 * 16 * 3 + 8 * 3 + 1), 200);
        EXPECT_LT(green.pixels->at(8 * 16 * 3 + 8 * 3 + 2), 60);
        const ImageRegionResult blue = readTile(file, "13", 32, 32);
        ASSERT_TRUE(blue.loaded);
        // The same idea with the pixel at 30, 30: high blue fits both lower quarters, and low red
        // excludes the white one.
        EXPECT_GT(blue.pixels->at(30 * 32 * 3 + 30 * 3 + 2), 200);
        EXPECT_LT(blue.pixels->at(30 * 32 * 3 + 30 * 3), 60);
        EXPECT_FALSE(readTile(file, "23", 16, 16).loaded);
        EXPECT_FALSE(readTile(file, "33", 16, 16).loaded);
        files.deleteFile(file);
    }
}

TEST_F(TiledFilesTest, aPictureWithoutTilesStillTellsItsSize)
{
    const QtfHeader header = pictureHeader("tif"); // a kind that no tile has
    ASSERT_TRUE(header.write(path("none.qtf")));
    const FileHandle file = files.openFile(path("none.qtf"), true);
    EXPECT_EQ(files.getImageHeight(file), 512);
    EXPECT_FALSE(readTile(file, "3", 8, 8).noError);

    // A header that is missing still yields a handle; the failure shows in the height of 0 and in
    // the reads.
    const FileHandle missing = files.openFile(path("missing.qtf"), true);
    EXPECT_EQ(files.getImageHeight(missing), 0);
    EXPECT_FALSE(readTile(missing, "3", 8, 8).noError);
}

TEST_F(TiledFilesTest, heightsComeBackInEveryFormat)
{
    for (const char *format : {"float", "Float"}) { // only the first is one
        SCOPED_TRACE(format);
        QthfHeader header;
        header.tileFilePrefix = "h";
        header.tileConfigPostfix = ".txt";
        header.tileHeightfieldPostfix = ".hf";
        header.tileNormalmapPostfix = ".nm";
        header.quadtreeBox = BoundingBox3D(P3D(0, 0, 100), P3D(8192, 8192, 300));
        header.noHeightValue = 65535;
        header.realDepth = 4;
        header.heightFormat = header.normalFormat = format;

        HeightfieldData tile;
        tile.box = BoundingBox3D(P3D(0, 0, 100), P3D(4096, 4096, 300));
        tile.v = 1.25;
        tile.heights.resize(3, 2);
        tile.normals.resize(3, 2);
        for (int i = 0; i < 6; ++i) {
            tile.heights.set(i, 100 + i);
            // A vector of length 1, since 0.36 + 0.64 = 1, so reading it back needn't change its
            // components beyond rounding.
            tile.normals.set(i, V3D(0.6, 0, 0.8));
        }

        QthfWriter writer;
        const std::string name = path(format) + ".x.qthf";
        ASSERT_TRUE(writer.open(name, header));
        ASSERT_TRUE(writer.addTile("23", tile));
        ASSERT_TRUE(writer.close());

        const FileHandle file = files.openFile(name);
        EXPECT_EQ(files.getQthfQuadtreeBox(file).max.z, 300);
        EXPECT_EQ(files.getQthfNoHeightValue(file), 65535);
        EXPECT_EQ(files.getQthfRealDepth(file), 4);
        const auto read = readHeights(file, "23", true, true);
        ASSERT_TRUE(read->valid);
        EXPECT_EQ(read->v, 1.25);
        EXPECT_EQ(read->box.max.x, 4096);
        // Column 2 of row 1 is index 1 * 3 + 2 = 5, and that height was set to 100 + 5.
        EXPECT_EQ(read->heights.get(2, 1), 105);
        EXPECT_NEAR(read->normals[5].x, 0.6, 1e-4);
        // Storing may round a component, so x gets a margin of 1e-4, but the length is held to
        // 1e-9.
        EXPECT_NEAR(read->normals[5].length(), 1, 1e-9);
        // A tile that the file doesn't have is reported through exists, unlike a damaged one,
        // which exists but isn't valid.
        EXPECT_FALSE(readHeights(file, "3")->exists);
        files.deleteFile(file);
    }
}

TEST_F(TiledFilesTest, damagedHeightTilesAreNotValid)
{
    struct Case
    {
        const char *fault;
        const char *description;
        size_t heightBytes;
        bool valid;
    };
    // Two by two heights of 2 bytes take 8 bytes, and the count must match exactly. The sizes -2
    // and -2 also multiply to 8 bytes. 65536 * 65537 wraps to 65536 in 32 bits, which would ask
    // for just the 131072 bytes supplied, so the sizes must be checked before they are multiplied.
    // The last description has eight numbers where nine are needed.
    const Case cases[] = {
        {"none", "2 2 0.5 0 0 0 1 1 1\n", 8, true},
        {"a byte too many", "2 2 0.5 0 0 0 1 1 1\n", 9, false},
        {"cut short", "2 2 0.5 0 0 0 1 1 1\n", 7, false},
        {"negative sizes", "-2 -2 0.5 0 0 0 1 1 1\n", 8, false},
        {"sizes that overflow", "65536 65537 0.5 0 0 0 1 1 1\n", 131072, false},
        {"a number is missing", "2 2 0.5 0 0 0 1 1\n", 8, false},
    };
    std::map<std::string, std::string> entries;
    for (size_t i = 0; i < std::size(cases); ++i) {
        // The header below leaves the ending of the descriptions at its default, so they must be
        // stored under _ascii; only the ending for heights is set.
        entries[std::to_string(i) + "_ascii"] = cases[i].description;
        entries[std::to_string(i) + ".h"] = std::string(cases[i].heightBytes, '\1');
    }
    writeContainer(entries);
    QthfHeader header;
    header.blobName = "tiles.list";
    header.tileHeightfieldPostfix = ".h";
    ASSERT_TRUE(header.write(path("damaged.qthf")));

    const FileHandle file = files.openFile(path("damaged.qthf"));
    for (size_t i = 0; i < std::size(cases); ++i) {
        SCOPED_TRACE(cases[i].fault);
        const auto tile = readHeights(file, std::to_string(i).c_str());
        EXPECT_TRUE(tile->exists);
        EXPECT_EQ(tile->valid, cases[i].valid);
    }
    // Each height is made of two bytes of 1: 256 + 1 = 257, whichever byte comes first.
    EXPECT_EQ(readHeights(file, "0")->heights[3], 257);
    // Tile 1 has a surplus byte in its heights, but they aren't asked for here and so don't make
    // it invalid.
    EXPECT_TRUE(readHeights(file, "1", false)->valid);       // the description is good
    EXPECT_FALSE(readHeights(file, "0", true, true)->valid); // has no normals
}

TEST_F(TiledFilesTest, coordinateSystemsHaveCodes)
{
    EXPECT_EQ(coordinateSystemCode("csGK"), 0);
    EXPECT_EQ(coordinateSystemCode("csBMN"), 5);
    // Names must match in letter case. Since 0 is a real code, an unknown name needs a negative
    // answer.
    EXPECT_EQ(coordinateSystemCode("csgk"), -1);
}

} // namespace
