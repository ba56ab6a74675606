/*
 * Moves whole lists between the caller and a Garmin receiver, as text that GarminText makes or
 * reads and a GarminLink carries. Loading goes through load() and sending through send(); both try
 * the chosen port first and then USB, and report a missing receiver or a failed transfer only
 * after both. Before tracks and routes are sent, appendParts() fits them to the maximum number of
 * points from the settings.
 */
#include "gps/devices/GarminGPS.h"

#include "gps/devices/GarminText.h"

namespace {

constexpr int maxGarminNameLength = 13;

/// The number is appended as far as there is room, and else takes the place of the name's end.
QString numberedName(const QString &name, int number)
{
    const QString digits = QString::number(number);
    // "ABCDEFGHIJKLM" has 13 characters, so the number 2 makes it "ABCDEFGHIJKL2", while "Tour"
    // becomes "Tour2".
    const bool fits = name.size() + digits.size() <= maxGarminNameLength;
    return (fits ? name : name.chopped(digits.size())) + digits;
}

QString numberedRouteName(const QString &name, int number)
{
    // Only the thirteenth character gives way, and what follows it is kept; a shorter name just
    // gets the number at its end.
    return name.left(maxGarminNameLength - 1) + QString::number(number)
           + name.mid(maxGarminNameLength);
}

/// Appends a track or route in parts of \a limit points, or only the first of these.
template <class List>
void appendParts(std::vector<List> &parts, const List &whole, const QString &name, int limit,
                 bool distribute, QString (*partName)(const QString &, int))
{
    // The size is 0 only when there are no points, and then the loop runs once and gives one empty
    // part. With 1200 points and a limit of 500, the parts have 500, 500 and 200 points; the first
    // keeps the plain name, the others are numbered 1 and 2.
    const int count = whole.getNumPoints(), size = limit < 1 ? count : std::min(limit, count);
    int first = 0, number = 0;
    do {
        List &part = parts.emplace_back(number == 0 ? name : partName(name, number));
        part.points.assign(whole.points.begin() + first,
                           whole.points.begin() + std::min(first + size, count));
        first += size;
        ++number;
    } while (distribute && first < count);
}

} // namespace

GarminGPS::GarminGPS(std::unique_ptr<GarminLink> link) : m_link(std::move(link))
{
    setConnectionType(Serial);
}

template <typename Record>
GpsList<Record> GarminGPS::load(GarminLink::List list, const QString &whenEmpty)
{
    auto text = m_link->read(list, getPort());
    if (!text)
        text = m_link->read(list, GarminLink::usbPort);

    auto records = std::make_unique<std::vector<Record>>();
    // The order of the tests counts: an empty text has no status, and would otherwise be reported
    // as an unreadable protocol version.
    if (!text)
        fail(tr("Es wurde kein Garmin-GPS gefunden.") + portAdvice());
    else if (!whenEmpty.isEmpty() && (text->isEmpty() || text->startsWith('\0')))
        fail(whenEmpty);
    else if (!GarminText::read(*text, *records))
        fail(tr("Diese Version des Garmin-Protokolls kann nicht gelesen werden."));
    else
        return records;
    return nullptr;
}

GpsList<GpsTrack> GarminGPS::loadAllTracks()
{
    return load<GpsTrack>(GarminLink::Tracks, tr("Es wurden keine Tracks auf dem Gerät gefunden."));
}

GpsList<GpsRoute> GarminGPS::loadAllRoutes()
{
    auto routes =
        load<GpsRoute>(GarminLink::Routes, tr("Es wurden keine Routen auf dem Gerät gefunden."));
    if (!routes)
        return nullptr;
    // These names replace the ones that the receiver sent for the points.
    for (GpsRoute &route : *routes) {
        for (GpsWaypoint &point : route.points)
            point.name = route.name;
    }
    return routes;
}

GpsList<GpsWaypoint> GarminGPS::loadAllWaypoints()
{
    auto waypoints = load<GpsWaypoint>(GarminLink::Waypoints);
    if (!waypoints)
        return nullptr;
    // The transfer text has no field for a comment, so the name serves as one.
    for (GpsWaypoint &point : *waypoints)
        point.setComment(point.name);
    return waypoints;
}

bool GarminGPS::send(GarminLink::List list, const QByteArray &text, const QString &whenFailed)
{
    // Each step is taken only after the one before it failed, so the port advice is worked out
    // only when both ways are exhausted.
    return m_link->write(list, getPort(), text) || m_link->write(list, GarminLink::usbPort, text)
           || fail(whenFailed + portAdvice());
}

bool GarminGPS::sendTracks(const std::vector<GpsTrack> &tracks)
{
    if (tracks.empty())
        return fail(tr("Keine Tracks zum Übertragen ausgewählt."));

    std::vector<GpsTrack> parts;
    for (const GpsTrack &track : tracks) {
        // The name is cut first because numberedName() does not shorten a name that is already
        // longer than 13 characters.
        appendParts(parts, track, track.name.left(maxGarminNameLength), getMaxTrackPoints(),
                    getDistributeTrackPoints(), numberedName);
    }
    return send(GarminLink::Tracks, GarminText::write(parts),
                tr("Die Tracks konnten nicht übertragen werden."));
}

bool GarminGPS::sendRoutes(const std::vector<GpsRoute> &routes)
{
    std::vector<GpsRoute> parts;
    for (const GpsRoute &route : routes) {
        appendParts(parts, route, route.name, getMaxRoutePoints(), getDistributeRoutePoints(),
                    numberedRouteName);
    }
    return send(GarminLink::Routes, GarminText::write(parts),
                tr("Die Routen konnten nicht übertragen werden."));
}

bool GarminGPS::sendWaypoints(const std::vector<GpsWaypoint> &waypoints)
{
    return send(GarminLink::Waypoints, GarminText::write(waypoints),
                tr("Es wurde kein Garmin-GPS gefunden."));
}
