#pragma once

#include "pdaexport/export/Brightness.h"
#include "pdaexport/export/Corridor.h"
#include "pdaexport/export/ExportGrid.h"

#include <functional>
#include <optional>

class MapContainer;
class MapPictureLoader;

/// A mobile map to be made: a header, then each tile row by row in four sizes, as scrambled JPEG
/// pictures. One tile is in memory at a time.
struct MapExport
{
    enum Result { Done, Cancelled, NoMap, OutOfMemory, NotWritten };
    static constexpr int levels = 4, quality = 75;

    /// Fills and finishes \a container. \a goOn hears the number of each tile and cancels with
    /// false.
    Result write(MapPictureLoader &map, MapContainer &container,
                 const std::function<bool(int tile)> &goOn) const;

    /// What the tiles take that stay white, when the corridor covers so many m².
    double whiteMegabytes(double corridorArea) const;

    ExportGrid grid;
    std::optional<Corridor> corridor = {}; ///< all else is white
    Brightness brightness{0, 0};
};
