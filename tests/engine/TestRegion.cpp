/*
 * Computes height and picture tiles from formulas, so that a test can work out the right value for
 * any place and level. Both sources derive a tile's area from its key and fill it row by row from
 * the north-west corner. Keys in their damaged or absent sets give failed or missing tiles
 * instead, and the sets are looked up at every read. The two write functions walk through the keys
 * level by level and store what the same readTile() returns.
 */
#include "tests/engine/TestRegion.h"

#include "engine/TileKey.h"
#include "resources/files/QtfWriter.h"
#include "resources/files/QthfWriter.h"
#include "resources/pictures/RawPicture.h"

namespace TestRegion {

namespace {

constexpr int samples = 17;

// Dividing by count - 1 puts the first and last samples exactly on the edges, so neighbouring
// tiles agree there. The root's 17 samples are 8192 / 16 = 512 m apart. A count below 2 would
// divide by zero.
std::vector<float> sample(Heights::Surface surface, const BBox2D &area, int count)
{
    std::vector<float> heights;
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < count; ++column) {
            heights.push_back(float(surface(area.min.x + column * area.width() / (count - 1),
                                            area.max.y - row * area.height() / (count - 1))));
        }
    }
    return heights;
}

/// The keys of a level follow one another.
unsigned next(unsigned key)
{
    const int level = TileKey::level(key);
    return TileKey::level(key + 1) == level ? key + 1 : TileKey::at(level + 1, 0, 0);
}

/// How far the grid is off, measured between its samples.
double errorOf(Heights::Surface surface, const BBox2D &area, const HeightGrid &grid)
{
    double error = 0;
    // Four probes to each interval between samples: 64 steps across the tile, of which every
    // fourth falls on a sample. The largest deviation counts, and v runs southwards like the rows.
    constexpr int probes = 4 * (samples - 1);
    for (int i = 0; i <= probes * probes; ++i) {
        const double u = i % probes / double(probes), v = i / probes / double(probes);
        double height = 0;
        grid.interpolate(u, v, height);
        error = std::max(error, std::abs(height
                                         - surface(area.min.x + u * area.width(),
                                                   area.max.y - v * area.height())));
    }
    return error;
}

} // namespace

// From 200 m at the west edge to 609.6 m at the east edge, the same for every y.
double planeAt(double x, double)
{
    return 200 + 0.05 * (x - west);
}

double hillsAt(double x, double y)
{
    return 300 + 75 * std::sin((x - west) * 2 * M_PI / 900)
           + 75 * std::cos((y - south) * 2 * M_PI / 900);
}

BoundingBox3D Heights::getBox() const
{
    // One height range serves both surfaces: the hills lie between 150 and 450 m, the plane
    // between 200 and 609.6 m.
    return BoundingBox3D({box.min.x, box.min.y, 150}, {box.max.x, box.max.y, 620});
}

HeightSource::Tile Heights::readTile(unsigned key)
{
    Tile tile;
    tile.exists = absent.count(key) == 0;
    // A damaged tile still exists, but is returned before isValid is set. If a key is in both
    // sets, absent wins.
    if (!tile.exists || damaged.count(key))
        return tile;
    const BBox2D area = TileKey::box(key, box);
    tile.isValid = true;
    tile.heights = HeightGrid(samples, samples, sample(m_surface, area, samples));
    tile.error = errorOf(m_surface, area, tile.heights);
    return tile;
}

std::unique_ptr<RawPicture> Picture::readTile(unsigned key)
{
    if (damaged.count(key))
        return nullptr;
    const BBox2D area = TileKey::box(key, box);
    auto picture = RawPicture::create(256, 256, 3);
    for (int row = 0; row < 256; ++row) {
        for (int column = 0; column < 256; ++column) {
            uint8_t *pixel = picture->row(row) + 3 * column;
            // The half takes the colour at the pixel's centre, so x stays inside the tile and red
            // below 255.
            const double x = area.min.x + (column + 0.5) / 256 * area.width();
            const double y = area.max.y - (row + 0.5) / 256 * area.height();
            pixel[0] = uint8_t(255 * (x - west) / size);
            pixel[1] = uint8_t(255 * (y - south) / size);
            // Distinct up to level 4, which gives 240. At level 5 the 300 wraps round to 44.
            pixel[2] = uint8_t(60 * TileKey::level(key));
        }
    }
    return picture;
}

std::unique_ptr<MapPicture> picture(int maxLevel)
{
    auto picture = std::make_unique<MapPicture>();
    picture->open(std::make_unique<Picture>(maxLevel));
    return picture;
}

bool writeHeights(const QString &file, Heights &heights)
{
    QthfHeader header;
    header.tileConfigPostfix = ".txt";
    header.tileHeightfieldPostfix = ".hf";
    header.tileNormalmapPostfix = ".nm";
    header.modelBox = header.quadtreeBox = heights.getBox();
    header.noHeightValue = -9999;
    header.maxDepth = header.realDepth = heights.getMaxLevel();
    header.heightFormat = "float";
    QthfWriter writer;
    // A failed tile is remembered but does not stop the loop, and close() comes first in the
    // return so that it runs in either case.
    bool isGood = writer.open(file.toStdString(), header);
    for (unsigned key = TileKey::root; TileKey::level(key) <= heights.getMaxLevel();
         key = next(key)) {
        const HeightSource::Tile tile = heights.readTile(key);
        if (!tile.exists)
            continue;
        const BBox2D area = TileKey::box(key, box);
        HeightfieldData data;
        data.box = BoundingBox3D({area.min.x, area.min.y, 0}, {area.max.x, area.max.y, 0});
        data.v = tile.error;
        data.heights.resize(tile.heights.columns(), tile.heights.rows());
        for (int i = 0; i < data.heights.count(); ++i) {
            // The samples are numbered row by row: with 17 columns, i = 20 is column 3 of row 1.
            const float height = tile.heights.at(i % samples, i / samples);
            data.heights.set(i, std::isnan(height) ? header.noHeightValue : height);
        }
        isGood &= writer.addTile(TileKey::name(key), data);
    }
    return writer.close() && isGood;
}

bool writePicture(const QString &file, Picture &picture)
{
    QtfHeader header;
    header.tileFileExtension = "png";
    header.modelBox = header.quadtreeBox = box;
    // Each level doubles the pixels along a side: level 3 gives 256 * 8 = 2048, or 4 m a pixel.
    header.width = header.height = 256 << picture.getMaxLevel();
    header.tileWidth = header.tileHeight = 256;
    header.maxQuadtreeDepth = picture.getMaxLevel();
    QtfWriter writer;
    bool isGood = writer.open(file.toStdString(), header);
    for (unsigned key = TileKey::root; TileKey::level(key) <= picture.getMaxLevel();
         key = next(key)) {
        // A damaged tile is left out of the file and does not count as a failure.
        if (const auto tile = picture.readTile(key))
            isGood &= writer.addTile(TileKey::name(key), *tile);
    }
    return writer.close() && isGood;
}

} // namespace TestRegion
