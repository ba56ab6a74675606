/*
 * Checks that a line without heights is no course while the height map is unreachable, and becomes
 * one once the map is plugged in.
 */
#include "integration/ProjectCourses.h"

#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "tests/support/map/LostHeightMap.h"

#include <QTest>
#include <gtest/gtest.h>

TEST(ProjectCoursesTest, aLineWithoutHeightsIsACourseOnlyWhenTheMapCanTellThem)
{
    const P2D start(3500000, 5600000);
    // The map ends 100 m east of the start, so the second point lies outside it.
    LostHeightMap map({start - V2D(900, 100), start + V2D(100, 900)});
    auto *line = new Path;
    for (const double metres : {0, 200}) { // across the map's edge
        PathPoint point;
        point.setPosition(start + V2D(metres, 0));
        line->appendPoint(point);
    }
    GeoObjectManager::instance()->addObject(line);

    ProjectCourses courses;
    const QString id = courses.list().at(0).idText;
    EXPECT_FALSE(courses.getPath(id));
    map.plugIn();
    // The answer may come later, so the course is asked for again while events are handled.
    EXPECT_TRUE(QTest::qWaitFor([&] { return courses.getPath(id) != nullptr; }));
    const SLPath &course = *courses.getPath(id);
    EXPECT_EQ(course.getPoint(course.getPointCount() - 1)->getHeight(), 300);
    // Otherwise the line would stay in the shared instance for later tests.
    GeoObjectManager::destroyInstance();
}
