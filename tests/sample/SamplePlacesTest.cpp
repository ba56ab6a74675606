#include "sample/SamplePlaces.h"

#include "core/CoordManager.h"
#include "mapdata/DatabasePageCipher.h"
#include "mapdata/placeQueries.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <sqlite3.h>

struct SamplePlacesTest : testing::Test
{
    static const Landscape &landscape()
    {
        static const Landscape land;
        return land;
    }

    QTemporaryDir dir;
    QString file = dir.filePath("places.dbc");
    const P2D corner{3450000, 5680000};
    SamplePlaces places{landscape(), corner};

    void SetUp() override { CoordManager::instance()->setMapSystem(CoordSystem::GaussKrueger, 3); }
    P2D local(double longitude, double latitude) const
    {
        return P2D(CoordManager::instance()->geographicToGrid(longitude, latitude) - corner);
    }
};

TEST_F(SamplePlacesTest, theSearchLeadsToWhatTheMapShows)
{
    ASSERT_TRUE(places.writeDatabase(file));
    PlaceDatabase database(file.toStdString());

    const Settlement &town = landscape().settlements.front();
    const PlaceSearchResult towns = searchPlaces(database, town.name.toUpper().toStdString(), {});
    ASSERT_EQ(towns.rowCount(), 1);
    EXPECT_LT(distance(local(towns.rows[0].x, towns.rows[0].y), town.centre), 1);

    int houses = 0;
    for (std::size_t i = 0; i < landscape().buildings.size(); i += 97) {
        const Building &house = landscape().buildings[i];
        if (house.road < 0)
            continue;
        const Road &street = landscape().roads[std::size_t(house.road)];
        const Settlement &place = landscape().settlements[std::size_t(street.settlement)];
        const StreetSearchResult found =
            searchStreets(database,
                          {std::to_string(place.postcode), place.name.toUpper().toStdString(),
                           street.name.toUpper().toStdString(), std::to_string(house.number)},
                          {});
        ASSERT_GE(found.rowCount(), 1) << street.name.toStdString() << house.number;
        EXPECT_LT(distance(local(found.rows[0].x, found.rows[0].y), house.centre), 150)
            << street.name.toStdString() << house.number;
        ++houses;
    }
    EXPECT_GT(houses, 50);
}

TEST_F(SamplePlacesTest, featuresFindTheirNamesAsTheyAreWritten)
{
    ASSERT_TRUE(places.writeDatabase(file));
    PlaceDatabase database(file.toStdString());
    const auto &roads = landscape().roads;
    const int street = int(std::find_if(roads.begin(), roads.end(),
                                        [](const Road &road) { return road.name.contains("ß"); })
                           - roads.begin());
    const std::string name = roads.at(std::size_t(street)).name.toStdString();
    EXPECT_EQ(queryStreetName(database, places.streetNameId(street)).names,
              std::vector<std::string>{name});
    EXPECT_EQ(queryHighway(database, places.highwayId(street)).name, name);
    EXPECT_EQ(queryCityName(database, places.cityNameId(1)).name,
              landscape().settlements[1].name.toStdString());
    EXPECT_EQ(queryPoi(database, places.poiId(3)).poiType, landscape().pois[3].type);
}

TEST_F(SamplePlacesTest, theClassicSearchHasItsTables)
{
    for (const int number : editionNumbers()) {
        ASSERT_TRUE(places.writeClassicDatabase(file, findEdition(number))) << number;
        sqlite3 *connection = nullptr;
        openDatabase(file.toStdString(), &connection, true, true);
        int rows = 0;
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
        EXPECT_GT(rows, 1000);
    }
}
