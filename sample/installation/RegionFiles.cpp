/*
 * Turns the landscape into quadtrees of tiles, from level 0, the coarsest, to m_levels - 1, the
 * finest. Heights and maps take the same course: open the container, add the tiles, close it, and
 * write the header only if closing succeeded. TiledPicture does this for the two maps, whose tiles
 * are made in parallel. The scene is a plain text that ties the height file to the map of one
 * view.
 */
#include "sample/installation/RegionFiles.h"

#include "platform/WriteFile.h"
#include "resources/files/MpfPyramidWriter.h"
#include "resources/files/QtfWriter.h"
#include "resources/files/QthfWriter.h"
#include "sample/Parallel.h"
#include "sample/landscape/HeightTable.h"
#include "sample/painting/AerialPicture.h"
#include "sample/painting/RegionTile.h"
#include "sample/painting/TopographicMap.h"

#include <QFileInfo>
#include <QPainter>
#include <map>

namespace {

// Drops the folders: the headers name their container by file name alone.
std::string fileName(const QString &path)
{
    return QFileInfo(path).fileName().toStdString();
}

std::unique_ptr<RawPicture> toRawPicture(const QImage &image)
{
    const QImage rgb = image.convertToFormat(QImage::Format_RGB888);
    auto picture = RawPicture::create(rgb.width(), rgb.height(), 3);
    // QImage pads its lines to multiples of four bytes, so the rows are copied one by one and not
    // as a single block.
    for (int y = 0; y < rgb.height(); ++y)
        std::copy_n(rgb.constScanLine(y), picture->rowBytes(), picture->row(y));
    return picture;
}

/// A tiled picture while it is written.
class TiledPicture
{
public:
    TiledPicture(const SampleRegion &region, const QString &name, int levels, const char *format)
        : m_name(name)
    {
        // The size of the finest level: with 3 levels it has 4 tiles a side, hence pixels << 2.
        m_header.width = m_header.height = RegionTile::pixels << (levels - 1);
        m_header.blobName = fileName(region.pictureList);
        m_header.tileFileExtension = format;
        // baseName() ends at the first dot, so "karte.x" gives the prefix "karte_".
        m_header.tileFilePrefix = QFileInfo(name).baseName().toStdString() + '_';
        m_header.modelBox = region.data;
        m_header.quadtreeBox = region.quadtree;
        m_header.tileWidth = m_header.tileHeight = RegionTile::pixels;
        // Depth counts from 0, levels from 1.
        m_header.maxQuadtreeDepth = levels - 1;
    }

    bool open(const QString &productFolder)
    {
        // The container gets the same relative name in the product folder as the header gets in
        // the program folder on closing.
        return m_writer.open((productFolder + '/' + m_name).toStdString(), m_header);
    }
    /// Any thread.
    void add(const RegionTile &tile, const QImage &picture)
    {
        m_writer.addTile(tile.name(), *toRawPicture(picture));
    }
    bool close(const QString &programFolder)
    {
        return m_writer.close() && m_header.write((programFolder + '/' + m_name).toStdString());
    }

private:
    const QString m_name;
    QtfHeader m_header;
    QtfWriter m_writer;
};

/// The picture of a tile; what lies outside the data stays white, as the map's background.
template <class Draw>
QImage drawTile(const RegionTile &tile, Draw draw)
{
    // Set by tile.data() together with the frame: where the data begin within the tile.
    QPoint corner;
    const QImage data = draw(tile.data(corner));
    // Only the width is compared, so a picture of full width must have the full height too.
    if (data.width() == RegionTile::pixels)
        return data;
    QImage picture(RegionTile::pixels, RegionTile::pixels, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter(&picture).drawImage(corner, data);
    return picture;
}

} // namespace

// The region is kept by reference and must outlive this object; the folders are copied.
RegionFiles::RegionFiles(const SampleRegion &region, const QString &programFolder,
                         const QString &productFolder, int levels)
    : m_region(region), m_programFolder(programFolder), m_productFolder(productFolder),
      m_levels(levels), m_landscape(Landscape::instance())
{
}

bool RegionFiles::writeHeights() const
{
    const HeightTable heights(m_landscape, m_levels);
    QthfHeader header;
    header.blobName = fileName(m_region.heightList);
    header.tileFilePrefix = "hoehen_";
    header.tileConfigPostfix = ".txt";
    header.tileHeightfieldPostfix = ".h";
    header.tileNormalmapPostfix = ".n";
    // Ground boxes are flat; both get the height range of the whole table, so that no tile's
    // heights stick out of them.
    const auto box = [&](const BBox2D &ground) {
        return BoundingBox3D({ground.min.x, ground.min.y, heights.lowest()},
                             {ground.max.x, ground.max.y, heights.highest()});
    };
    header.modelBox = box(m_region.data);
    header.quadtreeBox = box(m_region.quadtree);
    header.noHeightValue = HeightTable::noHeight;
    header.maxDepth = header.realDepth = m_levels - 1;
    header.coordSystem = m_region.coordSystem;
    header.zone = m_region.zone;
    header.heightFormat = header.normalFormat = "float";

    QthfWriter writer;
    const QString name = QString('/') + m_region.heightFile;
    if (!writer.open((m_productFolder + name).toStdString(), header))
        return false;
    // Coarse to fine and one tile after another, unlike the pictures.
    for (int level = 0; level < m_levels; ++level) {
        for (const RegionTile &tile : tilesOfLevel(level))
            writer.addTile(tile.name(), heights.tile(tile, m_region.data.min));
    }
    return writer.close() && header.write((m_programFolder + name).toStdString());
}

bool RegionFiles::writeHeightPicture() const
{
    const int side = m_levels < SampleRegion::pictureLevels ? 256 : 1024;
    const double step = Landscape::size / side;
    std::vector<float> heights;
    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            // Samples lie in the middle of their cells. Rows run from north to south while y grows
            // to the north, so row 0 is half a step below the upper edge.
            const P2D p((column + 0.5) * step, Landscape::size - (row + 0.5) * step);
            heights.push_back(float(m_landscape.height(p)));
        }
    }
    return writeHeightPyramid((m_programFolder + "/PD/profil.tif.mpf").toStdString(), side, side,
                              heights, m_region.data);
}

