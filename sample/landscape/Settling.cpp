/*
 * Chooses the places of settlements by rating a lattice of points, then leads railways and roads
 * between them with WayFinder. The steps build on each other: railways and roads read the
 * settlements from the landscape and take the first one as the town, and the first watercourse is
 * the river throughout. RoadBuilder keeps one finder for all its roads, so that later ones can
 * join those drawn before.
 */
#include "sample/landscape/Settling.h"

#include "sample/landscape/Noise.h"
#include "sample/landscape/SegmentGrid.h"
#include "sample/landscape/WayFinder.h"

#include <algorithm>

namespace {

constexpr double beyond = 900; ///< metres over the border that roads go on

constexpr WayFinder::Style railwayStyle{0.012f, 0.2f, 0.5f, 50};
constexpr WayFinder::Style federalStyle{0.04f, 0.5f, 0.5f, 4};
constexpr WayFinder::Style stateStyle{0.06f, 0.4f, 0.45f, 3};
constexpr WayFinder::Style districtStyle{0.08f, 0.4f, 0.45f, 2};
constexpr WayFinder::Style trackStyle{0.15f, 0.5f, 0.75f, 1};

struct Site
{
    P2D place;
    double worth;
};

/// How steep the land is around a place.
double steepnessAround(const Relief &relief, const P2D &p, double radius)
{
    // The mean of 13 samples: the place itself and twelve around it, 30 degrees (0.5236) apart, in
    // turn at the full and at half the radius.
    double sum = relief.steepness(p);
    for (int i = 0; i < 12; ++i) {
        const double away = i % 2 == 0 ? radius : radius / 2;
        sum += relief.steepness(p + away * V2D(std::cos(i * 0.5236), std::sin(i * 0.5236)));
    }
    return sum / 13;
}

/// All places of a lattice, the best first.
template <class Worth>
std::vector<Site> rank(double spacing, double margin, Worth worth)
{
    std::vector<Site> sites;
    for (double y = margin; y <= Landscape::size - margin; y += spacing) {
        for (double x = margin; x <= Landscape::size - margin; x += spacing)
            sites.push_back({{x, y}, worth(P2D(x, y))});
    }
    std::stable_sort(sites.begin(), sites.end(),
                     [](const Site &a, const Site &b) { return a.worth > b.worth; });
    return sites;
}

class Settling
{
public:
    explicit Settling(const Landscape &landscape) : m_relief(landscape.relief())
    {
        for (std::size_t i = 0; i < landscape.watercourses.size(); ++i)
            m_waters.add(landscape.watercourses[i].line, int(i));
    }

    std::vector<Settlement> settle()
    {
        // The town comes first: later steps look for it at the front, and villages have to keep
        // clear of it.
        addTown();
        const auto worth = [&](const P2D &p) {
            // With no water within 400 metres the distance is 1e9, which counts as dry but earns
            // no bonus. Wet ground falls below the limit of -0.5 in add: at a steepness of 0.05 a
            // dry place 200 metres from a brook is worth -0.02, a wet one 60 metres from it -1.02.
            const double water = m_waters.nearest(p, 400).distance;
            const bool isDry = water > 70 && m_relief.valleyFloor().at(p) < 0.8;
            return (isDry ? 0 : -1) + (water < 300 ? 0.03 : 0) - steepnessAround(m_relief, p, 260);
        };
        const std::vector<Site> villages = rank(160, 500, worth);
        // Both kinds choose from the same list; a site that became a village is passed over for
        // hamlets, since its distance to itself is 0.
        add(villages, Settlement::Village, 18, 2300, 330);
        add(villages, Settlement::Hamlet, 24, 1150, 110);
        return std::move(m_settlements);
    }

private:
    void addTown()
    {
        const auto worth = [&](const P2D &p) {
            // Asks for the nearest water of all, so a place closer to a brook than to the river
            // does not count as at the river.
            const bool isAtRiver = m_waters.nearest(p, 650).owner == 0;
            const double centre = distance(p, {Landscape::size / 2, Landscape::size / 2});
            return (isAtRiver ? 0 : -1) - steepnessAround(m_relief, p, 900) - centre / 2e5;
        };
        add(rank(200, 4000, worth), Settlement::Town, 1, 0, 1150);
    }

    void add(const std::vector<Site> &sites, Settlement::Kind kind, std::size_t count, double apart,
             double radius)
    {
        for (const Site &site : sites) {
            // Sites come best first, so the first one below the limit ends the search, even if
            // fewer than count were found.
            if (count == 0 || site.worth < -0.5)
                return;
            // The larger distance holds: around a town of radius 1400 villages stay 2660 metres
            // away, not just 2300.
            const auto isNear = [&](const Settlement &other) {
                return distance(other.centre, site.place) < std::max(apart, 1.9 * other.radius);
            };
            if (m_relief.lakeDepth().at(site.place) > -3
                || std::any_of(m_settlements.begin(), m_settlements.end(), isNear))
                continue;
            Settlement settlement;
            settlement.kind = kind;
            settlement.centre = site.place;
            settlement.radius = radius * (0.8 + 0.5 * randomAt(int(m_settlements.size()) + 1, 11));
            m_settlements.push_back(settlement);
            --count;
        }
    }

    const Relief &m_relief;
    SegmentGrid m_waters;
    std::vector<Settlement> m_settlements;
};

/// Where the valley leaves the data, a little beyond its border.
P2D riverAt(const Landscape &landscape, double x)
{
    const Polyline &river = landscape.watercourses.front().line;
    return *std::min_element(river.begin(), river.end(), [&](const P2D &a, const P2D &b) {
        return std::abs(a.x - x) < std::abs(b.x - x);
    });
}

class RoadBuilder
{
public:
    explicit RoadBuilder(const Landscape &landscape) : m_landscape(landscape), m_finder(landscape)
    {
    }

