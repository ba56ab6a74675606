/*
 * Draws an invented region through QuadTreeMediator and reads from the pixels what was drawn: blue
 * is 60 times a tile's level, red and green tell the place, and magenta is the background. The
 * tests that draw open a map picture, with or without heights, on a TestView, place the camera and
 * then look at draw(), a single frame, or at drawComplete(), which repeats frames while tiles are
 * awaited. Positions given to the camera or to getHeightAt() count from the region's south-west
 * corner, whereas lookDown() and drapeLine() take full grid coordinates.
 */
#include "tests/engine/TestRegion.h"
#include "tests/engine/TestView.h"

#include <gtest/gtest.h>

#include <random>

using TestRegion::picture;

namespace {

using QuadTreeMediatorTest = DrawingTest;

// Tiles of level 6 are 8192 / 64 = 128 m wide and have a sample every 8 m. That is one level
// deeper than the picture(5) opened with them.
std::unique_ptr<TestRegion::Heights> hills()
{
    return std::make_unique<TestRegion::Heights>(TestRegion::hillsAt, 6);
}

std::unique_ptr<TestRegion::Heights> plane()
{
    return std::make_unique<TestRegion::Heights>(TestRegion::planeAt, 3);
}

// The comparison is exact, so a pixel merely blended with magenta does not count. Ground cannot be
// taken for background, since the picture's levels 0 to 5 have a blue of at most 240. An empty
// picture gives false.
bool showsBackground(const QImage &image)
{
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (image.pixel(x, y) == qRgb(255, 0, 255))
                return true;
        }
    }
    return false;
}

} // namespace

TEST_F(QuadTreeMediatorTest, theMapIsThereAtOnceAndThenBecomesFine)
{
    TestView view(658, 542);
    ASSERT_TRUE(view.terrain.open(QString(), picture(3)));
    view.lookDown(3454096, 5684096, 4200);

    const QImage first = view.draw();
    // Blue 0 is level 0: the root stands in for the finer tiles, which needsRedraw() reports as
    // still to come.
    EXPECT_EQ(view.middle(first).blue(), 0);
    EXPECT_TRUE(view.terrain.needsRedraw());

    const QImage complete = view.drawComplete();
    keepPicture(complete, "map");
    // The eye is above the centre, where red and green are 255 * 4096 / 8192 = 127.5. From this
    // height level 1 is fine enough, hence blue 60.
    EXPECT_EQ(view.middle(complete).blue(), 60);
    EXPECT_NEAR(view.middle(complete).red(), 128, 2);
    EXPECT_NEAR(view.middle(complete).green(), 128, 2);
    EXPECT_FALSE(view.terrain.needsRedraw());

    // Nearer to the ground the picture's last level is wanted, and 3 * 60 = 180.
    view.lookDown(3454096, 5684096, 500);
    EXPECT_EQ(view.middle(view.drawComplete()).blue(), 180);
}

TEST_F(QuadTreeMediatorTest, synchronousFramesAreCompleteAtOnce)
{
    TestView view(658, 542);
    ASSERT_TRUE(view.terrain.open(QString(), picture(3)));
    view.terrain.setSynchronous(true);
    view.lookDown(3454096, 5684096, 500);
    EXPECT_EQ(view.middle(view.draw()).blue(), 180);
}

TEST_F(QuadTreeMediatorTest, withoutSubstitutesMissingTilesShowTheBackground)
{
    TestView view(658, 542);
    ASSERT_TRUE(view.terrain.open(QString(), picture(3)));
    // Without this option no coarser tile fills in, so the first frame leaves the middle magenta
    // until level 3 has arrived.
    view.terrain.setTileDrawOption(false);
    view.lookDown(3454096, 5684096, 500);
    EXPECT_EQ(view.middle(view.draw()), QColor(255, 0, 255));
    EXPECT_EQ(view.middle(view.drawComplete()).blue(), 180);
}

