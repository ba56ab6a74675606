/*
 * Writes the place database made from the sample landscape and checks that searches lead back to
 * the geometry they came from. Names, ids and house numbers are taken from the SamplePlaces
 * object, put to the query functions as a user would type them, and the positions found are
 * compared after conversion to the map grid. Further tests check that addresses are unique and
 * that the classic tables fit what each edition offers.
 */
#include "sample/installation/SamplePlaces.h"

#include "core/CoordManager.h"
#include "mapdata/DatabasePageCipher.h"
#include "mapdata/placeQueries.h"

#include <QTemporaryDir>
#include <algorithm>
#include <gtest/gtest.h>
#include <set>
#include <sqlite3.h>

struct SamplePlacesTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("places.dbc");
    // The second argument is the map position of the landscape's corner, so the places lie in map
    // coordinates and can be compared with grid() directly.
    SamplePlaces places{Landscape::instance(), {3440384, 5664384}};

    // Needed before grid() is used, as the conversion follows the map system that is set in the
    // shared manager.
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

    const SamplePlaces::Place &town = places.places().front();
    // The beginning of the name is enough, in capitals. The row found carries the name in capitals
    // too, while queryCityName gives the normal spelling.
    const PlaceSearchResult towns = searchPlaces(database, "ERLENBR", {});
    ASSERT_EQ(towns.rowCount(), 1);
    EXPECT_LT(distance(grid(towns.rows[0].x, towns.rows[0].y), town.centre), 1);
    EXPECT_EQ(searchPlaces(database, std::to_string(town.postcode), {}).rows.at(0).name,
              "ERLENBRÜCK");
    EXPECT_EQ(queryCityName(database, places.cityNameId(0)).name, "Erlenbrück");

    // Every fortieth street is a large enough sample, and of those only streets in the first town
    // count, because the searches below use that town's name and postcode.
    for (std::size_t i = 0; i < places.streets().size(); i += 40) {
        const SamplePlaces::Street &street = places.streets()[i];
        if (street.place != 0)
            continue;
        SCOPED_TRACE(street.name.toStdString());
        EXPECT_EQ(queryHighway(database, street.id).name, street.name.toUpper().toStdString());
        for (const SamplePlaces::StreetPart &part : street.parts) {
            EXPECT_EQ(queryStreetName(database, part.id).names.size(), 1u);
            // A part with 0 here has no house number on its right side to search for.
            if (part.right[0] == 0)
                continue;
            const StreetSearchResult found =
                searchStreets(database,
                              {std::to_string(town.postcode), "ERLENBRÜCK",
                               street.name.toUpper().toStdString(), std::to_string(part.right[0])},
                              {});
            const auto isPart = [&](const StreetRow &row) { return row.id == part.id; };
            // One address may bring up several rows, so the part is looked up by id instead of
            // being expected first.
            const auto row = std::find_if(found.rows.begin(), found.rows.end(), isPart);
            // Ends the test before an end iterator could be dereferenced.
            ASSERT_NE(row, found.rows.end());
            const P2D place = grid(row->x, row->y);
            // The middle entry of the list of points is not the middle of the length: with points
            // at 0, 10 and 100 it lies at 10, not at 50. The limit is therefore wider than the 1
            // used for the town.
            EXPECT_LT(distance(place, part.line[part.line.size() / 2]), 40);
        }
    }

    const SamplePlaces::Poi &poi = places.pois()[20];
    EXPECT_EQ(queryPoi(database, poi.id).poiType, poi.type);
    EXPECT_EQ(queryPoi(database, poi.id).vanityCity,
              places.places()[std::size_t(poi.place)].name.toStdString());
}

TEST_F(SamplePlacesTest, everyHouseHasAnAddressOfItsOwn)
{
    std::set<std::pair<int, int>> addresses;
    for (const SamplePlaces::House &house : places.houses())
        EXPECT_TRUE(addresses.insert({house.street, house.number}).second);
    EXPECT_GT(addresses.size(), 5000u);
}

TEST_F(SamplePlacesTest, theClassicSearchHasItsTables)
{
    for (const int number : editionNumbers()) {
        // The same file name serves each edition, so every round must leave nothing of the
        // previous one in the tables.
        ASSERT_TRUE(places.writeClassicDatabase(file, findEdition(number))) << number;
        sqlite3 *connection = nullptr;
        openDatabase(file.toStdString(), &connection, true, true);
        int rows = 0;
        // A house is counted only if each of the joined tables has its matching row, so the count
        // also checks the ids that link them.
        sqlite3_exec(
            connection,
            "SELECT h.ID FROM GvHouses h JOIN GvStreets s ON s.ID = h.StreetID"
            " JOIN GvOrte o ON o.ID = s.OrtID JOIN GvPLZ p ON p.ID = s.PLZID"
            " JOIN GvCoords c ON c.ID = h.CoordID JOIN GvKategorie k ON k.ID = KategorieID"
            " JOIN GvBundesland b ON b.ID = BundeslandID JOIN GvKreis d ON d.ID = KreisID"
            " WHERE o.Name = 'Erlenbrück' AND p.PLZ = '36901'",
            [](void *rows, int, char **, char **) { return ++*static_cast<int *>(rows), 0; }, &rows,
            nullptr);
        sqlite3_close(connection);
        // Editions without city data have the same tables, but no houses for this town in them, so
        // the count must be exactly 0.
        if (findEdition(number).city)
            EXPECT_GT(rows, 100) << number;
        else
            EXPECT_EQ(rows, 0) << number << " knows no streets";
    }
}
