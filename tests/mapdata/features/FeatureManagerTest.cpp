/*
 * Runs the feature layer against an OpenGL frame of 200 by 200 pixels and judges it by the pixels,
 * the tiles it keeps and the files it writes. Tests that draw from containers write their tiles
 * into a blob, name it in a list the layer opens, request tiles by key and draw until the loader
 * thread has brought them. The fixture gives a test its own folder, layer and frame, and skips it
 * where there is no OpenGL context. Roads show their class in their red, so one pixel tells which
 * road is there.
 */
#include "FeatureFixture.h"

#include "mapdata/DatabaseMediator.h"
#include "mapdata/features/FeatureCity.h"
#include "mapdata/features/FeatureManager.h"
#include "mapdata/features/FeaturePOIDesign.h"
#include "resources/textures/GlContext.h"

#include <QDir>
#include <QFile>
#include <QImage>
#include <QOpenGLFramebufferObject>
#include <QTemporaryDir>
#include <QThread>
#include <gtest/gtest.h>

namespace {

/// A map of 200 x 200 m, one pixel a metre.
constexpr int mapSize = 200;
// With the pause of 5 ms after a frame this gives the loader at least 2.5 seconds before a test
// gives up.
constexpr int maxFrames = 500;

/// One tile with a road from west to east, as red as its class asks.
FeatureList makeRoad(double y, int streetClass)
{
    // The road spans the whole width, so the middle column that roadAt reads meets it.
    return makeList(makeHighway(streetClass, {{0, y}, {mapSize, y}}));
}

struct FeatureManagerTest : testing::Test
{
    // Members are destroyed in reverse order, so the folder outlives the layer that reads and
    // writes in it.
    QTemporaryDir dir;
    FeatureManager layer;
    std::unique_ptr<QOpenGLFramebufferObject> frame;

    void SetUp() override
    {
        // Skipping leaves SetUp here, as the calls below need a current context. TearDown runs all
        // the same and finds the frame still empty.
        if (!GlContext::makeCurrent())
            GTEST_SKIP() << "no OpenGL here";
        frame = std::make_unique<QOpenGLFramebufferObject>(mapSize, mapSize);
        frame->bind();
        glViewport(0, 0, mapSize, mapSize);
        glMatrixMode(GL_PROJECTION);
        glLoadIdentity();
        // One unit is one pixel and y runs upwards, while the rows of a QImage run downwards.
        glOrtho(0, mapSize, 0, mapSize, -10, 10);
        glMatrixMode(GL_MODELVIEW);
        glLoadIdentity();
        layer.setEyeHeight(mapSize / 2);
        layer.setViewportHeight(mapSize);
        layer.setViewBox({P2D(0, 0), P2D(mapSize, mapSize)});
    }

    void TearDown() override
    {
        layer.setSynchronous(false);
        // The frame owns OpenGL objects and has to go while the context is still current.
        frame.reset();
        GlContext::doneCurrent();
    }

