/*
 * Fetches the data of one map feature by its ID, with one function and one SQL statement for each
 * kind. The row callback copies the columns into a local result, which is returned once query() is
 * done. An ID without a row is not reported: the result then keeps the values it was constructed
 * with.
 */
#include "mapdata/placeQueries.h"

#include <cstring>

namespace {

/// The place of a letter in a list of letters, their number for one that is not among them.
int letterCode(char letter, const char *letters)
{
    // With "LR", L gives 0, R gives 1, and anything else, a zero character included, gives 2. The
    // order of the letters defines the codes, so new letters change the code for unknown ones.
    const char *found = letter ? std::strchr(letters, letter) : nullptr;
    return int(found ? found - letters : std::ptrdiff_t(std::strlen(letters)));
}

} // namespace

FeaturePOIData queryPoi(PlaceDatabase &database, int id)
{
    FeaturePOIData poi;
    // The callback reads columns by their place in this list, from 0 to 11. A column added in the
    // middle shifts the numbers behind it.
    database.query("SELECT ID, Name, POIType, StreetName, StreetNum, StreetSide, VanityCity, "
                   "ActualAdress, Phone, Zusatz1, Zusatz2, Population FROM GvPOI WHERE ID = "
                       + std::to_string(id) + ";",
                   {}, [&](const PlaceDatabase::Row &row) {
                       poi.id = row.integer(0);
                       poi.name = row.text(1);
                       poi.poiType = row.integer(2);
                       poi.streetName = row.text(3);
                       poi.streetNumber = row.text(4);
                       poi.streetSide = letterCode(row.firstCharacter(5), "LR");
                       poi.vanityCity = row.text(6);
                       poi.address = row.text(7);
                       poi.phone = row.text(8);
                       poi.extra1 = row.text(9);
                       poi.extra2 = row.text(10);
                       poi.population = row.integer(11);
                   });
    return poi;
}

FeatureHighwayData queryHighway(PlaceDatabase &database, int id)
{
    FeatureHighwayData highway;
    // The join drops a highway whose NameID has no match in GvNames, so it looks the same as an
    // unknown ID.
    database.query("SELECT h.ID, n.Name, h.FerryType FROM GvHighway h JOIN GvNames n "
                   "ON n.ID = h.NameID WHERE h.ID = "
                       + std::to_string(id) + ";",
                   {}, [&](const PlaceDatabase::Row &row) {
                       highway.id = row.integer(0);
                       highway.name = row.text(1);
                       // H, B and R give 0, 1 and 2; a highway with another or no letter gets 3.
                       highway.ferryType = letterCode(row.firstCharacter(2), "HBR");
                   });
    return highway;
}

FeatureStreetNameData queryStreetName(PlaceDatabase &database, int id)
{
    FeatureStreetNameData street;
    database.query("SELECT s.ID, n.Name FROM GvStreetInfo s JOIN GvNames n ON s.NameID = n.ID "
                   "WHERE s.ID = "
                       + std::to_string(id) + ";",
                   {}, [&](const PlaceDatabase::Row &row) {
                       street.id = row.integer(0);
                       // Each row adds a name, so a street with several rows keeps them all, in
                       // the order the query delivers them.
                       street.names.push_back(row.text(1));
                   });
    return street;
}

FeaturePOIData queryCityName(PlaceDatabase &database, int id)
{
    // Cities share the type of the points of interest. Just the three fields below are filled, and
    // the others keep their initial values.
    FeaturePOIData city;
    database.query("SELECT ID, Name, AdminLevel FROM GvCityNames WHERE ID = " + std::to_string(id)
                       + ";",
                   {}, [&](const PlaceDatabase::Row &row) {
                       city.id = row.integer(0);
                       city.name = row.text(1);
                       city.adminLevel = row.integer(2);
                   });
    return city;
}
