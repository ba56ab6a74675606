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

    /// Three bytes, with the rest of the tile's row behind them; null where this level has none.
    const uint8_t *own(int x, int y)
    {
        if (!isInside(x, y))
            return nullptr;
        const int column = x / tileSize, row = y / tileSize;
        const auto [found, isNew] = m_tiles.try_emplace({column, row});
        if (isNew)
            found->second = m_source.readTile(TileKey::at(m_level, column, row));
        const RawPicture *tile = found->second.get();
        return tile ? tile->row(y % tileSize) + 3 * (x % tileSize) : nullptr;
    }

    /// Three bytes; null where there is no data. A missing tile is replaced by a coarser one.
    const uint8_t *at(int x, int y)
    {
        if (const uint8_t *pixel = own(x, y))
            return pixel;
        if (m_level == 0 || !isInside(x, y))
            return nullptr;
        if (!m_coarser)
            m_coarser = std::make_unique<LevelPixels>(m_source, m_level - 1);
        return m_coarser->at(x / 2, y / 2);
    }

private:
    bool isInside(int x, int y) const
    {
        return x >= 0 && y >= 0 && !((x | y) / tileSize >> m_level);
    }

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

/// Where a column or a row of the result lies among the pixels of the level.
struct Place
{
    static constexpr int weightBits = 11, fullWeight = 1 << weightBits;

    Place(double position, bool isInModel)
        : position(position), isInModel(isInModel),
          first(isInModel ? int(std::floor(position - 0.5)) : -1),
          weight(isInModel ? int((position - 0.5 - first) * fullWeight + 0.5) : 0)
    {
    }

    double position;
    bool isInModel;
    int first;  ///< of the two pixels around it
    int weight; ///< of the second
};

/// blend() for the columns from \a column on whose pixels lie in one tile of the level, which is
/// true of nearly all. Returns the first column that it has not done.
const Place *blendRun(LevelPixels &pixels, const Place *column, const Place *end, const Place &row,
                      uint8_t *result)
{
    if (column->first < 0)
        return column;
    const int start = column->first - column->first % tileSize;
    const uint8_t *upper = pixels.own(start, row.first);
    const uint8_t *lower = row.weight > 0 ? pixels.own(start, row.first + 1) : upper;
    if (!upper || !lower)
        return column;

    constexpr int shift = 2 * Place::weightBits;
    const int down = row.weight, up = Place::fullWeight - down;
    for (; column != end && unsigned(column->first - start) < tileSize - 1; ++column) {
        const int offset = 3 * (column->first - start);
        const int right = column->weight, left = Place::fullWeight - right;
        for (int i = offset; i < offset + 3; ++i) {
            const int sum = (upper[i] * left + upper[i + 3] * right) * up
                            + (lower[i] * left + lower[i + 3] * right) * down;
            *result++ = uint8_t((sum + (1 << (shift - 1))) >> shift);
        }
    }
    return column;
}

/// False when the whole row has become \a empty.
bool sampleRow(LevelPixels &pixels, const std::vector<Place> &columns, const Place &row,
               const uint8_t *empty, uint8_t *result)
{
    bool hasData = false;
    const Place *const begin = columns.data(), *const end = begin + columns.size();
    for (const Place *column = begin; column != end;) {
        uint8_t *pixel = result + 3 * (column - begin);
        const Place *next = row.isInModel ? blendRun(pixels, column, end, row, pixel) : column;
        const bool isThere = next != column
                             || (row.isInModel && column->isInModel
                                 && blend(pixels, column->position, row.position, pixel));
        if (!isThere)
            std::copy_n(empty, 3, pixel);
        hasData |= isThere;
        column = std::max(next, column + 1);
    }
    return hasData;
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
    std::vector<Place> columns;
    for (int column = 0; column < width; ++column) {
        const double east = area.min.x + (column + 0.5) * area.width() / width;
        columns.emplace_back((east - box.min.x) / box.width() * levelSize,
                             model.contains({east, model.min.y}));
    }
    bool hasData = false;
    for (int row = 0; row < height; ++row) {
        const double north = area.max.y - (row + 0.5) * area.height() / height;
        const Place place((box.max.y - north) / box.height() * levelSize,
                          model.contains({model.min.x, north}));
        hasData |= sampleRow(pixels, columns, place, empty, picture->row(row));
    }
    return hasData ? std::move(picture) : nullptr;
}
