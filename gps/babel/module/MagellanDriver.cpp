// libtn_wpt.so: Magellan's serial protocol, as gpsbabel speaks it.
#include "gps/RecordFields.h"
#include "gps/babel/Gpsbabel.h"
#include "gps/devices/MagellanRecords.h"

#include <QSet>

extern "C" {
// The definitions below take their C linkage from these declarations. One with other parameters
// would become a C++ overload, and the library would lack the plain name.
MagellanTableFunction UploadToGPS, DownloadFromGPS;
MagellanTrackFunction UploadTrackToGPS, DownloadTrackFromGPS;
}

namespace {

// The numbers are part of the interface: GPSMagellan looks up its messages by them.
enum Result {
    Done = 0,
    NoReceiver = -3,
    UnsupportedFile = -9,
    BadLatitude = -21,
    BadLongitude = -22,
    DoubleName = -26
};

// The whole field, with no place kept for a NUL, which is why names are read back with
// readFixedText().
constexpr std::size_t nameLength = sizeof(MagellanWaypointRecord::name);

Gpsbabel receiverAt(int port, int baud)
{
    return {"magellan,baud=" + QString::number(baud), Gpsbabel::serialDevice(port)};
}

template <class Record>
int getAll(MagellanCallback<Record> get, void *context, std::vector<Record> &records)
{
    // The number of records so far is the index asked for next. A record is stored only after its
    // call succeeded: with three records, calls 0 to 2 fill the list and call 3 reports the end,
    // adding nothing.
    for (Record record{};; records.push_back(record)) {
        const int result = get(unsigned(records.size()), &record, context);
        if (result != Done)
            return result == magellanEndOfList ? Done : result;
    }
}

// The first result other than 0 stops the hand-over and goes back to the caller unchanged.
template <class Record>
int putAll(MagellanCallback<Record> put, void *context, std::vector<Record> &records)
{
    for (unsigned index = 0; index < records.size(); ++index) {
        if (const int result = put(index, &records[index], context))
            return result;
    }
    return Done;
}

/// gpsbabel tells nothing on its way: all lines are reported at once.
int finish(MagellanProgress progress, std::size_t lines, bool isUpload, void *context)
{
    // With no lines, lines - 1 would wrap around to a huge index. For 12 lines the call reports
    // index 11, with a total of 12 when sending and 0 when loading.
    if (lines > 0)
        progress(unsigned(lines - 1), isUpload ? unsigned(lines) : 0, context);
    return Done;
}

/// Routes name their points, so a receiver would mix up two of one name.
int check(const std::vector<MagellanWaypointRecord> &waypoints)
{
    QSet<QString> names;
    for (const MagellanWaypointRecord &point : waypoints) {
        // Written as a negation so that NaN is refused too, since every comparison with it is
        // false.
        if (!(std::abs(point.latitude) <= 90))
            return BadLatitude;
        if (!(std::abs(point.longitude) <= 180))
            return BadLongitude;
        if (names.contains(readFixedText(point.name)))
            return DoubleName;
        names += readFixedText(point.name);
    }
    return Done;
}

/// The points of the routes are among the waypoints already.
MagellanTransfer toTables(const GpsContent &content)
{
    MagellanTransfer tables;
    QHash<QString, int> places;
    for (const GpsWaypoint &point : content.waypoints) {
        tables.waypoints.push_back(toMagellanRecord(point, nameLength));
        // Taken after push_back(), so places count from 1. A name that is not found later gives 0,
        // and of two points with one name the later place stays.
        places.insert(point.name, int(tables.waypoints.size()));
    }
    for (const GpsRoute &route : content.routes) {
        // A route that is longer than a record goes on in the next, from its last point.
        const int step = MagellanRouteRecord::capacity - 1, count = route.getNumPoints();
        // With a capacity of 30, step is 29. A route of 59 points gives two records, points 0 to
        // 29 and 29 to 58; one of 60 adds a third with points 58 and 59. The test for 0 lets a
        // route of one point or none have its record as well.
        for (int first = 0; first == 0 || first < count - 1; first += step) {
            MagellanRouteRecord record{{}, std::min(count - first, step + 1), {}};
            writeFixedText(record.name, route.name);
            for (int i = 0; i < record.pointCount; ++i)
                record.points[i] = places.value(route.points[first + i].name);
            tables.routes.push_back(record);
        }
    }
    return tables;
}

} // namespace

