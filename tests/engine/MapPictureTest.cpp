/*
 * Writes one generated region as a single picture, a pyramid and a tile file, and checks that
 * MapPicture gives the same tiles and areas for all three. The colours encode the place, red
 * growing eastwards and green northwards, so a pixel tells whether it was read from the right
 * spot. Further tests cover files that cannot be opened, two maps on one file, and a terrain fed
 * from files.
 */
#include "engine/MapPicture.h"

#include "engine/AreaSampler.h"
#include "engine/TileKey.h"
#include "resources/files/MpfPyramidWriter.h"
#include "resources/pictures/PictureCodec.h"
#include "tests/engine/TestRegion.h"
#include "tests/engine/TestView.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

using TestRegion::box;

/// The region as one picture of 4 x 3 tiles over the western and northern part of its box.
const BBox2D place({box.min.x, box.max.y - 6144}, {box.max.x, box.max.y});

// 1024 x 768 pixels are 4 x 3 tiles of 256. With 8192 x 6144 units to cover, a pixel is 8 units
// wide and high.
std::unique_ptr<RawPicture> wholePicture()
{
    TestRegion::Picture region(2);
    return sampleArea(region, place, 1024, 768, {});
}

// Returns false if the file cannot be opened and also if fewer bytes were written than given.
bool writeBytes(const QString &name, const std::vector<uint8_t> &bytes)
{
    QFile file(name);
    return file.open(QIODevice::WriteOnly)
           && file.write(reinterpret_cast<const char *>(bytes.data()), bytes.size())
                  == qint64(bytes.size());
}

struct MapPictureTest : DrawingTest
{
    QTemporaryDir folder;

    QString file(const char *name) { return folder.filePath(name); }

    void SetUp() override
    {
        DrawingTest::SetUp();
        const auto picture = wholePicture();
        ASSERT_TRUE(writeBytes(file("single.png"), encodePng(*picture)));
        MpfPyramid pyramid;
        // The pyramid only points to the picture, which has to live until the file is written.
        pyramid.picture = picture.get();
        ASSERT_TRUE(writeMpfPyramid(file("pyramid.mpf").toStdString(), pyramid));
        TestRegion::Picture region(2);
        ASSERT_TRUE(TestRegion::writePicture(file("tiles.qtf"), region));
    }
};

} // namespace

// The file covers three quarters of the height, but the map must report the full square box, or
// its tile keys would mean other places than those of the region.
TEST_F(MapPictureTest, everyKindOfFileShowsTheSamePlaceTheSameWay)
{
    for (const char *name : {"single.png", "pyramid.mpf", "tiles.qtf"}) {
        SCOPED_TRACE(name);
        MapPicture map;
        ASSERT_TRUE(map.open(file(name), place));
        // Four tiles side by side are reached by halving the box twice.
        EXPECT_EQ(map.getMaxLevel(), 2);
        EXPECT_LT(distance(map.getBox().min, box.min), 0.01);
        EXPECT_LT(distance(map.getBox().max, box.max), 0.01);

        for (unsigned key : {3u, 13u, 56u}) {
            const auto tile = map.readTile(key);
            ASSERT_TRUE(tile);
            ASSERT_EQ(tile->width, 256);
            const BBox2D area = TileKey::box(key, box);
            // Row 20 and column 100 of the tile, at three bytes per pixel. The expected colours
            // are the distance from the western and southern border, scaled from 8192 to 255.
            const uint8_t *pixel = tile->row(20) + 3 * 100;
            EXPECT_NEAR(pixel[0], 255 * (area.min.x - box.min.x + area.width() * 100 / 256) / 8192,
                        2);
            EXPECT_NEAR(pixel[1], 255 * (area.max.y - box.min.y - area.height() * 20 / 256) / 8192,
                        2);
        }

        // An area that reaches beyond the map on two sides.
        const BBox2D corner({box.min.x - 1000, box.max.y - 1000},
                            {box.min.x + 1000, box.max.y + 1000});
        // 2000 units over 50 pixels are 40 each, so the corner of the map falls on pixel 25. Row
        // 24 is beyond the border and has the given background; the middle of pixel (26, 26) is 60
        // units inside, which makes red 255 x 60 / 8192 = 2 and green 253.
        const auto area = map.readArea(corner, 50, 50, {1, 1, 0});
        ASSERT_TRUE(area);
        EXPECT_EQ(area->row(24)[3 * 26 + 2], 0); // beyond the northern border
        EXPECT_EQ(area->row(24)[3 * 26], 255);
        EXPECT_NEAR(area->row(26)[3 * 26], 2, 2);
        EXPECT_NEAR(area->row(26)[3 * 26 + 1], 253, 2);
        // An area that misses the map completely gives no picture at all, not one filled with
        // background.
        EXPECT_EQ(map.readArea({{0, 0}, {100, 100}}, 10, 10), nullptr);
    }
}

