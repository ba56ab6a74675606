/*
 * Times the export of the sample's map beside plain decoding and encoding of as many pixels, and
 * watches how much memory the export gains. In the program, measure runs both in turns and tells
 * the best times and the largest growth. measureExport reads these three numbers in the same order
 * and derives the export's limit from the plain time. The numbers are told only after the last
 * round, so a failed export leaves none.
 */
#include "Figure.h"
#include "Program.h"

#include "engine/MapPicture.h"
#include "engine/QuadTreeMediator.h"
#include "engine/TileKey.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "pdaexport/export/MapContainer.h"
#include "pdaexport/export/MapExport.h"
#include "platform/EndProcess.h"
#include "resources/pictures/PictureCodec.h"
#include "sample/installation/SampleRegion.h"
#include "views/Globals.h"
#include "views/MapPictureLoader.h"

#include <QApplication>
#include <QTimer>

#include <cstdio>

namespace {

constexpr int rounds = 3;

/// Gives by how many MB the memory grows after the first quarter of the tiles.
double exportAll(const BBox2D &region)
{
    MapPictureLoader map;
    map.setSelectedDataSet();
    MapContainer container(".", "all", MapFormat::Navigator);
    const MapExport job{{region, SampleRegion::metresPerPixel}};
    double early = 0, most = 0;
    const auto watch = [&](int tile) {
        // most never falls, and early keeps its value at a quarter of the tiles: at tile 100 of
        // 400. Their difference is what later tiles add to the peak.
        most = std::max(most, usedMemory());
        if (tile == job.grid.tileCount() / 4)
            early = most;
        return true;
    };
    if (job.write(map, container, watch) != MapExport::Done || !container.moveToParentFolder())
        endProcess(1);
    return most - early;
}

/// Each of the finest tiles is decoded, and as many pixels as the export has are encoded.
void decodeAndEncode(MapPicture &map)
{
    const int level = map.getMaxLevel();
    // The product binds first, so level 3 has 1 << 6 = 64 tiles; number 10 is column 2, row 1.
    for (int i = 0; i < 1 << 2 * level; ++i) {
        const unsigned key = TileKey::at(level, i % (1 << level), i >> level);
        const BBox2D box = TileKey::box(key, map.getBox());
        // Tiles with their middle outside the exported region are left out.
        if (!map.getModelBox().contains(interpolate(box.min, 0.5, box.max)))
            continue;
        const auto tile = map.readTile(key);
        for (int halvings = 0; halvings < MapExport::levels; ++halvings) {
            // The width stays, so a height of 256 would go to 64 and then 16, with the pixel
            // counts of ever coarser levels.
            tile->height = MapPicture::tileSize >> 2 * halvings; // a quarter of the pixels
            encodeJpeg(*tile, MapExport::quality);
        }
    }
}

void measure()
{
    MapPicture &map = *GeoObjectManager::instance()->terrain2D->getPicture();
    double ours = 1e9, plain = 1e9, growth = 0;
    for (int round = 0; round < rounds; ++round) {
        ours = std::min(ours,
                        timeOf([&] { growth = std::max(growth, exportAll(map.getModelBox())); }));
        plain = std::min(plain, timeOf([&] { decodeAndEncode(map); }));
    }
    for (const double number : {ours, plain, growth})
        tell(number);
    endProcess(0);
}

void waitForStart()
{
    QTimer::singleShot(1000, [] { eventLoopRunning ? measure() : waitForStart(); });
}

} // namespace

const Probe exportProbe = {"export", waitForStart};

bool measureExport(const std::string &folder)
{
    const std::vector<double> numbers = runProgram(exportProbe, folder);
    if (numbers.size() != 3)
        return false;
    std::printf("%-48s %9.2f ms\n", "decoding and encoding the sample's map", numbers[1]);
    // The limit moves with the machine: 400 ms of plain work allow 800 ms. The result is kept so
    // that the memory is judged even after a slow export.
    const bool isFast = isWithin("exporting it for a device", 2 * numbers[1], {numbers[0]});
    return isWithin("memory added by its last three quarters", 5, {numbers[2]}, "MB") && isFast;
}
