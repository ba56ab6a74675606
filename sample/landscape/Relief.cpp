/*
 * Builds the ground in stages: a rough land is eroded on ever finer grids, then valleys are
 * flattened, watercourses traced and one side valley dammed. The drainage is worked out once,
 * after the erosion, and the later steps all use it although they go on changing the heights. The
 * catchments derived from it decide how wide a valley floor is, where a brook begins and which
 * sites suit a dam. The lake comes last because it cuts the finished watercourses in two.
 */
#include "sample/landscape/Relief.h"

#include "sample/landscape/Noise.h"
#include "sample/landscape/SegmentGrid.h"
#include "sample/painting/GridLines.h"

#include <algorithm>

namespace {

// They serve as south and north too, since the area is a square: {west, east} is its north-west
// corner.
constexpr double west = -Relief::margin, east = Landscape::size + Relief::margin;
constexpr double squareKilometre = 1e6;
constexpr double riverCatchment = 1500; ///< of the river where it enters, square kilometres
constexpr double brookCatchment = 0.45; ///< from which on a brook has water all the year
// Shared by planDam() and floodedArea(), which have to agree about the lake they judge.
constexpr double damHeight = 30;

/// The way of the main valley, before the water has its will.
double valley(double x)
{
    // Gives y for an x. At x = 0 it is 6300 + 1300 * sin(0.6), about 7034; the two swings together
    // stay within 1800 metres of the slanting line.
    return 6300 + 0.3 * x + 1300 * std::sin(x / 2100 + 0.6) + 500 * std::sin(x / 900);
}

// Also sets the ground at these nodes to the outlet heights. It is called anew for each grid,
// since node numbers change with the resolution and warping moves the heights.
std::vector<Drainage::Outlet> outlets(Field &ground)
{
    const std::vector<Drainage::Outlet> outlets = {
        {ground.nearestNode({west, valley(west)}), 120},
        {ground.nearestNode({west, east}), 210},
        {ground.nearestNode({east, west}), 200},
    };
    for (const Drainage::Outlet &outlet : outlets)
        ground[outlet.node] = outlet.height;
    return outlets;
}

Drainage::Inflow inflow(const Field &ground)
{
    // In square metres, the unit that the constructor converts back to square kilometres.
    return {ground.nearestNode({east, valley(east)}), riverCatchment * squareKilometre};
}

/// Moves the land about, so that no valley keeps to the directions of the grid.
Field warped(const Field &field)
{
    // Each node takes its height from up to 4 spacings away along either axis. The seed depends on
    // the grid size, so each resolution is shifted in another pattern.
    const double size = 14 * field.spacing(), reach = 4 * field.spacing();
    const auto seed = std::uint32_t(field.size());
    Field result = field;
    for (int node = 0; node < field.count(); ++node) {
        const P2D p = field.position(node);
        const V2D shift(layeredNoise(p, size, 2, seed), layeredNoise(p, size, 2, seed + 9));
        result[node] = float(field.at(p + reach * shift));
    }
    return result;
}

/// Lets a line swing from side to side. \a reach and \a bend are metres.
void meander(Polyline &line, double reach, double bend)
{
    // Directions and lengths are taken from the unmoved line; otherwise each shifted point would
    // bend the next.
    const Polyline straight = line;
    double along = straight.front().x; // no two alike
    // The first and last points stay, so that a brook still ends where it meets the larger water.
    for (std::size_t i = 1; i + 1 < line.size(); ++i) {
        along += distance(straight[i], straight[i - 1]);
        const V2D direction = (straight[i + 1] - straight[i - 1]).getNormalized();
        // Between 0.2 and 1 times the reach: 30 to 150 metres for the river.
        const double width = reach * (0.6 + 0.4 * noise(along / bend / 11, 0.5, 3));
        const double swing = width * std::sin(along / bend + 1.5 * noise(along / bend / 6, 0.5, 4));
        line[i] = straight[i] + V2D(-direction.y, direction.x) * swing;
    }
}

// An outlet is its own receiver, so a walk that gets there early just stays.
int downstreamOf(int node, int steps, const Drainage &water)
{
    for (int i = 0; i < steps; ++i)
        node = water.receiver[std::size_t(node)];
    return node;
}

} // namespace

