#pragma once

#include <string>
#include <vector>

/// A part of a street with its house numbers. Texts are UTF-8.
struct StreetRow
{
    int id = 0;
    std::string streetName;
    std::string houseNumbers; ///< "1-15/2-20": the left side, then the right one
    std::string placeName;
    std::string postcodeText; ///< stored as a number: "1067" is 01067
    double x = 0, y = 0;      ///< longitude and latitude, WGS84
};

/// What a street search found. One that was cancelled, failed or met nothing has no rows.
struct StreetSearchResult
{
    std::vector<StreetRow> rows;
    int elapsedTime = 0; ///< milliseconds; 0 for an incomplete search

    int rowCount() const { return int(rows.size()); }
    const StreetRow *row(int index) const ///< null when out of range
    {
        return index >= 0 && index < rowCount() ? &rows[std::size_t(index)] : nullptr;
    }
};
