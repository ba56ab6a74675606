#pragma once

#include "base/shapes/BBox2D.h"
#include "resources/pictures/RawPicture.h"

#include <memory>

class PictureSource;

/// Renders any part of the selected 2D data set without a window. It opens the pictures for
/// itself, so that it stays on its map when the user chooses another. Its memory is bounded.
class MapPictureLoader
{
public:
    MapPictureLoader();
    ~MapPictureLoader();

    /// The map is a grid of picture files over \a box, named \a base + makeTileName() + ".png",
    /// ".tiff", ".jpg" or ".epf". Where there are none, the picture of the 2D view serves.
    void setArea(int width, int height, int tileWidth, int tileHeight, int columns, int rows,
                 const BBox2D &box, const char *base);
    void setSelectedDataSet(); ///< setArea() with its values
    void freeBaseName();       ///< lets go of the map

    /// RGB, top row first, the background colour where there is no map; null without any map.
    /// The picture is smaller than asked for when \a box would show finer than the export
    /// resolution.
    std::unique_ptr<RawPicture> renderRgb(int width, int height, const BBox2D &box);
    /// The same, always in the size that is asked for.
    std::unique_ptr<RawPicture> renderRgbAtSize(int width, int height, const BBox2D &box);

private:
    std::unique_ptr<PictureSource> m_source;
    double m_metresPerPixel = 0;
};
