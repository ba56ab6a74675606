/*
 * Exports parts of a test map to the mobile format, reads them back with MobileMap and checks
 * sizes, header and colours. It also tests the parts by themselves: the tile grid, the size
 * estimate, the picture loader and the brightness curve. Since red and green follow from the
 * position, one colour read from a tile shows whether the tile lies in the right place.
 */
#include "pdaexport/export/MapExport.h"

#include "core/VersionControl.h"
#include "pdaexport/export/MapContainer.h"
#include "resources/pictures/PictureCodec.h"
#include "tests/support/MobileMap.h"
#include "tests/support/TestDevice.h"
#include "tests/support/map/TestInstallation.h"
#include "views/MapPictureLoader.h"

#include <gtest/gtest.h>

/// The test map's red grows to the east and its green to the north, by one every 32 m.
struct MapExportTest : testing::Test, TestDevice
{
    MapExportTest()
    {
        VersionControl::instance()->setSelected2DDataSet(0);
        map.setSelectedDataSet();
    }

    MobileMap write(const MapExport &job, MapFormat format = MapFormat::Navigator)
    {
        // The container's files count as the map only after moveToParentFolder(), which puts them
        // into pc/ under their final names. The callback returns true throughout, so the export is
        // not cancelled.
        MapContainer container(path("pc"), "map", format);
        EXPECT_EQ(job.write(map, container, [](int) { return true; }), MapExport::Done);
        EXPECT_TRUE(container.moveToParentFolder());
        return MobileMap(path("pc/map.g2g"));
    }
    P2D at(double x, double y) const { return installation.box(0).min + V2D(x, y); }

    TestInstallation installation;
    MapPictureLoader map;
};

TEST_F(MapExportTest, aSquareKilometreIsAHeaderAndOneTileInFourSizes)
{
    // The name differs from the real one in case only, yet neither format may leave it behind. The
    // second pass also has to clear away the .blobdir of the first.
    put("pc/map.g2g.blobDir", "stale");
    // A tile covers 512 * 2.44140625 = 1250 m, so the 1001 m of each side fit into one.
    const MapExport job{{{at(1000, 2000), at(2001, 3001)}, 2.44140625}};
    for (const MapFormat format : {MapFormat::AppVersion1, MapFormat::AppVersion2}) {
        const MobileMap read = write(job, format);
        EXPECT_EQ(files(), format == MapFormat::AppVersion1 ? "pc/map.g2g|pc/map.g2g.blobdir"
                                                            : "pc/map.g2g");
        ASSERT_EQ(read.entries.size(), 5);
        EXPECT_EQ(read.entries[0].count("\r\n"), 12);
        EXPECT_TRUE(read.entries[0].endsWith('\0'));
        for (int level = 0; level < 4; ++level)
            EXPECT_EQ(read.tile(0, 0, level).size(), QSize(512 >> level, 512 >> level));
        // 1120 m east is 1120 / 32 = 35 in red, and 2880 m north is 90 in green.
        EXPECT_NEAR(read.colourAt(at(1120, 2880)).red(), 35, 3);
        EXPECT_NEAR(read.colourAt(at(1120, 2880)).green(), 90, 3);
    }
}

TEST_F(MapExportTest, linksToAnOlderMapStay)
{
    const QStringList names = MapContainer::fileNames("map", MapFormat::AppVersion1);
    for (const QString &name : names) {
        put("pc/old-" + name, "old");
        // The link's target is relative to its own folder. The export must write through the link,
        // not put a file in its place.
        QFile::link("old-" + name, path("pc/" + name));
    }
    const MapExport job{{{at(1000, 2000), at(2001, 3001)}, 2.44140625}};
    EXPECT_EQ(write(job, MapFormat::AppVersion1).entries.size(), 5);
    for (const QString &name : names)
        EXPECT_TRUE(QFileInfo(path("pc/" + name)).isSymLink());
}

TEST(ExportGridTest, growsEvenlyToWholeTiles)
{
    // A tile is 512 * 2 = 1024 m wide. The width of 2048 m is two tiles already; the height of 824
    // m lacks 200 m, 100 on either side, which gives 4900 to 5924. The header lists west, north,
    // east and south, with north and east one higher: 5925 and 3049.
    EXPECT_EQ(
        ExportGrid({{1000, 5000}, {3048, 5824}}, 2).header(2, 32),
        "1000\r\n5925\r\n3049\r\n4900\r\n1024\r\n512\r\n2\r\n1\r\nDaten\r\nepf\r\nUTM\r\n32\r\n");
    EXPECT_NE(ExportGrid({{0, 0}, {1, 1}}, 2).header(99, -1).find("epf\r\n\r\n-1\r\n"),
              std::string::npos);
    EXPECT_EQ(ExportGrid(BBox2D(), 2).tileCount() + ExportGrid({{0, 0}, {1, 1}}, 0).tileCount(), 0);
}

