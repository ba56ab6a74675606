/*
 * Runs place, street and radius searches against a small database and drives the search window.
 * The fixture writes a new database to a temporary folder for each test, so a test may damage or
 * delete it, and LocationDB opens it by path. Hits are compared as joined text, so their order and
 * columns count too. The window tests create a MainWindow first and look up the WinSearch inside
 * it.
 */
#include "HalcyonGui/search/WinSearch.h"

#include "core/CoordManager.h"
#include "core/XML_File.h"
#include "mapdata/DatabaseWriter.h"
#include "platform/WriteFile.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"

#include <QTest>
#include <gtest/gtest.h>

namespace {

struct LocationDBTest : testing::Test
{
    QTemporaryDir dir;
    // The apostrophe would end a quoted SQL string early, so the path has to be handled as plain
    // data. The initializer uses dir, which must therefore be declared first.
    const QString file = dir.filePath("o'rte.dbc");

    LocationDBTest()
    {
        DatabaseWriter database(
            file.toStdString(),
            {{"GvBundesland", "ID, Bezeichnung", {}},
             {"GvKreis", "ID, Bezeichnung", {}},
             {"GvKategorie", "ID, Bezeichnung, Bezeichnungen", {}},
             {"GvCoords", "ID, Laenge, Breite", {}},
             {"GvOrte", "ID, CoordID, Name, KategorieID, BundeslandID, KreisID, DefPLZID", {}},
             {"GvPLZ", "ID, PLZ, CoordID, OrtID", {}},
             {"GvStreets", "ID, Name, PLZID, OrtID", {}},
             {"GvHouses", "ID, NR, StreetID, CoordID", {}}});
        // Place 2 has 0 for its postcode, so that column comes out empty. Place 3 points to
        // coordinate 99, which has no row. Both houses share coordinate 3, well away from the two
        // places that can be located.
        const std::pair<const char *, std::vector<DatabaseWriter::Value>> rows[] = {
            {"GvBundesland", {1, "Land"}},
            {"GvKreis", {1, "Kreis"}},
            {"GvKategorie", {1, "Stadt", "Town"}},
            {"GvKategorie", {2, "Dorf", "Village"}},
            {"GvCoords", {1, 8.25, 50.0}},
            {"GvCoords", {2, 8.3, 50.05}},
            {"GvCoords", {3, 9.5, 51.0}},
            {"GvOrte", {1, 1, "Neustadt", 1, 1, 1, 1}},
            {"GvOrte", {2, 2, "Neu O'Brien", 2, 1, 1, 0}},
            {"GvOrte", {3, 99, "Nirgends", 2, 1, 1, 0}},
            {"GvPLZ", {1, "01067", 1, 1}},
            {"GvStreets", {1, "Hauptstraße", 1, 1}},
            {"GvHouses", {1, "7", 1, 3}},
            {"GvHouses", {2, "8", 1, 3}},
        };
        for (const auto &[table, values] : rows)
            database.insert(table, values);
        EXPECT_TRUE(database.finish());
    }

    QByteArray bytes() const
    {
        QFile in(file);
        return in.open(QIODevice::ReadOnly) ? in.readAll() : QByteArray();
    }
};

} // namespace

TEST_F(LocationDBTest, findsByNameInEachDataSetAndLeavesTheFileAlone)
{
    const QByteArray before = bytes();
    // A source holds file, data set, language and row limit; a query holds postcode, name,
    // category, district, street and house number. The district case finds Neustadt in spite of
    // the postcode 999, and the street case in spite of the category Dorf, as those fields don't
    // count in these data sets.
    const struct
    {
        const char *search;
        LocationDB::Source source;
        LocationDB::Query query;
        const char *rows;
    } cases[] = {
        {"beginning", {file}, {"", "neus"}, "Neustadt|01067|Stadt|Land;"},
        {"postcode", {file}, {"010"}, "Neustadt|01067|Stadt|Land;"},
        {"apostrophe", {file}, {"", "Neu O'B"}, "Neu O'Brien||Dorf|Land;"},
        {"statement", {file}, {"", "'; DROP TABLE GvOrte; --"}, ""},
        {"category in English",
         {file, LocationDB::States, "en"},
         {"", "Neu", "Village"},
         "Neu O'Brien||Village|Land;"},
        {"limit", {file, LocationDB::States, "", 1}, {}, "Neustadt|01067|Stadt|Land;"},
        {"district, no postcode",
         {file, LocationDB::Districts},
         {"999", "neus", "", "Kreis"},
         "Neustadt|Stadt|Kreis;"},
        {"street",
         {file, LocationDB::Streets},
         {"", "", "Dorf", "", "haupt"},
         "Hauptstraße|7|01067|Neustadt;Hauptstraße|8|01067|Neustadt;"},
        {"house",
         {file, LocationDB::Streets},
         {"01", "", "", "", "", "8"},
         "Hauptstraße|8|01067|Neustadt;"},
    };
    for (const auto &c : cases) {
        QString rows;
        for (const LocationRow &row : LocationDB(c.source).SearchLocations(c.query))
            rows += row.columns.join('|') + ';';
        EXPECT_EQ(rows.toStdString(), c.rows) << c.search;
    }
    // No search may write, not even the one with DROP TABLE in its text.
    EXPECT_EQ(bytes(), before);
}

