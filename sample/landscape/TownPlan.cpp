/*
 * Turns the roads through settlements into their streets, grows side streets from them and sets
 * buildings along both sides. A road has the same index in the landscape's list, in m_generations
 * and as owner in m_roads, so the constructor divides the roads before it numbers them, and grow
 * extends all three together. The streets of a settlement have to be grown before its houses,
 * because place tests a building against the streets and buildings that are there by then.
 */
#include "sample/landscape/TownPlan.h"

#include "sample/landscape/Noise.h"

#include <algorithm>

namespace {

constexpr double cellSize = 64;
constexpr int cells = int((Landscape::size + 2 * Relief::margin) / cellSize);

double between(Random &random, double min, double max)
{
    return min + (max - min) * random.next() / Random::max;
}

V2D leftOf(const V2D &direction)
{
    return {-direction.y, direction.x};
}

/// Walks along a line and calls \a visit with place and direction; it answers how far it is to the
/// next visit.
template <class Visit>
void walk(const Polyline &line, double start, double endMargin, Visit visit)
{
    double length = 0;
    for (std::size_t i = 1; i < line.size(); ++i)
        length += distance(line[i - 1], line[i]);

    // Both are measured from the start of the line. With points at 0, 10 and 30 and a start of 16,
    // the first part is passed over and the visit falls 6 metres into the second. The answer of
    // visit must be more than 0, or the loop stays at one place.
    double next = start, passed = 0;
    for (std::size_t i = 1; i < line.size(); ++i) {
        const double part = distance(line[i - 1], line[i]);
        while (part > 0 && next <= passed + part && next <= length - endMargin) {
            const V2D direction = (line[i] - line[i - 1]) / part;
            next += visit(line[i - 1] + (next - passed) * direction, direction);
        }
        passed += part;
    }
}

int cellOf(const P2D &p)
{
    const auto index = [](double x) {
        // Leaves out the outermost cells, so that the eight neighbours which place looks at exist
        // for any building.
        return std::clamp(int((x + Relief::margin) / cellSize), 1, cells - 2);
    };
    return index(p.y) * cells + index(p.x);
}

double reach(const Building &building)
{
    return std::hypot(building.width, building.depth) / 2;
}

} // namespace

double edgeDistance(const Settlement &settlement, const P2D &p)
{
    const V2D away = p - settlement.centre;
    const double length = away.length();
    if (length > 1.4 * settlement.radius || length == 0)
        return length / settlement.radius;
    const V2D direction = away / length;
    // Moves the edge in and out with the direction; the seed from the centre varies the outline
    // between settlements. With a radius of 1000 and a bay of -0.5 the edge lies at 825 metres, so
    // a place at 900 answers 1.09 and is outside.
    const double bay =
        noise(1.3 * direction.x, 1.3 * direction.y, std::uint32_t(settlement.centre.x));
    return length / (settlement.radius * (1 + 0.35 * bay));
}

double halfWidth(Road::Kind kind)
{
    // Indexed by the value of Kind, so the order must follow the enum and a new kind needs its
    // width here.
    static constexpr double widths[] = {5, 4, 3.5, 3, 1.7, 1};
    return widths[kind];
}

TownPlan::TownPlan(Landscape &landscape)
    : m_landscape(landscape), m_buildings(std::size_t(cells) * cells)
{
    divideRoads();
    m_generations.assign(m_landscape.roads.size(), 0);
    for (std::size_t i = 0; i < m_landscape.roads.size(); ++i)
        m_roads.add(m_landscape.roads[i].line, int(i));
    for (const Polyline &railway : m_landscape.railways)
        m_railways.add(railway, 0);
    for (const Watercourse &water : m_landscape.watercourses)
        m_waters.add(water.line, 0);
    // The river is held a second time on its own, because isFree keeps a wider strip beside it
    // than place does beside brooks.
    m_river.add(m_landscape.watercourses.front().line, 0);
}

void TownPlan::divideRoads()
{
    const auto settlementAt = [&](const P2D &p) {
        const auto &all = m_landscape.settlements;
        const auto found = std::find_if(all.begin(), all.end(), [&](const Settlement &settlement) {
            return edgeDistance(settlement, p) < 1;
        });
        return found == all.end() ? -1 : int(found - all.begin());
    };
    std::vector<Road> divided;
    for (const Road &road : m_landscape.roads) {
        for (const P2D &p : road.line) {
            const int settlement = settlementAt(p);
            const bool isFirst = &p == &road.line.front();
            // A change of settlement ends one piece and begins the next at the same point, so no
            // gap opens. Points in -1, -1, 2, 2, -1 give the pieces 0 to 2 and 2 to 4, and one of
            // point 4 alone, which is dropped below.
            if (isFirst || settlement != divided.back().settlement) {
                if (!isFirst)
                    divided.back().line.push_back(p);
                divided.push_back(road);
                divided.back().settlement = settlement;
                divided.back().line.clear();
            }
            divided.back().line.push_back(p);
        }
        if (divided.back().line.size() < 2)
            divided.pop_back();
    }
    m_landscape.roads = std::move(divided);
}

