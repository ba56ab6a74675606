#pragma once

#include <QString>

/// Into "Media/" of the training's install folder: what stands for each rider on the 2D map and
/// over the 3D terrain, and the strip behind the figures in full screen.
bool writeRiderPictures(const QString &installDir);
