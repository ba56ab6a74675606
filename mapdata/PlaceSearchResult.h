#pragma once

#include <string>
#include <vector>

/// A hit of a place search. Texts are UTF-8.
struct PlaceRow
{
    enum Type { Place = 1, Poi = 2 };

    int id = 0;
    int type = Place;
    std::string name;
    std::string kindText;     ///< "Gemeinde", ...; "POI"
    std::string categoryText; ///< of a POI: the name of its type
    std::string postcodeText; ///< stored as a number: "1067" is 01067
    std::string areaName;     ///< of a POI: the place it lies in
    int areaId = -1;
    double x = 0, y = 0; ///< longitude and latitude, WGS84
};

/// What a place search found: places first, then POIs. A search that was cancelled or failed leaves
/// the rows found until then, without the places of the POIs.
struct PlaceSearchResult
{
    std::vector<PlaceRow> rows;
    int elapsedTime = 0; ///< milliseconds; 0 for an incomplete search

    int rowCount() const { return int(rows.size()); }
    const PlaceRow *row(int index) const ///< null when out of range
    {
        return index >= 0 && index < rowCount() ? &rows[std::size_t(index)] : nullptr;
    }
};
