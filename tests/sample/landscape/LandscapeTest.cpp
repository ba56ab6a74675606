/*
 * Tests the shared sample landscape for plausibility and its two renderings for seams. The fixture
 * holds a reference to the one Landscape, which the tests only read, so they may run in any order.
 * The first three tests walk its waters, buildings and symbols; the last passes both painters to
 * expectNoSeam(), which compares overlapping pictures.
 */
#include "sample/landscape/LandCover.h"
#include "sample/landscape/TownPlan.h"
#include "sample/painting/AerialPicture.h"
#include "sample/painting/TopographicMap.h"

#include <gtest/gtest.h>

struct LandscapeTest : testing::Test
{
    const Landscape &land = Landscape::instance();
};

TEST_F(LandscapeTest, watersRunDownhill)
{
    for (const Watercourse &water : land.watercourses) {
        double lowest = land.height(water.line.front());
        // Small bumps pass, but a climb does not: after heights of 100 and 95 the next point may
        // be 102, but not 103.
        for (const P2D &p : water.line) {
            EXPECT_LT(land.height(p), lowest + 8) << water.name.toStdString();
            lowest = std::min(lowest, land.height(p));
        }
    }
}

TEST_F(LandscapeTest, housesStandOnDryLandBesideTheirStreets)
{
    SegmentGrid streets;
    for (std::size_t i = 0; i < land.roads.size(); ++i)
        streets.add(land.roads[i].line, int(i));
    for (const Building &house : land.buildings) {
        EXPECT_LT(land.relief().lakeDepth().at(house.centre), 0);
        const auto nearest = streets.nearest(house.centre, 60);
        // ASSERT ends the test here, as a negative owner would become a huge index into the roads.
        ASSERT_GE(nearest.owner, 0);
        const Road::Kind kind = land.roads[std::size_t(nearest.owner)].kind;
        EXPECT_GT(nearest.distance, house.depth / 2 + halfWidth(kind) - 1);
    }
}

TEST_F(LandscapeTest, symbolsHaveRoomOnTheMap)
{
    for (const PointOfInterest &poi : land.pois) {
        for (const PointOfInterest &other : land.pois) {
            if (&other == &poi)
                continue;
            EXPECT_GT(distance(poi.position, other.position), 50) // 25 pixels of 2 m
                << poi.name.toStdString() << ", " << other.name.toStdString();
        }
    }
}

/// A picture that was drawn in one go is the same as its parts: the tiles have no seams.
template <class Draw>
void expectNoSeam(Draw draw)
{
    constexpr int side = 160;
    const P2D corner(4000, 7600);
    const double step = 2;
    // The whole is 320 by 160 pixels. The east part starts 160 pixels, or 320 units, further right
    // and so has to match its right half.
    const QImage whole = draw({corner, step, 2 * side, side});
    const QImage east = draw({corner + V2D(side * step, 0), step, side, side});
    int different = 0;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const QRgb a = whole.pixel(side + x, y), b = east.pixel(x, y);
            different += std::abs(qRed(a) - qRed(b)) + std::abs(qBlue(a) - qBlue(b)) > 24;
        }
    }
    // Fewer than 51 of the 25600 pixels may differ noticeably.
    EXPECT_LT(different, side * side / 500);
}

TEST_F(LandscapeTest, tilesHaveNoSeams)
{
    const MapLettering lettering(land, 2);
    const TopographicMap map(land);
    expectNoSeam([&](const MapFrame &frame) { return map.draw(frame, lettering); });
    const AerialPicture aerial(land);
    expectNoSeam([&](const MapFrame &frame) { return aerial.draw(frame); });
}
