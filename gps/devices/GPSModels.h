#pragma once

#include "gps/GpsRecords.h"

#include <QObject>
#include <memory>

class XML_File;

/// Null when it could not be loaded.
template <typename Record>
using GpsList = std::unique_ptr<std::vector<Record>>;

/// A kind of GPS device, with its settings. This base class can transfer nothing and says so; a
/// kind overrides what it can do. A failure is false, a negative count, an empty name or a null
/// list, and may leave its reason for takeLastError(); a list that was cut short leaves there what
/// is missing. Transfers block, and give up when their thread is asked to stop
/// (QThread::requestInterruption). One thread at a time.
class GPSModels : public QObject
{
    Q_OBJECT

public:
    enum ConnectionType { Automatic = 0, Usb = 1, Serial = 2, LastType = Serial };

    virtual QString getTypeName() const = 0;

    virtual bool canSearchOnPort() { return false; }
    virtual bool searchOnPort();
    virtual bool canSearchOnPorts() { return false; }
    virtual bool searchOnPorts(); ///< sets the port

    virtual bool supportsTracks() { return false; }
    virtual bool canGetTrackCount() { return refuseTracks(); }
    virtual int getTrackCount();
    virtual bool canGetTrackName() { return refuseTracks(); }
    virtual QString getTrackName(int index);
    virtual bool canLoadTrack() { return refuseTracks(); }
    virtual bool loadTrack(int index, GpsTrack &track);
    virtual GpsList<GpsTrack> loadAllTracks();
    virtual bool canSendTracks() { return refuseTracks(); }
    virtual bool sendTrack(const GpsTrack &track);
    virtual bool sendTracks(const std::vector<GpsTrack> &tracks);

    virtual bool supportsRoutes() { return false; }
    virtual bool canGetRouteCount() { return refuseRoutes(); }
    virtual int getRouteCount();
    virtual bool canGetRouteName() { return refuseRoutes(); }
    virtual QString getRouteName(int index);
    virtual bool canLoadRoute() { return refuseRoutes(); }
    virtual bool loadRoute(int index, GpsRoute &route);
    virtual GpsList<GpsRoute> loadAllRoutes();
    virtual bool canSendRoutes() { return refuseRoutes(); }
    virtual bool sendRoute(const GpsRoute &route);
    virtual bool sendRoutes(const std::vector<GpsRoute> &routes);

    virtual bool supportsWaypoints() { return false; }
    virtual bool canGetWaypointCount() { return refuseWaypoints(); }
    virtual int getWaypointCount();
    virtual bool canLoadWaypoint() { return refuseWaypoints(); }
    virtual bool loadWaypoint(int index, GpsWaypoint &waypoint);
    virtual GpsList<GpsWaypoint> loadAllWaypoints();
    virtual bool canSendWaypoints() { return refuseWaypoints(); }
    virtual bool sendWaypoint(const GpsWaypoint &waypoint);
    virtual bool sendWaypoints(const std::vector<GpsWaypoint> &waypoints);

    virtual bool supportsSerial() { return true; }
    virtual bool supportsUsb() { return true; }
    virtual bool supportsOnlineGps() { return true; }
    virtual bool canSplitTracks() { return false; }

    QString takeLastError() { return std::exchange(m_lastError, {}); }
    /// To be added where no device was found: which group the user has to join before the program
    /// can read the chosen port. Empty when it can, and when there is no such port.
    QString portAdvice() const;

    // The settings. Nothing is checked; a maximum below 1 is no limit.
    int getPort() const { return m_port; } ///< 1 is "Com 1"
    void setPort(int port) { m_port = port; }
    int getBaud() const { return m_baud; }
    void setBaud(int baud) { m_baud = baud; }
    int getMaxTrackPoints() const { return m_maxTrackPoints; }
    void setMaxTrackPoints(int count) { m_maxTrackPoints = count; }
    int getMaxRoutePoints() const { return m_maxRoutePoints; }
    void setMaxRoutePoints(int count) { m_maxRoutePoints = count; }
    /// Whether what is longer than the maximum is split into several, or else cut.
    bool getDistributeTrackPoints() const { return m_distributeTrackPoints; }
    void setDistributeTrackPoints(bool on) { m_distributeTrackPoints = on; }
    bool getDistributeRoutePoints() const { return m_distributeRoutePoints; }
    void setDistributeRoutePoints(bool on) { m_distributeRoutePoints = on; }
    int getConnectionType() const { return m_connectionType; }
    void setConnectionType(int type) { m_connectionType = type; }

    void saveSettings(XML_File &element) const;
    bool loadSettings(XML_File &element); ///< what the element lacks stays as it is

protected:
    /// Always false, so that an operation can end with it.
    virtual bool fail(const QString &reason);

private:
    /// False; they tell that the kind has none of these at all, when that is so.
    bool refuseTracks();
    bool refuseRoutes();
    bool refuseWaypoints();

    int m_port = 1;
    int m_baud = 4800;
    int m_maxTrackPoints = 500;
    int m_maxRoutePoints = 100;
    bool m_distributeTrackPoints = true;
    bool m_distributeRoutePoints = true;
    int m_connectionType = Automatic;
    QString m_lastError;
};
