/*
 * Checks the queries that look up places, POIs and streets in the place database, and those that
 * give the features of the vector layer their names and details. The fixture supplies the database
 * file, and a filter narrows a search by area, scope and POI type. The searches run from tables of
 * cases whose hits are joined into one text, sorted and compared, so the order of hits is left
 * open there. Other tests look at the fields of a single hit, at a name that is too long and at a
 * database that does not exist.
 */
#include "mapdata/placeQueries.h"

#include "core/CoordManager.h"
#include "tests/mapdata/PlaceFixture.h"

#include <QStringList>
#include <gtest/gtest.h>

// Builds filters from plain numbers. Area mode 0 sets no bounds, 1 takes the beginning of a
// postcode, 2 the box and 3 a circle whose radius is the area text. Scope 0 asks for places and
// POIs, 1 for places and 2 for POIs, which then need at least one type to be found.
struct PlaceQueriesTest : PlaceFixture
{
    /// Area mode, area text, scope, POI types; the area is around NEUSTADT.
    static SearchFilter filter(int areaMode = 0, const char *areaText = "", int scope = 0,
                               std::initializer_list<int> types = {})
    {
        SearchFilter filter;
        filter.setAreaMode(areaMode);
        filter.setAreaText(areaText);
        filter.setArea(BBox2D({8.95, 49.95}, {9.05, 50.05}));
        filter.setScope(scope);
        for (int type : types)
            filter.addPoiType(type);
        return filter;
    }
};

TEST_F(PlaceQueriesTest, findsPlacesAndPois)
{
    struct Case
    {
        const char *name;
        const char *text;
        SearchFilter filter;
        const char *found;
    };
    // A text of up to five digits is the beginning of a postcode, a longer one a name. Postcodes
    // are kept as numbers without their leading zero, so "01" has to find 1067 and 1069 and must
    // not be read as 1. In the circle cases NEUSTADT-SÜD lies 0.02 degrees, about 2.2 km, south of
    // the middle of the area: too far for radius 1, near enough for 3.
    const Case cases[] = {
        {"places, then POIs", "NEUE", filter(), "NEUE APOTHEKE,NEUES NICHTS"},
        {"beginning of a name", "NEU", filter(),
         "NEUSTADT,NEUSTADT-SÜD,NEUE APOTHEKE,NEUES NICHTS"},
        {"umlaut", "KÖLN", filter(), "KÖLN,KÖLN,KÖLNER BANK"},
        {"apostrophe", "D'H", filter(), "D'HOOREN"},
        {"no statement of its own", "X'; DROP TABLE GvPLZ; --", filter(), ""},
        {"postcode, no POIs", "50667", filter(), "KÖLN"},
        {"leading zero", "01", filter(), "NEUSTADT,NEUSTADT-SÜD"},
        {"zero alone", "0", filter(), "NEUSTADT,NEUSTADT-SÜD"},
        {"six digits are a name", "010670", filter(), ""},
        {"places only", "NEU", filter(0, "", 1), "NEUSTADT,NEUSTADT-SÜD"},
        {"everything", "", filter(0, "", 1), "NEUSTADT,NEUSTADT-SÜD,D'HOOREN,KÖLN,KÖLN"},
        {"POIs of some types", "", filter(0, "", 2, {6000, 1}), "KÖLNER BANK,NEUES NICHTS"},
        {"POIs of no type", "", filter(0, "", 2), ""},
        {"postcode area", "", filter(1, "5066"), "KÖLN,KÖLN,KÖLNER BANK"},
        {"postcode area with zero", "", filter(1, "01"), "NEUSTADT,NEUSTADT-SÜD,NEUE APOTHEKE"},
        {"box", "", filter(2), "NEUSTADT,NEUSTADT-SÜD,NEUE APOTHEKE"},
        {"circle", "", filter(3, "1"), "NEUSTADT,NEUE APOTHEKE"},
        {"larger circle", "", filter(3, "3"), "NEUSTADT,NEUSTADT-SÜD,NEUE APOTHEKE"},
    };
    // There is one CoordManager for the whole program, so the test sets the system it counts on
    // and does not rely on what ran before.
    CoordManager::instance()->setMapSystem(CoordSystem::GaussKrueger, 3);
    PlaceDatabase database(file);
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        QStringList found;
        // The loop refers to a member of the temporary result, which keeps the whole result alive
        // until the loop ends.
        for (const PlaceRow &row : searchPlaces(database, c.text, c.filter).rows)
            found << QString::fromStdString(row.name);
        found.sort();
        // Skipping empty parts turns "" into an empty list, the form for no hits. A comma
        // separates hits, so no name in the table may contain one.
        QStringList expected = QString(c.found).split(',', Qt::SkipEmptyParts);
        expected.sort();
        EXPECT_EQ(found.join(',').toStdString(), expected.join(',').toStdString());
    }
}

