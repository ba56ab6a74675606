/*
 * Joins heights and a map picture into tiles of one quadtree. The constructor settles the box and
 * how deep each source reaches; load() then reads the heights for a key, adds the picture and sets
 * the state. If the picture has a different box, its part is read by area instead of by key.
 */
#include "engine/TerrainSource.h"

#include "engine/HeightSource.h"
#include "engine/MapPicture.h"
#include "engine/TileKey.h"
#include "resources/pictures/RawPicture.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double sameBorder = 0.01; ///< metres

BBox2D groundOf(const BoundingBox3D &box)
{
    return BBox2D({box.min.x, box.min.y}, {box.max.x, box.max.y});
}

BoundingBox3D flatBox(const BBox2D &box)
{
    return BoundingBox3D({box.min.x, box.min.y, 0}, {box.max.x, box.max.y, 0});
}

bool isSameBox(const BBox2D &a, const BBox2D &b)
{
    return distance(a.min, b.min) < sameBorder && distance(a.max, b.max) < sameBorder;
}

bool overlaps(const BBox2D &a, const BBox2D &b)
{
    // Boxes that merely touch don't overlap: the common part must be wider and higher than the
    // tolerance.
    return std::min(a.max.x, b.max.x) - std::max(a.min.x, b.min.x) > sameBorder
           && std::min(a.max.y, b.max.y) - std::max(a.min.y, b.min.y) > sameBorder;
}

} // namespace

TerrainSource::TerrainSource(std::unique_ptr<HeightSource> heights,
                             std::unique_ptr<MapPicture> picture)
    : m_heights(std::move(heights)), m_picture(std::move(picture))
{
    // The heights decide the tree when there are any; otherwise the picture must be there to give
    // the boxes.
    m_box = m_heights ? m_heights->getBox() : flatBox(m_picture->getBox());
    m_modelBox = m_heights ? m_heights->getModelBox() : flatBox(m_picture->getModelBox());
    // A source that is absent keeps its deepest level at -1.
    if (m_heights)
        m_heightLevels = m_heights->getMaxLevel();
    if (m_picture) {
        m_isSameTree = isSameBox(groundOf(m_box), m_picture->getBox());
        m_pictureLevels = findPictureLevels();
    }
}

TerrainSource::~TerrainSource() = default;

/// The level from which on the picture would only be magnified.
int TerrainSource::findPictureLevels() const
{
    if (m_isSameTree)
        return m_picture->getMaxLevel();
    // If the picture is 1024 wide with 3 levels, its finest tile is 128 wide. A terrain 2048 wide
    // is 16 of these, so level 4 is the last. The 0.01 absorbs small differences: a ratio of
    // 4.0001 gives 2 and not 3.
    const double finestTile = std::ldexp(m_picture->getBox().width(), -m_picture->getMaxLevel());
    return std::clamp(int(std::ceil(std::log2(m_box.sizeX() / finestTile) - 0.01)), 0,
                      TileKey::maxLevel);
}

bool TerrainSource::hasPicture(unsigned key) const
{
    return m_picture && TileKey::level(key) <= m_pictureLevels
           && overlaps(TileKey::box(key, groundOf(m_box)), m_picture->getModelBox());
}

LoadedTile TerrainSource::load(unsigned key)
{
    LoadedTile tile;
    tile.key = key;
    if (m_heights && TileKey::level(key) <= m_heightLevels) {
        HeightSource::Tile heights = m_heights->readTile(key);
        // A tile that is not in the file is Empty, one that is there but not valid is Missing.
        // Either way the picture is not read.
        if (!heights.exists || !heights.isValid) {
            tile.state = heights.exists ? LoadedTile::Missing : LoadedTile::Empty;
            return tile;
        }
        tile.heights = std::make_unique<HeightGrid>(std::move(heights.heights));
        tile.normals = std::move(heights.normals);
        tile.error = heights.error;
    }

    if (!hasPicture(key)) {
        // A flat map has nothing to show without its picture. With heights the tile stays
        // Complete, also below their last level, where the grid is null.
        if (isFlat())
            tile.state = LoadedTile::Empty;
        return tile;
    }
    // With the same tree the key names the picture's own tile. Otherwise the tile's ground box is
    // read at the usual tile size.
    tile.picture = m_isSameTree ? m_picture->readTile(key)
                                : m_picture->readArea(TileKey::box(key, groundOf(m_box)),
                                                      MapPicture::tileSize, MapPicture::tileSize);
    // The heights stay in the tile even when the picture could not be read.
    if (!tile.picture)
        tile.state = LoadedTile::Missing;
    return tile;
}