TEST(ExportGridTest, theEstimateBlendsItsTwoLines)
{
    // From 300 to 400 the estimate rises by 8.14, from 400 to 500 only by 3.62, so no single
    // straight line would pass.
    EXPECT_NEAR(estimateExportSize(300, 0), 27.23, 0.005);
    EXPECT_NEAR(estimateExportSize(400, 0), 35.37, 0.005);
    EXPECT_NEAR(estimateExportSize(500, 0), 38.99, 0.005);
    EXPECT_NEAR(estimateExportSize(1000, 3), 4.88, 0.005);
}

TEST_F(MapExportTest, allOutsideTheCorridorIsWhite)
{
    // The doubled first point makes a leg of length zero, which must do no harm. The corner is
    // round: (6240, 760) lies 339 m from it and is inside, (6340, 660) lies 481 m away and is
    // white.
    const Corridor corridor({at(1000, 1000), at(1000, 1000), at(6000, 1000), at(6000, 6000)}, 400);
    const MobileMap read = write({{corridor.box(), 4}, corridor});
    ASSERT_EQ(read.entries.size(), 1 + 4 * 9);
    for (const P2D &inside : {at(3000, 1350), at(650, 1000), at(6240, 760), at(5650, 5000)})
        EXPECT_LT(read.colourAt(inside).blue(), 20);
    for (const P2D &outside : {at(3000, 1450), at(6340, 660), at(1000, 6000)})
        EXPECT_GT(read.colourAt(outside).blue(), 240);
}

TEST_F(MapExportTest, theLoaderShrinksToTheMapsResolutionAndFillsWithItsBackground)
{
    // 6400 m at the map's 32 m per pixel are only 200 pixels. The western half lies off the map
    // and is 254; column 150 is 1600 m east, so red is 50.
    const auto picture = map.renderRgb(500, 500, {at(-3200, 0), at(3200, 3200)});
    EXPECT_EQ(QSize(picture->width, picture->height), QSize(200, 100));
    EXPECT_EQ(picture->row(0)[0], 254);
    EXPECT_EQ(picture->row(0)[3 * 150], 50);
    EXPECT_EQ(map.renderRgb(4, 4, {at(-9000, 0), at(-8000, 1000)})->pixels,
              std::vector<uint8_t>(48, 254));
}

TEST_F(MapExportTest, theLoaderPrefersTileFilesOfAnyKind)
{
    for (const QString ending : {".png", ".jpg"}) {
        for (int row = 0; row < 2; ++row) {
            QImage part(512, 256, QImage::Format_RGB32); // blue: 0, 60, 120, 180 from the north
            for (int y = 0; y < 256; ++y)
                std::fill_n(reinterpret_cast<QRgb *>(part.scanLine(y)), 512,
                            qRgb(0, 0, 120 * row + y / 128 * 60));
            part.save("Part" + ending + '.' + makeTileName(0, row, 0).c_str() + ending);
        }
        // The files were saved as "Part", so the loader has to find them in spite of the case.
        map.setArea(512, 512, 512, 256, 1, 2, installation.box(0),
                    qPrintable("part" + ending + '.'));
        const auto picture = map.renderRgb(4, 4, installation.box(0));
        for (int y = 0; y < 4; ++y)
            EXPECT_NEAR(picture->row(y)[2], 60 * y, 3) << qPrintable(ending);
    }
}

TEST(BrightnessTest, followsTheCurveAndScalesGreens)
{
    using Pixel = std::array<uint8_t, 4>;
    const struct
    {
        const char *name;
        double all, green;
        Pixel before, after;
    } cases[] = {
        {"grey, lighter", 0.5, 0, {64, 64, 64, 7}, {127, 127, 127, 7}},
        {"grey, darker", -0.5, 0.5, {128, 128, 128, 7}, {64, 64, 64, 7}},
        {"strong green", 0, 0.5, {0, 255, 0, 7}, {63, 255, 63, 7}},
        {"dull green", 0, -0.5, {50, 110, 50, 7}, {40, 88, 40, 7}},
        {"no green", 0, 0.5, {255, 0, 0, 7}, {255, 0, 0, 7}},
    };
    // Each case is copied because apply() changes the pixel in place. For the greys, 64 / 255 is
    // 0.251 and its root 0.501 gives 127, while 128 / 255 squared is 0.252 and gives 64. The
    // fourth byte stays 7.
    for (auto c : cases) {
        Brightness(c.all, c.green).apply(c.before.data(), 1, 4);
        EXPECT_EQ(c.before, c.after) << c.name;
    }
}
