/*
 * Renders areas of a map into pictures in memory. setArea() must come first: it opens a grid of
 * tile files, or else the installation's single map file, behind a cache of recent tiles. Both
 * render methods sample that source, and renderRgb() first lowers the size to the export
 * resolution. The background colour is read from the installation at each rendering.
 */
#include "views/MapPictureLoader.h"

#include "core/VersionControl.h"
#include "engine/AreaSampler.h"
#include "engine/MapPicture.h"
#include "engine/MpfPicture.h"
#include "platform/QtPaths.h"

#include <QDir>

#include <algorithm>
#include <list>

namespace {

/// Keeps the last tiles of a map: areas side by side share those along their border.
class RecentTiles : public PictureSource
{
public:
    BBox2D getBox() const override { return map.getBox(); }
    BBox2D getModelBox() const override { return map.getModelBox(); }
    int getMaxLevel() const override { return map.getMaxLevel(); }

    std::unique_ptr<RawPicture> readTile(unsigned key) override
    {
        // A known tile moves to the front and a new one is read into it, so the front is the one
        // asked for. A null result is kept too, and is not read again until it drops out.
        const auto known = std::find_if(m_tiles.begin(), m_tiles.end(),
                                        [key](const Tile &tile) { return tile.first == key; });
        if (known != m_tiles.end())
            m_tiles.splice(m_tiles.begin(), m_tiles, known);
        else
            m_tiles.emplace_front(key, map.readTile(key));
        if (m_tiles.size() > capacity)
            m_tiles.pop_back();
        const RawPicture *tile = m_tiles.front().second.get();
        // The caller owns the result, so it gets a copy and the cache keeps its own.
        return tile ? std::make_unique<RawPicture>(*tile) : nullptr;
    }

    MapPicture map;

private:
    static constexpr size_t capacity = 128; ///< 25 MB
    using Tile = std::pair<unsigned, std::unique_ptr<RawPicture>>;
    std::list<Tile> m_tiles; ///< the last one used first
};

/// Null when there is no file of the grid.
std::unique_ptr<PictureSource> openTileFiles(MpfDescription grid, const QString &base,
                                             const BBox2D &box)
{
    const QFileInfo prefix(resolvePath(base));
    // The first ending with matching files wins; endings are not mixed.
    for (const QString ending : {".png", ".tiff", ".jpg", ".epf"}) {
        const QStringList files = prefix.dir().entryList({prefix.fileName() + "?????" + ending});
        if (files.isEmpty())
            continue;
        for (const QString &file : files) {
            // The fifth character after the prefix is the letter of the level: 'a' gives 0, 'c'
            // gives 2, and the result is capped at 25. The highest level found becomes the grid's.
            const int level = file[prefix.fileName().size() + 4].toLower().unicode() - 'a';
            grid.maxLevel = uint16_t(std::max<int>(grid.maxLevel, std::min(level, 25)));
        }
        if (ending == ".epf")
            grid.password = CipherKeys::get().pyramid;
        return std::make_unique<MpfPicture>(grid, prefix.filePath().toStdString(),
                                            ending.toStdString(), box);
    }
    return nullptr;
}

} // namespace

MapPictureLoader::MapPictureLoader() = default;
MapPictureLoader::~MapPictureLoader() = default;

void MapPictureLoader::setArea(int width, int height, int tileWidth, int tileHeight, int columns,
                               int rows, const BBox2D &box, const char *base)
{
    const VersionControl &installed = *VersionControl::instance();
    m_metresPerPixel = installed.getExportMetresPerPixel();

    MpfDescription grid;
    grid.partsX = columns;
    grid.partsY = rows;
    grid.resolutionX = std::max(width, columns * tileWidth);
    grid.resolutionY = std::max(height, rows * tileHeight);

    auto tiles = std::make_unique<RecentTiles>();
    if (base && *base)
        tiles->map.open(openTileFiles(grid, installed.getBaseFolder2D() + base, box));
    if (!tiles->map.isOpen())
        tiles->map.open(installed.getBaseFolder2D() + installed.getMapFile(), box);
    // Without an open map the source becomes null and rendering returns null. A source from an
    // earlier call is let go in either case.
    m_source = tiles->map.isOpen() ? std::move(tiles) : nullptr;
}

void MapPictureLoader::setSelectedDataSet()
{
    constexpr int tileSize = 1024;
    const VersionControl &installed = *VersionControl::instance();
    const int columns = installed.getTileColumns(), rows = installed.getTileRows();
    const BBox2D box({installed.getCoordLuX(), installed.getCoordLuY()},
                     {installed.getCoordRoX(), installed.getCoordRoY()});
    // The temporary byte array lives until setArea() returns, which keeps no pointer to it.
    setArea(columns * tileSize, rows * tileSize, tileSize, tileSize, columns, rows, box,
            installed.getMpfBase().toUtf8());
}

void MapPictureLoader::freeBaseName()
{
    m_source.reset();
}

std::unique_ptr<RawPicture> MapPictureLoader::renderRgb(int width, int height, const BBox2D &box)
{
    // A box 1000 m wide at 2 m per pixel holds 500 pixels, so a request for 800 becomes 500, and
    // the height is worked out from the box in the same way. The width alone decides whether to
    // shrink.
    if (!box.isEmpty() && box.width() < m_metresPerPixel * width) {
        width = std::max(int(box.width() / m_metresPerPixel + 0.5), 1);
        height = std::max(int(box.height() / m_metresPerPixel + 0.5), 1);
    }
    return renderRgbAtSize(width, height, box);
}

std::unique_ptr<RawPicture> MapPictureLoader::renderRgbAtSize(int width, int height,
                                                              const BBox2D &box)
{
    if (!m_source)
        return nullptr;
    const VersionControl &installed = *VersionControl::instance();
    const int background[] = {installed.getBackgroundRed(), installed.getBackgroundGreen(),
                              installed.getBackgroundBlue()};
    if (auto picture = sampleArea(
            *m_source, box, width, height,
            ColorRGBA(background[0] / 255.0, background[1] / 255.0, background[2] / 255.0)))
        return picture;

    // Sampling gave no picture, so all of it becomes background. Pixels are packed RGB, hence i %
    // 3 picks the channel; a null from create() is passed on.
    auto empty = RawPicture::create(width, height, 3);
    for (size_t i = 0; empty && i < empty->pixels.size(); ++i)
        empty->pixels[i] = uint8_t(background[i % 3]);
    return empty;
}
