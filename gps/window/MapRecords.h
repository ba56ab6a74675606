#pragma once

#include "gps/GpsRecords.h"

class POI;
class Path;

// Between the map's objects and the records of GPS files and devices.

/// In the order of the registry. Areas count as lines.
std::vector<Path *> allLines();
std::vector<Path *> selectedLines();
std::vector<POI *> selectedPoints();

/// The letter in the names of the points of a list's route: "a" for the first. It stays at "z".
char routeLetter(int index);

/// Makes an object of each record and gives it to the registry, all as one undo step. The caller
/// announces the changed list. With a \a name the lines are called so.
void addToMap(const std::vector<GpsWaypoint> &waypoints);
void addToMap(const std::vector<GpsTrack> &tracks, const QString &name = {});
void addToMap(const std::vector<GpsRoute> &routes, const QString &name = {});
