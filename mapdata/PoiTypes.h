#pragma once

#include <QString>

/// The translated name of a POI type, "Nicht Definiert" for one that has none.
QString getPoiTypeName(int type);
