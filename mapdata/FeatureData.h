#pragma once

#include <string>
#include <vector>

/// What the place database knows about the features of the vector layer. Texts are UTF-8; an id
/// without a row leaves its record as it is when new.

struct FeaturePOIData
{
    int id = 0;
    std::string name;
    int poiType = 0;
    std::string streetName;
    std::string streetNumber;
    int streetSide = 2; ///< 0 left, 1 right, 2 other
    std::string vanityCity;
    std::string address;
    std::string phone;
    std::string extra1, extra2;
    int population = 0;
    int adminLevel = 0; ///< of a city name: its size class
};

struct FeatureHighwayData
{
    int id = 0;
    std::string name;
    int ferryType = 3; ///< 0 'H', 1 'B', 2 'R', 3 none of them
};

struct FeatureStreetNameData
{
    int id = 0;
    std::vector<std::string> names;
};
