#pragma once

#include "gps/devices/MagellanRecords.h"
#include "gps/devices/SuuntoRecords.h"

#include <map>
#include <string>

/// What the pretended devices of libgps_stand_in.so hold. It has the functions of both makers.
struct StandIn
{
    struct SuuntoRoute
    {
        SuuntoRouteHeader header;
        std::vector<SuuntoRoutePoint> points;
    };

    std::map<std::string, int> results; ///< by the function's name; else 0

    std::vector<std::vector<SuuntoTrackPoint>> suuntoTracks;
    std::vector<SuuntoRoute> suuntoRoutes;
    MagellanTransfer magellanTables;
    std::vector<MagellanTrackRecord> magellanTrack;
};

extern "C" StandIn *standIn();
