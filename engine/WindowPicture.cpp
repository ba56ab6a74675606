/*
 * Passes a window of the picture file on to readRegion, with the reduced size in which it is
 * wanted.
 */
#include "engine/WindowPicture.h"

#include "engine/QtfPicture.h"
#include "resources/files/CFileManager.h"
#include "resources/pictures/RawPicture.h"

#include <algorithm>

WindowPicture::WindowPicture(FileHandle file, const BBox2D &place)
    : PixelPicture(place), m_file(file)
{
    setSize(CFileManager::instance()->getImageWidth(file),
            CFileManager::instance()->getImageHeight(file));
}

std::unique_ptr<RawPicture> WindowPicture::readWindow(const Window &window, int halvings)
{
    ImageRegionRequest request;
    request.srcX0 = window.x;
    request.srcY0 = window.y;
    // The end is inclusive: x 256 and width 256 give 511.
    request.srcX1 = window.x + window.width - 1;
    request.srcY1 = window.y + window.height - 1;
    // A width of 3 halved twice would be 0.
    request.width = std::max(window.width >> halvings, 1);
    request.height = std::max(window.height >> halvings, 1);
    return readRegion(m_file, request);
}
