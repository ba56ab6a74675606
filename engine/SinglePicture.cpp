/*
 * Serves windows of a decoded picture at reduced sizes. The constructor turns the file into three
 * channels as level 0; readWindow() adds halved levels when they are first asked for and copies
 * the part out of the right one. After a failed load there is no level and no size is set.
 */
#include "engine/SinglePicture.h"

#include "resources/pictures/PictureCodec.h"
#include "resources/pictures/PictureLoader.h"
#include "resources/pictures/Resample.h"

#include <algorithm>

SinglePicture::SinglePicture(const std::string &file, const BBox2D &place) : PixelPicture(place)
{
    auto picture = loadPictureTopDown(file);
    if (!picture)
        return;
    // Every level must have three channels, since readWindow() counts 3 bytes a pixel.
    if (picture->channels != 3) {
        auto rgb = RawPicture::create(picture->width, picture->height, 3);
        const RowConverter convert = convertRow(picture->channels, 3);
        if (!rgb || !convert)
            return;
        convert(picture->width * picture->height, picture->pixels.data(), rgb->pixels.data());
        picture = std::move(rgb);
    }
    setSize(picture->width, picture->height);
    m_levels.push_back(std::move(picture));
}

SinglePicture::~SinglePicture() = default;

std::unique_ptr<RawPicture> SinglePicture::readWindow(const Window &window, int halvings)
{
    while (int(m_levels.size()) <= halvings)
        m_levels.push_back(halveImage(*m_levels.back()));

    const RawPicture &level = *m_levels[halvings];
    // The window is in full-size pixels. With 2 halvings, x = 512 becomes 128 and a width of 3
    // becomes 0, which is raised to 1; the part is then cut at the level's edge.
    const int x = window.x >> halvings, y = window.y >> halvings;
    auto part =
        RawPicture::create(std::min(std::max(window.width >> halvings, 1), level.width - x),
                           std::min(std::max(window.height >> halvings, 1), level.height - y), 3);
    for (int row = 0; part && row < part->height; ++row)
        std::copy_n(level.row(y + row) + 3 * x, part->rowBytes(), part->row(row));
    return part;
}
