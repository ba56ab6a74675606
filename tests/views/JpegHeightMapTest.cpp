/*
 * Reads heights back from a small pyramid whose values form a plane, so the right answer at a
 * place is known by formula. SetUp writes 1024 x 1024 pixels of 8 m and loads them afresh for each
 * test. The tests tell two answers apart: 0 outside the map, and an empty optional where the map
 * covers the place but can't read its height.
 */
#include "views/JpegHeightMap.h"
#include "resources/files/MpfPyramidWriter.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>
#include <gtest/gtest.h>

#include <thread>

namespace {

const BBox2D area({3450000, 5680000}, {3458192, 5688192});

// Rises 5 cm per metre eastwards from 200 at the west edge: 4096 m in, that is 200 + 204.8 =
// 404.8.
double plane(double x)
{
    return 200 + 0.05 * (x - area.min.x);
}

struct JpegHeightMapTest : testing::Test
{
    QTemporaryDir dir;
    JpegHeightMap map;

    void SetUp() override
    {
        constexpr int size = 1024, tileSize = 128; // more tiles than the map keeps
        std::vector<float> heights;
        for (int row = 0; row < size; ++row) {
            for (int column = 0; column < size; ++column)
                heights.push_back(plane(area.min.x + (column + 0.5) * area.width() / size));
        }
        ASSERT_TRUE(writeHeightPyramid(dir.filePath("profil.tif.mpf").toStdString(), size, size,
                                       heights, area, tileSize));
        map.setFolder((dir.path() + '/').toUtf8().constData());
        ASSERT_TRUE(map.load("profil.tif.mpf"));
    }
};

} // namespace

TEST_F(JpegHeightMapTest, tellsTheHeightBetweenThePixels)
{
    EXPECT_NEAR(*map.getInterpolatedHeight(3454096, 5684096), 404.8, 0.01);
    EXPECT_NEAR(*map.getInterpolatedHeight(3454099, 5684096), plane(3454099), 0.01);
    // Without interpolation the whole pixel from 4096 to 4104 m has the height of its centre at
    // 4100 m, 405.
    EXPECT_NEAR(*map.getHeight(3454097, 5684096), plane(3454100), 0.01);
    EXPECT_EQ(map.getInterpolatedHeight(3449990, 5684096), 0);
    EXPECT_FALSE(map.containsPoint({3449990, 5684096}));
}

TEST_F(JpegHeightMapTest, aWayThatLeavesTheMapGoesOnAtTheHeightOfItsEdge)
{
    // The last column has its centre 4 m inside the east edge, which gives 200 + 0.05 * 8188 =
    // 609.4.
    const double west = *map.getInterpolatedHeight(area.min), east = plane(area.max.x - 4);
    const std::pair<P2D, double> places[] = {{{3454096, 5684096}, 404.8},
                                             {{3449990, 5684096}, west},
                                             {{3000000, 9000000}, west},
                                             {{3458193, 5679000}, east}};
    for (const auto &[place, height] : places)
        EXPECT_NEAR(*map.getNearestHeight(place), height, 0.01) << place.x;
    EXPECT_EQ(JpegHeightMap().getNearestHeight(area.min), 0);
}

TEST_F(JpegHeightMapTest, answersSeveralThreads)
{
    std::vector<std::thread> threads;
    std::atomic<int> wrong = 0;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&, i] {
            for (int step = 0; step < 200; ++step) {
                // Stays at least 92 m inside the area, away from the edges. The offset of 1009 m
                // per thread, nearly a tile of 1024 m, makes the threads want different tiles at
                // once.
                const double x = area.min.x + 100 + (step * 37 + i * 1009) % 8000;
                const double y = area.min.y + 100 + (step * 911) % 8000;
                wrong += std::abs(*map.getInterpolatedHeight(x, y) - plane(x)) > 0.01;
            }
        });
    }
    for (std::thread &thread : threads)
        thread.join();
    EXPECT_EQ(wrong, 0);
}

TEST_F(JpegHeightMapTest, keepsTheOldMapWhenAnotherCantBeRead)
{
    EXPECT_FALSE(map.load("missing.mpf"));
    EXPECT_NEAR(*map.getInterpolatedHeight(3454096, 5684096), 404.8, 0.01);
}

TEST_F(JpegHeightMapTest, knowsNothingWhileTheDiskIsAwayAndAllWhenItIsBack)
{
    const QString away = dir.path() + ".away";
    ASSERT_TRUE(QDir().rename(dir.path(), away));
    EXPECT_FALSE(map.getInterpolatedHeight(3454096, 5684096));
    EXPECT_FALSE(map.getHeight(3454096, 5684096));
    EXPECT_EQ(map.getInterpolatedHeight(3449990, 5684096), 0) << "outside the map";

    ASSERT_TRUE(QDir().rename(away, dir.path()));
    // Polled, as the map need not try the disk again at the first question after a failure.
    EXPECT_TRUE(QTest::qWaitFor([&] { return map.getHeight(3454096, 5684096).has_value(); }));
}
