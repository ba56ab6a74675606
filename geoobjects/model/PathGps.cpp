// Lines as the tracks and routes of GPS receivers.
#include "geoobjects/model/Path.h"

#include "gps/GpsRecords.h"

#include <QSet>
#include <algorithm>

namespace {

/// Receivers and files that know no altitude tell 0: a line that is all 0 has none, and the
/// ground's heights count.
template <class Point>
void appendAll(Path &line, const std::vector<Point> &points)
{
    const bool hasAltitudes = std::any_of(points.begin(), points.end(), [](const Point &point) {
        return point.position.altitude != 0;
    });
    for (Point point : points) {
        point.position.hasAltitude &= hasAltitudes;
        line.appendPoint(PathPoint(point), true);
    }
    line.refreshDrawables();
    line.buildDraping();
}

QString waypointName(char prefix)
{
    return prefix ? QString("WP") + QLatin1Char(prefix) : QString("WP");
}

} // namespace

Path::Path(const GpsTrack &track) : Path(Line)
{
    setName(track.name);
    appendAll(*this, track.points);
}

Path::Path(const GpsRoute &route) : Path(Line)
{
    appendAll(*this, route.points);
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
    for (int number = 1; routeNames.contains(route.name); ++number)
        route.name = getName() + QString::number(number);

    int number = 1;
    for (const auto &point : m_points) {
        GpsWaypoint waypoint = point->toGpsWaypoint();
        do {
            waypoint.name = waypointName(prefix) + QString::number(number++);
        } while (pointNames.contains(waypoint.name));
        route.addWaypoint(waypoint);
    }
    routes.push_back(std::move(route));
}
