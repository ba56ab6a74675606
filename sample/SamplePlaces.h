#pragma once

#include "core/EditionCatalogue.h"
#include "sample/Landscape.h"

#include <array>

class DatabaseWriter;

/// The place databases of the sample region. They name what its maps show, so that a search leads
/// there, and the features of the vector layer find their names in them.
class SamplePlaces
{
public:
    /// The landscape's south-west corner lies at \a corner on the edition's grid, which
    /// CoordManager has to know.
    SamplePlaces(const Landscape &landscape, const P2D &corner);

    /// Write the enciphered databases of the newer and of the classic place search, "orteRNAV.dbc"
    /// and "orte.dbc".
    bool writeDatabase(const QString &path) const;
    bool writeClassicDatabase(const QString &path, const Edition &edition) const;

    // The rows of "orteRNAV.dbc" for what stands at an index in the landscape:
    static int cityNameId(int settlement) { return settlement + 1; }
    static int highwayId(int road) { return road + 1; }
    static int streetNameId(int road) { return road + 1; }
    static int poiId(int poi) { return poi + 1; }

private:
    /// A stretch of a street with the first and last house numbers of each side, 0 for none.
    struct Stretch
    {
        P2D middle;
        std::array<int, 2> odd{}, even{};

        void addHouse(int number);
    };
    std::vector<Stretch> cutStreet(int road) const;
    void addSettlements(DatabaseWriter &database) const;
    void addStreets(DatabaseWriter &database) const;
    void addPois(DatabaseWriter &database) const;
    P2D geographic(const P2D &position) const;

    const Landscape &m_landscape;
    const P2D m_corner;
    std::vector<std::vector<const Building *>> m_houses; ///< by road
};
