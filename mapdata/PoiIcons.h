#pragma once

#include <QString>

/// The picture of a POI type on the buttons of the search, relative to the working folder; empty
/// for a type without a button.
QString getPoiIconFile(int type);
