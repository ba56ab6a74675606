#pragma once

#include "base/algebra/Vector.h"

#include <QString>
#include <memory>
#include <vector>

class LandCover;
class Relief;

/// The invented landscape of the sample region: what heights, maps, aerial picture, place database
/// and vector layer are drawn from, so that everything lies at the same place in all of them.
///
/// Positions are metres east and north of the data's south-west corner (SampleRegion::data.min).
/// The land goes on beyond the data, roads and rivers too: whoever draws cuts. It is always the
/// same one; once made it only answers, on any thread.

using Polyline = std::vector<P2D>;

struct Settlement
{
    enum Kind { Town, Village, Hamlet };

    Kind kind = Village;
    QString name;
    int postcode = 0;
    int population = 0;
    P2D centre;
    double radius = 0;
};

struct Road
{
    enum Kind { Federal, State, District, Street, Track, Path };

    Kind kind = Street;
    QString name;        ///< only streets of a settlement have one
    QString number;      ///< "B 318"; empty for streets, tracks and paths
    int settlement = -1; ///< index of the settlement whose street it is, or -1
    Polyline line;
};

struct Building
{
    enum Kind { House, Hall, Church };

    Kind kind = House;
    P2D centre;
    V2D front; ///< unit vector along the side that faces the street
    double width = 0, depth = 0;
    int road = -1;  ///< index of its street
    int number = 0; ///< odd on the left of the street's line, even on the right; 0 for none
};

struct Watercourse
{
    QString name;              ///< empty for small ones
    Polyline line;             ///< from the source down
    std::vector<double> width; ///< at each point, metres
};

struct Lake
{
    QString name;
    double level = 0; ///< of the water, metres
    P2D centre;
    Polyline dam;
};

struct PointOfInterest
{
    int type = 0; ///< as in mapdata/PoiTypes.h
    QString name;
    P2D position;
    int building = -1; ///< index; its address
};

/// A name on the land itself.
struct LandName
{
    enum Kind { Summit, Wood, Field };

    Kind kind = Field;
    QString name;
    P2D position;
};

class Landscape
{
public:
    static constexpr double size = 16384; ///< of the data's square

    /// Made with the first call, which takes about a second.
    static const Landscape &instance();
    ~Landscape();

    double height(const P2D &p) const; ///< metres; that of the water on a lake
    const Relief &relief() const { return *m_relief; }
    const LandCover &cover() const { return *m_cover; } ///< woods, meadows, fields, water

    std::vector<Settlement> settlements; ///< the town first, hamlets last
    std::vector<Road> roads;
    std::vector<Polyline> railways;
    std::vector<Building> buildings;
    std::vector<Watercourse> watercourses; ///< the river first
    Lake lake;
    std::vector<PointOfInterest> pois;
    std::vector<LandName> landNames;

private:
    Landscape();

    std::unique_ptr<Relief> m_relief;
    std::unique_ptr<LandCover> m_cover;
};

/// Metres from a place to the border of the data, below 0 beyond it.
double distanceToBorder(const P2D &p);
