#pragma once

#include <cstdint>

// What the program and libx9.so hand each other. Names are Latin-1 and end with a NUL; degrees are
// counted in ten millionths.

#pragma pack(push, 1)

struct SuuntoTrackHeader
{
    char unknown[24];
    std::int32_t pointCount;
    char unknownToo[42];
};

struct SuuntoTrackPoint
{
    std::int32_t year, month, day, hour, minute, second;
    std::int32_t latitude, longitude, altitude;
    std::int32_t speed;       ///< hundredths
    std::uint16_t extraValue; ///< tenths
};

struct SuuntoRouteHeader
{
    char name[20];
    std::int32_t pointCount;
    std::int32_t reserved;
};

struct SuuntoRoutePoint
{
    char name[20];
    std::int32_t latitude, longitude, altitude;
};

#pragma pack(pop)

static_assert(sizeof(SuuntoTrackHeader) == 70 && sizeof(SuuntoTrackPoint) == 42);
static_assert(sizeof(SuuntoRouteHeader) == 28 && sizeof(SuuntoRoutePoint) == 32);

/// The library's functions; 0 is success unless a comment says more. The program only uses their
/// types: it finds them by name.
extern "C" {
int SearchOnPort(std::int64_t reserved, int port);
int SearchOnPorts(std::int64_t reserved); ///< the port; negative without a device
int GetTrackCount();
int GetTrackHeader(int number, SuuntoTrackHeader *header); ///< tracks count from 1
int GetTrackPoints(int number, SuuntoTrackPoint *points);  ///< room for one more than there are
int GetRouteCount();
int GetRouteHeader(int index, SuuntoRouteHeader *header); ///< routes count from 0
int GetRoutePoints(int index, SuuntoRoutePoint *points);
int PutRoute(SuuntoRouteHeader header, const SuuntoRoutePoint *points);
}