Relief::Relief()
{
    raiseLand();
    const Drainage water(m_ground, outlets(m_ground), inflow(m_ground));
    // Copied only for its size and spacing; the loop replaces each value.
    m_catchment = m_ground;
    for (int node = 0; node < m_ground.count(); ++node)
        m_catchment[node] = float(water.area[std::size_t(node)] / squareKilometre);
    flattenValleys(water);
    traceWatercourses(water);
    buildDam(water);
}

double Relief::height(const P2D &p) const
{
    // A depth above 0 marks the lake; elsewhere the field is negative.
    return m_lakeDepth.at(p) > 0 ? lake.level : m_ground.at(p);
}

void Relief::raiseLand()
{
    Field ground(161, 128, {west, west});
    Field uplift = ground;
    for (int node = 0; node < ground.count(); ++node) {
        const P2D p = ground.position(node);
        // Hills fade to nothing along the main valley and have their full height from 2500 metres
        // away. The base rises 3 metres per kilometre eastwards from 120, the height of the
        // western outlet, so the river has a fall.
        const double away = std::abs(p.y - valley(p.x));
        const double hills = 70 + 60 * layeredNoise(p, 3500, 5, 7);
        ground[node] = float(120 + 0.003 * (p.x - west) + hills * smoothstep(0, 2500, away));
        uplift[node] = float(0.46 + 0.42 * layeredNoise(p, 5000, 2, 40));
    }

    // The many steps on the coarse grid lay out the valleys; the few on finer grids add detail.
    // The test for 60 recognises the first round, so both numbers have to change together.
    for (const int steps : {60, 8, 3}) {
        if (steps < 60) {
            ground = warped(ground).refined();
            uplift = uplift.refined();
        }
        erode(ground, uplift, outlets(ground), inflow(ground), steps);
    }
    ground.smooth(6);
    m_ground = std::move(ground);
}

/// What the rivers carry fills the bottoms of their valleys: the larger the river, the wider.
void Relief::flattenValleys(const Drainage &water)
{
    // Heights are read from this copy, so the result doesn't depend on the order of the sources.
    const Field before = m_ground;
    m_valleyFloor = Field(before.size(), before.spacing(), before.position(0));
    const double spacing = before.spacing();
    const int size = before.size();
    for (const int source : water.order) {
        if (m_catchment[source] < 2)
            continue;
        // Half the floor's reach grows with the catchment: about 21 metres at 2 square kilometres,
        // 345 at 1500.
        const double floor = 16 * std::pow(double(m_catchment[source]), 0.42);
        const int reach = int(2.2 * floor / spacing);
        const int column = source % size, row = source / size;
        for (int j = std::max(row - reach, 0); j <= std::min(row + reach, size - 1); ++j) {
            for (int i = std::max(column - reach, 0); i <= std::min(column + reach, size - 1);
                 ++i) {
                const int node = j * size + i;
                const double away = std::hypot(i - column, j - row) * spacing;
                const double above = before[node] - before[source];
                // Flat up to half of floor, unchanged from 2.2 times floor on. Halfway, at 1.35
                // times, land 10 metres above the water comes down to 5.
                const double slope = smoothstep(0.5 * floor, 2.2 * floor, away);
                const double flat = before[source] + above * slope;
                // Land is only ever lowered, and where several sources reach a node the lowest
                // result stays.
                if (above > 0 && flat < m_ground[node])
                    m_ground[node] = float(flat);
                m_valleyFloor[node] = std::max(m_valleyFloor[node], float(1 - slope));
            }
        }
    }
    m_ground.smooth(2);
}

