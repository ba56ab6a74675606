/*
 * Adds points of interest to a landscape whose settlements, roads, buildings and railways are
 * already there. Churches and stations come first because their places are given; the facilities
 * of the table then pick buildings that lie far from the points placed so far. Each step therefore
 * depends on what the earlier ones left in the landscape's list of points, and a changed order
 * gives other places. Settlement names are copied into the texts, so they have to be set
 * beforehand.
 */
#include "sample/landscape/PointsOfInterest.h"

#include "base/Random.h"
#include "sample/landscape/Naming.h"
#include "sample/landscape/SegmentGrid.h"
#include "sample/landscape/TownPlan.h"

namespace {

/// What a town or a village has, and in which buildings.
struct Facility
{
    int type;
    const char *names; ///< one after the other, as often as there are some
    Settlement::Kind place;
    Building::Kind building;
    double edge; ///< how far out at most, as a part of the settlement's radius
};

// The rows are worked through from top to bottom for each settlement, so the upper ones choose
// while there are still few points around. "Sparkasse|Volksbank|Landbank" gives a town up to three
// points of one type. An edge of 2 lets halls lie outside the radius. No row names a hamlet, so
// hamlets get nothing from here.
constexpr Facility facilities[] = {
    {9121, "Rathaus", Settlement::Town, Building::House, 0.2},
    {7389, "Fremdenverkehrsamt", Settlement::Town, Building::House, 0.2},
    {8410, "Heimatmuseum|Gerbereimuseum", Settlement::Town, Building::House, 0.4},
    {9221, "Polizei Erlenbrück", Settlement::Town, Building::House, 0.5},
    {9530, "Post am Markt|Post Bahnhofsviertel", Settlement::Town, Building::House, 0.6},
    {9565, "Löwen-Apotheke|Marien-Apotheke|Brücken-Apotheke", Settlement::Town, Building::House,
     0.6},
    {6000, "Sparkasse|Volksbank|Landbank", Settlement::Town, Building::House, 0.5},
    {3578, "Geldautomat Markt|Geldautomat Bahnhof", Settlement::Town, Building::House, 0.6},
    {7011, "Hotel Erlenhof|Hotel Krone|Hotel am Wehr|Pension Flora", Settlement::Town,
     Building::House, 0.7},
    {5800, "Zum Löwen|Ratskeller|Alte Gerberei|Zur Post|Brauhaus|Zur Mühle|Weißes Lamm",
     Settlement::Town, Building::House, 0.8},
    {7832, "Lichtspiele", Settlement::Town, Building::House, 0.5},
    {7929, "Stadttheater", Settlement::Town, Building::House, 0.5},
    {8231, "Stadtbücherei", Settlement::Town, Building::House, 0.4},
    {9995, "Buchhandlung am Tor", Settlement::Town, Building::House, 0.4},
    {8211, "Grundschule Süd|Grundschule Nord|Realschule|Gymnasium", Settlement::Town,
     Building::House, 0.9},
    {8060, "Kreiskrankenhaus", Settlement::Town, Building::House, 0.9},
    {5400, "Markthalle|Bäckerei Korn|Hofladen", Settlement::Town, Building::House, 0.8},
    {5000, "Gießerei|Sägewerk|Möbelfabrik|Spedition|Druckerei", Settlement::Town, Building::Hall,
     2},
    {5511, "Autohaus Mitte|Autohaus Ost", Settlement::Town, Building::Hall, 2},
    {5540, "Tankstelle Nord|Tankstelle West", Settlement::Town, Building::Hall, 2},
    {7538, "Werkstatt am Ring", Settlement::Town, Building::Hall, 2},
    {7997, "Sporthalle", Settlement::Town, Building::Hall, 2},
    {5800, "Zur Linde", Settlement::Village, Building::House, 0.5},
    {7994, "Gemeindehaus", Settlement::Village, Building::House, 0.6},
    {5400, "Dorfladen", Settlement::Village, Building::House, 0.7},
};

class FacilityPlan
{
public:
    explicit FacilityPlan(Landscape &landscape) : m_landscape(landscape) {}

