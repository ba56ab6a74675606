/*
 * Checks the profiles and picture positions that a tour derives from a path over an artificial
 * slope. The fixture sets the height scale and the terrain hook before a path is added, and undoes
 * both afterwards because they are shared by the whole process.
 */
#include "HalcyonGui/exchange/TrainingTour.h"

#include "core/ConfigManager.h"
#include "core/TerrainPoint.h"
#include "engine/Camera.h"
#include "tests/geoobjects/Objects.h"

#include <QScopedValueRollback>

/// The ground lies at 500 m and rises by 1 cm a metre to the north; it is drawn twice as high.
struct TrainingTourTest : ObjectsFixture
{
    QScopedValueRollback<int> scale{ConfigManager::instance()->scaleZ, 200};

    TrainingTourTest()
    {
        setTerrainPointHook([](double x, double y) {
            // At the scale of 200 percent, 500 m become 1000 and a rise of 1/100 becomes 1/50.
            return P3D(x - corner.x, y - corner.y, 1000 + (y - corner.y) / 50);
        });
    }
    ~TrainingTourTest() override { setTerrainPointHook({}); }

    TrainingTour tour(const std::vector<V2D> &places)
    {
        return TrainingTour(add(makePath(places)));
    }
};

TEST_F(TrainingTourTest, theProfilesFollowTheLine)
{
    // The line is 305 m long, so samples every 10 m run from 0 to 300: 31 lines and the empty rest
    // after the last break.
    const auto fine =
        tour({{0, 0}, {0, 0}, {3, 0}, {6, 0}, {100, 0}, {100, 205}}).fineProfile().split('\n');
    EXPECT_EQ(fine.size(), 31 + 1);
    EXPECT_EQ(fine[10] + '|' + fine[20] + '|' + fine[30], "100 500|200 501|300 502");

    const auto even = tour({{0, 0}, {0, 12000}}).coarseProfile().trimmed().split('\n');
    ASSERT_EQ(even.size(), 121);
    EXPECT_TRUE(even[60].startsWith("6000.00 "));
    EXPECT_NEAR(even[60].mid(8).toDouble(), 560, 0.5);
    // Steps of 100 m would give 301 samples; the limit of 250 widens them to 30000 / 250 = 120 m.
    const auto level = tour({{0, 0}, {30000, 0}}).coarseProfile().trimmed().split('\n');
    ASSERT_EQ(level.size(), 250);
    EXPECT_EQ(level[1], "120.00 500.00");
    EXPECT_EQ(tour({{0, 0}, {5, 0}}).coarseProfile(), "0.00 500.00\n");
}

TEST_F(TrainingTourTest, samplesOutsideThePictureStayAtItsEdge)
{
    Camera camera; // straight down, 1.75 pixels a metre
    camera.setResolution(525, 350);
    camera.setFovY(90);
    camera.setLookAt({0, 0, 1100}, {0, 0, 1000}, {0, 1, 0});
    const auto pixels = tour({{-205, 0}, {205, 0}}).picturePositions(camera).trimmed().split('\n');
    ASSERT_EQ(pixels.size(), 42);
    EXPECT_EQ(pixels[0] + '|' + pixels[20] + '|' + pixels[41], "8 175|253 175|516 175");
    // The ground here is at 1001, 99 below the camera: 175 - 50 / 99 * 175 is 86.6, cut to 86.
    EXPECT_EQ(tour({{0, 50}, {0, 55}}).picturePositions(camera), "262 86\n");

    camera.setCenter({0, 0, 2000});
    EXPECT_EQ(tour({{0, 0}, {10, 0}}).picturePositions(camera), "0 0\n0 0\n");
}
