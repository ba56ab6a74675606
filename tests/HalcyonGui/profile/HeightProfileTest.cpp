#include "HalcyonGui/profile/HeightProfile.h"

#include "HalcyonGui/profile/ProfileAxes.h"
#include "HalcyonGui/profile/ProfileTables.h"
#include "HalcyonGui/profile/ZoneCharts.h"
#include "core/ConfigManager.h"

#include <QPainter>
#include <QScopedValueRollback>
#include <gtest/gtest.h>

namespace {

using Numbers = std::vector<double>;

HeightProfile eastwards(double length, const std::function<std::optional<double>(double)> &heightAt)
{
    return HeightProfile::along({{0, 0}, {length, 0}}, 40,
                                [&](const P2D &place) { return heightAt(place.x); });
}

ProfileSeries seriesOf(const Numbers &heightEveryKilometre)
{
    SourcePointArray points;
    for (const double height : heightEveryKilometre)
        points.emplace_back(1000.0 * points.size(), 0, height);
    ProfileSeries series;
    series.setSourcePoints(points);
    series.buildFromSource();
    return series;
}

} // namespace

TEST(HeightProfileTest, measuresAlongTheSlopeAndItsSeriesOnTheLevel)
{
    const HeightProfile climb = eastwards(50, [](double x) { return std::min(30.0, 0.75 * x); });
    EXPECT_EQ(climb.distances, Numbers({0, 50, 60}));
    EXPECT_EQ(Numbers({climb.series.getPoint(1).x, climb.series.getPoint(2).x}), Numbers({40, 50}));

    const HeightProfile level = eastwards(100, [](double) { return -3.7; });
    EXPECT_EQ(level.distances, Numbers({0, 40, 80, 100}));
    EXPECT_EQ(ProfileTables::toText(level).toStdString(),
              "Streckenlänge (m)\tHöhewerte (m)\tMarkierung\n"
              "0\t\t-3\t\t* 0\n40\t\t-3\t\t\n80\t\t-3\t\t\n100\t\t-3\t\t* 1\n");

    for (const double length : {0.0, 1e12, double(NAN)})
        EXPECT_TRUE(eastwards(length, [](double) { return 0; }).isEmpty()) << length;
}

TEST(HeightProfileTest, aSteadySlopeReadsTheSameEverywhere)
{
    const HeightProfile profile = eastwards(4000, [](double x) { return 0.05 * x; });
    for (const double distance : {0.0, 10.0, 45.0, 2000.0, 9999.0})
        EXPECT_NEAR(profile.placeAt(distance).gradient, 5, 1e-6) << distance;
    EXPECT_NEAR(profile.placeAt(profile.totalLength() / 8).position.x, 500, 1e-6);
}

TEST(HeightProfileTest, theSeriesGivesTotalsGradientsAndTimes)
{
    ProfileSeries series = seriesOf({0, 50, 200, 203, 183, 83});
    EXPECT_NEAR(series.getMinAscentGradient(), 5, 1e-9); // 0.3 % is as good as level
    EXPECT_NEAR(series.getMaxAscentGradient(), 15, 1e-9);
    EXPECT_NEAR(series.getMinDescentGradient(), -2, 1e-9);
    EXPECT_NEAR(series.getMaxDescentGradient(), -10, 1e-9);
    EXPECT_EQ(seriesOf({100, 50, 40}).getMaxAscentGradient(), 0); // it only falls

    series.computeDuration(20, 40, 30);
    EXPECT_NEAR(series.getCumulativeMinutes()[2], 2.4 + 3, 1e-9);
    EXPECT_NEAR(series.getSegmentSpeeds()[4], 32, 1e-9);

    QScopedValueRollback smoothing(ConfigManager::instance()->smoothing, 0);
    EXPECT_EQ(Numbers({series.getSumAscent(), series.getSumDescent()}), Numbers({203, 120}));
    ConfigManager::instance()->smoothing = 100;
    EXPECT_NEAR(seriesOf({0, 0, 0, 0, 70, 0, 0, 0, 0}).getSumAscent(), 10, 1e-9);
}

TEST(HeightProfileTest, theAxesEndOnRoundNumbers)
{
    for (const auto &[length, ticks, step] :
         {std::array{7340, 10, 800}, {5100, 9, 600}, {10'500, 6, 2000}, {0, 5, 1}}) {
        const DistanceAxis axis = DistanceAxis::forLength(length);
        EXPECT_EQ(std::pair(axis.tickCount, axis.metresPerTick), std::pair(ticks, step)) << length;
    }
    for (const auto &[lowest, highest, lower, upper] : {std::array{412, 498, 400, 500},
                                                        {100, 105, 90, 115},
                                                        {290, 610, 190, 650},
                                                        {-95, 100, -100, 200}}) {
        const HeightAxis axis = HeightAxis::forHeights(lowest, highest);
        EXPECT_EQ(std::pair(axis.lowerLimit, axis.upperLimit), std::pair(lower, upper)) << lowest;
    }
}

TEST(HeightProfileTest, aValueHasTheColourOfItsZone)
{
    const std::vector<int> altitudes{200, 270};
    const struct
    {
        CicloChannel channel;
        int value, zone;
    } cases[] = {{CicloChannel::Pulse, 59, 0},
                 {CicloChannel::Temperature, 39, 5},
                 {CicloChannel::Temperature, 40, 6},
                 {CicloChannel::Cadence, 105, 2},
                 {CicloChannel::Altitude, 210, 1}};
    for (const auto &c : cases)
        EXPECT_EQ(Zones::ofChannel(c.channel, altitudes).zoneOf(c.value), c.zone) << c.value;
    EXPECT_EQ(Zones::ofChannel(CicloChannel::Altitude, altitudes).legend.last(), "261 - 270");
    EXPECT_EQ(Zones::ofGradient().zoneOf(0), 0);
    EXPECT_EQ(Zones::ofGradient().zoneOf(12), 3);

    QImage chart(10, 140, QImage::Format_RGB32);
    chart.fill(Qt::black);
    QPainter painter(&chart);
    drawChannelPlot(painter, chart.size(), {60, 150}, Zones::ofChannel(CicloChannel::Pulse, {}));
    EXPECT_EQ(chart.pixel(5, 51), qRgb(245, 120, 46));
    EXPECT_EQ(chart.pixel(5, 48), qRgb(0, 0, 0));
    EXPECT_EQ(chart.pixel(4, 139), qRgb(0, 0, 0));
    drawChannelPlot(painter, chart.size(), {90}, Zones::ofChannel(CicloChannel::Cadence, {}));
    EXPECT_EQ(chart.pixel(4, 90), qRgb(245, 219, 46));
    EXPECT_EQ(chart.pixel(4, 85), qRgb(0, 0, 0)); // a usual cadence leaves room for a higher one
}
