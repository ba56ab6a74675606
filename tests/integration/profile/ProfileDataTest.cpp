/*
 * Feeds short hand-made lines to ProfileData and compares the samples with numbers that can be
 * worked out on paper. A path goes in through the constructor; recompute() cuts it into samples
 * and derives the heights, gradients, speeds and times that it lacks; the series, the single
 * values and the texts are then read from these samples. Heights come from a height map only in
 * the two tests that set one up.
 */
#include "integration/profile/ProfileData.h"

#include "integration/profile/ProfileTexts.h"
#include "resources/files/MpfPyramidWriter.h"
#include "tests/integration/profile/Lines.h"
#include "tests/support/map/LostHeightMap.h"
#include "tests/support/map/TestInstallation.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"

#include <QScopedValueRollback>
#include <QTest>
#include <gtest/gtest.h>

using namespace ProfileCurve;

namespace {

struct ProfileDataTest : testing::Test, Lines
{
    static ProfileData computed(Path *path, double window = 0)
    {
        ProfileData data(path);
        data.setSmoothingWindow(window);
        data.recompute();
        return data;
    }

    // ASSERT_EQ leaves only this helper, not the test that calls it. It keeps the loop from
    // reading past the end of the shorter list.
    static void expectNear(const QVector<double> &values, const QVector<double> &expected)
    {
        ASSERT_EQ(values.size(), expected.size());
        for (int i = 0; i < values.size(); ++i)
            EXPECT_NEAR(values[i], expected[i], 1e-4) << i;
    }

    static std::string joined(const QStringList &texts) { return texts.join(' ').toStdString(); }

