/*
 * Converts between the packed records of the library and the program's own waypoints and routes. A
 * route record holds no coordinates, only places in the waypoint table of its transfer, so both
 * readers of a transfer resolve routes through the same index check before they convert entries.
 * An entry that a route names is left out of the loose waypoints.
 */
#include "gps/devices/MagellanRecords.h"

#include "gps/RecordFields.h"

#include <set>

namespace {

GpsWaypoint toGpsWaypoint(const MagellanWaypointRecord &record)
{
    GpsWaypoint point(readFixedText(record.name), record.longitude, record.latitude,
                      record.altitude);
    point.setComment(readFixedText(record.comment));
    point.symbol = record.symbol;
    point.hasSymbol = true;
    return point;
}

/// The indexes of a route's points in a table of \a size waypoints.
std::vector<std::size_t> indexesOf(const MagellanRouteRecord &route, std::size_t size)
{
    // A count outside 0 to 30 is taken to mean the whole array. With a count of -1 all 30 entries
    // are looked at, and those holding 0 drop out below.
    const int capacity = MagellanRouteRecord::capacity, count = route.pointCount;
    std::vector<std::size_t> indexes;
    for (int i = 0; i < (count < 0 || count > capacity ? capacity : count); ++i) {
        const int place = route.points[i];
        // Places count from 1. In a table of 5 waypoints, 5 becomes index 4, while 0 and 6 are
        // dropped, so callers can index the table without a check.
        if (place >= 1 && std::size_t(place) <= size)
            indexes.push_back(place - 1);
    }
    return indexes;
}

} // namespace

MagellanWaypointRecord toMagellanRecord(const GpsWaypoint &point, std::size_t nameLength)
{
    const GpsPosition &place = point.position;
    MagellanWaypointRecord record{
        place.latitude, place.longitude, place.hasAltitude ? place.altitude : 0, 0, {}, {}, {}};
    writeFixedText(record.name, point.name, nameLength);
    writeFixedText(record.comment, point.comment);
    return record;
}

std::vector<GpsWaypoint> MagellanTransfer::waypointsOutsideRoutes() const
{
    std::set<std::size_t> used;
    for (const MagellanRouteRecord &route : routes) {
        for (std::size_t index : indexesOf(route, waypoints.size()))
            used.insert(index);
    }
    std::vector<GpsWaypoint> points;
    for (std::size_t index = 0; index < waypoints.size(); ++index) {
        const GpsWaypoint point = toGpsWaypoint(waypoints[index]);
        if (!used.count(index) && point.position.isOnEarth())
            points.push_back(point);
    }
    return points;
}

std::vector<GpsRoute> MagellanTransfer::toGpsRoutes() const
{
    std::vector<GpsRoute> list;
    for (const MagellanRouteRecord &record : routes) {
        GpsRoute &route = list.emplace_back(readFixedText(record.name));
        for (std::size_t index : indexesOf(record, waypoints.size())) {
            const GpsWaypoint point = toGpsWaypoint(waypoints[index]);
            const GpsPosition &place = point.position;
            // A point with both coordinates 0 counts as empty; one that merely lies on the equator
            // or the prime meridian stays.
            if (place.isOnEarth() && (place.latitude != 0 || place.longitude != 0))
                route.addWaypoint(point);
        }
    }
    return list;
}
