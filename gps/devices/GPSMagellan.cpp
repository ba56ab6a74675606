/*
 * Moves waypoints, routes and tracks between the program's records and the tables of the Magellan
 * library, within what one transfer can hold. Loading fetches the tables, cuts them with
 * keepWhatFits() and converts them. Sending fills a MagellanTransfer, collects notes on what found
 * no room, and gives both to upload(). The library is loaded by the constructor and unloaded by
 * the destructor, and each transfer asks isLoaded() before it calls into it.
 */
#include "gps/devices/GPSMagellan.h"

#include "gps/RecordFields.h"
#include "gps/devices/MagellanLibrary.h"

#include <QSet>

namespace {

constexpr std::size_t shortName = 7, longName = 8; ///< the long one fills its field
constexpr std::size_t trackCapacity = 2000;
// Has its own name because setErrorFromCode() adds the advice about the port to this one message.
constexpr int noReceiver = -3;

// The macro only marks the texts for translation; tr() translates them when an error is reported.
// The context has to be the class name, or tr() would not find them.
const struct
{
    int code;
    const char *text;
} errors[] = {
    {-1, QT_TRANSLATE_NOOP("GPSMagellan", "Waypoint-Datei nicht gefunden.")},
    {-2, QT_TRANSLATE_NOOP("GPSMagellan", "Waypoint-Datei beschädigt.")},
    {noReceiver, QT_TRANSLATE_NOOP("GPSMagellan", "Kein GPS gefunden.")},
    {-5, QT_TRANSLATE_NOOP("GPSMagellan", "Das angeschlossene GPS ist fehlerhaft.")},
    {-7, QT_TRANSLATE_NOOP("GPSMagellan", "Fehlerhafter Aufruf der DLL.")},
    {-9, QT_TRANSLATE_NOOP("GPSMagellan", "Geforderter Dateityp wird nicht unterstützt.")},
    {-21, QT_TRANSLATE_NOOP("GPSMagellan",
                            "Breitengrad außerhalb der erlaubten Spanne von -90 bis +90.")},
    {-22, QT_TRANSLATE_NOOP("GPSMagellan",
                            "Längengrad außerhalb der erlaubten Spanne von -180 bis +180.")},
    {-23, QT_TRANSLATE_NOOP("GPSMagellan", "Wegpunktname enthält unerlaubte Zeichen.")},
    {-24,
     QT_TRANSLATE_NOOP("GPSMagellan", "Kommentar zum Wegpunkt enthält nicht erlaubte Zeichen.")},
    {-25,
     QT_TRANSLATE_NOOP("GPSMagellan",
                       "Höhe des Wepunktes außerhalb der erlaubten Spanne von -199 bis 12192.")},
    {-26, QT_TRANSLATE_NOOP("GPSMagellan", "Wegpunktname ist nicht eindeutig.")},
    {-41, QT_TRANSLATE_NOOP("GPSMagellan", "Sinnloser Wegpunktindex in einer Route.")},
    {-44,
     QT_TRANSLATE_NOOP("GPSMagellan",
                       "Eine Route enthält einen Punkt gleich zwei mal direkt nebeneinander.")},
};

int pointsToSend(const GpsRoute &route)
{
    return std::min(route.getNumPoints(), MagellanRouteRecord::capacity);
}

bool hasRoomFor(const MagellanTransfer &transfer, const GpsRoute &route)
{
    // Only the points that will really be sent are counted. With 500 waypoints and 20 routes as
    // limits, 16 routes of 30 points take 480 places: a further route of 20 points just fits, one
    // of 21 does not.
    return transfer.routes.size() < MagellanTransfer::routeCapacity
           && transfer.waypoints.size() + pointsToSend(route) <= MagellanTransfer::waypointCapacity;
}

/// \a nameOf gives name and comment of the point of an index.
template <class NameOf>
void addRoute(MagellanTransfer &transfer, const GpsRoute &route, NameOf nameOf)
{
    MagellanRouteRecord record{{}, pointsToSend(route), {}};
    writeFixedText(record.name, route.name);
    for (int i = 0; i < record.pointCount; ++i) {
        // A copy, so that the new name and comment do not change the caller's route.
        GpsWaypoint point = route.points[i];
        point.name = point.comment = nameOf(i);
        transfer.waypoints.push_back(toMagellanRecord(point, shortName));
        // Read after push_back(), so places count from 1: the first point in an empty transfer
        // gets 1.
        record.points[i] = int(transfer.waypoints.size());
    }
    // Added only after its points are named. Until then the size of the list is the index of this
    // route, and the naming in sendRoutes() relies on that.
    transfer.routes.push_back(record);
}

} // namespace

