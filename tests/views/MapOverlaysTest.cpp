/*
 * Checks what is drawn over a map: the length of the scale bar over a wide range of scales, and
 * the coordinate grid in the map's own system and across a zone border. The grid tests set the
 * systems in the singleton CoordManager before they ask for lines, as the lines depend on them.
 */
#include "core/CoordManager.h"
#include "views/CoordGrid.h"
#include "views/ScaleInfo.h"

#include <gtest/gtest.h>

TEST(ScaleInfoTest, theBarIsARoundLengthBetween80And200Pixels)
{
    for (double metresPerPixel = 0.05; metresPerPixel < 2000; metresPerPixel *= 1.13) {
        const double metres = ScaleInfo::barLength(metresPerPixel);
        EXPECT_GE(metres / metresPerPixel, 80 - 1e-6);
        EXPECT_LE(metres / metresPerPixel, 200 + 1e-6);
    }
    EXPECT_DOUBLE_EQ(ScaleInfo::barLength(10), 1000);
    // Of 200, 500 and 1000 m, which are 67, 167 and 333 pixels here, only 500 fits.
    EXPECT_DOUBLE_EQ(ScaleInfo::barLength(3), 500);
}

struct CoordGridTest : testing::Test
{
    CoordManager &coordinates = *CoordManager::instance();
    const BBox2D area{{3449990, 5679990}, {3458010, 5688010}};

    void SetUp() override { coordinates.setMapSystem(CoordSystem::GaussKrueger, 3); }
    void TearDown() override { coordinates.setDisplaySystem(CoordSystem::GaussKrueger, 0); }
};

TEST_F(CoordGridTest, inTheMapsOwnSystemTheLinesAreStraightAndRound)
{
    coordinates.setDisplaySystem(CoordSystem::GaussKrueger, 0);
    const auto lines = CoordGrid::makeLines(area, 10); // 800 pixels: a line each kilometre
    // Kilometres 3450 to 3458 and 5680 to 5688 lie in the area: nine lines each way.
    EXPECT_EQ(lines.size(), 18u);
    for (const CoordGrid::Line &line : lines) {
        for (const P2D &point : line.points) {
            const double value = line.isNorthing ? point.y : point.x;
            EXPECT_NEAR(value, 1000 * std::round(value / 1000), 0.02);
        }
    }
}

TEST_F(CoordGridTest, aLineNeverLeavesItsZone)
{
    // The border between the zones 32 and 33 of UTM, 12 degrees east, runs through this map.
    coordinates.setMapSystem(CoordSystem::GaussKrueger, 4);
    coordinates.setDisplaySystem(CoordSystem::Utm, 0);
    const P2D border = coordinates.geographicToGrid(12, 51);
    const V2D half(20000, 20000);
    const auto lines = CoordGrid::makeLines(BBox2D(border - half, border + half), 50);
    int atBorder = 0;
    for (const CoordGrid::Line &line : lines) {
        const double first = coordinates.gridToGeographic(line.points.front()).x;
        for (const P2D &point : line.points) {
            const double longitude = coordinates.gridToGeographic(point).x;
            // The product is negative when a point and the line's first one lie on different sides
            // of 12 degrees: 11.9 and 12.1 give -0.01.
            EXPECT_GE((longitude - 12) * (first - 12), -1e-9);
            atBorder += std::abs(longitude - 12) < 1e-6;
        }
    }
    // Lines that stopped short of the border would pass the check above, so enough points must lie
    // on it.
    EXPECT_GT(atBorder, 10);
}
