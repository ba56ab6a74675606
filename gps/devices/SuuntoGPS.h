#pragma once

#include "gps/devices/DriverLibrary.h"
#include "gps/devices/GPSModels.h"

#include <QLibrary>
#include <optional>

/// Suunto wrist computers, through their maker's library (SuuntoRecords.h): tracks are loaded,
/// routes loaded and sent. Without the library it can do nothing, and gives that as the reason.
class SuuntoGPS : public GPSModels
{
    Q_OBJECT

public:
    explicit SuuntoGPS(const QString &libraryFile = driverLibraryPath("libx9.so"));
    ~SuuntoGPS() override { m_library.unload(); }

    QString getTypeName() const override { return "Suunto GPS"; }

    bool canSearchOnPort() override { return isLoaded(); }
    bool searchOnPort() override;
    bool canSearchOnPorts() override { return isLoaded(); }
    bool searchOnPorts() override;

    /// An index outside the device's list means the nearest one in it.
    bool supportsTracks() override { return isLoaded(); }
    bool canGetTrackCount() override { return isLoaded(); }
    int getTrackCount() override { return call<int()>("GetTrackCount").value_or(-1); }
    bool canLoadTrack() override { return isLoaded(); }
    bool loadTrack(int index, GpsTrack &track) override;
    GpsList<GpsTrack> loadAllTracks() override;

    bool supportsRoutes() override { return isLoaded(); }
    bool canGetRouteCount() override { return isLoaded(); }
    int getRouteCount() override { return call<int()>("GetRouteCount").value_or(-1); }
    bool canGetRouteName() override { return isLoaded(); }
    QString getRouteName(int index) override;
    bool canLoadRoute() override { return isLoaded(); }
    bool loadRoute(int index, GpsRoute &route) override;
    GpsList<GpsRoute> loadAllRoutes() override;
    bool canSendRoutes() override { return isLoaded(); }
    bool sendRoute(const GpsRoute &route) override;
    bool sendRoutes(const std::vector<GpsRoute> &routes) override;

    bool supportsSerial() override { return isLoaded(); }
    bool supportsUsb() override { return false; }
    bool supportsOnlineGps() override { return false; }

protected:
    bool fail(const QString &reason) override;

private:
    bool isLoaded() { return m_library.isLoaded() || fail({}); }

    /// Nothing when the thread is to stop, and when the library lacks the function.
    template <class Function, class... Arguments>
    std::optional<int> call(const char *name, Arguments... arguments)
    {
        const auto function = reinterpret_cast<Function *>(resolve(name));
        return function ? std::optional(function(arguments...)) : std::nullopt;
    }
    QFunctionPointer resolve(const char *name);
    bool check(std::optional<int> result, const QString &reason);
    bool limitIndex(int &index, int count, const QString &whenEmpty);
    template <class Record>
    GpsList<Record> loadAll(int count, bool (GPSModels::*load)(int, Record &),
                            const QString &whenEmpty, const QString &whenFailed);

    QLibrary m_library;
};