GPSMagellan::GPSMagellan(const QString &libraryFile)
{
    setMaxRoutePoints(MagellanRouteRecord::capacity);
    setConnectionType(Serial);
    loadMagellanLibrary(libraryFile);
}

GPSMagellan::~GPSMagellan()
{
    unloadMagellanLibrary();
}

bool GPSMagellan::isLoaded()
{
    return isMagellanLibraryLoaded() || fail(tr("DLL konnte nicht geladen werden."));
}

bool GPSMagellan::setErrorFromCode(int code)
{
    for (const auto &error : errors) {
        if (error.code == code)
            return fail(tr(error.text) + (code == noReceiver ? portAdvice() : QString()));
    }
    // Reached by codes that are not in the table, 0 among them. Success therefore sets no message.
    return code == 0 || fail(tr("Unbekannter Fehler aufgetreten."));
}

// --- Loading

bool GPSMagellan::download(MagellanTransfer &transfer)
{
    return isLoaded() && setErrorFromCode(downloadFromMagellan(getPort(), getBaud(), transfer));
}

template <class Record>
void GPSMagellan::keepWhatFits(std::vector<Record> &records, std::size_t capacity,
                               const QString &whenCut)
{
    if (records.size() <= capacity)
        return;
    // Called for its message alone; the result is ignored, because the shortened list is still
    // delivered. It has to come before the erasing, while size() is still the full count: 620
    // waypoints are reported as 500 of 620.
    fail(whenCut.arg(capacity).arg(records.size()));
    // erase() rather than resize(), which would need a default constructor that GpsWaypoint does
    // not have.
    records.erase(records.begin() + capacity, records.end());
}

GpsList<GpsWaypoint> GPSMagellan::loadAllWaypoints()
{
    MagellanTransfer transfer;
    if (!download(transfer))
        return nullptr;
    // This list also holds the points of routes. A receiver with nothing but those gives an empty
    // list, not the error.
    if (transfer.waypoints.empty()) {
        fail(tr("Keine Wegpunkte gefunden."));
        return nullptr;
    }
    auto points = std::make_unique<std::vector<GpsWaypoint>>(transfer.waypointsOutsideRoutes());
    // Cut after the points of the routes are gone, so that they take no places from the real
    // waypoints.
    keepWhatFits(*points, MagellanTransfer::waypointCapacity,
                 tr("Es wurden nur die ersten %1 von %2 Wegpunkten übertragen."));
    return points;
}

GpsList<GpsRoute> GPSMagellan::loadAllRoutes()
{
    MagellanTransfer transfer;
    if (!download(transfer))
        return nullptr;
    if (transfer.routes.empty()) {
        fail(tr("Keine Route gefunden."));
        return nullptr;
    }
    // Cut while these are still records of the library, before toGpsRoutes() converts them. A long
    // route that fills two records uses two of the places.
    keepWhatFits(transfer.routes, MagellanTransfer::routeCapacity,
                 tr("Es wurden nur die ersten %1 von %2 Routen übertragen.\nEine Route mit mehr "
                    "als 30 Punkten zählt mehrfach."));
    return std::make_unique<std::vector<GpsRoute>>(transfer.toGpsRoutes());
}

GpsList<GpsTrack> GPSMagellan::loadAllTracks()
{
    std::vector<MagellanTrackRecord> records;
    if (!isLoaded() || !setErrorFromCode(downloadTrackFromMagellan(getPort(), getBaud(), records)))
        return nullptr;
    keepWhatFits(records, trackCapacity,
                 tr("Es wurden nur die ersten %1 von %2 Trackpunkten übertragen."));

    auto tracks = std::make_unique<std::vector<GpsTrack>>();
    // The records carry no name and no borders between tracks, so everything becomes one track
    // with a fixed name. It is there even when no point was received.
    GpsTrack &track = tracks->emplace_back("Track");
    for (const MagellanTrackRecord &record : records)
        track.addPoint({record.longitude, record.latitude, record.altitude});
    return tracks;
}

// --- Sending

