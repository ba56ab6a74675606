/*
 * Checks the text description of a tiled relief, the mapping of its area, and the writing of a
 * height pyramid. The fixture's load writes text to a scratch file and parses it into the same mpf
 * object, also several times in one test. The remaining tests cover the projective mapping of
 * CActTexArea, the folder that CMpfFileResource puts before the base name, and heights that go
 * through encoded PNG tiles and back.
 */
#include "resources/files/MpfDescription.h"

#include "resources/files/CMpfFileResource.h"
#include "resources/files/MpfPyramidWriter.h"
#include "resources/pictures/PictureLoader.h"
#include "tests/resources/PictureFiles.h"

#include <gtest/gtest.h>

namespace {

struct MpfDescriptionTest : testing::Test
{
    PictureFolder folder;
    MpfDescription mpf;
    std::string error;

    bool load(const std::string &text)
    {
        return mpf.load(folder.write("a.mpf", Bytes(text.begin(), text.end())), error);
    }
};

// The least that loads without an error. Tests append further sections, and a later section
// replaces the values of an earlier one with the same name.
const std::string minimal = "[BASENAME]\nrelief\n[RESOLUTION]\n512 256\n[PARTS]\n2 1\n"
                            "[MAXLEVEL]\n3\n";

} // namespace

TEST_F(MpfDescriptionTest, readsValuesOnOneLineOrMany)
{
    // Values may be spread over lines or share one. The second [PARTS] has a blank after the
    // bracket and isn't taken as that section, so partsX stays 2. With 2 by 1 parts, the four
    // points under [BBOXES] make two boxes of two corners each.
    ASSERT_TRUE(
        load("# comment\r\n\r\n[BASENAME]\r\nrelief\r\n[RESOLUTION]\r\n512\r\n256\r\n"
             "[PARTS]\r\n2 1\r\n[MAXLEVEL]\r\n3\r\n[OFFSET]\r\n27 0\r\n[PARTS] \r\n9 9\r\n"
             "[FILE ENCRYPTED]\r\n[C AREA]\r\n(3450000.5,5680000)\r\n( 3458192 , 5688192 )"
             "\r\n[BBOXES]\r\n(0,0,1)\r\n(1,1,2)\r\n(1,0,3)\r\n(2,1,4)\r\n[MODE]\r\nGL_RGB\r\n"));
    EXPECT_EQ(mpf.baseName, "relief");
    EXPECT_EQ(mpf.sizeX, 512);
    EXPECT_EQ(mpf.sizeY, 256);
    EXPECT_EQ(mpf.partsX, 2);
    EXPECT_EQ(mpf.offsetX, 27);
    EXPECT_EQ(mpf.flags, 9);
    EXPECT_EQ(mpf.password, "TRIMVEKH");
    EXPECT_EQ(mpf.activeArea.cArea.min, P2D(3450000.5, 5680000));
    EXPECT_EQ(mpf.activeArea.cArea.max, P2D(3458192, 5688192));
    ASSERT_EQ(mpf.boxes.size(), 2u);
    EXPECT_EQ(mpf.boxes[1].max, P3D(2, 1, 4));
    EXPECT_EQ(mpf.mode, "GL_RGB");
}

TEST_F(MpfDescriptionTest, tellsWhatIsWrong)
{
    const std::string names = "[SPLITFILENAMES]\na b c d\n";
    // Multiplying alone wouldn't find the bad counts: -2 times -4 is 8, and 2000000 squared is too
    // large for 32 bits. The level 65536 is zero in its low 16 bits and is refused like 0. Four
    // split names are accepted for one part at level 3, but not for two.
    const std::pair<std::string, const char *> cases[] = {
        {minimal, ""},
        {minimal + "[PARTS]\n0 4\n", "no Parts"},
        {minimal + "[PARTS]\n-2 -4\n", "no Parts"},
        {minimal + "[PARTS]\n2000000 2000000\n", "no Parts"},
        {minimal + "[MAXLEVEL]\n0\n", "max mipmap level is zero"},
        {minimal + "[MAXLEVEL]\n65536\n", "max mipmap level is zero"},
        {minimal + "[RESOLUTION]\n0 5\n", "no resoultion"},
        {minimal + names, "split filenames are incorrect"},
        {minimal + "[PARTS]\n1 1\n" + names, ""},
        {minimal + "[RESOLUTION]\nten 5\n", "no resoultion"},
    };
    for (const auto &[text, message] : cases) {
        SCOPED_TRACE(text);
        // A text that loads is expected to leave no message, so the one from the case before has
        // to go first.
        error.clear();
        EXPECT_EQ(load(text), *message == 0);
        EXPECT_EQ(error, message);
    }
    EXPECT_FALSE(mpf.load("no.mpf", error));
    EXPECT_EQ(error, "couldn't open MPF file no.mpf.");

    EXPECT_TRUE(load(minimal + "[PASSWORD]\nab\n"));
    EXPECT_EQ(mpf.flags, 0);
    EXPECT_EQ(mpf.password, "");
}

