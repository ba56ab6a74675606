#pragma once

#include "base/shapes/BBox2D.h"

#include <string>

/// The tiles of a mobile map: whole ones, with the area to export in their middle.
struct ExportGrid
{
    static constexpr int tileSize = 512;

    /// Without tiles when the area is empty or absurdly large.
    ExportGrid(const BBox2D &area, double metresPerPixel);

    int tileCount() const { return columns * rows; }
    BBox2D tileBox(int column, int row) const; ///< row 0 is the northern one
    /// The text that opens the container.
    std::string header(int coordinateSystem, int zone) const;

    BBox2D box;
    int columns = 0, rows = 0;
};

/// In MB, from experience. \a amount is in km² of a map with 2.44 m a pixel; \a resolution counts
/// the halvings, 0 to 3.
double estimateExportSize(double amount, int resolution);
