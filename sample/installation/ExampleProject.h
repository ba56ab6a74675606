#pragma once

#include "base/algebra/Vector.h"

#include <QString>

/// The folder of the user's projects below the program folder.
constexpr const char *projectFolderName = "Projekte";

/// What a picture sign shows until it has a picture of its own, and the mark of the GPS position.
bool writeMarkerPictures(const QString &programFolder);

/// "Beispiel.lft" with its photo and heart-rate recording: a recorded hike, an area and one sign of
/// each kind. It is the user's once it is there, and stays as it is.
///
/// \a corner is the landscape's place in the grid that the coordinate service is set to. The
/// registry of map objects must be empty.
bool writeExampleProject(const QString &programFolder, const P2D &corner);
/// "Wanderung.gpx", where the import dialog begins: another way between the hike's two villages.
bool writeExampleTrack(const QString &programFolder, const P2D &corner);
