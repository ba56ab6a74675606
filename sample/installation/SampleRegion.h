#pragma once

#include "base/shapes/BBox2D.h"
#include "core/EditionCatalogue.h"

#include <QString>
#include <vector>

/// The invented region of the sample: where it lies in the grid of an edition, and which files its
/// maps and scenes have below the program folder.
struct SampleRegion
{
    explicit SampleRegion(const Edition &edition);

    /// What the user switches between: a 2D data set and the 3D data set with the same picture.
    struct View
    {
        QString name;
        QString mapFile;   ///< tiled picture
        QString sceneFile; ///< keyword file of the 3D scene
    };

    static constexpr int pictureLevels = 8;     ///< of 256 x 256 pixels a tile, the root is level 0
    static constexpr double metresPerPixel = 2; ///< on the finest of them

    std::vector<View> views; ///< the map, then the aerial picture
    static constexpr const char *heightFile = "DEM/hoehen.qthf";
    QString pictureList, heightList; ///< volume lists that name the containers of the tiles

    bool hasVectorLayer;     ///< over the 2D maps
    const char *coordSystem; ///< as the height files name it
    int zone;
    BBox2D quadtree; ///< root tile of pictures and heights, a square of 65,536 m
    BBox2D data;     ///< the part of it that holds data, a tile of level 2
};
