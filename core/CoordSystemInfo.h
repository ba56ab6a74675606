#pragma once

#include <QString>
#include <vector>

/// Where positions may be counted from. The values stand in settings and data-set files.
namespace CoordSystem {
enum {
    GaussKrueger = 0, ///< easting with the zone number in front (x 1,000,000), northing, metres
    Geographic = 1,   ///< WGS84 longitude and latitude, degrees
    Utm = 2,          ///< as Gauss-Krüger; sub-type 1 shows MGRS references
    LuRef = 3,
    Ch1903 = 4,
    Bmn = 5,
    Last = Bmn,
};
}

struct CoordZoneInfo
{
    int number = 0;
    double west = 0, east = 0, centralMeridian = 0; ///< degrees of longitude
};

/// What the options and the coordinate grid offer for one system.
struct CoordSystemInfo
{
    QString name;
    std::vector<CoordZoneInfo> zones;
    std::vector<double> steps;           ///< of a grid over the map: metres, or degrees
    std::vector<QString> subSystemNames; ///< empty where the sub-type is a number of decimals
    int subType = 0;                     ///< the one last chosen
};
