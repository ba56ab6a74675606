#pragma once

#include <QString>
#include <vector>

/// The translated name of a POI type, "Nicht Definiert" for one that has none.
QString getPoiTypeName(int type);

/// The codes of all types that have one.
std::vector<int> poiTypes();
