#pragma once

#include "gps/GpsRecords.h"

#include <cstdint>

// What the program and libtn_wpt.so hand each other. Texts are Latin-1; a name may fill its field
// without a NUL.

#pragma pack(push, 1)

struct MagellanWaypointRecord
{
    double latitude, longitude, altitude;
    std::int32_t symbol;
    char name[8];
    char comment[30];
    char reserved[6];
};

struct MagellanRouteRecord
{
    static constexpr int capacity = 30;

    char name[8];
    std::int32_t pointCount;
    std::int32_t points[capacity]; ///< places in the waypoints of the same transfer, from 1
};

struct MagellanTrackRecord
{
    double latitude = 0, longitude = 0, altitude = 0;
    double unknown = 10;
    std::int32_t unknownToo[2] = {1, 0};
};

#pragma pack(pop)

static_assert(sizeof(MagellanWaypointRecord) == 72 && sizeof(MagellanRouteRecord) == 132);
static_assert(sizeof(MagellanTrackRecord) == 40);

MagellanWaypointRecord toMagellanRecord(const GpsWaypoint &point, std::size_t nameLength);

/// The tables of one transfer of waypoints and routes.
struct MagellanTransfer
{
    static constexpr std::size_t waypointCapacity = 500, routeCapacity = 20;

    std::vector<MagellanWaypointRecord> waypoints;
    std::vector<MagellanRouteRecord> routes;

    /// Both leave out what is no place.
    std::vector<GpsWaypoint> waypointsOutsideRoutes() const;
    std::vector<GpsRoute> toGpsRoutes() const;
};

/// The library calls back once for each record, to get or to put it. 0 goes on, a negative code
/// ends the transfer, and a getter answers magellanEndOfList behind its last record.
template <class Record>
using MagellanCallback = int (*)(unsigned index, Record *record, void *context);
using MagellanProgress = int (*)(unsigned index, unsigned total, void *context); ///< 0: unknown
constexpr int magellanEndOfList = 1;

/// The library's functions for waypoints and routes, and for the track: 0 or an error code.
using MagellanTableFunction = int(int port, int baud, MagellanCallback<MagellanWaypointRecord>,
                                  MagellanCallback<MagellanRouteRecord>, MagellanProgress,
                                  void *context);
using MagellanTrackFunction = int(int port, int baud, MagellanCallback<MagellanTrackRecord>,
                                  MagellanProgress, void *context);