    TestInstallation installation;
};

TEST_F(ProfileDataTest, cutsSegmentsIntoStepsOfAtMostFortyMetres)
{
    // A segment gets int(length / 40) + 1 steps: 100 m become three of 33.3 m, exactly 40 m are
    // halved, and 39 m stay whole. The last segment has no length, but its end point still gets a
    // sample.
    const ProfileData data = computed(withHeights({0, 100, 140, 179, 179}, {0, 0, 0, 0, 0}));
    expectNear(data.getAxis(false, false), {0, .0333, .0667, .1, .12, .14, .179, .179});
    // With the second flag only the path's own points remain, without the samples put between
    // them.
    expectNear(data.getAxis(false, true), {0, .1, .14, .179, .179});
    EXPECT_EQ(data.getSeries(CurveHeight, false, true).size(), 5);
    expectNear(computed(withHeights({0, 5e6, 10}, {0, 0, 0})).getAxis(false, false),
               {0, 5000, 9999.99}); // a stray point
    // A curve is asked for by a single bit; 0 has none and 3 has two.
    for (const int noCurve : {0, 3, 64})
        EXPECT_TRUE(data.getSeries(noCurve, false, false).isEmpty());
}

TEST_F(ProfileDataTest, smoothsFromTheUnsmoothedValuesAndOnlyFromFortyMetresOn)
{
    Path *path = withHeights({0, 400}, {0, 100});
    const auto heights = computed(path, 100).getSeries(CurveHeight, false, false);
    EXPECT_EQ(heights.size(), 12);
    // The samples lie 400 / 11 m apart, each 9.09 m higher than the last. The third has equal
    // neighbours on both sides, so its mean is its own height, 200 / 11 = 18.18; it would be off
    // if the smoothed values before it were used. At the start one side is missing, which lifts 0
    // to 2.51.
    expectNear(heights.mid(0, 3), {2.51249, 9.24569, 18.18182});
    EXPECT_EQ(computed(path, 39.9).getMinHeight(), 0);
    EXPECT_GT(computed(path, 40).getMinHeight(), 0);
}

TEST_F(ProfileDataTest, assumesSpeedsByTheGradient)
{
    const double gradients[] = {0, .075, .15, .2, -.15};
    const ProfileData data = computed(line({0, 30, 60, 90, 120}, [&](PathPoint &point, int i) {
        point.setInclination(gradients[i]);
    }));
    // In km/h. The gradient of 7.5 % lies halfway between 0 and 15 %, and so does its speed
    // between 10 and 2.
    expectNear(data.getSeries(CurveSpeed, false, false), {10, 6, 2, 1.3333, 20});
    // Each step climbs by the mean of the gradients at its ends: 30 m * (0 + 0.075) / 2 = 1.125 m,
    // then 30 m * (0.075 + 0.15) / 2 = 3.375 m more.
    expectNear(data.getSeries(CurveHeight, false, false), {0, 1.125, 4.5, 9.75, 10.5});
    // A step is ridden at the speed of its end: 30 m at 6 km/h take 18 s, at 2 km/h 54 s. The last
    // takes 5.4 s, of which the whole seconds count.
    EXPECT_EQ(data.getDuration(), 18 + 54 + 81 + 5);
    // A path without times gets a made-up clock that starts here.
    EXPECT_EQ(data.getSample(0)->getDateTime(), QDate(2000, 1, 1).startOfDay());
}

TEST_F(ProfileDataTest, heightsFromGradientsNeverLieBelowZero)
{
    const ProfileData data =
        computed(line({0, 30, 60}, [](PathPoint &point, int) { point.setInclination(-.1); }));
    // Starting from 0 the line would fall to -6 m, so the whole curve is lifted by 6 m.
    expectNear(data.getSeries(CurveHeight, false, false), {6, 3, 0});
}

TEST_F(ProfileDataTest, derivesGradientsFromHeightsAndSpeedsFromTimes)
{
    const double heights[] = {100, 102, 102, 102, 99};
    const ProfileData data = computed(line({0, 20, 20, 20, 50}, [&](PathPoint &point, int i) {
        point.setHeight(heights[i]);
        point.setDateTime(timeAt(10 * i));
    }));
    // The values are those of segments 1 cm longer, 2 / 20.01 and 3 / 30.01. The point in the
    // middle of the halt has no length on either side and keeps the gradient before it.
    expectNear(data.getSeries(CurveGradient, false, false),
               {9.995, 9.995, 9.995, -9.99667, -9.99667});
    // A point gets the mean of the segments beside it. They have 7.2, 0, 0 and 10.8 km/h, so the
    // second point gets 3.6 and the fourth 5.4.
    expectNear(data.getSeries(CurveSpeed, false, false), {7.2, 3.6, 0, 5.4, 10.8});
    // The pace at a standstill would be infinite; 10000 takes its place.
    EXPECT_EQ(data.getSeries(CurveSpeed, true, false)[2], 10000);
    // The mean height is that of the five samples, 505 / 5 = 101. The least speed is 3.6, because
    // the 0 of the halt does not count.
    EXPECT_EQ(joined(ProfileTexts::overviewCells(data, false)),
              "0.050 00:40 102.0 99.0 101.0 2 3 10.0 10.0 3.6 10.8 6.7 - - - - - - - - -");
}

TEST_F(ProfileDataTest, missingHeightsComeFromTheMapAndNeverDropToSeaLevel)
{
    const std::string file = installation.filePath("heights.mpf").toStdString();
    const BBox2D area({start.x - 50, start.y - 100}, {start.x + 150, start.y + 100});
    ASSERT_TRUE(writeHeightPyramid(file, 128, 128, std::vector<float>(128 * 128, 300), area, 128));
    JpegHeightMap map;
    ASSERT_TRUE(map.load(file.c_str()));
    // Declared after map, so the global pointer is put back before the map is destroyed.
    const QScopedValueRollback useMap(g_heightMap, &map);

    const ProfileData drawn = computed(line({0, 100}, [](PathPoint &, int) {}));
    EXPECT_EQ(drawn.getCurveMask(), CurveHeight | CurveGradient | CurveSpeed);
    expectNear(drawn.getSeries(CurveHeight, false, false), {300, 300, 300, 300});

    // The map ends 150 m east of the start, so the last point at 200 m gets no height from it and
    // keeps the 600 of the point before.
    const ProfileData leavingTheMap = computed(line({0, 100, 200}, [](PathPoint &point, int i) {
        if (i == 1)
            point.setHeight(600);
    }));
    expectNear(leavingTheMap.getSeries(CurveHeight, false, false),
               {300, 400, 500, 600, 600, 600, 600});
}

TEST_F(ProfileDataTest, heightsThatTheMapCantTellAreLeftOutUntilItIsBack)
{
    // The line begins where the map has been read already, and ends where it has not.
    LostHeightMap map({{start.x - 100, start.y - 100}, {start.x + 200, start.y + 50}});
    ProfileData drawn(line({0, 150}, [](PathPoint &, int) {}));
    ProfileData recorded(line({0, 50, 100, 150}, [](PathPoint &point, int i) {
        if (i == 0)
            point.setHeight(800);
    }));
    drawn.recompute();
    recorded.recompute();
    EXPECT_FALSE(drawn.hasHeights());
    // Had the missing heights gone in as 0, the minimum would be 0.
    EXPECT_EQ(recorded.getMinHeight(), 800);
    EXPECT_FALSE(recorded.recompute()) << "nothing new to show";

    map.plugIn();
    // The heights need not be there at the first call, so recompute() is repeated, with events
    // handled in between, until it has brought them.
    EXPECT_TRUE(QTest::qWaitFor([&] { return drawn.recompute() && drawn.hasHeights(); }));
    EXPECT_EQ(drawn.getMinHeight(), 300);
    EXPECT_FALSE(drawn.recompute());
}

TEST_F(ProfileDataTest, computesAgainOnlyAfterAChange)
{
    Path *path = training("Runde", 100);
    ProfileData data = computed(path);
    const std::pair<const char *, std::function<void()>> changes[] = {
        {"whole height", [&] { path->getPoint(0)->setHeight(501); }},
        {"time", [&] { path->getPoint(1)->setDateTime(timeAt(99)); }},
        {"window", [&] { data.setSmoothingWindow(1); }},
        {"speeds",
         [&] {
             data.setAssumedSpeeds({1, 1, 1, 1, 1});
         }},
        {"no points", [&] { path->removeAllPoints(); }},
    };
    // The EXPECT_FALSE at the head of a round also shows that the change before has been taken in
    // completely. A window of 1 m counts as a change although smoothing starts at 40 m. Removing
    // the points has to come last, since other changes need points 0 and 1.
    for (const auto &[name, change] : changes) {
        EXPECT_FALSE(data.recompute()) << name;
        change();
        EXPECT_TRUE(data.recompute()) << name;
    }
    EXPECT_EQ(joined(ProfileTexts::valuesAt(data, 0, {})), "- - - - - - 0:00 0:00");
}

TEST_F(ProfileDataTest, readsTheValuesAtAPosition)
{
    // 48 km at 10 m/s take 80 minutes. At 36.72 km 61.2 minutes have gone and 18.8 are left, and
    // the pulse is 100 + 60 * 0.765 = 145.9. On a time axis the last two texts are distances
    // instead.
    const ProfileData data = computed(training("Runde", 48000));
    const struct
    {
        const char *name;
        double x;
        ProfileAxes axes;
        const char *values;
    } cases[] = {
        {"distance", 36.72, {}, "2336.0 5.0 36.0 146 150.0 - 1:01 0:18"},
        {"the very end", 48, {}, "2900.0 5.0 36.0 160 150.0 - 1:20 0:00"},
        {"time and pace", 0, {true, true}, "500.0 5.0 1.7 100 150.0 - 0.00 48.00"},
        {"the last second", 80, {true, false}, "2900.0 5.0 36.0 160 150.0 - 48.00 0.00"},
        {"before the start", -1, {}, "- - - - - - - -"},
        {"past the end", 80.1, {true, false}, "- - - - - - - -"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(joined(ProfileTexts::valuesAt(data, c.x, c.axes)), c.values) << c.name;
}

TEST_F(ProfileDataTest, followsThePulseOfARiderWhoStandsStill)
{
    const ProfileData data = computed(line({0, 10, 10, 10, 20}, [](PathPoint &point, int i) {
        point.setDateTime(timeAt(3 * i));
        point.setPulse(150 - 10 * i);
        point.setSpeed(0);
    }));
    // 7 s lie between the samples at 6 and 9 s. The earlier one counts, with its 130, and not a
    // mean of both.
    EXPECT_EQ(data.valueAt(7, true, CurvePulse, false), 130);
    EXPECT_EQ(data.valueAt(7, true, CurveSpeed, true), 10000);
    // This takes minutes: 11 s come after the sample at 9 s, which lies at 10 m.
    EXPECT_EQ(data.distanceAtTime(11. / 60), 10);
    EXPECT_EQ(ProfileTexts::valuesAt(data, 0, {true, true})[2], "<<");
}

} // namespace
