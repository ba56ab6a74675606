#include "engine/QtfPicture.h"

#include "engine/MapPicture.h"
#include "engine/TileKey.h"
#include "resources/CFileManager.h"
#include "resources/RawPicture.h"

BBox2D QtfPicture::getBox() const
{
    return CFileManager::instance()->getQtfQuadtreeBox(m_file);
}

BBox2D QtfPicture::getModelBox() const
{
    return CFileManager::instance()->getQtfModelBox(m_file);
}

int QtfPicture::getMaxLevel() const
{
    return CFileManager::instance()->getQtfMaxDepth(m_file);
}

std::unique_ptr<RawPicture> QtfPicture::readTile(unsigned key)
{
    ImageRegionRequest request;
    request.width = request.height = MapPicture::tileSize;
    request.tileName = TileKey::name(key);
    request.priority = ImageRegionRequest::required;
    const ImageRegionResult result = CFileManager::instance()->requestRegion(m_file, request).get();
    if (!result.loaded)
        return nullptr;
    auto picture = RawPicture::create(result.width, result.height, 3);
    picture->pixels = *result.pixels;
    return picture;
}
