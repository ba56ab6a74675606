/*
 * Turns lines of a map into courses and checks what fitting to the terrain does to their points
 * and heights. Most tests build a line from distances along one west-east axis, fit it to a
 * made-up terrain, and compare positions, smoothed heights and flags. The last one converts a
 * course to a line and back, which must lose none of the compared values.
 */
#include "integration/CourseLine.h"

#include <gtest/gtest.h>

namespace {

constexpr double east = 3500000, north = 5600000;

struct Place
{
    double metres; ///< to the east
    // Left empty, the point gets no height at all, which is not the same as a height of 0.
    std::optional<double> height = {};
};

CourseLine lineThrough(const std::vector<Place> &places)
{
    Path path;
    for (const Place &place : places) {
        PathPoint point;
        point.setPosition({east + place.metres, north});
        if (place.height)
            point.setHeight(*place.height);
        path.appendPoint(point);
    }
    return CourseLine(path);
}

std::optional<double> plain(const P2D &)
{
    return 300;
}

} // namespace

TEST(CourseLineTest, fittingSplitsLongStepsAndMarksTheFormerPoints)
{
    const struct
    {
        const char *name;
        std::vector<Place> places;
        std::vector<double> metres;
        std::string kept;
    } cases[] = {
        {"100 m", {{0}, {100}}, {0, 33.33, 66.67, 100}, "x..x"},
        {"exactly 40 m", {{0}, {40}}, {0, 20, 40}, "x.x"},
        {"a stop", {{0}, {10}, {10}}, {0, 10, 10}, "xxx"},
        {"a stray point", {{0}, {5e6}, {10}}, {0, 5e6, 10}, "xxx"},
        {"one height missing is not sea level", {{0, 300}, {50}}, {0, 25, 50}, "x.x"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        CourseLine line = lineThrough(c.places);
        ASSERT_TRUE(line.fitToTerrain(plain));
        ASSERT_EQ(line.getNumPoints(), int(c.metres.size()));
        std::string kept;
        for (const auto &point : line.getPoints()) {
            // The length of the string is the index of the current point, so the mark may be added
            // only after this check.
            EXPECT_NEAR(point->getPosition().x - east, c.metres[kept.size()], 0.01);
            EXPECT_NEAR(point->getHeight(), 300, 1e-9);
            kept += point->hasFlag(PathPoint::keptFlag) ? 'x' : '.';
        }
        EXPECT_EQ(kept, c.kept);
    }
}

TEST(CourseLineTest, isNotFittedToHeightsThatNobodyKnows)
{
    const auto unknownAtTheEnd = [](const P2D &position) {
        return position.x < east + 100 ? std::optional(300.) : std::nullopt;
    };
    CourseLine line = lineThrough({{0}, {100}});
    EXPECT_FALSE(line.fitToTerrain(unknownAtTheEnd));
    // A failed fit must not leave inserted points or single heights behind.
    EXPECT_EQ(line.getNumPoints(), 2);
    EXPECT_FALSE(line.getPoint(0)->hasHeight());
    CourseLine recorded = lineThrough({{0, 500}, {100, 510}});
    // With a height at each point the line does not depend on the terrain, so the gap does no
    // harm.
    EXPECT_TRUE(recorded.fitToTerrain(unknownAtTheEnd));
}

TEST(CourseLineTest, heightsAreTheMeanOfFiftyMetresBeforeAndAfter)
{
    CourseLine line = lineThrough({{0, 100}, {30, 200}, {60, 300}, {90, 400}});
    ASSERT_TRUE(line.fitToTerrain(plain));
    // Steps of 30 m are not split. The first point keeps its height; at 30 m the starting height
    // counts twice; at 60 m it is (200 + 300 + 400) / 3 = 300, and at the end (300 + 400) / 2 =
    // 350.
    const double expected[] = {100, (100 + 100 + 200 + 300) / 4., 300, 350};
    for (int i = 0; i < 4; ++i)
        EXPECT_NEAR(line.getPoint(i)->getHeight(), expected[i], 1e-9) << i;

    // The distance never advances, so all 3000 points lie within the same fifty metres.
    CourseLine longStop = lineThrough(std::vector<Place>(3000, {5}));
    ASSERT_TRUE(longStop.fitToTerrain(plain));
    EXPECT_NEAR(longStop.getPoint(2999)->getHeight(), 300, 1e-9);
}

TEST(CourseLineTest, aCourseKeepsItsValuesAsALineAndBack)
{
    SLPathPoint point;
    point.setGeoPosition({-16.6, 28.3});
    point.dateTime = QDateTime({2000, 1, 1}, {0, 5});
    point.inclination = 0.05, point.speed = 7, point.pulse = 130, point.watt = 180, point.rpm = 85;
    SLPath course;
    course.setId(77);
    course.setName("Höhenweg");
    course.setCourseType(CourseType::Sport);
    course.addPoint(point);

    const auto copy = CourseLine(course).toCourse();
    EXPECT_EQ(copy->getId(), 77u);
    EXPECT_EQ(copy->getTitle(0), course.getTitle(0));
    const auto valuesOf = [](const SLPathPoint &p) {
        // The tuple holds references, so both points must outlive the comparison. A value missing
        // from this list is not checked.
        return std::tie(p.geoPosition, p.mapPosition, p.dateTime, p.height, p.inclination, p.speed,
                        p.pulse, p.watt, p.rpm, p.linkID);
    };
    EXPECT_TRUE(valuesOf(*copy->getPoint(0)) == valuesOf(point));
}