TEST_F(QuadTreeMediatorTest, noCracksOpenBetweenTilesWhileLoadingOrAfter)
{
    TestView view(400, 300);
    std::mt19937 random(7);
    // Takes the generator by reference, so that each call advances it; a copy would give the same
    // numbers again and again.
    const auto between = [&](double low, double high) {
        return std::uniform_real_distribution<>(low, high)(random);
    };
    for (int i = 0; i < 100; ++i) {
        // A region opened anew has its tiles to load again, so every tenth camera starts with a
        // bare tree and the others with what earlier cameras have left.
        if (i % 10 == 0) {
            ASSERT_TRUE(view.terrain.open(hills(), picture(5)));
        }
        const P3D eye(between(2000, 6000), between(2000, 6000), between(500, 1500));
        // Steep enough to keep the region's border out of the picture.
        const V3D down(between(-1, 1), between(-1, 1), between(-3, -1.5));
        view.display.getCamera()->setLookAt(eye, eye + down, {0, 0, 1});
        view.display.getCamera()->setDepthRange(10, 20000);

        // draw() does not wait for tiles, so these frames catch the states in which coarse and
        // fine tiles lie side by side.
        for (int frame = 0; frame < 5; ++frame)
            ASSERT_FALSE(showsBackground(view.draw())) << "camera " << i << ", frame " << frame;
        ASSERT_FALSE(showsBackground(view.drawComplete())) << "camera " << i;
    }
}

TEST_F(QuadTreeMediatorTest, theRimOfTheRegionIsNoWall)
{
    TestView view(400, 300);
    ASSERT_TRUE(view.terrain.open(plane(), picture(3)));
    const double rim = TestRegion::planeAt(TestRegion::west + 4096, TestRegion::south);
    // The camera stands 500 m south of the region and looks north, down at the rim, which
    // therefore crosses the middle row, 150. Rows 135 to 139 lie beyond the rim and must show
    // ground; rows 160 to 164 lie in front of it and must show none.
    view.display.getCamera()->setLookAt({4096, -500, rim + 200}, {4096, 0, rim}, {0, 0, 1});
    view.display.getCamera()->setDepthRange(10, 20000);
    const QImage image = view.drawComplete();
    EXPECT_FALSE(showsBackground(image.copy(195, 135, 10, 5)));
    EXPECT_TRUE(showsBackground(image.copy(195, 160, 10, 5)));
}

TEST_F(QuadTreeMediatorTest, nothingHangsBelowTheRim)
{
    TestView view(400, 300);
    ASSERT_TRUE(view.terrain.open(plane(), picture(3)));
    const double rim = TestRegion::planeAt(TestRegion::west + 4000, TestRegion::south);
    view.display.getCamera()->setDepthRange(10, 20000);
    // The last eye is 50 m below the rim and would see anything hanging from it. The strip starts
    // at row 165, not 150, because the rim falls towards the west and so sinks on the left of the
    // picture.
    for (const double above : {200, 20, -50}) {
        view.display.getCamera()->setLookAt({3800, -2000, rim + above}, {4000, 0, rim}, {0, 0, 1});
        const QImage below = view.drawComplete().copy(0, 165, 400, 135);
        QImage background = below;
        background.fill(Qt::magenta);
        EXPECT_TRUE(below == background) << above << " m above the rim";
    }
}

TEST_F(QuadTreeMediatorTest, heightsAreThoseOfTheSceneBeforeTheFirstFrame)
{
    // No display takes part here: the heights must be there as soon as open() returns. At 4096 m
    // the plane is at 200 + 0.05 * 4096 = 404.8, and a height scale of 2 doubles that. One metre
    // west of the region there is no height.
    QuadTreeMediator terrain;
    ASSERT_TRUE(terrain.open(plane(), picture(3)));
    EXPECT_EQ(terrain.getOrigin(), P2D(3450000, 5680000));
    double height = 0;
    ASSERT_TRUE(terrain.getHeightAt(4096, 4096, height));
    EXPECT_NEAR(height, 404.8, 0.001);
    terrain.setHeightScale(2);
    ASSERT_TRUE(terrain.getHeightAt(4096, 4096, height));
    EXPECT_NEAR(height, 809.6, 0.001);
    EXPECT_FALSE(terrain.getHeightAt(-1, 4096, height));
}

