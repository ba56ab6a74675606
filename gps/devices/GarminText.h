#pragma once

#include "gps/GpsRecords.h"

/// The transfer text of a GarminLink: Latin-1 fields that each end with a NUL. The status "100"
/// comes first; an empty field ends a track, a route and the list.
namespace GarminText {

/// Whatever has no name gets one: an empty field would end the list.
QByteArray write(const std::vector<GpsTrack> &tracks);
QByteArray write(const std::vector<GpsRoute> &routes); ///< without altitudes
QByteArray write(const std::vector<GpsWaypoint> &waypoints);

/// They append; false when the status is not 100. A point that is cut off or is no place is left
/// out.
bool read(const QByteArray &text, std::vector<GpsTrack> &tracks);
bool read(const QByteArray &text, std::vector<GpsRoute> &routes);
bool read(const QByteArray &text, std::vector<GpsWaypoint> &waypoints);

} // namespace GarminText
