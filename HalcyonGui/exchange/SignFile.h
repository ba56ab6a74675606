#pragma once

#include "HalcyonGui/exchange/SignGrid.h"

#include <QPoint>
#include <QString>
#include <vector>

class POI;

// Sign files (".sgn") name the tile that their positions count from, but not the region: the user
// has to know that.

/// False leaves the old file.
bool writeSignFile(const QString &fileName, const std::vector<POI *> &points, const SignGrid &grid);

/// Column and row of the file's tile; none when it can't be read or names no tile.
std::optional<QPoint> readSignFilePart(const QString &fileName);
/// Adds a text point to the registry for each sign. The result is the number of signs that were
/// left out because they lie outside the zone of the region.
int importSignFile(const QString &fileName, const SignGrid &grid);