TEST_F(QuadTreeMediatorTest, aLineLiesOnEveryTileThatIsDrawnOnce)
{
    TestView view(800, 600);
    ASSERT_TRUE(view.terrain.open(plane(), picture(3)));
    view.display.getCamera()->setLookAt({4000, 1000, 900}, {4000, 2000, 600}, {0, 0, 1});
    view.display.getCamera()->setDepthRange(10, 20000);
    std::vector<P3D> line;
    std::map<unsigned, int> reported;
    view.terrain.setTileDrawnHook([&](unsigned key, int tile) {
        ++reported[key];
        view.terrain.drapeLine(
            tile, {{3450100, 5680100}, {3450100.01, 5680100}, {3452000, 5683000}}, line);
    });
    // While tiles load, frames report coarser tiles too and the same key several times. The lists
    // are therefore emptied once all is loaded, and a single further frame is counted.
    view.drawComplete();
    line.clear();
    reported.clear();
    view.draw();

    EXPECT_GT(reported.size(), 4u);
    for (const auto &[key, count] : reported) {
        EXPECT_EQ(count, 1);
        // A key divided by 4 is its parent's key; both drawn in one frame would cover the same
        // ground twice.
        EXPECT_EQ(reported.count(key / 4), 0u) << "a tile and its parent";
    }
    ASSERT_GT(line.size(), 100u);
    line.clear();
    // On the root, key 3, the long piece measures sqrt(1900² + 2900²), about 3467 m. That takes 7
    // steps of at most 512 m and so 8 points, given relative to the south-west corner.
    view.terrain.drapeLine(3, {{3450100, 5680100}, {3450100.01, 5680100}, {3452000, 5683000}},
                           line);
    ASSERT_EQ(line.size(), 8u); // 512 m between samples; the second point is too near the first
    for (const P3D &p : line)
        EXPECT_NEAR(p.z, 200 + 0.05 * p.x, 0.01);
    EXPECT_EQ(line.back().x, 2000);

    // A key that is not in the tree adds nothing to the line.
    view.terrain.drapeLine(123456, {{3450100, 5680100}, {3452000, 5683000}}, line);
    EXPECT_EQ(line.size(), 8u);
}

TEST_F(QuadTreeMediatorTest, damagedTilesLeaveTheirParentInPlace)
{
    struct Case
    {
        const char *fault;
        unsigned brokenHeights, brokenPicture;
        bool isComplete;
    };
    // Keys 13 and 14 are the north-east and south-west children of the root. 0 is no tile's key,
    // as the root has 3, so it damages nothing.
    const Case cases[] = {
        {"heights", 13, 0, false},
        {"picture", 0, 14, false},
        {"none", 0, 0, true},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        TestView view(658, 542);
        auto heights = plane();
        heights->damaged.insert(c.brokenHeights);
        auto source = std::make_unique<TestRegion::Picture>(3);
        source->damaged.insert(c.brokenPicture);
        auto map = std::make_unique<MapPicture>();
        map->open(std::move(source));
        ASSERT_TRUE(view.terrain.open(std::move(heights), std::move(map)));
        // The view goes straight down, so up must be north; the z axis would be parallel to the
        // view.
        view.display.getCamera()->setLookAt({4000, 4000, 3000}, {4000, 4000, 0}, {0, 1, 0});
        view.display.getCamera()->setDepthRange(10, 20000);

        const QImage image = view.drawComplete();
        // A damaged tile is not awaited for ever: redrawing ends, and only hasAllTileData() tells
        // that something is missing. The middle lies over tile 14, yet damage to 13 keeps it at
        // blue 0 too, since the root is replaced by all four children or by none.
        EXPECT_FALSE(view.terrain.needsRedraw());
        EXPECT_EQ(view.terrain.hasAllTileData(), c.isComplete);
        EXPECT_EQ(view.middle(image).blue() > 0, c.isComplete);
    }
}

TEST_F(QuadTreeMediatorTest, whereTheFilesHaveNoTerrainThereIsNone)
{
    TestView view(658, 542);
    auto heights = plane();
    heights->absent.insert(13);
    ASSERT_TRUE(view.terrain.open(std::move(heights), picture(3)));
    view.display.getCamera()->setLookAt({4096, 4096, 9000}, {4096, 4096, 0}, {0, 1, 0});
    view.display.getCamera()->setDepthRange(10, 20000);
    const QImage image = view.drawComplete();
    keepPicture(image, "absent");
    // Absent ground, unlike damaged ground, counts as complete. North is up and the picture's
    // centre is (329, 271), so (400, 200) lies in the absent north-east quarter and (250, 200) in
    // the north-west one.
    EXPECT_TRUE(view.terrain.hasAllTileData());
    EXPECT_EQ(image.pixelColor(400, 200), QColor(255, 0, 255));
    EXPECT_NE(image.pixelColor(250, 200), QColor(255, 0, 255));
    double height = 0;
    EXPECT_FALSE(view.terrain.getHeightAt(6000, 6000, height));
}
