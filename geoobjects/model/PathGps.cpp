// Lines as the tracks and routes of GPS receivers.
#include "geoobjects/model/Path.h"

#include "gps/GpsRecords.h"

#include <QSet>
#include <algorithm>

namespace {

// 'a' gives WPa. A prefix of 0 gives plain WP, which keeps a null character out of the name.
QString waypointName(char prefix)
{
    return prefix ? QString("WP") + QLatin1Char(prefix) : QString("WP");
}

} // namespace

Path::Path(const GpsTrack &track) : Path(Line)
{
    setName(track.name);
    appendRecorded({track.points.begin(), track.points.end()});
}

Path::Path(const GpsRoute &route) : Path(Line)
{
    appendRecorded({route.points.begin(), route.points.end()});
}

// Heights of 0, 0 and 212 count as known and all three stay, the zeros too; 0, 0 and 0 count as
// unknown and are cleared. An empty vector adds no point.
void Path::appendRecorded(std::vector<PathPoint> points)
{
    const bool hasHeights = std::any_of(points.begin(), points.end(), [](const PathPoint &point) {
        return point.getHeight() != 0;
    });
    for (PathPoint &point : points) {
        if (!hasHeights)
            point.clearHeight();
        // Filing waits until the line is whole; the two calls after the loop do it once for all
        // points.
        appendPoint(point, true);
    }
    refreshDrawables();
    buildDraping();
}

GpsTrack Path::toGpsTrack() const
{
    GpsTrack track(getName());
    for (const auto &point : m_points)
        track.addPoint(point->toGpsTrackPoint());
    return track;
}

GpsRoute Path::toGpsRoute(char prefix) const
{
    GpsRoute route(getName());
    for (const auto &point : m_points) {
        // Read before the point is added, so it is 0 for the first point, which gets no number,
        // then 1, 2 and so on.
        const int number = route.getNumPoints();
        GpsWaypoint waypoint = point->toGpsWaypoint();
        waypoint.name = waypointName(prefix) + (number > 0 ? QString::number(number) : QString());
        route.addWaypoint(waypoint);
    }
    return route;
}

void Path::appendAsGpsRoute(std::vector<GpsRoute> &routes, char prefix) const
{
    QSet<QString> routeNames, pointNames;
    for (const GpsRoute &other : routes) {
        routeNames += other.name;
        for (const GpsWaypoint &point : other.points)
            pointNames += point.name;
    }

    GpsRoute route(getName());
    // With "Tour" and "Tour1" in the list, a line named "Tour" ends as "Tour2".
    for (int number = 1; routeNames.contains(route.name); ++number)
        route.name = getName() + QString::number(number);

    int number = 1;
    for (const auto &point : m_points) {
        GpsWaypoint waypoint = point->toGpsWaypoint();
        // The counter runs on from point to point, so no name repeats within the route either.
        // When WPa1 and WPa2 are taken, the first point becomes WPa3 and the next one starts its
        // search at WPa4.
        do {
            waypoint.name = waypointName(prefix) + QString::number(number++);
        } while (pointNames.contains(waypoint.name));
        route.addWaypoint(waypoint);
    }
    routes.push_back(std::move(route));
}
