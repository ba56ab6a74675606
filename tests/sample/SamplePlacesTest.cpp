/*
 * Writes a small place database from two towns given by hand and searches it the way the program
 * does. Results come back as longitude and latitude, so grid() turns them into map coordinates
 * before they are compared with the sample's own geometry. A second test writes the classic tables
 * for each edition and joins them with plain SQL.
 */
#include "sample/SamplePlaces.h"

#include "core/CoordManager.h"
#include "mapdata/DatabasePageCipher.h"
#include "mapdata/placeQueries.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sqlite3.h>

struct SamplePlacesTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("places.dbc");
    SamplePlaces places{{{"Königsbrück", {3450000, 5680000}, 1500, 1, 1067},
                         {"Großdorf", {3455000, 5683000}, 400, 4, 12345}}};

    // The coordinate manager is shared by the whole process, so the system that grid() converts to
    // is set anew before each test.
    void SetUp() override { CoordManager::instance()->setMapSystem(CoordSystem::GaussKrueger, 3); }
    static P2D grid(double longitude, double latitude)
    {
        return CoordManager::instance()->geographicToGrid(longitude, latitude);
    }
};

TEST_F(SamplePlacesTest, theSearchLeadsToWhatTheMapShows)
{
    ASSERT_TRUE(places.writeDatabase(file));
    PlaceDatabase database(file.toStdString());

    // The search takes the beginning of a name in capitals, where ß is written SS: "GROSSD" finds
    // Großdorf.
    const PlaceSearchResult towns = searchPlaces(database, "GROSSD", {});
    ASSERT_EQ(towns.rowCount(), 1);
    EXPECT_LT(distance(grid(towns.rows[0].x, towns.rows[0].y), places.towns()[1].centre), 1);
    // A postcode is searched as five digits. The 1067 from the fixture needs its leading zero
    // back.
    EXPECT_EQ(searchPlaces(database, "01067", {}).rows.at(0).name, "KÖNIGSBRÜCK");

    const SamplePlaces::Street &street = places.streets().back();
    const SamplePlaces::StreetPart &part = street.parts.back();
    const StreetSearchResult streets = searchStreets(
        database,
        {"12345", "GROSSDORF", street.name.toUpper().toStdString(), std::to_string(part.right[1])},
        {});
    ASSERT_EQ(streets.rowCount(), 1);
    // An address leads to a part of a street, not to the whole street, and its position is the
    // middle of that part.
    EXPECT_EQ(streets.rows[0].id, part.id);
    EXPECT_LT(distance(grid(streets.rows[0].x, streets.rows[0].y),
                       interpolate(part.start, 0.5, part.end)),
              1);

    const SamplePlaces::Poi &poi = places.pois().back();
    EXPECT_EQ(queryPoi(database, poi.id).poiType, poi.type);
    EXPECT_EQ(queryPoi(database, poi.id).vanityCity, "Großdorf");
    EXPECT_EQ(queryHighway(database, street.id).name, street.name.toUpper().toStdString());
    EXPECT_EQ(queryStreetName(database, part.id).names.size(), 1u);
    EXPECT_EQ(queryCityName(database, places.cityNameId(1)).name, "Großdorf");
}

TEST_F(SamplePlacesTest, theClassicSearchHasItsTables)
{
    for (const int number : editionNumbers()) {
        ASSERT_TRUE(places.writeClassicDatabase(file, findEdition(number))) << number;
        sqlite3 *connection = nullptr;
        openDatabase(file.toStdString(), &connection, true, true);
        int rows = 0;
        // These are inner joins, so a house counts only if its street, town, postcode,
        // coordinates, category, state and district all have a row. One missing entry in a lookup
        // table would make houses vanish from the count.
        sqlite3_exec(
            connection,
            "SELECT h.ID FROM GvHouses h JOIN GvStreets s ON s.ID = h.StreetID"
            " JOIN GvOrte o ON o.ID = s.OrtID JOIN GvPLZ p ON p.ID = s.PLZID"
            " JOIN GvCoords c ON c.ID = h.CoordID JOIN GvKategorie k ON k.ID = KategorieID"
            " JOIN GvBundesland b ON b.ID = BundeslandID JOIN GvKreis d ON d.ID = KreisID"
            " WHERE o.Name = 'Großdorf' AND p.PLZ = '12345'",
            [](void *rows, int, char **, char **) { return ++*static_cast<int *>(rows), 0; }, &rows,
            nullptr);
        sqlite3_close(connection);
        EXPECT_GT(rows, 100);
    }
}
