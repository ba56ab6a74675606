/*
 * Writes three walks from the landscape's first settlement, to the places whose distance comes
 * nearest to 1500, 4000 and 8000 metres. The loop picks a goal, has the route between the two
 * centres turned into a course and stores it under the next number; the first failure ends the
 * run.
 */
#include "sample/installation/MapCourses.h"

#include "sample/landscape/RoadRoute.h"
#include "sample/training/SampleCourses.h"
#include "training/courses/SLPath.h"

#include <algorithm>

namespace {

SLPath makeCourse(const Landscape &land, const Settlement &from, const Settlement &to,
                  const V2D &corner)
{
    SLPath course;
    course.setName(QString("Von %1 nach %2").arg(from.name, to.name));
    course.setRemark("Auf Straßen und Wegen durch das Musterland.");
    for (const P2D &place : findWalk(land, {from.centre, to.centre})) {
        SLPathPoint point;
        // The route is in the landscape's own coordinates. The corner moves only the map position;
        // the height is looked up at the unmoved place.
        point.setMapPosition(place + corner);
        point.setHeight(land.height(place));
        course.addPoint(point);
    }
    return course;
}

} // namespace

bool writeMapCourses(const QString &installDir, const P2D &corner)
{
    const Landscape &land = Landscape::instance();
    const Settlement &start = land.settlements.front();
    int number = 100;
    for (const double metres : {1500, 4000, 8000}) {
        // The start is 0 metres away and must not become its own goal, hence the large misfit.
        const auto misfit = [&](const Settlement &place) {
            return &place == &start ? Landscape::size
                                    : std::abs(distance(start.centre, place.centre) - metres);
        };
        const Settlement &goal =
            *std::min_element(land.settlements.begin(), land.settlements.end(),
                              [&](auto &a, auto &b) { return misfit(a) < misfit(b); });
        SLPath course = makeCourse(land, start, goal, V2D(corner));
        // Raised before use, so the courses are 101, 102 and 103.
        if (!writeStandardCourse(installDir, course, ++number))
            return false;
    }
    return true;
}