TEST_F(LocationDBTest, findsPositionsAndWhatLiesAround)
{
    LocationDB database({file});
    // GetCoords takes place, postcode and house ids and uses the most exact one given: 2, 0, 0
    // gives the place's 8.3, 2, 1, 0 the postcode's 8.25 and 2, 1, 2 the house's 9.5.
    EXPECT_EQ(database.GetCoords(2, 0, 0)->Laenge, 8.3);
    EXPECT_EQ(database.GetCoords(2, 1, 0)->Laenge, 8.25);
    EXPECT_FALSE(database.GetCoords(3, 0, 0));
    EXPECT_EQ(LocationDB({file, LocationDB::Streets}).GetCoords(2, 1, 2)->Laenge, 9.5);

    const BBox2D box(P2D(8.15, 49.95), P2D(8.35, 50.15));
    EXPECT_EQ(database.GetLocationsInArea(box).size(), 2u);
    CoordManager::instance()->setMapSystem(CoordSystem::GaussKrueger, 3);
    // 0.01 degrees of longitude are about 700 m here, so Neustadt at 8.25 lies within the 5000.
    // Neu O'Brien is in the box but about 7 km away, so it drops out.
    const auto near = database.GetLocationsInRadius(
        CoordManager::instance()->geographicToGrid(8.24, 50), 5000, box);
    ASSERT_EQ(near.size(), 1u);
    EXPECT_EQ(near[0].displayText(false), "01067 Neustadt");

    for (const DBLocation &chosen : {near[0], DBLocation{0, 0, 5}, near[0], DBLocation{0, 0, 5}})
        database.addLastResult(chosen);
    EXPECT_EQ(database.lastResults().size(), 3u); // a house stands there each time
}

TEST_F(LocationDBTest, aDamagedOrMissingFileFindsNothing)
{
    ASSERT_TRUE(writeFile(file, bytes().left(5000)));
    EXPECT_TRUE(LocationDB({file}).SearchLocations({}).empty());
    QFile::remove(file);
    EXPECT_TRUE(LocationDB({file}).GetStates().empty());
    // Opening must not create the missing file, or an empty database would be left behind.
    EXPECT_FALSE(QFile::exists(file));
}

TEST_F(LocationDBTest, aSearchTypedBeforeTheCopyIsThereWaitsWithALiveWindow)
{
    MainWindow program(1);
    // Copied only after the window exists, so the panel starts without its database.
    ASSERT_TRUE(QFile::copy(file, "orte.dbc"));
    const Panel panel{*program.window.findChild<WinSearch *>()};
    panel.enter("leOrt", "neus");
    EXPECT_TRUE(panel.rows("lvOrte").isEmpty());
    EXPECT_EQ(panel.window.cursor().shape(), Qt::BusyCursor);

    EXPECT_TRUE(QTest::qWaitFor([&] { return panel.rows("lvOrte").size() == 1; }, 20000));
    EXPECT_EQ(panel.window.cursor().shape(), Qt::ArrowCursor);
}

TEST(WinSearchTest, takesATypedRadiusAndKeepsItsOptions)
{
    MainWindow program(1);
    const Panel panel{*program.window.findChild<WinSearch *>()};
    const auto &slider = panel.get<QSlider>("slider_A3D");
    // Text that is no number becomes 1, and 20000 is cut to 10000. The slider ends at 100 and is
    // disabled for larger values; 12.5 moves it to 12.
    const struct
    {
        const char *typed, *shown;
        int slider;
        bool isEnabled;
    } cases[] = {{"weit", "1", 1, true},
                 {"250", "250", 100, false},
                 {"20000", "10000", 100, false},
                 {"12.5", "12.5", 12, true}};
    for (const auto &c : cases) {
        panel.enter("edit_A3D", c.typed);
        EXPECT_EQ(panel.get<QLineEdit>("edit_A3D").text(), c.shown);
        EXPECT_TRUE(slider.value() == c.slider && slider.isEnabled() == c.isEnabled) << c.typed;
    }

    for (const char *button : {"radio_Z2D3D", "radio_A3D", "check_flag"})
        panel.click(button);
    XML_File saving, loading, damaged;
    saving.openStringForSave("Test");
    static_cast<WinSearch &>(panel.window).writeWindowSettings(saving);
    const QString stored = saving.closeToString();
    loading.openStringForLoad(stored, "Test");
    // One stored value becomes unknown, so reading has to fail. The same object reads the good
    // text next, which means a failed read must leave it usable.
    damaged.openStringForLoad(QString(stored).replace("2D3D", "4D"), "Test");

    WinSearch restarted;
    EXPECT_FALSE(restarted.readWindowSettings(damaged));
    EXPECT_TRUE(restarted.readWindowSettings(loading));
    for (const char *button : {"radio_Z2D3D", "radio_A3D", "check_flag"})
        EXPECT_TRUE(Panel{restarted}.get<QAbstractButton>(button).isChecked()) << button;
    // The 12.5 typed last comes back as 12.
    EXPECT_EQ(Panel{restarted}.get<QLineEdit>("edit_A3D").text(), "12");
}

TEST(WinSearchTest, keepsTheColumnsOfItsDataSetInAnotherLanguage)
{
    MainWindow program(2);
    const Panel panel{*program.window.findChild<WinSearch *>()};
    // Calling by name works for a slot of any access. Setting the titles again has to keep the
    // three columns.
    QMetaObject::invokeMethod(&panel.window, "languageChange");
    const QTreeWidgetItem &titles = *panel.get<QTreeWidget>("lvOrte").headerItem();
    EXPECT_EQ(panel.get<QTreeWidget>("lvOrte").columnCount(), 3);
    EXPECT_EQ(titles.text(1) + '|' + titles.text(2), "Kategorie|Bezirk");
}
