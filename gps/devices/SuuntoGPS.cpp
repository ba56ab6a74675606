/*
 * Loads tracks and routes from the device and sends routes to it, by calling functions that are
 * looked up by name in a library loaded at run time. Each device call passes through resolve,
 * which yields nothing when the thread is to stop or the function is missing, and check turns that
 * or an error code into false. Loading goes in a fixed order: get the count, limit the index, read
 * the header, then fetch as many points as the header announces and convert them.
 */
#include "gps/devices/SuuntoGPS.h"

#include "gps/RecordFields.h"
#include "gps/devices/SuuntoRecords.h"
#include "platform/LocalTime.h"

#include <QThread>

namespace {

// A stored 481234567 stands for 48.1234567 degrees.
constexpr double unitsPerDegree = 10'000'000;

// The count comes from the library and sets the size of a buffer, so it is checked before anything
// is allocated. The upper limit also keeps the later count + 1 from overflowing.
bool isPointCount(int count)
{
    return count >= 0 && count <= 1'000'000;
}

GpsTrackPoint toTrackPoint(const SuuntoTrackPoint &record)
{
    // The record holds latitude first, the constructor takes longitude first.
    GpsTrackPoint point(record.longitude / unitsPerDegree, record.latitude / unitsPerDegree,
                        record.altitude);
    point.dateTime = localDateTime(QDate(record.year, record.month, record.day),
                                   QTime(record.hour, record.minute, record.second));
    // The divisor is a double on purpose: a speed of 1234 becomes 12.34, where integers would give
    // 12.
    point.speed = record.speed / 100.;
    point.extraValue = record.extraValue / 10.;
    point.hasDateTime = point.hasSpeed = point.hasExtraValue = true;
    return point;
}

GpsWaypoint toWaypoint(const SuuntoRoutePoint &record)
{
    return {readFixedText(record.name), record.longitude / unitsPerDegree,
            record.latitude / unitsPerDegree, double(record.altitude)};
}

SuuntoRoutePoint toRecord(const GpsWaypoint &point)
{
    SuuntoRoutePoint record{{},
                            truncateToInt32(point.position.latitude * unitsPerDegree),
                            truncateToInt32(point.position.longitude * unitsPerDegree),
                            truncateToInt32(point.position.altitude)};
    writeFixedText(record.name, point.name);
    return record;
}

} // namespace

SuuntoGPS::SuuntoGPS(const QString &libraryFile) : m_library(libraryFile)
{
    setMaxRoutePoints(50);
    // A failed load isn't reported here. It shows when isLoaded is asked, which every ability of
    // the class depends on.
    m_library.load();
}

// Without the library its absence replaces the given reason, which is why isLoaded can pass an
// empty one.
bool SuuntoGPS::fail(const QString &reason)
{
    return GPSModels::fail(m_library.isLoaded() ? reason
                                                : tr("Suunto-DLL konnte nicht geladen werden."));
}

QFunctionPointer SuuntoGPS::resolve(const char *name)
{
    // A requested stop is no error, so no reason is set. It is looked for before each library
    // call, so loading a long list ends between two calls, but a running call isn't broken off.
    if (QThread::currentThread()->isInterruptionRequested())
        return nullptr;
    // QLibrary::resolve would try to load the library by itself, so the state is asked first.
    const QFunctionPointer function = m_library.isLoaded() ? m_library.resolve(name) : nullptr;
    if (!function)
        fail(tr("Suunto-DLL fehlerhaft."));
    return function;
}

/// Whether a call was made and gave 0.
bool SuuntoGPS::check(std::optional<int> result, const QString &reason)
{
    // Without a result no reason is added here, since resolve has already set one or the thread is
    // to stop.
    return result && (*result == 0 || fail(reason));
}

bool SuuntoGPS::limitIndex(int &index, int count, const QString &whenEmpty)
{
    // std::clamp needs an upper bound that isn't below the lower one, so a count of 0, or the -1
    // of a failed count, must leave first. With 3 entries, -1 becomes 0 and 7 becomes 2.
    if (count <= 0)
        return fail(whenEmpty);
    index = std::clamp(index, 0, count - 1);
    return true;
}

// Gives the complete list or null, never a part of it. The pointer names a virtual method of the
// base class, so the call reaches the override in this class.
template <class Record>
GpsList<Record> SuuntoGPS::loadAll(int count, bool (GPSModels::*load)(int, Record &),
                                   const QString &whenEmpty, const QString &whenFailed)
{
    if (count <= 0) {
        fail(whenEmpty);
        return nullptr;
    }
    auto records = std::make_unique<std::vector<Record>>();
    for (int index = 0; index < count; ++index) {
        // The record is created in the list with a placeholder name and filled in place.
        if (!(this->*load)(index, records->emplace_back("-"))) {
            fail(whenFailed);
            return nullptr;
        }
    }
    return records;
}

