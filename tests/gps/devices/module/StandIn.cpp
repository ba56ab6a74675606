/*
 * Plays the driver libraries of both makers on one global state, which a test reaches through
 * standIn(). Downloads hand this state out, and uploads store what the caller supplies. C linkage
 * keeps the function names plain, so that they can be resolved by name. Where a function returns
 * device.results[__func__], a missing entry is created as 0, which means success, and renaming the
 * function changes its key.
 */
#include "tests/gps/devices/module/StandIn.h"

namespace {

StandIn device;

// Asks for records by rising index until the callback returns something other than 0. The table is
// emptied first, so an upload replaces the one before.
template <class Record>
void getAll(MagellanCallback<Record> get, void *context, std::vector<Record> &records)
{
    records.clear();
    for (Record record; get(unsigned(records.size()), &record, context) == 0;)
        records.push_back(record);
}

// The first non-zero answer of the callback ends the loop and is passed on to the caller.
template <class Record>
int putAll(MagellanCallback<Record> put, void *context, std::vector<Record> &records)
{
    int result = 0;
    for (unsigned i = 0; i < records.size() && result == 0; ++i)
        result = put(i, &records[i], context);
    return result;
}

} // namespace

extern "C" {

StandIn *standIn()
{
    return &device;
}

int SearchOnPort(std::int64_t, int port)
{
    return port == device.results["SearchOnPorts"] ? 0 : 1;
}

int SearchOnPorts(std::int64_t)
{
    return device.results[__func__];
}

int GetTrackCount()
{
    return int(device.suuntoTracks.size());
}

int GetTrackHeader(int number, SuuntoTrackHeader *header)
{
    // Track numbers count from 1, while the route functions below count from 0. at() throws for a
    // number outside the table.
    header->pointCount = int(device.suuntoTracks.at(number - 1).size());
    return device.results[__func__];
}

int GetTrackPoints(int number, SuuntoTrackPoint *points)
{
    // One blank record is written behind the last point, so the caller's buffer needs room for
    // pointCount + 1 records.
    const auto &track = device.suuntoTracks.at(number - 1);
    *std::copy(track.begin(), track.end(), points) = {};
    return device.results[__func__];
}

int GetRouteCount()
{
    return int(device.suuntoRoutes.size());
}

int GetRouteHeader(int index, SuuntoRouteHeader *header)
{
    *header = device.suuntoRoutes.at(index).header;
    return device.results[__func__];
}

int GetRoutePoints(int index, SuuntoRoutePoint *points)
{
    const auto &route = device.suuntoRoutes.at(index).points;
    std::copy(route.begin(), route.end(), points);
    return device.results[__func__];
}

int PutRoute(SuuntoRouteHeader header, const SuuntoRoutePoint *points)
{
    device.suuntoRoutes.push_back({header, {points, points + header.pointCount}});
    return device.results[__func__];
}

void LoadFile() {}
void SaveFile() {}

int UploadToGPS(int, int, MagellanCallback<MagellanWaypointRecord> waypoint,
                MagellanCallback<MagellanRouteRecord> route, MagellanProgress, void *context)
{
    getAll(waypoint, context, device.magellanTables.waypoints);
    getAll(route, context, device.magellanTables.routes);
    return device.results[__func__];
}

int DownloadFromGPS(int, int, MagellanCallback<MagellanWaypointRecord> waypoint,
                    MagellanCallback<MagellanRouteRecord> route, MagellanProgress, void *context)
{
    // Waypoints go ahead of the routes, whose points refer to them by number. If the waypoint
    // callback fails, no route is handed out.
    const int result = putAll(waypoint, context, device.magellanTables.waypoints);
    return result ? result : putAll(route, context, device.magellanTables.routes);
}

int UploadTrackToGPS(int, int, MagellanCallback<MagellanTrackRecord> point, MagellanProgress,
                     void *context)
{
    getAll(point, context, device.magellanTrack);
    return device.results[__func__];
}

int DownloadTrackFromGPS(int, int, MagellanCallback<MagellanTrackRecord> point, MagellanProgress,
                         void *context)
{
    const int result = putAll(point, context, device.magellanTrack);
    return result ? result : device.results[__func__];
}
}
