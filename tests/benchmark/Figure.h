#pragma once

#include <functional>
#include <string>
#include <vector>

/// Figures of the program's speed: its start, a flight, and its data layer beside plain libraries
/// that do the same work in the same run. All print a line and return false when the program is
/// slower than it may be.

/// \a limit: how many times the libraries' time the program may take. Both run in turns, so that a
/// busy machine slows both, and the best time of each counts.
bool compare(const std::string &name, double limit, const std::function<void()> &program,
             const std::function<void()> &libraries);

/// The median counts.
bool isWithin(const std::string &name, double limit, std::vector<double> figures,
              const char *unit = "ms");
double medianOf(std::vector<double> numbers);
double timeOf(const std::function<void()> &work);

/// Groups of figures; each may leave files in \a folder, which ends in "/".
bool measureContainers(const std::string &folder);
bool measureCrowds(const std::string &folder);
bool measureEditing(const std::string &folder);
bool measureDelaunay(const std::string &folder);
bool measureExport(const std::string &folder);
bool measureFlight(const std::string &folder);
bool measureGpx(const std::string &folder);
bool measureObjects(const std::string &folder);
bool measurePlaces(const std::string &folder);
bool measureProfile(const std::string &folder);
bool measureRide(const std::string &folder);
bool measurePrinting(const std::string &folder);
bool measureSearch(const std::string &folder);
bool measureStart(const std::string &folder);
bool measureTiles(const std::string &folder);
bool measureTraining(const std::string &folder);
