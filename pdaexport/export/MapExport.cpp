/*
 * Writes a map as a text header and a series of tiles, and estimates what the white around a
 * corridor costs. For each tile write asks goOn, lets makeTile render, brighten and mask it, and
 * has appendLevels store it as scrambled JPEGs of falling size. The order of the append calls is
 * the order in the container: the header, then the tiles row by row from the north. finish comes
 * last, so a cancelled or failed export never reaches it.
 */
#include "pdaexport/export/MapExport.h"

#include "base/CipherKeys.h"
#include "core/CoordManager.h"
#include "pdaexport/export/MapContainer.h"
#include "resources/pictures/PictureCodec.h"
#include "views/MapPictureLoader.h"

#include <QElapsedTimer>
#include <QLoggingCategory>

namespace {

Q_LOGGING_CATEGORY(timing, "aerolux.export.timing", QtInfoMsg)

constexpr int tileSize = ExportGrid::tileSize;

/// Milliseconds of the steps of one tile.
struct Times
{
    Times() { clock.start(); }
    int lap()
    {
        // Laps at 30 and 45 ms return 30 and 15; total keeps the time since the start.
        const int before = std::exchange(total, int(clock.elapsed()));
        return total - before;
    }

    QElapsedTimer clock;
    int render = 0, mask = 0, blank = 0, write = 0, total = 0;
};

void whitenOutside(RawPicture &tile, const QImage &mask)
{
    const auto *maskPixels = reinterpret_cast<const QRgb *>(mask.constBits());
    for (int i = 0; i < tileSize * tileSize; ++i) {
        if (!Corridor::isSet(maskPixels[i]))
            std::fill_n(&tile.pixels[3 * size_t(i)], 3, 255);
    }
}

std::unique_ptr<RawPicture> makeTile(const MapExport &job, MapPictureLoader &map, const BBox2D &box,
                                     Times &times)
{
    const QImage mask = job.corridor ? job.corridor->mask(box, {tileSize, tileSize}) : QImage();
    // Tiles that the corridor misses are not rendered. whitenOutside fills them completely, so
    // what create left in them doesn't matter.
    const bool showsMap = !job.corridor || Corridor::countSet(mask) > 0;
    times.mask = times.lap();

    auto tile = showsMap ? map.renderRgbAtSize(tileSize, tileSize, box)
                         : RawPicture::create(tileSize, tileSize, 3);
    if (tile && showsMap && !job.brightness.isNeutral())
        job.brightness.apply(tile->pixels.data(), tileSize * tileSize, 3);
    times.render = times.lap();

    if (tile && job.corridor)
        whitenOutside(*tile, mask);
    times.blank = times.lap();
    return tile;
}

// A template, so that bytesOfWhiteTile can pass a counter instead of a MapContainer.
template <class Container>
bool appendLevels(std::unique_ptr<RawPicture> picture, Container &container)
{
    for (int level = 0; level < MapExport::levels; ++level) {
        if (level > 0)
            picture = halveImage(*picture);
        const auto bytes =
            encodeJpegScrambled(*picture, MapExport::quality, CipherKeys::get().pyramid);
        if (!container.append(bytes.data(), bytes.size()))
            return false;
    }
    return true;
}

size_t bytesOfWhiteTile()
{
    struct
    {
        bool append(const void *, size_t size) { return total += size; }
        size_t total = 0;
    } counter;
    auto tile = RawPicture::create(tileSize, tileSize, 3);
    std::fill(tile->pixels.begin(), tile->pixels.end(), 255);
    appendLevels(std::move(tile), counter);
    return counter.total;
}

} // namespace

MapExport::Result MapExport::write(MapPictureLoader &map, MapContainer &container,
                                   const std::function<bool(int tile)> &goOn) const
try {
    if (grid.tileCount() == 0)
        return NoMap;
    const CoordManager &coordinates = *CoordManager::instance();
    const std::string header = grid.header(coordinates.getMapSystem(), coordinates.getMapZone());
    // The closing zero byte goes into the container as well.
    if (!container.append(header.c_str(), header.size() + 1))
        return NotWritten;

    for (int i = 0; i < grid.tileCount(); ++i) {
        if (!goOn(i))
            return Cancelled;
        Times times;
        // With 3 columns, tile 7 is in column 1 of row 2.
        auto tile = makeTile(*this, map, grid.tileBox(i % grid.columns, i / grid.columns), times);
        if (!tile)
            return NoMap;
        if (!appendLevels(std::move(tile), container))
            return NotWritten;
        times.write = times.lap();
        qCDebug(timing, "%d;%d;%d;%d;%d", times.render, times.mask, times.blank, times.write,
                times.total);
    }
    // Catches a cancel during the last tile, before the container is finished.
    if (!goOn(grid.tileCount()))
        return Cancelled;
    return container.finish() ? Done : NotWritten;
} catch (const std::bad_alloc &) {
    // Memory can run out in rendering, masking or encoding; the container is then left unfinished
    // for the caller to discard.
    return OutOfMemory;
}

double MapExport::whiteMegabytes(double corridorArea) const
{
    static const size_t bytesPerTile = bytesOfWhiteTile();
    // A corridor of 16 km² in a box of 64 km² with 40 tiles counts as 30 white tiles. The
    // corridor's area is itself an estimate, so a share below 0 is taken as none.
    const double whiteShare = 1 - corridorArea / (grid.box.width() * grid.box.height());
    return whiteShare > 0 ? whiteShare * grid.tileCount() * double(bytesPerTile) / (1 << 20) : 0;
}