TEST_F(PlaceQueriesTest, aHitTellsWhatAndWhereItIs)
{
    PlaceDatabase database(file);
    // The hyphen leaves NEUSTADT itself out.
    const PlaceSearchResult places = searchPlaces(database, "NEUSTADT-", filter());
    // The test must stop here if there is no hit, as row(0) is used as a reference below. A row
    // past the end is null.
    ASSERT_EQ(places.rowCount(), 1);
    EXPECT_EQ(places.row(1), nullptr);
    const PlaceRow &place = *places.row(0);
    EXPECT_EQ(place.id, 2);
    EXPECT_EQ(place.type, PlaceRow::Place);
    EXPECT_EQ(place.kindText, "Ortsteil");
    // The text comes from the number, so the leading zero of 01069 is not shown.
    EXPECT_EQ(place.postcodeText, "1069");
    EXPECT_DOUBLE_EQ(place.y, 49.98);

    // Taken as a copy, because the result that holds the row is gone at the end of the statement.
    const PlaceRow poi = searchPlaces(database, "", filter(0, "", 2, {9565})).rows.at(0);
    EXPECT_EQ(poi.type, PlaceRow::Poi);
    EXPECT_EQ(poi.categoryText, "Apotheke");
    EXPECT_EQ(poi.areaName, "NEUSTADT");
    EXPECT_EQ(poi.postcodeText, "1067");

    // Neither the category nor the area of this POI can be looked up. It is still found, with a
    // default text for the one and empty texts for the other.
    const PlaceRow unknown = searchPlaces(database, "", filter(0, "", 2, {1})).rows.at(0);
    EXPECT_EQ(unknown.categoryText, "Nicht Definiert");
    EXPECT_EQ(unknown.areaName + unknown.postcodeText, "") << "its area is not there";
}

TEST_F(PlaceQueriesTest, longNamesEndAtAWholeCharacter)
{
    // The name has 1 + 200 * 2 = 401 bytes in UTF-8. It is cut to 1 + 126 * 2 = 253, as byte 254
    // would be the first half of an Ö.
    std::string name = "X";
    for (int i = 0; i < 200; ++i)
        name += "Ö";
    DatabaseWriter w(file, placeTables());
    w.insert("GvAdminBndy", {1, 1, name, 4, 0.0, 0.0});
    w.insert("GvPLZ", {1, 1, 0.0, 0.0});
    // The tables have to be written out before the database is opened from the same file.
    ASSERT_TRUE(w.finish());
    PlaceDatabase database(file);
    EXPECT_EQ(searchPlaces(database, "X", filter()).rows.at(0).name, name.substr(0, 253));
}

