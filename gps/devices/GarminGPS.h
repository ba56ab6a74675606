/*
 * Declares a device kind that handles tracks, routes and waypoints as complete lists, and passes a
 * single record on as a list of one.
 */
#pragma once

#include "gps/devices/GPSModels.h"
#include "gps/devices/GarminLink.h"

/// Garmin receivers: whole lists only. What fails on the chosen port is tried once more over USB.
class GarminGPS : public GPSModels
{
    Q_OBJECT

public:
    explicit GarminGPS(std::unique_ptr<GarminLink> link);

    QString getTypeName() const override { return tr("Garmin GPS"); }

    // The inherited queries about the count, the names and single tracks still answer false, but
    // now without leaving a reason.
    bool supportsTracks() override { return true; }
    GpsList<GpsTrack> loadAllTracks() override;
    bool canSendTracks() override { return true; }
    // Needed because the base's sendTrack() calls its own refusing sendTracks(), not the override
    // below.
    bool sendTrack(const GpsTrack &track) override { return sendTracks({track}); }
    bool sendTracks(const std::vector<GpsTrack> &tracks) override;
    bool canSplitTracks() override { return true; }

    bool supportsRoutes() override { return true; }
    GpsList<GpsRoute> loadAllRoutes() override; ///< the points are named like their route
    bool canSendRoutes() override { return true; }
    bool sendRoute(const GpsRoute &route) override { return sendRoutes({route}); }
    bool sendRoutes(const std::vector<GpsRoute> &routes) override;

    bool supportsWaypoints() override { return true; }
    GpsList<GpsWaypoint> loadAllWaypoints() override;
    bool canSendWaypoints() override { return true; }
    bool sendWaypoint(const GpsWaypoint &waypoint) override { return sendWaypoints({waypoint}); }
    bool sendWaypoints(const std::vector<GpsWaypoint> &waypoints) override;

private:
    // Defined in the .cpp file, so it can be used only there. Without whenEmpty, an empty text
    // gets no message of its own.
    template <typename Record>
    GpsList<Record> load(GarminLink::List list, const QString &whenEmpty = {});
    bool send(GarminLink::List list, const QByteArray &text, const QString &whenFailed);

    // Owned, and used without a check for null, so the constructor must be given a link.
    std::unique_ptr<GarminLink> m_link;
};
