#pragma once

#include "mapdata/FeatureData.h"
#include "mapdata/PlaceDatabase.h"
#include "mapdata/PlaceSearchResult.h"
#include "mapdata/SearchFilter.h"
#include "mapdata/StreetSearchResult.h"

#include <string>

/// The questions that the place database answers. Texts are UTF-8. A search that fails or is
/// cancelled says so on standard output and returns what it has.

FeaturePOIData queryPoi(PlaceDatabase &database, int id);
FeatureHighwayData queryHighway(PlaceDatabase &database, int id);
FeatureStreetNameData queryStreetName(PlaceDatabase &database, int id);
FeaturePOIData queryCityName(PlaceDatabase &database, int id);

/// Places, and POIs, whose names begin with \a text; up to five digits are a postcode's beginning.
PlaceSearchResult searchPlaces(PlaceDatabase &database, const std::string &text,
                               const SearchFilter &filter);

struct Address
{
    std::string postcode, placeName, streetName, houseNumber; ///< empty for any
};
StreetSearchResult searchStreets(PlaceDatabase &database, const Address &address,
                                 const SearchFilter &filter);