TEST_F(PlaceQueriesTest, findsStreetsByAnyPartOfTheAddress)
{
    struct Case
    {
        const char *name;
        Address address; ///< postcode, place, street, house number
        SearchFilter filter;
        const char *found;
    };
    // A house number must fit a side of the street by being odd or even as well as by its range: 7
    // lies in 1-19, 21 is beyond it, and 3 fits 15-1, where the numbers fall, but not 2-20. A text
    // counts as 0 and fits no side here. Postcode and place must hold for the same place, so 50667
    // with NEU finds nothing.
    const Case cases[] = {
        {"street", {"", "", "DOMW", ""}, filter(), "DOMWEG 2-20/1-19 KÖLN 50667"},
        {"unknown street", {"", "", "X", ""}, filter(), ""},
        {"a street of two places",
         {"", "", "DOMS", ""},
         filter(),
         "DOMSTRASSE 15-1 NEUSTADT 1067,DOMSTRASSE 2-20 NEUSTADT 1067"},
        {"place on either side",
         {"", "KÖLN", "", ""},
         filter(),
         "DOMWEG 2-20/1-19 KÖLN 50667,DOMSTRASSE 15-1  "},
        {"postcode and place",
         {"01067", "NEU", "", ""},
         filter(),
         "DOMSTRASSE 15-1 NEUSTADT 1067,DOMSTRASSE 2-20 NEUSTADT 1067"},
        {"postcode of another place", {"50667", "NEU", "", ""}, filter(), ""},
        {"odd number on the right", {"", "", "DOMW", "7"}, filter(), "DOMWEG 2-20/1-19 KÖLN 50667"},
        {"number beyond its side", {"", "", "DOMW", "21"}, filter(), ""},
        {"falling numbers", {"", "", "DOMS", "3"}, filter(), "DOMSTRASSE 15-1 NEUSTADT 1067"},
        {"a text is number 0", {"", "", "DOMW", "x"}, filter(), ""},
        {"postcode area",
         {"", "", "DOM", ""},
         filter(1, "5"),
         "DOMWEG 2-20/1-19 KÖLN 50667,"
         "DOMSTRASSE 15-1  "},
        {"postcode area without text",
         {"", "", "DOMW", ""},
         filter(1, ""),
         "DOMWEG 2-20/1-19 KÖLN 50667"},
        {"box without streets", {"", "", "", ""}, filter(2), ""},
        {"apostrophe", {"", "D'HOOREN", "", ""}, filter(), ""},
    };
    PlaceDatabase database(file);
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        QStringList found;
        // The four parts are joined with single spaces even where one is empty, so an empty place
        // or postcode shows in the comparison.
        for (const StreetRow &row : searchStreets(database, c.address, c.filter).rows) {
            found << QString::fromStdString(row.streetName + " " + row.houseNumbers + " "
                                            + row.placeName + " " + row.postcodeText);
        }
        found.sort();
        QStringList expected = QString(c.found).split(',', Qt::SkipEmptyParts);
        expected.sort();
        EXPECT_EQ(found.join(',').toStdString(), expected.join(',').toStdString());
    }
}

TEST_F(PlaceQueriesTest, knowsTheFeaturesOfTheVectorLayer)
{
    PlaceDatabase database(file);
    const FeaturePOIData poi = queryPoi(database, 12);
    EXPECT_EQ(poi.name, "KÖLNER BANK");
    // Seven fields are checked in one go by joining them; a value in the wrong field changes the
    // order of the text.
    EXPECT_EQ(poi.poiType, 6000);
    EXPECT_EQ(poi.streetName + poi.streetNumber + poi.vanityCity + poi.address + poi.phone
                  + poi.extra1 + poi.extra2,
              "Domweg4aKölnDomweg 4a0221einszwei");
    EXPECT_EQ(poi.streetSide, 1);
    EXPECT_EQ(poi.population, 7);
    EXPECT_EQ(queryPoi(database, 99).streetSide, 2);

    EXPECT_EQ(queryHighway(database, 21).name, "DOMSTRASSE");
    EXPECT_EQ(queryHighway(database, 21).ferryType, 1);
    EXPECT_EQ(queryHighway(database, 22).ferryType, 3);
    EXPECT_EQ(queryStreetName(database, 31).names, std::vector<std::string>{"DOMWEG"});
    EXPECT_EQ(queryCityName(database, 41).name, "Köln");
    EXPECT_EQ(queryCityName(database, 41).adminLevel, 1);
}

TEST_F(PlaceQueriesTest, withoutDatabaseNothingIsFound)
{
    // Creating the database object on a missing file is allowed. Searches then give empty results,
    // and a POI comes back with id 0.
    PlaceDatabase database(dir.filePath("missing.dbc").toStdString());
    EXPECT_EQ(searchPlaces(database, "NEU", filter()).rowCount(), 0);
    EXPECT_EQ(searchStreets(database, {"", "", "DOM", ""}, filter()).rowCount(), 0);
    EXPECT_EQ(queryPoi(database, 11).id, 0);
}