/// The program reads and writes its files by itself, but takes no library without these two.
extern "C" int LoadFile()
{
    return UnsupportedFile;
}

extern "C" int SaveFile()
{
    return UnsupportedFile;
}

int UploadToGPS(int port, int baud, MagellanCallback<MagellanWaypointRecord> getWaypoint,
                MagellanCallback<MagellanRouteRecord> getRoute, MagellanProgress progress,
                void *context)
{
    MagellanTransfer tables;
    if (const int result = getAll(getWaypoint, context, tables.waypoints))
        return result;
    if (const int result = getAll(getRoute, context, tables.routes))
        return result;
    // All of the caller's data is collected and checked before the receiver is touched, so a bad
    // point leaves it as it was.
    if (const int result = check(tables.waypoints))
        return result;
    // The waypoints come without those of the routes, because the routes bring their points along.
    // Whatever makes gpsbabel fail is reported as NoReceiver.
    if (!receiverAt(port, baud).write({tables.waypointsOutsideRoutes(), tables.toGpsRoutes(), {}}))
        return NoReceiver;
    return finish(progress, tables.waypoints.size() + tables.routes.size(), true, context);
}

int DownloadFromGPS(int port, int baud, MagellanCallback<MagellanWaypointRecord> putWaypoint,
                    MagellanCallback<MagellanRouteRecord> putRoute, MagellanProgress progress,
                    void *context)
{
    // Both lists are needed even for routes alone, since toTables() finds the points of a route by
    // name among the waypoints.
    const auto content = receiverAt(port, baud).read(Gpsbabel::Waypoints + Gpsbabel::Routes);
    if (!content)
        return NoReceiver;
    MagellanTransfer tables = toTables(*content);
    // Waypoints are handed over first: the routes refer to places in that list.
    if (const int result = putAll(putWaypoint, context, tables.waypoints))
        return result;
    if (const int result = putAll(putRoute, context, tables.routes))
        return result;
    return finish(progress, tables.waypoints.size() + tables.routes.size(), false, context);
}

int UploadTrackToGPS(int port, int baud, MagellanCallback<MagellanTrackRecord> getPoint,
                     MagellanProgress progress, void *context)
{
    std::vector<MagellanTrackRecord> records;
    if (const int result = getAll(getPoint, context, records))
        return result;
    GpsTrack track("Track");
    // The record begins with the latitude, the track point with the longitude. The constructor
    // with three values also marks the altitude as present.
    for (const MagellanTrackRecord &record : records)
        track.addPoint({record.longitude, record.latitude, record.altitude});
    if (!receiverAt(port, baud).write({{}, {}, {track}}))
        return NoReceiver;
    return finish(progress, records.size(), true, context);
}

int DownloadTrackFromGPS(int port, int baud, MagellanCallback<MagellanTrackRecord> putPoint,
                         MagellanProgress progress, void *context)
{
    const auto content = receiverAt(port, baud).read(Gpsbabel::Tracks);
    if (!content)
        return NoReceiver;
    std::vector<MagellanTrackRecord> records;
    // The points of all tracks are joined into one sequence, as the records have no field set here
    // that would tell one track from the next. A point without altitude is passed on with 0.
    for (const GpsTrack &track : content->tracks) {
        for (const GpsTrackPoint &point : track.points) {
            const GpsPosition &place = point.position;
            records.push_back({place.latitude, place.longitude, place.altitude});
        }
    }
    if (const int result = putAll(putPoint, context, records))
        return result;
    return finish(progress, records.size(), false, context);
}
