/*
 * Reads height tiles through the CFileManager and converts them to the grids of floats that the
 * terrain uses, with NaN for holes. The file's marker for a missing height is read once at
 * construction and applied to every tile. readTile() waits for its answer and remembers in
 * m_hasNormals whether asking for normals still makes sense.
 */
#include "engine/QthfHeights.h"

#include "engine/TileKey.h"
#include "resources/files/CFileManager.h"

#include <cmath>
#include <limits>

namespace {

constexpr int smallestGrid = 2, largestGrid = 129;

bool isGridSize(int samples)
{
    return samples >= smallestGrid && samples <= largestGrid;
}

std::vector<float> toHeights(const C2DList<double> &values, double noHeight)
{
    std::vector<float> heights;
    heights.reserve(values.count());
    for (int i = 0; i < values.count(); ++i) {
        // Infinite and NaN values count as holes too, so later code needs to test for NaN alone.
        const bool isHole = values[i] == noHeight || !std::isfinite(values[i]);
        heights.push_back(isHole ? std::numeric_limits<float>::quiet_NaN() : float(values[i]));
    }
    return heights;
}

std::vector<float> toComponents(const C2DList<V3D> &normals)
{
    std::vector<float> components;
    components.reserve(3 * normals.count());
    for (int i = 0; i < normals.count(); ++i) {
        for (double component : {normals[i].x, normals[i].y, normals[i].z})
            components.push_back(float(component));
    }
    return components;
}

} // namespace

// m_file is declared before m_noHeight and thus initialized first, which the second initializer
// relies on.
QthfHeights::QthfHeights(const std::string &file)
    : m_file(file), m_noHeight(CFileManager::instance()->getQthfNoHeightValue(m_file.get()))
{
}

bool QthfHeights::isOpen() const
{
    const BoundingBox3D box = getBox();
    return CFileManager::instance()->isQthfFile(m_file.get()) && box.sizeX() > 0 && box.sizeY() > 0;
}

BoundingBox3D QthfHeights::getBox() const
{
    return CFileManager::instance()->getQthfQuadtreeBox(m_file.get());
}

BoundingBox3D QthfHeights::getModelBox() const
{
    return CFileManager::instance()->getQthfModelBox(m_file.get());
}

int QthfHeights::getMaxLevel() const
{
    return CFileManager::instance()->getQthfRealDepth(m_file.get());
}

HeightSource::Tile QthfHeights::readTile(unsigned key)
{
    const auto read = [&](bool wantNormals) {
        HeightfieldFileRequest request;
        request.tileName = TileKey::name(key);
        request.wantNormals = wantNormals;
        request.priority = 1; // always answered
        return CFileManager::instance()->requestTile(m_file.get(), request).get();
    };
    auto data = read(m_hasNormals);
    // A tile that exists but can't be read with normals is tried again without them. If that
    // works, normals are not requested for later tiles either; if it fails as well, the tile
    // itself is at fault and the flag stays set.
    if (m_hasNormals && data->exists && !data->valid) {
        data = read(false);
        m_hasNormals = !data->valid;
    }

    Tile tile;
    tile.exists = data->exists;
    // Leaves exists set but isValid unset, so the caller can tell a tile that is not there from
    // one that can't be used. Grids outside 2 to 129 samples a side count as unusable.
    if (!data->valid || !isGridSize(data->nx) || !isGridSize(data->ny))
        return tile;
    tile.isValid = true;
    tile.heights = HeightGrid(data->nx, data->ny, toHeights(data->heights, m_noHeight));
    tile.normals = toComponents(data->normals);
    tile.error = data->v;
    return tile;
}