TEST_F(MapPictureTest, aFileThatIsMissingOrNoPictureDoesNotOpen)
{
    ASSERT_TRUE(writeBytes(file("text.png"), {'n', 'o'}));
    // The same object is used for every name, so a failed attempt must also leave it ready for the
    // next.
    MapPicture map;
    for (const char *name :
         {"text.png", "missing.png", "missing.qtf", "missing.mpf", "missing.jp2"}) {
        EXPECT_FALSE(map.open(file(name), place)) << name;
        EXPECT_FALSE(map.isOpen()) << name;
    }
}

TEST_F(MapPictureTest, oneViewMayCloseTheFileThatAnotherShows)
{
    MapPicture first, second;
    ASSERT_TRUE(first.open(file("tiles.qtf"), place));
    ASSERT_TRUE(second.open(file("tiles.qtf"), place));
    // Closing one map must not close what the other still reads from, and the file must open again
    // afterwards.
    first.close();
    EXPECT_TRUE(second.readTile(13));
    ASSERT_TRUE(first.open(file("tiles.qtf"), place));
    EXPECT_TRUE(first.readTile(13));
}

TEST_F(MapPictureTest, theViewsShowARegionFromFiles)
{
    TestRegion::Heights plane(TestRegion::planeAt, 3);
    ASSERT_TRUE(TestRegion::writeHeights(file("heights.qthf"), plane));

    struct Case
    {
        const char *heights, *picture;
    };
    for (const Case &c : {Case{"heights.qthf", "tiles.qtf"}, {"heights.qthf", "pyramid.mpf"}}) {
        SCOPED_TRACE(c.picture);
        TestView view(800, 600);
        auto map = std::make_unique<MapPicture>();
        ASSERT_TRUE(map->open(file(c.picture), place));
        ASSERT_TRUE(view.terrain.open(file(c.heights), std::move(map)));
        double height = 0;
        // 4096 is half the side of the region, so height and colours are checked at its middle.
        ASSERT_TRUE(view.terrain.getHeightAt(4096, 4096, height));
        EXPECT_NEAR(height, 404.8, 0.001);

        // The view goes straight down, so the up vector has to be y; z would be parallel to the
        // line of sight.
        view.display.getCamera()->setLookAt({4096, 4096, 3000}, {4096, 4096, 0}, {0, 1, 0});
        view.display.getCamera()->setDepthRange(10, 20000);
        const QImage image = view.drawComplete();
        EXPECT_TRUE(view.terrain.hasAllTileData());
        EXPECT_EQ(view.middle(image).blue(), 120);
        // Red in the middle is 255 x 4096 / 8192, about 128.
        EXPECT_NEAR(view.middle(image).red(), 128, 2);
    }
}

TEST_F(MapPictureTest, aMissingContainerLeavesNoMapAndNoEndlessRedraw)
{
    ASSERT_TRUE(QFile::remove(file("tiles.blob")));
    TestView view(658, 542);
    auto map = std::make_unique<MapPicture>();
    // Opening may fail or succeed without the container; both are accepted. If it succeeds,
    // drawing has to come to an end and the data must be reported as incomplete.
    if (map->open(file("tiles.qtf"), place) && view.terrain.open(QString(), std::move(map))) {
        view.lookDown(3454096, 5684096, 500);
        view.drawComplete();
        EXPECT_FALSE(view.terrain.hasAllTileData());
    }
    // Holds on both paths: a tile that can never be read must not ask for another redraw for ever.
    EXPECT_FALSE(view.terrain.needsRedraw());
}