void Relief::traceWatercourses(const Drainage &water)
{
    const auto isBrook = [&](int node) { return m_catchment[node] >= brookCatchment; };

    // Where waters meet, the larger one goes on and the other ends.
    std::vector<int> mainSource(water.order.size(), -1);
    // An outlet must not become its own source, or the walk upstream below would never end.
    for (const int node : water.order) {
        int &source = mainSource[std::size_t(water.receiver[std::size_t(node)])];
        const bool isOutlet = water.receiver[std::size_t(node)] == node;
        if (!isOutlet && isBrook(node) && (source < 0 || m_catchment[node] > m_catchment[source]))
            source = node;
    }
    std::vector<int> mouths;
    for (const int node : water.order) {
        const int next = water.receiver[std::size_t(node)];
        // A mouth is a brook node at an outlet, or one that loses to a larger water at the next
        // node.
        if (isBrook(node) && (next == node || mainSource[std::size_t(next)] != node))
            mouths.push_back(node);
    }
    // The largest comes first, as the first course kept is treated as the river.
    std::stable_sort(mouths.begin(), mouths.end(),
                     [&](int a, int b) { return m_catchment[a] > m_catchment[b]; });

    GridLines lines(m_ground);
    for (const int mouth : mouths) {
        // Starts one node beyond the mouth, so the line touches the water it joins. At an outlet
        // that is the same node, which the loop then skips.
        std::vector<int> way{water.receiver[std::size_t(mouth)]};
        for (int node = mouth; node >= 0; node = mainSource[std::size_t(node)]) {
            if (node != way.back())
                way.push_back(node);
        }
        if (way.size() < 8)
            continue;
        std::reverse(way.begin(), way.end());
        const bool isRiver = watercourses.empty();
        Watercourse course;
        course.line = lines.draw(way, isRiver ? 40 : 8, [&](Polyline &line) {
            isRiver ? meander(line, 150, 150) : meander(line, 14, 45);
        });
        // The width grows with the root of the catchment: 0.9 * sqrt(1500) is about 35.
        // endWatercoursesInLake() reads widths by the index of the line's points, so the two lists
        // have to match.
        for (const int node : way)
            course.width.push_back(0.9 * std::sqrt(double(m_catchment[node])));
        course.width.back() = *(course.width.end() - 2); // not as wide as where it ends
        watercourses.push_back(std::move(course));
    }
}

/// A dam of the usual height across a valley.
Relief::Dam Relief::planDam(int site, const Drainage &water) const
{
    Dam dam;
    dam.foot = m_ground.position(site);
    // Six nodes downstream give a steadier direction than a single step of the grid.
    dam.downstream = (m_ground.position(downstreamOf(site, 6, water)) - dam.foot).getNormalized();
    dam.level = std::round(m_ground[site] + damHeight);
    const V2D across(-dam.downstream.y, dam.downstream.x);
    for (const double side : {-1.0, 1.0}) {
        double end = 0; // the last place that the water could pass
        for (double reach = 0; reach < 700; reach += 16) {
            // Goes on past a first high spot, since water could pass behind it. If the last low
            // place is at 320, the crest ends at 328.
            if (m_ground.at(dam.foot + side * reach * across) < dam.level + 2)
                end = reach + 8;
        }
        dam.crest.push_back(dam.foot + side * end * across);
    }
    return dam;
}

/// Square kilometres that drain through the site and lie lower than the dam.
double Relief::floodedArea(int site, const Drainage &water) const
{
    // Works in one pass only if the order has each receiver before the nodes that drain into it.
    // The site itself isn't counted.
    const auto begin = std::find(water.order.begin(), water.order.end(), site);
    std::vector<char> isFlooded(water.order.size(), false);
    isFlooded[std::size_t(site)] = true;
    int count = 0;
    for (auto node = begin; node != water.order.end(); ++node) {
        if (isFlooded[std::size_t(water.receiver[std::size_t(*node)])]
            && m_ground[*node] < m_ground[site] + damHeight) {
            isFlooded[std::size_t(*node)] = true;
            ++count;
        }
    }
    return count * m_ground.spacing() * m_ground.spacing() / squareKilometre;
}

/// Dams the side valley where a short dam makes a lake of the wanted size.
void Relief::buildDam(const Drainage &water)
{
    constexpr double wanted = 1.2; // square kilometres
    Dam best;
    double bestWorth = -1e9;
    for (std::size_t i = 0; i < water.order.size(); i += 5) {
        const int site = water.order[i];
        const P2D p = m_ground.position(site);
        // Sixty nodes downstream the catchment must still be at most 60 square kilometres, which
        // keeps the dam out of the main valley.
        if (distanceToBorder(p) < 2000 || m_catchment[site] < 6
            || m_catchment[downstreamOf(site, 60, water)] > 60)
            continue;
        const Dam dam = planDam(site, water);
        const double length = distance(dam.crest[0], dam.crest[1]) / 1000;
        // A lake of 1.0 with a dam of 400 metres scores -0.2 - 0.6 = -0.8 and beats one of exactly
        // 1.2 with 600 metres, at -0.9.
        const double worth = -std::abs(floodedArea(site, water) - wanted) - 1.5 * length;
        if (worth > bestWorth) {
            bestWorth = worth;
            best = dam;
        }
    }
    // fillLake() reads the level and the crest, and the courses can be cut only once the depths
    // are known.
    lake.level = best.level;
    lake.dam = best.crest;
    fillLake(best);
    endWatercoursesInLake();
}