/// Each level has symbols and letters of its own.
bool RegionFiles::writeMap(const SampleRegion::View &view) const
{
    TiledPicture picture(m_region, view.mapFile, m_levels, "png");
    if (!picture.open(m_productFolder))
        return false;
    const TopographicMap map(m_landscape);
    std::vector<MapLettering> letterings;
    std::vector<RegionTile> tiles;
    // One lettering is appended for each level, in order, because the drawing below picks it by
    // tile.level.
    for (int level = 0; level < m_levels; ++level) {
        const std::vector<RegionTile> ofLevel = tilesOfLevel(level);
        tiles.insert(tiles.end(), ofLevel.begin(), ofLevel.end());
        // The vector layer has the names of the settlements on the finest level.
        const bool namesSettlements =
            !m_region.hasVectorLayer || level + 1 < SampleRegion::pictureLevels;
        // The first tile stands for its level, as the scale is the same for them all. With fewer
        // levels than pictureLevels, the one without settlement names is not reached, and every
        // level has them.
        letterings.emplace_back(m_landscape, ofLevel.front().metresPerPixel(), namesSettlements);
    }
    // Tiles and letterings are complete by now; the tasks only read them and need no lock.
    inParallel(int(tiles.size()), [&](int i) {
        const RegionTile &tile = tiles[std::size_t(i)];
        picture.add(tile, drawTile(tile, [&](const MapFrame &frame) {
                        return map.draw(frame, letterings[std::size_t(tile.level)]);
                    }));
    });
    return picture.close(m_programFolder);
}

/// The finest level is drawn, the others are means of the one below.
bool RegionFiles::writeAerialPicture(const SampleRegion::View &view) const
{
    TiledPicture picture(m_region, view.mapFile, m_levels, "jpg");
    if (!picture.open(m_productFolder))
        return false;
    const AerialPicture aerial(m_landscape);
    constexpr int half = RegionTile::pixels / 2;
    std::map<std::string, QImage> finer; // at half their size, by name
    // From fine to coarse, since a tile is put together from the four below it.
    for (int level = m_levels - 1; level >= 0; --level) {
        const std::vector<RegionTile> tiles = tilesOfLevel(level);
        // Sized beforehand: each task writes only its own element, while the map of finer tiles is
        // merely read.
        std::vector<QImage> halves(tiles.size());
        inParallel(int(tiles.size()), [&](int i) {
            const RegionTile &tile = tiles[std::size_t(i)];
            QImage whole(RegionTile::pixels, RegionTile::pixels, QImage::Format_RGB32);
            whole.fill(Qt::white);
            if (level == m_levels - 1) {
                whole = drawTile(tile, [&](const MapFrame &frame) { return aerial.draw(frame); });
            } else {
                QPainter painter(&whole);
                for (const auto &[x, y] : {std::pair(0, 0), {1, 0}, {0, 1}, {1, 1}}) {
                    // Tile (3, 1) consists of columns 6 and 7 in rows 2 and 3 of the next level.
                    const RegionTile part{level + 1, 2 * tile.column + x, 2 * tile.row + y};
                    // A tile that the finer level does not have leaves its quarter white.
                    if (const auto found = finer.find(part.name()); found != finer.end())
                        painter.drawImage(x * half, y * half, found->second);
                }
            }
            picture.add(tile, whole);
            halves[std::size_t(i)] = halved(whole);
        });
        // Changed only between levels, when no task reads it. It holds a single level, which keeps
        // the memory small.
        finer.clear();
        for (std::size_t i = 0; i < tiles.size(); ++i)
            finer[tiles[i].name()] = halves[i];
    }
    return picture.close(m_programFolder);
}

bool RegionFiles::writeScene(const SampleRegion::View &view) const
{
    // The line break at the start of the raw string ends the line with the height file, and the
    // map's name directly follows TEXTUREPIC. Both seams must stay as they are.
    const QByteArray text = "# Musterland: " + view.name.toUtf8() + "\nPARAMMRMODEL "
                            + m_region.heightFile + R"(
NORTH 0.4 0.7 0.9
SOUTH 0.8 0.9 1.0
FOG 0
FOGMODE 0
FOGSTART 5000
FOGEND 30000
FOGCOLOR 0.80 0.87 0.93

AMBIENT 0.9 0.9 0.9 1
DIFFUSE 1 1 0.96 1
SPECULAR 0 0 0 1
EMISSIVE 0 0 0 1
SHININESS 0
TEXTUREMODE MODULATE
TEXTUREPIC )" + view.mapFile.toUtf8()
                            + "\nENDMATERIAL\n";
    return writeFile(m_programFolder + '/' + view.sceneFile, text);
}