bool SuuntoGPS::searchOnPort()
{
    // An empty optional equals no number, so a call that wasn't made counts as not found.
    return call<decltype(SearchOnPort)>("SearchOnPort", 0, getPort()) == 0;
}

bool SuuntoGPS::searchOnPorts()
{
    const auto port = call<decltype(SearchOnPorts)>("SearchOnPorts", 0);
    if (port)
        setPort(*port);
    // This is also false for an empty optional.
    return port >= 0;
}

bool SuuntoGPS::loadTrack(int index, GpsTrack &track)
{
    const QString refused = tr("Konnte Track nicht laden.");
    SuuntoTrackHeader header{};
    // The order matters: limitIndex changes the index before it is used. The library counts tracks
    // from 1, so index 0 asks for number 1.
    if (!limitIndex(index, getTrackCount(), tr("Keine Tracks gefunden."))
        || !check(call<decltype(GetTrackHeader)>("GetTrackHeader", index + 1, &header), refused))
        return false;
    if (!isPointCount(header.pointCount))
        return fail(refused);

    // The library wants room for one point more than there are. The conversion below stops before
    // this spare element.
    std::vector<SuuntoTrackPoint> records(header.pointCount + 1);
    if (header.pointCount > 0
        && !check(call<decltype(GetTrackPoints)>("GetTrackPoints", index + 1, records.data()),
                  tr("Trackpunkte konnten nicht gelesen werden.")))
        return false;

    // The caller's track is replaced only now, so a failed read leaves it as it was. The name
    // carries the limited index, counted from 0.
    track = GpsTrack("Track " + QString::number(index));
    std::transform(records.begin(), records.end() - 1, std::back_inserter(track.points),
                   toTrackPoint);
    return true;
}

GpsList<GpsTrack> SuuntoGPS::loadAllTracks()
{
    return loadAll(getTrackCount(), &GPSModels::loadTrack, tr("Konnte keine Tracks laden."),
                   tr("Fehler beim Laden der Tracks."));
}

QString SuuntoGPS::getRouteName(int index)
{
    SuuntoRouteHeader header{};
    if (!limitIndex(index, getRouteCount(), tr("Keine Routen gefunden."))
        || !check(call<decltype(GetRouteHeader)>("GetRouteHeader", index, &header),
                  tr("Konnte Route nicht laden.")))
        return {};
    return readFixedText(header.name);
}

bool SuuntoGPS::loadRoute(int index, GpsRoute &route)
{
    if (!limitIndex(index, getRouteCount(), tr("Keine Routen gefunden.")))
        return false;
    SuuntoRouteHeader header{};
    const auto result = call<decltype(GetRouteHeader)>("GetRouteHeader", index, &header);
    // Here resolve has already dealt with the reason.
    if (!result)
        return false;
    if (*result < 0 || !isPointCount(header.pointCount))
        return fail(tr("Konnte Route nicht laden."));

    std::vector<SuuntoRoutePoint> records(header.pointCount + 1); // never a null pointer
    // Routes count from 0, so the index is passed on unchanged. The call is made for an empty
    // route too.
    if (!check(call<decltype(GetRoutePoints)>("GetRoutePoints", index, records.data()),
               tr("Routepunkte konnten nicht gelesen werden.")))
        return false;

    route = GpsRoute(readFixedText(header.name));
    std::transform(records.begin(), records.end() - 1, std::back_inserter(route.points),
                   toWaypoint);
    return true;
}

GpsList<GpsRoute> SuuntoGPS::loadAllRoutes()
{
    return loadAll(getRouteCount(), &GPSModels::loadRoute, tr("Konnte keine Routen laden."),
                   tr("Fehler beim Laden der Routen."));
}

bool SuuntoGPS::sendRoute(const GpsRoute &route)
{
    SuuntoRouteHeader header{{}, route.getNumPoints(), 0};
    writeFixedText(header.name, route.name);
    std::vector<SuuntoRoutePoint> records;
    std::transform(route.points.begin(), route.points.end(), std::back_inserter(records), toRecord);
    return call<decltype(PutRoute)>("PutRoute", header, records.data()) == 0;
}

bool SuuntoGPS::sendRoutes(const std::vector<GpsRoute> &routes)
{
    // The first route that fails ends the sending, and those before it have already been handed
    // over. An empty list succeeds if the library is loaded.
    const auto send = [this](const GpsRoute &route) { return sendRoute(route); };
    return isLoaded()
           && (std::all_of(routes.begin(), routes.end(), send)
               || fail(tr("Übertragen der Routen fehlgeschlagen.")));
}
