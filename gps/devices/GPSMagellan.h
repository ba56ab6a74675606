#pragma once

#include "gps/devices/DriverLibrary.h"
#include "gps/devices/GPSModels.h"

struct MagellanTransfer;

/// Magellan receivers on a serial port, through their library (MagellanRecords.h): whole lists
/// only. A transfer holds one track, 500 waypoints and 20 routes of 30 points; a track that is
/// loaded, 2000 points. Of a longer list what fits is transferred, and takeLastError() says what
/// was left out. Sending then counts as failed; loading gives its list.
class GPSMagellan : public GPSModels
{
    Q_OBJECT

public:
    static constexpr char typeName[] = "Magellan GPS";

    explicit GPSMagellan(const QString &libraryFile = driverLibraryPath("libtn_wpt.so"));
    ~GPSMagellan() override;

    QString getTypeName() const override { return typeName; }

    bool supportsTracks() override { return true; }
    QString getTrackName(int) override { return {}; }
    bool loadTrack(int, GpsTrack &) override { return false; }
    GpsList<GpsTrack> loadAllTracks() override;
    bool canSendTracks() override { return true; }
    bool sendTrack(const GpsTrack &track) override { return upload(track, 0); }
    bool sendTracks(const std::vector<GpsTrack> &tracks) override;

    bool supportsRoutes() override { return true; }
    bool loadRoute(int, GpsRoute &) override { return false; }
    GpsList<GpsRoute> loadAllRoutes() override;
    bool canSendRoutes() override { return true; }
    bool sendRoute(const GpsRoute &route) override;
    bool sendRoutes(const std::vector<GpsRoute> &routes) override; ///< it names the points anew

    bool supportsWaypoints() override { return true; }
    GpsList<GpsWaypoint> loadAllWaypoints() override; ///< without the points of the routes
    bool canSendWaypoints() override { return true; }
    bool sendWaypoint(const GpsWaypoint &waypoint) override;
    bool sendWaypoints(const std::vector<GpsWaypoint> &waypoints) override;

    bool supportsUsb() override { return false; }
    bool supportsOnlineGps() override { return false; }

private:
    bool isLoaded();
    bool setErrorFromCode(int code); ///< true for 0, which is no error
    bool download(MagellanTransfer &transfer);
    /// \a whenCut has places for both counts.
    template <class Record>
    void keepWhatFits(std::vector<Record> &records, std::size_t capacity, const QString &whenCut);
    bool upload(const MagellanTransfer &transfer, const QStringList &leftOut = {});
    bool upload(const GpsTrack &track, int limit);
    static QStringList describeCut(const GpsRoute &route); ///< empty for one that fits
};