    std::vector<Road> build()
    {
        // Main roads first: ways along existing lines are cheaper, so lesser roads run into them.
        // connectSettlements needs lines to be there, as it searches for the one that is cheapest
        // to reach.
        const P2D town = m_landscape.settlements.front().centre;
        connect(
            {riverAt(m_landscape, -beyond), town, riverAt(m_landscape, Landscape::size + beyond)},
            Road::Federal, federalStyle);
        connect({{9000, Landscape::size + beyond}, town, {7000, -beyond}}, Road::State, stateStyle);
        connectSettlements();
        connectNeighbours();
        addTracks();
        return std::move(m_roads);
    }

private:
    void connect(const std::vector<P2D> &places, Road::Kind kind, const WayFinder::Style &style)
    {
        add(m_finder.connect(places, style), kind);
    }

    void add(std::vector<Polyline> lines, Road::Kind kind)
    {
        for (Polyline &line : lines) {
            Road road;
            road.kind = kind;
            road.line = std::move(line);
            m_roads.push_back(std::move(road));
        }
    }

    /// Each to what is connected already.
    void connectSettlements()
    {
        for (const Settlement &settlement : m_landscape.settlements) {
            const bool isHamlet = settlement.kind == Settlement::Hamlet;
            add(m_finder.connectToNetwork(settlement.centre, isHamlet ? trackStyle : districtStyle),
                isHamlet ? Road::Street : Road::District);
        }
    }

    /// The shorter ways between villages, and those over the border.
    void connectNeighbours()
    {
        const std::vector<Settlement> &all = m_landscape.settlements;
        for (const Settlement &settlement : all) {
            if (settlement.kind == Settlement::Hamlet)
                continue;
            for (const Settlement &other : all) {
                // Comparing addresses within the one vector takes a pair once, from its earlier
                // member.
                if (other.kind == Settlement::Village && &other > &settlement
                    && distance(settlement.centre, other.centre) < 3900)
                    connect({settlement.centre, other.centre}, Road::District, districtStyle);
            }
            if (distanceToBorder(settlement.centre) < 1800) {
                const P2D middle(Landscape::size / 2, Landscape::size / 2);
                const V2D outwards = (settlement.centre - middle).getNormalized();
                P2D exit = settlement.centre;
                while (distanceToBorder(exit) > -beyond)
                    exit = exit + 50 * outwards;
                connect({settlement.centre, exit}, Road::District, districtStyle);
            }
        }
    }

    /// A net with meshes of half a kilometre, some of them open.
    void addTracks()
    {
        constexpr double mesh = 520;
        constexpr int count = int(Landscape::size / mesh) + 2;
        // Keeps tracks out of the settlements. It has to follow the roads, whose nodes stay
        // passable although they are closed.
        for (const Settlement &settlement : m_landscape.settlements)
            m_finder.close(settlement.centre, 1.1 * settlement.radius);
        // Depends on column and row alone, so the ways of neighbouring meshes meet in the same
        // knot. With 0.5 from randomAt, column 3 lies at (3 - 0.3 + 0.35) * 520 = 1586 metres.
        const auto knot = [&](int column, int row) {
            return P2D((column - 0.3 + 0.7 * randomAt(column, row, 51)) * mesh,
                       (row - 0.3 + 0.7 * randomAt(column, row, 52)) * mesh);
        };
        for (int row = 0; row < count; ++row) {
            for (int column = 0; column < count; ++column) {
                // One number decides on both ways and their kind: 0.2 gives a track to the next
                // column only, 0.5 tracks both ways, 0.7 paths both ways, 0.9 a path to the next
                // row only.
                const double chance = randomAt(column, row, 53);
                const Road::Kind kind = chance < 0.6 ? Road::Track : Road::Path;
                if (chance < 0.8)
                    connect({knot(column, row), knot(column + 1, row)}, kind, trackStyle);
                if (chance > 0.3)
                    connect({knot(column, row), knot(column, row + 1)}, kind, trackStyle);
            }
        }
    }

    const Landscape &m_landscape;
    WayFinder m_finder;
    std::vector<Road> m_roads;
};

} // namespace

std::vector<Settlement> findSites(const Landscape &landscape)
{
    return Settling(landscape).settle();
}

std::vector<Polyline> buildRailways(const Landscape &landscape)
{
    // The station lies on the side of the town that turns away from the river.
    const Settlement &town = landscape.settlements.front();
    const P2D &centre = town.centre;
    const V2D valley =
        (riverAt(landscape, centre.x + 2500) - riverAt(landscape, centre.x - 2500)).getNormalized();
    const V2D across(-valley.y, valley.x);
    // With a valley along (1, 0) and the town at greater y than the river, across is (0, 1) and
    // side is 1; a radius of 1200 then puts the station 900 metres further in y.
    const double side = dot(centre - riverAt(landscape, centre.x), across) < 0 ? -1 : 1;
    const P2D station = centre + side * 0.75 * town.radius * across;

    WayFinder finder(landscape);
    // Keeps the line out of the inner town. The radius must stay below the 0.75 of the station, as
    // connect returns nothing if one of its places is closed.
    finder.close(town.centre, 0.5 * town.radius);
    return finder.connect(
        {riverAt(landscape, -beyond), station, riverAt(landscape, Landscape::size + beyond)},
        railwayStyle);
}

std::vector<Road> buildRoads(const Landscape &landscape)
{
    return RoadBuilder(landscape).build();
}