/// A watercourse ends at the lake; what leaves it is another one of that name.
void Relief::endWatercoursesInLake()
{
    std::vector<Watercourse> parts;
    for (const Watercourse &whole : watercourses) {
        Watercourse part;
        for (std::size_t i = 0; i < whole.line.size(); ++i) {
            const bool isLake = m_lakeDepth.at(whole.line[i]) > 1;
            // Of the points land, land, lake, lake, land, land the first three make one course and
            // the last two another: the inflow keeps one point in the lake, the outflow starts on
            // land.
            if (!isLake || !part.line.empty()) {
                part.line.push_back(whole.line[i]);
                part.width.push_back(whole.width[i]);
            }
            const bool isEnd = isLake || i + 1 == whole.line.size();
            if (isEnd && part.line.size() > 1)
                parts.push_back(part);
            if (isEnd)
                part = {};
        }
    }
    watercourses = std::move(parts);
}

void Relief::fillLake(const Dam &dam)
{
    // From the dam on the water spreads over all that lies lower.
    const auto beyondDam = [&](int node) {
        return dot(m_ground.position(node) - dam.foot, dam.downstream);
    };
    std::vector<bool> isWater(std::size_t(m_ground.count()), false);
    std::vector<int> shore{m_ground.nearestNode(dam.foot - 40 * dam.downstream)};
    P2D sum;
    int count = 0;
    m_lakeDepth = Field(m_ground.size(), m_ground.spacing(), m_ground.position(0), -30);
    while (!shore.empty()) {
        const int node = shore.back();
        shore.pop_back();
        // Water stops at known nodes, at land as high as the lake and at the dam, without which it
        // would run on down the valley.
        if (isWater[std::size_t(node)] || m_ground[node] >= lake.level || beyondDam(node) > 0)
            continue;
        isWater[std::size_t(node)] = true;
        sum = sum + V2D(m_ground.position(node));
        ++count;
        for (const int step : {1, -1, m_ground.size(), -m_ground.size()})
            shore.push_back(node + step);
        // The shore runs between the nodes: those around tell how high the land is there.
        for (const int row : {-2, -1, 0, 1, 2}) {
            for (const int column : {-2, -1, 0, 1, 2}) {
                const int near = node + row * m_ground.size() + column;
                // Land 3 metres above the lake gets -3.5. Water nodes written here too get their
                // true depth in the loop below, which therefore has to wait until the filling is
                // done.
                m_lakeDepth[near] = float(-std::abs(lake.level - m_ground[near]) - 0.5);
            }
        }
    }
    lake.centre = {sum.x / count, sum.y / count};

    for (int node = 0; node < m_ground.count(); ++node) {
        if (isWater[std::size_t(node)]) {
            // Close to the dam the water gets shallower: 20 metres behind it at most 6 deep, from
            // about 33 metres on as deep as the ground allows. This has to come before the
            // embankment raises the same node.
            const double depth = lake.level - m_ground[node], behindDam = -0.3 * beyondDam(node);
            m_lakeDepth[node] = float(behindDam < 10 ? std::min(depth, behindDam) : depth);
        }
        const P2D p = m_ground.position(node);
        const double away = distance(p, nearestOnSegment(p, lake.dam[0], lake.dam[1]));
        // Two metres above the lake up to 8 metres from the crest line, then falling by 0.4 per
        // metre; higher ground stays as it is.
        const double embankment = lake.level + 2 - 0.4 * std::max(away - 8, 0.0);
        m_ground[node] = std::max(m_ground[node], float(embankment));
    }
}