    void run()
    {
        for (std::size_t i = 0; i < m_landscape.buildings.size(); ++i) {
            if (m_landscape.buildings[i].kind == Building::Church)
                addChurch(int(i));
        }
        addStations();
        for (const Settlement &settlement : m_landscape.settlements) {
            for (const Facility &facility : facilities) {
                if (facility.place == settlement.kind)
                    add(facility, settlement);
            }
        }
    }

private:
    // The name comes from the nearest settlement, not from the one the building's road belongs to.
    void addChurch(int building)
    {
        const P2D &p = m_landscape.buildings[std::size_t(building)].centre;
        m_landscape.pois.push_back(
            {9992, "Kirche " + nearestPlace(m_landscape.settlements, p).name, p, building});
    }

    // Collects the fitting buildings once, then picks one of them for each name.
    void add(const Facility &facility, const Settlement &settlement)
    {
        std::vector<int> candidates;
        for (std::size_t i = 0; i < m_landscape.buildings.size(); ++i) {
            const Building &building = m_landscape.buildings[i];
            // The road is tested before it serves as an index. Settlements are compared by
            // address, so the argument has to be the element of the landscape's own list, not a
            // copy.
            if (building.kind == facility.building && building.road >= 0
                && &m_landscape.settlements[std::size_t(
                       m_landscape.roads[std::size_t(building.road)].settlement)]
                       == &settlement
                && edgeDistance(settlement, building.centre) < facility.edge)
                candidates.push_back(int(i));
        }
        for (const QString &name : words(facility.names)) {
            // Without a fitting building the facility is left out; choose() needs at least one
            // candidate for its remainder.
            if (candidates.empty())
                return;
            const int building = choose(candidates);
            // Villages share the same names, so theirs is added to tell them apart.
            const bool isOfTown = settlement.kind == Settlement::Town;
            m_landscape.pois.push_back(
                {facility.type, isOfTown ? name : name + ' ' + settlement.name,
                 m_landscape.buildings[std::size_t(building)].centre, building});
        }
    }

    /// Of some buildings the one farthest from what is there: symbols need room on the map.
    int choose(const std::vector<int> &candidates)
    {
        // Draws twelve times and keeps the draw whose nearest point is farthest: of 40, 90 and 0
        // metres the second wins. A building already in use scores 0, and starting from -1 still
        // lets it be taken when nothing better is drawn.
        int best = 0;
        double bestDistance = -1;
        for (int i = 0; i < 12; ++i) {
            const int building = candidates[std::size_t(m_random.next()) % candidates.size()];
            const P2D &p = m_landscape.buildings[std::size_t(building)].centre;
            double nearest = 1e9;
            for (const PointOfInterest &poi : m_landscape.pois)
                nearest = std::min(nearest, distance(poi.position, p));
            if (nearest > bestDistance) {
                bestDistance = nearest;
                best = building;
            }
        }
        return best;
    }

    // A station lies on the track at the point nearest to the centre, if that is within 1.2 radii:
    // 600 metres for a radius of 500. It belongs to no building, hence the -1.
    void addStations()
    {
        SegmentGrid railways;
        for (const Polyline &railway : m_landscape.railways)
            railways.add(railway, 0);
        for (const Settlement &settlement : m_landscape.settlements) {
            const auto platform = railways.nearest(settlement.centre, 1.2 * settlement.radius);
            if (platform.owner >= 0 && settlement.kind != Settlement::Hamlet)
                m_landscape.pois.push_back(
                    {4013, "Bahnhof " + settlement.name, platform.point, -1});
        }
    }

    Landscape &m_landscape;
    // One sequence for all picks, twelve numbers each: a new name in the table shifts every pick
    // after it.
    Random m_random{23};
};

} // namespace

// Appends without clearing, so a second call would add everything again.
void addPointsOfInterest(Landscape &landscape)
{
    FacilityPlan(landscape).run();
}
