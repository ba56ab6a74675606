/*
 * Gives the answers of a device kind that has not overridden an operation: the transfer fails, and
 * a fitting reason may be left in m_lastError. The refuse methods carry this for tracks, routes
 * and waypoints alike. An operation first records that this one thing is impossible, then lets the
 * refuse method replace that with the broader reason if the kind supports none of these records.
 * Besides, the settings are written to and read from an XML element under the same names, and
 * portAdvice() explains a port that the user may not read.
 */
#include "gps/devices/GPSModels.h"

#include "core/XML_File.h"
#include "gps/nmea/SerialPort.h"

#include <QFileInfo>

bool GPSModels::fail(const QString &reason)
{
    m_lastError = reason;
    return false;
}

QString GPSModels::portAdvice() const
{
    const QFileInfo device(SerialPort::deviceName(m_port));
    // Advice is given only where joining the group would help: the device file exists, this user
    // cannot read it, and its group can.
    if (!device.exists() || device.isReadable() || !device.permission(QFile::ReadGroup))
        return {};
    const QString advice = tr("Hängt das Gerät an \"Com %1\", muss Ihr Benutzer zur Gruppe \"%2\" "
                              "gehören. Das gilt ab der nächsten Anmeldung.");
    return "\n\n" + advice.arg(m_port).arg(device.group());
}

bool GPSModels::searchOnPort()
{
    // False either way. A kind that says it can search has to override this, or the search fails
    // without a reason.
    return !canSearchOnPort()
           && fail(tr("Es kann nicht geprüft werden, ob ein GPS angeschlossen ist."));
}

bool GPSModels::searchOnPorts()
{
    return !canSearchOnPorts()
           && fail(tr("Es kann nicht geprüft werden, ob ein GPS angeschlossen ist."));
}

// --- Tracks

bool GPSModels::refuseTracks()
{
    // A kind that does support tracks gets false too, but m_lastError stays untouched, so a reason
    // set just before survives.
    return !supportsTracks() && fail(tr("Es können keine Tracks verwaltet werden."));
}

int GPSModels::getTrackCount()
{
    refuseTracks();
    return -1;
}

QString GPSModels::getTrackName(int)
{
    // The order matters, as the later reason wins: a kind with tracks but without names keeps this
    // text, and one without tracks ends with that of refuseTracks().
    if (!canGetTrackName())
        fail(tr("Es kann kein Trackname erfragt werden."));
    refuseTracks();
    return {};
}

bool GPSModels::loadTrack(int, GpsTrack &)
{
    if (!canLoadTrack())
        fail(tr("Es kann kein einzelner Track geladen werden."));
    return refuseTracks();
}

GpsList<GpsTrack> GPSModels::loadAllTracks()
{
    refuseTracks();
    return nullptr;
}

bool GPSModels::sendTrack(const GpsTrack &)
{
    // The qualified call skips virtual dispatch. Otherwise a kind that overrides sendTracks()
    // alone would be handed an empty list here, and could report success for a track it was not
    // given.
    return GPSModels::sendTracks({});
}

bool GPSModels::sendTracks(const std::vector<GpsTrack> &)
{
    if (!canSendTracks())
        fail(tr("Es können keine Tracks gesendet werden."));
    return refuseTracks();
}

// --- Routes

bool GPSModels::refuseRoutes()
{
    return !supportsRoutes() && fail(tr("Es können keine Routen verwaltet werden."));
}

int GPSModels::getRouteCount()
{
    refuseRoutes();
    return -1;
}

QString GPSModels::getRouteName(int)
{
    if (!canGetRouteName())
        fail(tr("Es kann kein Routenname erfragt werden."));
    refuseRoutes();
    return {};
}

bool GPSModels::loadRoute(int, GpsRoute &)
{
    if (!canLoadRoute())
        fail(tr("Es kann keine einzelne Route geladen werden."));
    return refuseRoutes();
}

GpsList<GpsRoute> GPSModels::loadAllRoutes()
{
    refuseRoutes();
    return nullptr;
}

bool GPSModels::sendRoute(const GpsRoute &)
{
    return GPSModels::sendRoutes({});
}

bool GPSModels::sendRoutes(const std::vector<GpsRoute> &)
{
    if (!canSendRoutes())
        fail(tr("Es können keine Routen gesendet werden."));
    return refuseRoutes();
}

// --- Waypoints

bool GPSModels::refuseWaypoints()
{
    return !supportsWaypoints() && fail(tr("Es können keine Wegpunkte verwaltet werden."));
}

int GPSModels::getWaypointCount()
{
    refuseWaypoints();
    return -1;
}

bool GPSModels::loadWaypoint(int, GpsWaypoint &)
{
    if (!canLoadWaypoint())
        fail(tr("Es kann kein einzelner Wegpunkt geladen werden."));
    return refuseWaypoints();
}

GpsList<GpsWaypoint> GPSModels::loadAllWaypoints()
{
    refuseWaypoints();
    return nullptr;
}

bool GPSModels::sendWaypoint(const GpsWaypoint &)
{
    return GPSModels::sendWaypoints({});
}

bool GPSModels::sendWaypoints(const std::vector<GpsWaypoint> &)
{
    if (!canSendWaypoints())
        fail(tr("Es können keine Wegpunkte gesendet werden."));
    return refuseWaypoints();
}

// --- Settings

void GPSModels::saveSettings(XML_File &element) const
{
    element.writeInt("Port", m_port);
    element.writeInt("Baud", m_baud);
    element.writeInt("MaxTrackPoints", m_maxTrackPoints);
    element.writeInt("MaxRoutePoints", m_maxRoutePoints);
    element.writeBool("DistributeTrackPoints", m_distributeTrackPoints);
    element.writeBool("DistributeRoutePoints", m_distributeRoutePoints);
    element.writeInt("Connectiontype", m_connectionType);
}

bool GPSModels::loadSettings(XML_File &element)
{
    m_port = element.readInt("Port", m_port);
    m_baud = element.readInt("Baud", m_baud);
    m_maxTrackPoints = element.readInt("MaxTrackPoints", m_maxTrackPoints);
    m_maxRoutePoints = element.readInt("MaxRoutePoints", m_maxRoutePoints);
    m_distributeTrackPoints = element.readBool("DistributeTrackPoints", m_distributeTrackPoints);
    m_distributeRoutePoints = element.readBool("DistributeRoutePoints", m_distributeRoutePoints);
    const int type = element.readInt("Connectiontype", m_connectionType);
    // A number outside 0 to 2 is dropped and the previous type kept, so a stored 3 changes
    // nothing. The other values are taken over unchecked.
    if (type >= Automatic && type <= LastType)
        m_connectionType = type;
    return true;
}
