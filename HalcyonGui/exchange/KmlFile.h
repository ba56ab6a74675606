#pragma once

#include "base/ColorRGBA.h"

#include <QString>
#include <vector>

class GvGeoObject;

/// Writes a placemark in KML 2.0 for each object, the points first. False leaves the old file.
bool writeKmlFile(const QString &fileName, const std::vector<GvGeoObject *> &objects);

/// Eight hexadecimal digits: alpha, blue, green, red.
QString kmlColor(const ColorRGBA &color);
