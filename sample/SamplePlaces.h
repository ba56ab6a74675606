#pragma once

#include "base/Vector.h"
#include "core/EditionCatalogue.h"

#include <QString>
#include <array>
#include <vector>

/// Where the generator of the map places a settlement.
struct SampleTown
{
    QString name;
    P2D centre;    ///< in the grid of the edition, as all positions here
    double radius; ///< metres
    int sizeClass; ///< 1 (large) to 5, as the map letters it
    int postcode;  ///< of its centre; a town of several parts has the following ones too
};

/// The streets and POIs that the sample's towns have. The map is drawn and its vector tiles are
/// written from the same lists as the place databases, so that a search leads to what the map
/// shows. Ids are those of the database rows, which the features of the tiles carry.
class SamplePlaces
{
public:
    /// One block of a street, straight, with the house numbers of both sides.
    struct StreetPart
    {
        int id; ///< GvStreetInfo; a street name feature
        P2D start, end;
        std::array<int, 2> left, right; ///< first and last number
    };
    struct Street
    {
        int id; ///< GvHighway; a highway feature
        int nameId;
        QString name;
        int streetClass; ///< 1 to 8, chooses the line on the map
        int town;        ///< index
        std::vector<StreetPart> parts;
    };
    struct Poi
    {
        int id; ///< GvPOI; a POI feature
        int type;
        QString name;
        P2D position;
        int street; ///< index
        int houseNumber;
    };

    explicit SamplePlaces(std::vector<SampleTown> towns);

    const std::vector<SampleTown> &towns() const { return m_towns; }
    static int cityNameId(int town) { return town + 1; } ///< GvCityNames; a city feature
    const std::vector<Street> &streets() const { return m_streets; }
    const std::vector<Poi> &pois() const { return m_pois; }

    /// Write the enciphered databases of the newer and of the classic place search, "orteRNAV.dbc"
    /// and "orte.dbc". CoordManager has to know the edition's grid.
    bool writeDatabase(const QString &path) const;
    bool writeClassicDatabase(const QString &path, const Edition &edition) const;

private:
    void layStreets(int town);
    void placePois(int town);

    std::vector<SampleTown> m_towns;
    std::vector<Street> m_streets;
    std::vector<Poi> m_pois;
};
