#pragma once

#include "core/EditionCatalogue.h"
#include "sample/landscape/Landscape.h"

#include <array>

/// The places, streets and POIs of the sample landscape with the ids that they have in the place
/// databases. The features of the vector tiles carry the same ids, so that a search leads to what
/// the map shows.
class SamplePlaces
{
public:
    struct Place
    {
        int id; ///< GvAdminBndy
        QString name;
        P2D centre;       ///< in the grid of the edition, as all positions here
        P2D namePosition; ///< on maps: north of the houses
        int postcode;
        int level;     ///< 4 municipality, 5 part of one
        int sizeClass; ///< 1 (large) to 4, as the map letters it
    };
    /// A piece of a street with the house numbers of both sides, 0 where there are none.
    struct StreetPart
    {
        int id; ///< GvStreetInfo
        Polyline line;
        std::array<int, 2> left, right; ///< first and last number
    };
    /// A street of a place, or a road in open country.
    struct Street
    {
        int id; ///< GvHighway; a highway feature
        int nameId;
        QString name;    ///< outside the places its number; empty for small ones
        int streetClass; ///< 1 to 8, chooses the line on the map
        int place;       ///< index, or -1
        std::vector<StreetPart> parts;
    };
    struct House
    {
        int street; ///< index
        int number;
        P2D position;
    };
    struct Poi
    {
        int id; ///< GvPOI; a POI feature
        int type;
        QString name;
        P2D position;
        int place;       ///< index
        int street = -1; ///< index, if it has an address
        int houseNumber = 0;
    };

    /// \a origin is the south-west corner of the data (SampleRegion::data.min).
    SamplePlaces(const Landscape &landscape, const P2D &origin);

    const std::vector<Place> &places() const { return m_places; }
    static int cityNameId(int place) { return place + 1; } ///< GvCityNames; a city feature
    const std::vector<Street> &streets() const { return m_streets; }
    /// GvStreetInfo; a street name feature that letters a whole street.
    static int streetNameId(int street) { return 1'000'000 + street; }
    const std::vector<House> &houses() const { return m_houses; }
    const std::vector<Poi> &pois() const { return m_pois; }

    /// Write the enciphered databases of the newer and of the classic place search, "orteRNAV.dbc"
    /// and "orte.dbc". CoordManager has to know the edition's grid.
    bool writeDatabase(const QString &path) const;
    bool writeClassicDatabase(const QString &path, const Edition &edition) const;

private:
    void takePlaces(const Landscape &landscape);
    void takeStreets(const Landscape &landscape);
    void takeHouses(const Landscape &landscape);
    void takePois(const Landscape &landscape);

    const P2D m_origin;
    std::vector<Place> m_places;
    std::vector<Street> m_streets;
    std::vector<House> m_houses;
    std::vector<Poi> m_pois;
    std::vector<int> m_streetOfRoad; ///< by the landscape's roads; -1 for tracks and paths
};