void TownPlan::growStreets(int settlement)
{
    if (m_landscape.settlements[std::size_t(settlement)].kind == Settlement::Hamlet)
        return;
    Random random(std::uint32_t(settlement) * 77 + 5);
    // The size is read anew each round, so streets that grow here branch off in their turn.
    for (std::size_t road = 0; road < m_landscape.roads.size(); ++road) {
        if (m_landscape.roads[road].settlement == settlement)
            branchOff(int(road), random);
    }
}

void TownPlan::branchOff(int road, Random &random)
{
    // Blocks are longer than wide: every other generation of streets stands closer.
    const double spacing = m_generations[std::size_t(road)] % 2 == 0 ? 130 : 85;
    // A copy, since grow appends to the roads and may move them in memory.
    const Polyline line = m_landscape.roads[std::size_t(road)].line;
    walk(line, between(random, 20, spacing), 25, [&](const P2D &p, const V2D &direction) {
        for (const int side : {1, -1}) {
            if (between(random, 0, 1) < 0.85)
                grow(road, p, side * leftOf(direction), random);
        }
        return between(random, 0.8 * spacing, 1.3 * spacing);
    });
}

void TownPlan::grow(int parent, const P2D &start, V2D direction, Random &random)
{
    constexpr double step = 20, nearest = 42, shortest = 70;
    const int settlement = m_landscape.roads[std::size_t(parent)].settlement;
    const double longest = between(random, 150, 600);
    const double bend = between(random, -0.035, 0.035);
    Road street;
    street.settlement = settlement;
    street.line.push_back(start);
    for (double length = step; length < longest; length += step) {
        const P2D next = street.line.back() + step * direction;
        if (edgeDistance(m_landscape.settlements[std::size_t(settlement)], next) > 1
            || !isFree(next, 45))
            break;
        // The first two points, 20 and 40 metres out, lie within 42 metres of the parent, so it is
        // left out there; from 60 metres on it counts like other streets. Meeting a street before
        // 70 metres gives up the new one; later, the new one ends on it in a junction.
        const auto other = m_roads.nearest(next, nearest, length <= 2.5 * step ? parent : -1);
        if (other.owner >= 0) {
            if (length < shortest)
                return;
            street.line.push_back(other.point);
            break;
        }
        street.line.push_back(next);
        // Turns by up to 0.035, about 2 degrees, per step, so the street runs in an even curve.
        direction = (direction + bend * leftOf(direction)).getNormalized();
    }
    if (double(street.line.size() - 1) * step < shortest)
        return;
    m_roads.add(street.line, int(m_landscape.roads.size()));
    m_generations.push_back(m_generations[std::size_t(parent)] + 1);
    m_landscape.roads.push_back(std::move(street));
}

bool TownPlan::isFree(const P2D &p, double riverside) const
{
    const Relief &relief = m_landscape.relief();
    return m_river.nearest(p, riverside).owner < 0 && m_railways.nearest(p, 22).owner < 0
           && relief.steepness(p) < 0.22 && relief.lakeDepth().at(p) < -2;
}

void TownPlan::build(int settlement)
{
    Random random(std::uint32_t(settlement) * 131 + 9);
    // Before the houses, which would otherwise take the room near the centre.
    buildChurch(settlement);
    for (std::size_t road = 0; road < m_landscape.roads.size(); ++road) {
        const Road &street = m_landscape.roads[road];
        if (street.settlement != settlement || street.kind > Road::Street)
            continue;
        for (const int side : {1, -1})
            buildAlong(int(road), side, random);
    }
}

void TownPlan::buildChurch(int settlement)
{
    const Settlement &town = m_landscape.settlements[std::size_t(settlement)];
    if (town.kind == Settlement::Hamlet)
        return;
    Building church;
    church.kind = Building::Church;
    church.front = {1, 0}; // the choir looks east
    church.width = town.kind == Settlement::Town ? 46 : 28;
    church.depth = town.kind == Settlement::Town ? 18 : 12;
    // Tries rings from 30 to 190 metres, thirteen directions on each, and takes the first free
    // place; if there is none, the settlement stays without a church.
    for (double away = 30; away < 200; away += 10) {
        for (double angle = 0; angle < 6.2; angle += 0.5) {
            church.centre = town.centre + away * V2D(std::cos(angle), std::sin(angle));
            if (place(church))
                return;
        }
    }
}

