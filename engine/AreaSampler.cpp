#include "engine/AreaSampler.h"

#include "engine/TileKey.h"
#include "resources/pictures/RawPicture.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {

constexpr int tileSize = PictureSource::tileSize;

/// The pixels of one level of a picture, counted from the upper left corner of the root tile. Tiles
/// are read when a pixel of them is asked for.
class LevelPixels
{
public:
    LevelPixels(PictureSource &source, int level) : m_source(source), m_level(level) {}

    /// Three bytes; null where there is no data. A missing tile is replaced by a coarser one.
    const uint8_t *at(int x, int y)
    {
        const int column = x / tileSize, row = y / tileSize;
        if (x < 0 || y < 0 || column >> m_level || row >> m_level)
            return nullptr;
        const auto [found, isNew] = m_tiles.try_emplace({column, row});
        if (isNew)
            found->second = m_source.readTile(TileKey::at(m_level, column, row));
        if (const RawPicture *tile = found->second.get())
            return tile->row(y % tileSize) + 3 * (x % tileSize);
        if (m_level == 0)
            return nullptr;
        if (!m_coarser)
            m_coarser = std::make_unique<LevelPixels>(m_source, m_level - 1);
        return m_coarser->at(x / 2, y / 2);
    }

private:
    PictureSource &m_source;
    int m_level;
    std::map<std::pair<int, int>, std::unique_ptr<RawPicture>> m_tiles;
    std::unique_ptr<LevelPixels> m_coarser;
};

/// The mean of the four pixels around a position, weighted by nearness; false where one is missing.
bool blend(LevelPixels &pixels, double x, double y, uint8_t *result)
{
    const int left = int(std::floor(x - 0.5)), top = int(std::floor(y - 0.5));
    const double right = x - 0.5 - left, lower = y - 0.5 - top;
    double sum[3] = {}, weights = 0;
    for (int i = 0; i < 4; ++i) {
        const double weight = (i & 1 ? right : 1 - right) * (i & 2 ? lower : 1 - lower);
        const uint8_t *pixel = weight > 0 ? pixels.at(left + (i & 1), top + (i >> 1)) : nullptr;
        if (!pixel)
            continue;
        weights += weight;
        for (int channel = 0; channel < 3; ++channel)
            sum[channel] += weight * pixel[channel];
    }
    if (weights == 0)
        return false;
    for (int channel = 0; channel < 3; ++channel)
        result[channel] = uint8_t(sum[channel] / weights + 0.5);
    return true;
}

} // namespace

std::unique_ptr<RawPicture> sampleArea(PictureSource &source, const BBox2D &area, int width,
                                       int height, const ColorRGBA &background)
{
    auto picture = RawPicture::create(width, height, 3);
    if (!picture || area.width() <= 0 || area.height() <= 0)
        return nullptr;

    // The coarsest level that is not coarser than the result.
    const BBox2D box = source.getBox();
    const double texels = box.width() / (area.width() / width);
    const int level =
        std::clamp(int(std::ceil(std::log2(texels / tileSize) - 0.01)), 0, source.getMaxLevel());
    const double levelSize = std::ldexp(tileSize, level);
    const BBox2D model = source.getModelBox();
    LevelPixels pixels(source, level);

    const uint8_t empty[] = {uint8_t(background.getRed255()), uint8_t(background.getGreen255()),
                             uint8_t(background.getBlue255())};
    bool hasData = false;
    for (int row = 0; row < height; ++row) {
        const double north = area.max.y - (row + 0.5) * area.height() / height;
        uint8_t *pixel = picture->row(row);
        for (int column = 0; column < width; ++column, pixel += 3) {
            const double east = area.min.x + (column + 0.5) * area.width() / width;
            const bool isThere = model.contains({east, north})
                                 && blend(pixels, (east - box.min.x) / box.width() * levelSize,
                                          (box.max.y - north) / box.height() * levelSize, pixel);
            if (!isThere)
                std::copy_n(empty, 3, pixel);
            hasData |= isThere;
        }
    }
    return hasData ? std::move(picture) : nullptr;
}
