/*
 * Turns a plain pixel picture into quadtree tiles: a key becomes a window of pixels, which the
 * derived class reads and halves in readWindow(). The derived class must call setSize() first,
 * since levels, box and windows all follow from the size.
 */
#include "engine/PixelPicture.h"

#include "engine/TileKey.h"
#include "resources/pictures/RawPicture.h"
#include "resources/pictures/Resample.h"

#include <algorithm>
#include <cmath>

int PixelPicture::getMaxLevel() const
{
    int level = 0;
    // A picture 1000 pixels wide gets level 2, as 256 << 2 = 1024 covers it. The limit of 20 keeps
    // the shift within an int.
    while (level < 20 && tileSize << level < std::max(m_width, m_height))
        ++level;
    return level;
}

BBox2D PixelPicture::getBox() const
{
    if (m_width <= 0 || m_height <= 0 || m_place.isEmpty())
        return {};
    // The root tile reaches beyond the picture to the right and below: 1000 pixels over 1000 m
    // give a root 1024 m wide.
    const double rootPixels = std::ldexp(tileSize, getMaxLevel());
    return BBox2D({m_place.min.x, m_place.max.y - m_place.height() * rootPixels / m_height},
                  {m_place.min.x + m_place.width() * rootPixels / m_width, m_place.max.y});
}

std::unique_ptr<RawPicture> PixelPicture::readTile(unsigned key)
{
    const int halvings = getMaxLevel() - TileKey::level(key);
    if (halvings < 0)
        return nullptr;
    // With a deepest level of 2, a tile of level 1 spans 512 pixels; in a picture 1000 wide,
    // column 1 has only 488 left, which halve to 244.
    const int side = tileSize << halvings; // in pixels of the picture
    const auto [column, row] = TileKey::place(key);
    const Window window = {column * side, row * side, std::min(side, m_width - column * side),
                           std::min(side, m_height - row * side)};
    if (window.width <= 0 || window.height <= 0)
        return nullptr;

    auto part = readWindow(window, halvings);
    if (!part || (part->width == tileSize && part->height == tileSize))
        return part;
    // A part cut off by the picture's edge goes into the upper left corner of a full-size tile.
    auto tile = RawPicture::create(tileSize, tileSize, 3);
    placeInCanvas(3, part->width, part->height, part->pixels.data(), tileSize, tileSize,
                  tile->pixels.data(), 0, 0);
    return tile;
}
