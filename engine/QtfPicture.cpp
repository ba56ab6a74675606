/*
 * Serves map tiles from a managed container by passing each question to the CFileManager with the
 * file's handle. Tiles are fetched through readRegion(), which also serves other regions of
 * managed pictures and sets the pixel format itself, whatever the caller asked for.
 */
#include "engine/QtfPicture.h"

#include "engine/TileKey.h"
#include "resources/files/CFileManager.h"
#include "resources/pictures/RawPicture.h"

std::unique_ptr<RawPicture> readRegion(FileHandle file, ImageRegionRequest request)
{
    request.format = PixelFormat::rgb;
    const ImageRegionResult result = CFileManager::instance()->readRegion(file, request);
    // The pixels are moved out of the shared result rather than copied.
    return result.loaded
               ? RawPicture::fromBytes(result.width, result.height, 3, std::move(*result.pixels))
               : nullptr;
}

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
    request.width = request.height = tileSize;
    request.tileName = TileKey::name(key);
    return readRegion(m_file, request);
}
