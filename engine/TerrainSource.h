#pragma once

#include "base/shapes/BoundingBox3D.h"
#include "engine/HeightGrid.h"
#include "resources/pictures/RawPicture.h"

#include <memory>
#include <vector>

class HeightSource;
class MapPicture;

/// What the files say about one tile.
struct LoadedTile
{
    enum State {
        Complete,
        Empty,  ///< there is no terrain here
        Missing ///< the files promise the tile but don't hold all of it
    };

    unsigned key = 0;
    State state = Complete;
    std::unique_ptr<HeightGrid> heights; ///< null when the file ends above this level
    std::vector<float> normals;          ///< three components a sample, or nothing
    double error = 0;                    ///< of the heights against the finest level, in metres
    std::unique_ptr<RawPicture> picture; ///< null when the picture ends above this level
};

/// Heights and picture of a terrain as one quadtree: that of the heights, or of the picture when
/// the map is flat.
class TerrainSource
{
public:
    /// Either may be null, not both.
    TerrainSource(std::unique_ptr<HeightSource> heights, std::unique_ptr<MapPicture> picture);
    ~TerrainSource();

    bool isFlat() const { return !m_heights; }
    const BoundingBox3D &getBox() const { return m_box; } ///< grid coordinates
    const BoundingBox3D &getModelBox() const { return m_modelBox; }
    int getHeightLevels() const { return m_heightLevels; } ///< the deepest level that has heights
    int getPictureLevels() const { return m_pictureLevels; }
    MapPicture *getPicture() const { return m_picture.get(); }

    LoadedTile load(unsigned key); ///< in the loader's thread

private:
    int findPictureLevels() const;
    bool hasPicture(unsigned key) const;

    std::unique_ptr<HeightSource> m_heights;
    std::unique_ptr<MapPicture> m_picture;
    BoundingBox3D m_box, m_modelBox;
    int m_heightLevels = -1, m_pictureLevels = -1;
    bool m_isSameTree = true; ///< the picture's tiles are those of the heights
};
