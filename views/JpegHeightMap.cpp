/*
 * Looks up terrain heights in picture tiles that are read when first needed. load() reads the
 * description, settles the area on the grid and tries the first tile before it replaces the
 * current map. The look-ups turn a position into a pixel column and row and ask Pixels, which
 * finds the tile in a small cache or reads it, then decodes one height. A mutex guards that cache.
 */
#include "views/JpegHeightMap.h"

#include "core/VersionControl.h"
#include "resources/files/MpfDescription.h"
#include "resources/files/MpfPyramidWriter.h"
#include "resources/pictures/PictureLoader.h"

#include <algorithm>
#include <chrono>
#include <list>
#include <mutex>

namespace {

using Clock = std::chrono::steady_clock;

constexpr size_t tilesKept = 16;
/// A damaged tile is not decoded again for every pixel.
constexpr std::chrono::seconds retryDelay(1);

} // namespace

/// The finest level of the pyramid as one grid of heights, row 0 in the north.
class JpegHeightMap::Pixels
{
public:
    Pixels(MpfDescription description, std::string folder)
        : m_description(std::move(description)), m_folder(std::move(folder)),
          m_tileWidth(m_description.resolutionX / std::max(1, m_description.partsX)),
          m_tileHeight(m_description.resolutionY / std::max(1, m_description.partsY)),
          width(m_tileWidth * m_description.partsX), height(m_tileHeight * m_description.partsY)
    {
    }

    /// None while its tile can't be read. Outside, the nearest pixel on the border counts.
    std::optional<double> at(int column, int row)
    {
        // Needs a width and height above zero, which isReadable() has checked before a map is put
        // to use.
        column = std::clamp(column, 0, width - 1);
        row = std::clamp(row, 0, height - 1);
        // Held until the height is decoded, since another thread's load() could drop the tile
        // meanwhile.
        const std::lock_guard lock(m_mutex);
        const RawPicture *tile = load(column / m_tileWidth, row / m_tileHeight);
        if (!tile)
            return std::nullopt;
        // Three bytes per pixel: with tiles 256 wide, column 300 lies in tile 1 at pixel 44, byte
        // 132 of the row.
        return decodeHeight(tile->row(row % m_tileHeight) + 3 * (column % m_tileWidth));
    }

    bool isReadable()
    {
        const std::lock_guard lock(m_mutex);
        return width > 0 && height > 0 && load(0, 0);
    }

private:
    struct Tile
    {
        int column, row;
        std::unique_ptr<RawPicture> picture; ///< null: it could not be read
        Clock::time_point loaded;
    };

    // Call only with m_mutex held. The pointer is good until a later call drops the tile.
    const RawPicture *load(int column, int row)
    {
        auto tile = std::find_if(m_tiles.begin(), m_tiles.end(),
                                 [&](const Tile &t) { return t.column == column && t.row == row; });
        // A failed read stays in the list as a null picture and answers at once until the delay is
        // over; then the entry goes and the file is tried again.
        if (tile != m_tiles.end() && !tile->picture && Clock::now() - tile->loaded >= retryDelay) {
            m_tiles.erase(tile);
            tile = m_tiles.end();
        }
        if (tile == m_tiles.end()) {
            auto picture = loadPictureTopDown(m_folder + m_description.tileFile(column, row, 0),
                                              m_description.password);
            // at() reads three bytes per pixel anywhere within the tile's size, so a picture with
            // other channels or a smaller one counts as unreadable.
            if (picture
                && (picture->channels != 3 || picture->width < m_tileWidth
                    || picture->height < m_tileHeight))
                picture.reset();
            if (m_tiles.size() == tilesKept)
                m_tiles.pop_back();
            tile = m_tiles.insert(m_tiles.end(), {column, row, std::move(picture), Clock::now()});
        }
        m_tiles.splice(m_tiles.begin(), m_tiles, tile); // the last one used comes first
        return tile->picture.get();
    }

    MpfDescription m_description;
    std::string m_folder;
    int m_tileWidth, m_tileHeight;
    std::mutex m_mutex;
    std::list<Tile> m_tiles;

public:
    const int width, height;
    BBox2D area;
};

JpegHeightMap::JpegHeightMap() = default;
JpegHeightMap::~JpegHeightMap() = default;

bool JpegHeightMap::load(const char *file)
{
    MpfDescription description;
    std::string error;
    if (!description.load(m_folder + file, error))
        return false;

    BBox2D area = description.activeArea.cArea;
    if (area.width() <= 1) { // the picture says nothing about its place
        const VersionControl &installation = *VersionControl::instance();
        area = BBox2D({installation.getCoordLuX(), installation.getCoordLuY()},
                      {installation.getCoordRoX(), installation.getCoordRoY()});
    }
    auto pixels = std::make_unique<Pixels>(std::move(description), m_folder);
    pixels->area = area;
    if (!pixels->isReadable())
        return false;
    m_pixels = std::move(pixels);
    return true;
}

bool JpegHeightMap::containsPoint(const P2D &position) const
{
    return m_pixels && m_pixels->area.contains(position);
}

std::optional<double> JpegHeightMap::getHeight(double x, double y) const
{
    if (!containsPoint({x, y}))
        return 0;
    const BBox2D &area = m_pixels->area;
    // Rows count from the north, hence max.y - y. On an area 1000 m wide with 500 pixels, 251 m
    // from the west gives column 125. The far border gives 500, which at() clamps to 499.
    return m_pixels->at(int((x - area.min.x) / area.width() * m_pixels->width),
                        int((area.max.y - y) / area.height() * m_pixels->height));
}

std::optional<double> JpegHeightMap::getInterpolatedHeight(double x, double y) const
{
    if (!containsPoint({x, y}))
        return 0;
    const BBox2D &area = m_pixels->area;
    // Half a pixel less puts the origin on the first pixel's centre: 10.25 becomes 9.75, so left
    // is 9 and u is 0.75, the weight of the right-hand column.
    const double column = (x - area.min.x) / area.width() * m_pixels->width - 0.5;
    const double row = (area.max.y - y) / area.height() * m_pixels->height - 0.5;
    const int left = int(std::floor(column)), top = int(std::floor(row));
    const double u = column - left, v = row - top;
    const auto topLeft = m_pixels->at(left, top), topRight = m_pixels->at(left + 1, top);
    const auto lowLeft = m_pixels->at(left, top + 1), lowRight = m_pixels->at(left + 1, top + 1);
    if (!topLeft || !topRight || !lowLeft || !lowRight)
        return std::nullopt;
    return (1 - v) * ((1 - u) * *topLeft + u * *topRight)
           + v * ((1 - u) * *lowLeft + u * *lowRight);
}

std::optional<double> JpegHeightMap::getNearestHeight(const P2D &p) const
{
    if (!m_pixels)
        return 0;
    const BBox2D &area = m_pixels->area;
    return getInterpolatedHeight(std::clamp(p.x, area.min.x, area.max.x),
                                 std::clamp(p.y, area.min.y, area.max.y));
}