TEST_F(MpfDescriptionTest, aTrapezoidIsMappedProjectively)
{
    CActTexArea area;
    area.setCArea({10, 10}, {20, 30});
    // The corners come as bottom left, bottom right, top left, top right. With the last two
    // swapped, as in the next call, the sides cross and the shape is no parallelogram.
    area.setDArea({10, 10}, {20, 10}, {10, 30}, {20, 30});
    EXPECT_TRUE(area.isFullArea);
    area.setDArea({10, 10}, {20, 10}, {20, 30}, {10, 30});
    EXPECT_FALSE(area.isParallelogram);

    const P2D corners[] = {{11, 12}, {19, 12}, {13, 28}, {17, 28}};
    area.setDArea(corners[0], corners[1], corners[2], corners[3]);
    EXPECT_FALSE(area.isParallelogram);
    for (int i = 0; i < 4; ++i) {
        const P2D point = area.toArea(i % 2, i / 2);
        // toArea answers in fractions of the C area, which starts at 10, 10 and is 10 wide and 20
        // high; this turns them back into coordinates.
        EXPECT_NEAR(10 + 10 * point.x, corners[i].x, 1e-9);
        EXPECT_NEAR(10 + 20 * point.y, corners[i].y, 1e-9);
    }
    // The centre of the square goes to the crossing of the diagonals. They meet at 15, 22.67,
    // which is (22.67 - 10) / 20 = 0.63 of the height, while halfway between the parallel sides
    // would be 0.5.
    EXPECT_GT(area.toArea(0.5, 0.5).y, 0.5) << "perspective moves the centre to the short side";

    area.setCFrame({0, 0}, {10, 10});
    // The C frame is 10 wide and the D frame 5, which gives the scale 2; the D frame starts 5 into
    // those 10, which gives the offset 0.5.
    area.setDFrame({5, 0}, {10, 20});
    EXPECT_EQ(area.frameScaleX, 2);
    EXPECT_EQ(area.frameOffsetX, 0.5);
    EXPECT_FALSE(area.framesUnset);
}

TEST_F(MpfDescriptionTest, theFolderStaysThroughAReload)
{
    folder.write("a.mpf", Bytes(minimal.begin(), minimal.end()));
    CMpfFileResource file;
    ASSERT_TRUE(file.openByName(folder.path("a.mpf")));
    EXPECT_EQ(file.getBaseName(), folder.path("relief")) << "beside the description by itself";
    file.setDirectory("maps/");
    // Setting the same folder again must not put it before the name twice.
    file.setDirectory("maps/");
    EXPECT_EQ(file.getBaseName(), "maps/relief");
    file.unload();
    EXPECT_TRUE(file.isEmpty());
    ASSERT_TRUE(file.reload());
    EXPECT_EQ(file.getBaseName(), "maps/relief");
}

TEST_F(MpfDescriptionTest, aHeightPyramidGivesItsHeightsBack)
{
    const int width = 64, height = 32;
    std::vector<float> heights;
    // Heights rise by 20.25 per column and by 0.25 per row, so a swapped or shifted tile can't
    // match. The first columns lie below zero to cover negative heights.
    for (int i = 0; i < width * height; ++i)
        heights.push_back(-30 + float(i % width) * 20.25f + float(i / width) / 4);
    const BBox2D area({3450000, 5680000}, {3458192, 5684096});
    const std::string file = folder.path("profil.tif.mpf");
    ASSERT_TRUE(writeHeightPyramid(file, width, height, heights, area, 32));

    ASSERT_TRUE(mpf.load(file, error)) << error;
    EXPECT_EQ(mpf.baseName, "profil.tif");
    EXPECT_EQ(mpf.partsX, 2);
    EXPECT_EQ(mpf.partsY, 1);
    EXPECT_EQ(mpf.activeArea.cArea.max, area.max);
    const auto second = loadPicture(folder.path("profil.tif.abaaa.png"));
    const auto half = loadPicture(folder.path("profil.tif.abaab.png"));
    ASSERT_TRUE(second && half);
    for (int y = 0; y < 32; ++y) {
        for (int x = 0; x < 32; ++x) { // the bottom row comes first
            // Heights start with the bottom row and PNG rows with the top one, hence 31 - y.
            // Adding 32 to x selects the right-hand one of the two tiles.
            ASSERT_NEAR(decodeHeight(second->row(31 - y) + 3 * x), heights[size_t(y * 64 + 32 + x)],
                        1 / 512.0);
        }
    }
    // One pixel of the half-size tile stands for 2 by 2 heights. With 64 heights per row, 32, 33,
    // 96 and 97 are the lower left block of the right tile, with a mean of 628.25; row 15 is the
    // bottom one of 16.
    const double mean = (heights[32] + heights[33] + heights[96] + heights[97]) / 4;
    EXPECT_NEAR(decodeHeight(half->row(15)), mean, 1 / 256.0);

    // Taken as one signed 24-bit number the bytes are -384, and -384 / 256 is -1.5.
    const uint8_t below[] = {0xFF, 0xFE, 0x80};
    EXPECT_EQ(decodeHeight(below), -1.5);
    // Tiles of 20 divide neither 64 nor 32 evenly, so the writer must refuse.
    EXPECT_FALSE(writeHeightPyramid(file, width, height, heights, area, 20));
}