    void write(const char *name, const QByteArray &text)
    {
        // Opened without text mode, so the line ends reach the file as the test wrote them; some
        // texts use CR LF and some LF. The file is closed when the function returns.
        QFile file(dir.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
    std::string path(const char *name) { return dir.filePath(name).toStdString(); }

    // Packs the sets into one container, "03" becoming the entry 03.bin, and opens it through a
    // list that names the container. A failed ASSERT leaves just this helper; the test itself goes
    // on.
    void openTiles(std::initializer_list<std::pair<const char *, FeatureSet *>> tiles)
    {
        blobVolume volume(path("tiles.blob"), blobVolume::Create, blobVolume::CompressAlways);
        for (const auto &[name, set] : tiles) {
            LoadSaveFeature tile;
            ASSERT_TRUE(set->writeTile(tile));
            ASSERT_TRUE(volume.writeEntry((std::string(name) + ".bin").c_str(),
                                          tile.getBytes().data(), int(tile.getBytes().size()),
                                          false, true));
        }
        // The container must be complete and closed before the layer opens it by way of the list.
        ASSERT_TRUE(volume.close());
        write("features.blob", "tiles.blob\r\n");
        ASSERT_TRUE(layer.openContainerList(path("features.blob")));
    }

    // One frame on a white ground. The tiles are requested anew for each frame and before drawing;
    // those the loader has not brought yet are missing from the picture.
    QImage draw(std::initializer_list<const char *> tiles)
    {
        glClearColor(1, 1, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        for (const char *name : tiles)
            layer.requestTile(keyFromName(name));
        layer.drawFeatures();
        return frame->toImage();
    }

    /// Until nothing is missing any more, as the idle tick does.
    QImage drawAll(std::initializer_list<const char *> tiles)
    {
        for (int i = 0; i < maxFrames; ++i) {
            const QImage image = draw(tiles);
            if (!layer.needsRedraw())
                return image;
            // Leaves the loader thread time to work between two frames.
            QThread::msleep(5);
        }
        ADD_FAILURE() << "tiles are still missing";
        return {};
    }
};

/// The class of the road whose line runs through a height of the map; 0 where there is none.
int roadAt(const QImage &image, int y)
{
    // Row 0 is the top of the image, so height 150 is row 49.
    const QColor color = image.pixelColor(mapSize / 2, mapSize - 1 - y);
    // A road has no green and a red of 20 for each class, so a red of 60 is class 3. The white
    // ground has green and gives 0.
    return color.green() == 0 ? color.red() / 20 : 0;
}

} // namespace

TEST_F(FeatureManagerTest, theLoaderThreadBringsTheTilesOneAfterTheOther)
{
    FeatureSet north(0), south(0);
    north.addList(makeRoad(150, 3));
    south.addList(makeRoad(50, 7));
    openTiles({{"03", &north}, {"23", &south}});

    EXPECT_TRUE(layer.needsRedraw());
    // A tile without data has to count as settled, or drawAll would run into its limit.
    const QImage image = drawAll({"03", "23", "13"}); // the last one is in no container
    EXPECT_EQ(roadAt(image, 150), 3);
    // Five pixels reach two to either side of the line, so the row at 148 is the last one on this
    // side.
    EXPECT_EQ(roadAt(image, 148), 3) << "5 pixels wide on level 1";
    EXPECT_EQ(roadAt(image, 50), 7);

    layer.setFlags(1u << 26);
    // Both tiles are loaded by now, so a single frame will do.
    const QImage filtered = draw({"03", "23"});
    EXPECT_EQ(roadAt(filtered, 150), 0);
    EXPECT_EQ(roadAt(filtered, 50), 7);
}

TEST_F(FeatureManagerTest, picturesOffTheScreenRepeatTheLastFrameAtOnce)
{
    FeatureSet north(0), south(0);
    north.addList(makeRoad(150, 3));
    south.addList(makeRoad(50, 7));
    openTiles({{"03", &north}, {"23", &south}});

    // This frame may still be empty. It matters because it makes 03 the tile that the synchronous
    // picture repeats.
    draw({"03"});
    layer.setSynchronous(true);
    // Neither this view box nor the request for 23 may change the picture. It shows 03 complete
    // after one call, so drawing waits for tiles that are still on their way.
    layer.setViewBox({P2D(-9, -9), P2D(-8, -8)});
    const QImage image = draw({"23"});
    EXPECT_FALSE(layer.needsRedraw());
    EXPECT_EQ(roadAt(image, 150), 3);
    EXPECT_EQ(roadAt(image, 50), 0);

    layer.setSynchronous(false);
    EXPECT_EQ(roadAt(drawAll({"23"}), 150), 0);
}

TEST_F(FeatureManagerTest, symbolsAndNamesAreDrawnWhereTheyBelong)
{
    const auto makePoi = [](int id, int type, const V2D &position) {
        auto poi = std::make_unique<FeaturePOI>();
        poi->setId(id);
        poi->setCategory(8);
        poi->setPoiType(type);
        poi->setPosition(position);
        return poi;
    };
    auto city = std::make_unique<FeatureCity>();
    // The id is a row of the place database, from which the name to be drawn comes.
    city->setId(cityNameId);
    city->setPosition({100, 150});
    FeatureSet set(0);
    set.addList(makeList(makePoi(1, designedPoiType, {100, 50}),
                         makePoi(2, designedPoiType, {110, 50}),
                         makePoi(3, undesignedPoiType, {20, 20})));
    set.addList(makeList(std::move(city)));
    openTiles({{"3", &set}});

    const QImage image = drawAll({"3"});
    EXPECT_EQ(image.pixelColor(100, 149), QColor(0, 0, 255));
    EXPECT_EQ(image.pixelColor(85, 149), QColor(255, 255, 255)) << "25 pixels wide";
    // Symbols are 25 wide, so the first covers 87.5 to 112.5 and the second 97.5 to 122.5. At 105
    // both are hit and the later one wins. Beyond 122.5, and on a type without a design, the
    // answer is 0 for no POI.
    const std::pair<P2D, int> hits[] = {
        {{90, 50}, 1}, {{105, 50}, 2}, {{122, 38}, 2}, {{123, 50}, 0}, {{20, 20}, 0}};
    for (const auto &[p, id] : hits)
        EXPECT_EQ(layer.findPoiAt(int(p.x), int(p.y)), id) << p.x;

    // Rows 30 to 69 lie around the city at height 150, which is row 49, and well above the symbols
    // around row 149.
    int darkPixels = 0;
    for (int y = 30; y < 70; ++y) {
        for (int x = 0; x < mapSize; ++x)
            darkPixels += image.pixelColor(x, y).lightness() < 100;
    }
    EXPECT_GT(darkPixels, 100) << "a name with two lines under it";
}

TEST_F(FeatureManagerTest, theTileUsedLongestAgoMakesRoom)
{
    write("features.cfg", "BBOX\r\n0 0 16.5 32\r\nSTREETS\r\n1\r\nMAXCACHED\r\n2");
    ASSERT_TRUE(layer.readFeatureConfig(path("features.cfg")));
    EXPECT_EQ(layer.getDataBox().max, P2D(16.5, 32));
    layer.setFolder(path("loose"));
    // A set that was dropped and fetched again comes without the mark, so the mark shows that it
    // stayed in the cache. Asking is a use as well and may itself push another tile out.
    const auto isCached = [&](const char *name) {
        return layer.getFeatureSet(keyFromName(name))->isModified();
    };

    layer.getFeatureSet(keyFromName("03"))->setModified(true);
    layer.getFeatureSet(keyFromName("13"))->setModified(true);
    // This use makes 13 the one unused for longest, so the request for 23 drops 13 and keeps 03.
    // Of the two checks after it, 03 must come first, because asking for 13 loads it again.
    EXPECT_TRUE(isCached("03"));
    layer.getFeatureSet(keyFromName("23"));
    EXPECT_TRUE(isCached("03"));
    EXPECT_FALSE(isCached("13"));

    write("features.cfg", "MAXCACHED\n0\n");
    ASSERT_TRUE(layer.readFeatureConfig(path("features.cfg")));
    // With no room for a tile there is no set to hand out, and the result is null.
    EXPECT_FALSE(layer.getFeatureSet(keyFromName("33")));
}

TEST_F(FeatureManagerTest, changedLooseTilesAreWrittenBack)
{
    write("features.cfg", "MAXCACHED\n1\n");
    ASSERT_TRUE(layer.readFeatureConfig(path("features.cfg")));
    layer.setFolder(path("loose"));
    layer.getFeatureSet(keyFromName("023"))->addList(makeRoad(50, 7));
    // The cache holds one tile, so this request pushes 023 out, and its change is written to the
    // folder first.
    layer.getFeatureSet(keyFromName("3"));
    EXPECT_TRUE(QFile::exists(dir.filePath("loose/2/0/023.bin")));
    // The set was dropped, so its list can only come from the file.
    EXPECT_EQ(layer.getFeatureSet(keyFromName("023"))->getLists().size(), 1u);

    FeatureSet deep(keyFromName("00000000123"));
    EXPECT_TRUE(layer.saveTile(deep.getKey(), deep));
    // The folders are the digits before the last one, read backwards and eight at most: 2, 1 and
    // six of the eight zeros.
    EXPECT_TRUE(QFile::exists(dir.filePath("loose/2/1/0/0/0/0/0/0/00000000123.bin")));
}

TEST_F(FeatureManagerTest, theConfigurationNeedsAllItsValues)
{
    EXPECT_FALSE(layer.readFeatureConfig(path("missing.cfg")));
    // Blank lines before a keyword are skipped, and an empty file is fine. A keyword must have its
    // value on the next line, so the end of the file or a blank line there makes the whole reading
    // fail.
    const std::pair<const char *, bool> cases[] = {{"", true},
                                                   {"\n\nLEVEL\n3\n", true},
                                                   {"BBOX\n1 2 3 4\nLEVEL", false},
                                                   {"LEVEL\n\n", false}};
    for (const auto &[text, isGood] : cases) {
        write("features.cfg", text);
        EXPECT_EQ(layer.readFeatureConfig(path("features.cfg")), isGood) << text;
    }
}

/// For the thread sanitizer: frames, picture export and a small cache while the loader works.
TEST_F(FeatureManagerTest, loadingAndDrawingGoOnSideBySide)
{
    FeatureSet sets[4] = {FeatureSet(0), FeatureSet(0), FeatureSet(0), FeatureSet(0)};
    for (int i = 0; i < 4; ++i)
        sets[i].addList(makeRoad(25 + 50 * i, 1 + i));
    openTiles({{"03", &sets[0]}, {"13", &sets[1]}, {"23", &sets[2]}, {"33", &sets[3]}});
    // Four tiles take turns in a cache for three, so tiles are dropped and loaded again all
    // through the loop.
    write("features.cfg", "MAXCACHED\n3\n");
    ASSERT_TRUE(layer.readFeatureConfig(path("features.cfg")));

    for (int i = 0; i < 100; ++i) {
        draw({"03", "13"});
        draw({"13", "23", "33"});
        if (i % 10 == 5) {
            layer.setSynchronous(true);
            // Nothing is requested here; the picture repeats the frame with 13, 23 and 33. Tile 33
            // holds the road at 25 + 50 * 3 = 175 with class 4.
            const QImage image = draw({});
            EXPECT_FALSE(layer.needsRedraw());
            EXPECT_EQ(roadAt(image, 175), 4);
            layer.setSynchronous(false);
        }
        QThread::msleep(2);
    }
    drawAll({"03", "33"});
}

TEST_F(FeatureManagerTest, anIconThatCanNotBeReadGivesWayToTheDefaultOne)
{
    const QString folderBefore = QDir::currentPath();
    // The icon names are relative, and so is default.jpg, so the test moves into its own folder
    // and back at the end.
    QDir::setCurrent(dir.path());
    write("damaged.jpg", "no picture");
    QImage green(8, 8, QImage::Format_RGB32);
    green.fill(Qt::green);
    ASSERT_TRUE(green.save("default.jpg"));
    for (const char *icon : {"missing.jpg", "damaged.jpg"}) {
        FeaturePOIDesign design;
        design.iconFile = icon;
        design.opacity = 1;
        draw({});
        glEnable(GL_TEXTURE_2D);
        design.draw({100, 100}, 20);
        glDisable(GL_TEXTURE_2D);
        const QColor shown = frame->toImage().pixelColor(100, 100);
        // JPEG does not keep colours exactly, hence a wide margin. White would give a difference
        // of 0.
        EXPECT_GT(shown.green() - shown.red(), 200) << icon;
    }
    QDir::setCurrent(folderBefore);
}