bool GPSMagellan::upload(const MagellanTransfer &transfer, const QStringList &leftOut)
{
    // The note on what was left out is set only after the transfer succeeded, so it cannot replace
    // an error from the library. The result is then false although the data has been sent.
    return isLoaded() && setErrorFromCode(uploadToMagellan(getPort(), getBaud(), transfer))
           && (leftOut.isEmpty() || fail(leftOut.join('\n')));
}

bool GPSMagellan::sendWaypoint(const GpsWaypoint &waypoint)
{
    return upload({{toMagellanRecord(waypoint, shortName)}, {}});
}

bool GPSMagellan::sendWaypoints(const std::vector<GpsWaypoint> &waypoints)
{
    // Limits the loop to what one transfer takes: of 620 waypoints the first 500 are sent, in
    // their order.
    const std::size_t count = std::min(waypoints.size(), MagellanTransfer::waypointCapacity);
    MagellanTransfer transfer;
    for (std::size_t i = 0; i < count; ++i)
        transfer.waypoints.push_back(toMagellanRecord(waypoints[i], longName));

    QStringList leftOut;
    if (count < waypoints.size()) {
        leftOut += tr("Es wurden nur die ersten %1 von %2 Wegpunkten übertragen.")
                       .arg(count)
                       .arg(waypoints.size());
    }
    return upload(transfer, leftOut);
}

QStringList GPSMagellan::describeCut(const GpsRoute &route)
{
    // An empty list for a route that fits lets callers append the result without asking.
    if (pointsToSend(route) == route.getNumPoints())
        return {};
    return {tr("Es wurden nur die ersten %1 von %2 Punkten der Route \"%3\" übertragen.")
                .arg(pointsToSend(route))
                .arg(route.getNumPoints())
                .arg(route.name)};
}

bool GPSMagellan::sendRoute(const GpsRoute &route)
{
    MagellanTransfer transfer;
    // A single route keeps the names of its points, and each name also replaces the comment of its
    // point.
    addRoute(transfer, route, [&](int index) { return route.points[index].name; });
    return upload(transfer, describeCut(route));
}

bool GPSMagellan::sendRoutes(const std::vector<GpsRoute> &routes)
{
    MagellanTransfer transfer;
    QSet<QString> names;
    // Numbers count from 0 and are joined without a separator: route 1, point 10 is WP110. Route
    // 11, point 0 would read the same and becomes WP1100 instead. With fewer than 20 routes and 30
    // points each, a name has at most 6 characters and fits into shortName.
    const auto nameOf = [&](int point) {
        const int route = int(transfer.routes.size());
        QString name = QString::asprintf("WP%d%d", route, point);
        if (names.contains(name)) // 1 and 10 read like 11 and 0
            name = QString::asprintf("WP%02d%02d", route, point);
        names += name;
        return name;
    };

    QStringList leftOut;
    for (const GpsRoute &route : routes) {
        if (!hasRoomFor(transfer, route)) {
            leftOut += tr("Es wurden nur die ersten %1 von %2 Routen übertragen.")
                           .arg(transfer.routes.size())
                           .arg(routes.size());
            // Later routes are not tried, even if a shorter one would find room, because the
            // message speaks of the first ones. The size of the list is at this moment the number
            // that was taken.
            break;
        }
        addRoute(transfer, route, nameOf);
        leftOut += describeCut(route);
    }
    return upload(transfer, leftOut);
}

/// A \a limit below 1 is none.
bool GPSMagellan::upload(const GpsTrack &track, int limit)
{
    std::vector<MagellanTrackRecord> records;
    for (const GpsTrackPoint &point : track.points) {
        const GpsPosition &place = point.position;
        // With a limit of 3 the first three points are sent and the rest of the track is passed
        // over.
        if (limit < 1 || int(records.size()) < limit)
            records.push_back({place.latitude, place.longitude, place.altitude});
    }
    return isLoaded() && uploadTrackToMagellan(getPort(), getBaud(), std::move(records)) == 0;
}

bool GPSMagellan::sendTracks(const std::vector<GpsTrack> &tracks)
{
    // 0 stands for no limit, so the maximum applies only while the setting is on.
    const int limit = getDistributeTrackPoints() ? getMaxTrackPoints() : 0;
    const auto send = [&](const GpsTrack &track) { return upload(track, limit); };
    // Each track is a transfer of its own. The first failure ends the series, and the tracks
    // before it have been sent by then. Asking isLoaded() here as well makes an empty list fail
    // too when the library is missing.
    return isLoaded() && std::all_of(tracks.begin(), tracks.end(), send);
}