/// What is built beside a street at \a p: blocks in the middle of the town, houses with gardens
/// outside, halls along the railway.
Building TownPlan::design(const Road &road, const P2D &p, Random &random, double &setback,
                          double &gap) const
{
    const Settlement &town = m_landscape.settlements[std::size_t(road.settlement)];
    const double edge = edgeDistance(town, p);
    Building building;
    // The order of the cases matters: the inner town gets no halls even beside the railway, and
    // what no case takes ends in the last one.
    if (town.kind == Settlement::Town && edge > 0.5 && m_railways.nearest(p, 190).owner >= 0) {
        building.kind = Building::Hall;
        building.width = between(random, 28, 70);
        building.depth = between(random, 20, 42);
        setback = between(random, 8, 14);
        gap = between(random, 12, 30);
    } else if (town.kind == Settlement::Town && edge < 0.35) {
        building.width = between(random, 11, 20);
        building.depth = between(random, 11, 15);
        setback = 2.5;
        gap = random.next() % 5 == 0 ? between(random, 4, 14) : 0;
    } else if (town.kind != Settlement::Town && edge < 0.6) {
        const bool isBarn = random.next() % 3 == 0;
        building.width = isBarn ? between(random, 16, 28) : between(random, 9, 14);
        building.depth = isBarn ? between(random, 11, 14) : between(random, 8, 12);
        setback = between(random, 2, 9);
        gap = between(random, 4, 14);
    } else {
        building.width = between(random, 9, 13);
        building.depth = between(random, 8, 12);
        setback = between(random, 5, 7);
        gap = between(random, 7, 14);
    }
    return building;
}

void TownPlan::buildAlong(int road, int side, Random &random)
{
    const Road street = m_landscape.roads[std::size_t(road)];
    // Odd numbers on the left, even ones on the right; place relies on this to tell the sides
    // apart.
    int number = side > 0 ? 1 : 2;
    walk(street.line, 16, 14, [&](const P2D &p, const V2D &direction) {
        double setback = 0, gap = 0;
        Building building = design(street, p, random, setback, gap);
        const double away = halfWidth(street.kind) + setback + building.depth / 2;
        // The front begins at p, so the centre lies half a width further on. With a half road
        // width of 3, a setback of 6 and a depth of 10 it is 14 metres beside the middle of the
        // road.
        building.centre = p + building.width / 2 * direction + side * away * leftOf(direction);
        building.front = direction;
        building.road = road;
        building.number = number;
        // The next try is 12 metres on, with the same number.
        if (!place(building))
            return 12.0;
        number += 2;
        return building.width + gap;
    });
}

bool TownPlan::place(const Building &building)
{
    const double size = reach(building);
    // Other streets must clear the whole circle around the building, its own street only half the
    // depth, since the building stands right beside it.
    const auto otherStreet = m_roads.nearest(building.centre, size + 4, building.road);
    const auto anyStreet = m_roads.nearest(building.centre, building.depth / 2 + 3); // that bends
    if (otherStreet.owner >= 0 || anyStreet.owner >= 0 || !isFree(building.centre, 30 + size)
        || m_waters.nearest(building.centre, size + 5).owner >= 0)
        return false;

    const int cell = cellOf(building.centre);
    for (const int row : {-cells, 0, cells}) {
        for (const int column : {-1, 0, 1}) {
            for (const int index : m_buildings[std::size_t(cell + row + column)]) {
                const Building &other = m_landscape.buildings[std::size_t(index)];
                // Houses in a row may stand closer. Two blocks of 14 by 12 metres have a reach of
                // 9.2 each; wall to wall their centres are 14 metres apart, more than 0.45 * 18.4
                // = 8.3, but less than the 0.95 * 18.4 = 17.5 asked of other buildings.
                const bool isNeighbour =
                    other.road == building.road && (other.number - building.number) % 2 == 0;
                const double away = distance(other.centre, building.centre);
                if (away < (isNeighbour ? 0.45 : 0.95) * (reach(other) + size))
                    return false;
            }
        }
    }
    m_buildings[std::size_t(cell)].push_back(int(m_landscape.buildings.size()));
    m_landscape.buildings.push_back(building);
    return true;
}
