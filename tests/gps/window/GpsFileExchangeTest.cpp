/*
 * Drives file export and import through scripted dialogs and compares the object list and the undo
 * history before and after. Each kind of record is written from the selection and read back, and
 * one undo has to remove the result again. Further tests cover more routes than there are letters,
 * and failures, which have to leave both the file and the map as they were.
 */
#include "gps/window/GpsFileExchange.h"

#include "core/XML_File.h"
#include "gps/window/MapRecords.h"
#include "platform/WriteFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QFileDialog>
#include <gtest/gtest.h>

namespace {

struct GpsFileExchangeTest : testing::Test, MainWindow, MapObjects
{
    GpsFileExchange &exchange = *GpsFileExchange::getInstance();
    QTemporaryDir dir;
};

TEST_F(GpsFileExchangeTest, eachKindComesBackAsOneUndoStep)
{
    const struct
    {
        bool (GpsFileExchange::*write)(), (GpsFileExchange::*read)();
        const char *file, *rows;
    } kinds[] = {
        {&GpsFileExchange::exportWaypoints, &GpsFileExchange::importWaypoints, "a.upt",
         "Hütte (1)"},
        {&GpsFileExchange::exportGeocaches, &GpsFileExchange::importGeocaches, "a.gs", "Hütte (1)"},
        {&GpsFileExchange::exportTracks, &GpsFileExchange::importTracks, "a.log", "B (1) A (1)"},
        {&GpsFileExchange::exportRoutes, &GpsFileExchange::importRoutes, "a.rte",
         "Linie (1) Linie"},
    };
    addPoint("Hütte");
    addLine("A", {{10, 10}, {50, 50}});
    addLine("B", {{20, 20}, {60, 60}});
    for (const auto &kind : kinds) {
        registry.selectAll(true);
        // The name is given without a suffix. The import below opens "a.upt", "a.gs" and so on, so
        // the export has to append it.
        Dialogs::expectFile(dir.filePath("a"));
        (exchange.*kind.write)();
        Dialogs::expectFile(dir.filePath(kind.file));
        EXPECT_TRUE((exchange.*kind.read)());
        // The last dialog is that of the import, which has to propose the file just written.
        EXPECT_TRUE(Dialogs::proposedFiles().last().endsWith(kind.file));
        registry.sendSigObjectListChanged();
        EXPECT_EQ(rows(), "*" + std::string(kind.rows) + " B A Hütte");
        // Leaves the three starting objects for the next kind, whose expected rows count on them.
        history.undo();
        EXPECT_EQ(rows(), "B A Hütte");
    }

    XML_File settings;
    settings.openStringForSave("Test");
    window.writeWindowSettings(settings);
    // The '<' right after the path makes sure that the folder is stored without the file name.
    EXPECT_TRUE(settings.closeToString().contains("<GEOCACHES>" + dir.path() + '<'));
}

TEST_F(GpsFileExchangeTest, moreRoutesThanLettersKeepTheirOwnPoints)
{
    const int count = 60;
    // All lines share one name and differ only in x, so a route that took another's points shows
    // up as a shifted line.
    for (int i = 0; i < count; ++i)
        addLine("Weg", {{i, 10}, {i, 50}});
    registry.selectAll(true);
    ASSERT_TRUE(exchange.exportRouteFile(dir.filePath("a")));
    ASSERT_TRUE(exchange.importRouteFile(dir.filePath("a")));
    const auto lines = allLines();
    ASSERT_EQ(lines.size(), 2u * count);
    for (int i = 0; i < count; ++i) {
        EXPECT_LT(distance(lines[i]->getPoint(1)->getPosition(),
                           lines[count + i]->getPoint(1)->getPosition()),
                  0.3);
    }
}

TEST_F(GpsFileExchangeTest, failuresAreToldAndChangeNothing)
{
    const QString file = dir.filePath("alt.UPT");
    ASSERT_TRUE(writeFile(file, "alt"));
    Dialogs::expectFile(file);
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    Dialogs::expectMessage("Datei konnte nicht geschrieben werden.");
    exchange.exportWaypoints();
    // The map is empty here. After the consent to overwrite, the export fails, and the three bytes
    // of "alt" must still be there.
    EXPECT_EQ(QFileInfo(file).size(), 3);

    // A file without a waypoint is no failure, but it must add neither an object nor an undo step,
    // as the last check confirms.
    EXPECT_TRUE(exchange.importWaypointFile(file));
    Dialogs::expect<QFileDialog>([&](QFileDialog &dialog) {
        // The file vanishes only after the dialog has accepted it, so the import itself meets the
        // failure. The cast is needed because QFileDialog::accept is protected.
        static_cast<QDialog &>(dialog).accept();
        QFile::remove(file);
    });
    Dialogs::expectMessage("Datei konnte nicht importiert werden.");
    EXPECT_FALSE(exchange.importWaypoints());
    EXPECT_EQ(history.count() + registry.getObjectCount(), 0);
}

} // namespace
