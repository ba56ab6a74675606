/*
 * Finds ways over a grid of nodes 64 metres apart with an A* search: a step costs more on slopes,
 * on hindered ground and at obstacles, and less along lines that are there. connect goes from
 * place to place, connectToNetwork to the line that is cheapest to reach; both give their nodes to
 * build, which draws what is new. The finder remembers its lines, so the order of calls shapes the
 * result.
 */
#include "sample/landscape/WayFinder.h"

#include "sample/landscape/Noise.h"
#include "sample/landscape/SegmentGrid.h"

#include <algorithm>
#include <queue>

namespace {

// The margin has to exceed the 900 metres that roads go on over the border in Settling.cpp.
constexpr double spacing = 64, margin = 1024;
constexpr int nodes = int((Landscape::size + 2 * margin) / spacing) + 1;

constexpr float unreached = 1e30f;

// Lengths are in units of the spacing. The moves of a chess knight, 2.236 (the root of 5) long,
// make sixteen directions out of eight, so ways need fewer zigzags.
constexpr struct
{
    int x, y;
    float length;
} moves[] = {{1, 0, 1},        {0, 1, 1},        {-1, 0, 1},       {0, -1, 1},
             {1, 1, 1.414f},   {-1, 1, 1.414f},  {-1, -1, 1.414f}, {1, -1, 1.414f},
             {2, 1, 2.236f},   {1, 2, 2.236f},   {-1, 2, 2.236f},  {-2, 1, 2.236f},
             {-2, -1, 2.236f}, {-1, -2, 2.236f}, {1, -2, 2.236f},  {2, -1, 2.236f}};

/// Twice as many points, the new ones on a smooth curve through the old ones.
Polyline rounded(const Polyline &line)
{
    Polyline result;
    for (std::size_t i = 0; i + 1 < line.size(); ++i) {
        const P2D &before = line[i > 0 ? i - 1 : 0];
        const P2D &after = line[std::min(i + 2, line.size() - 1)];
        result.push_back(line[i]);
        // The weights add up to 1. Values of 0, 1, 1, 0 give 2 * 0.5625 = 1.125, a little outside
        // the straight piece, as a curve runs. At the ends of the line the end point itself serves
        // as the missing neighbour.
        const V2D middle =
            (V2D(line[i]) + V2D(line[i + 1])) * 0.5625 - (V2D(before) + V2D(after)) * 0.0625;
        result.push_back(P2D(middle));
    }
    result.push_back(line.back());
    return result;
}

} // namespace

WayFinder::WayFinder(const Landscape &landscape)
    : m_ground(nodes, spacing, {-margin, -margin}), m_hindrance(m_ground),
      m_isClosed(std::size_t(m_ground.count())), m_isObstacle(m_isClosed), m_lines(m_ground),
      m_costs(m_isClosed.size(), unreached), m_previous(m_isClosed.size(), -1)
{
    const Relief &relief = landscape.relief();
    for (int node = 0; node < m_ground.count(); ++node) {
        const P2D p = m_ground.position(node);
        m_ground[node] = float(relief.ground().at(p));
        // Many small reasons to make a bend.
        const double chance = std::max(layeredNoise(p, 330, 2, 61), -0.3);
        // The noise is cut off at -0.3 and raised by as much, so its share does not fall below 0.
        m_hindrance[node] = float(relief.valleyFloor().at(p) + 2.5 * (chance + 0.3));
        m_isClosed[std::size_t(node)] = relief.lakeDepth().at(p) > -3;
    }
    addObstacle(landscape.watercourses.front().line);
    for (const Polyline &railway : landscape.railways)
        addObstacle(railway);
}

void WayFinder::addObstacle(const Polyline &line)
{
    SegmentGrid obstacle;
    obstacle.add(line, 0);
    for (int node = 0; node < m_ground.count(); ++node) {
        // A point in a square of the grid is at most 45.3 metres from the nearest corner, so with
        // 46 a line marks nodes all along its course.
        if (obstacle.nearest(m_ground.position(node), 46).owner == 0)
            m_isObstacle[std::size_t(node)] = true;
    }
}

void WayFinder::close(const P2D &centre, double radius)
{
    for (int node = 0; node < m_ground.count(); ++node) {
        if (distance(m_ground.position(node), centre) < radius)
            m_isClosed[std::size_t(node)] = true;
    }
}

float WayFinder::costs(int from, int to, float length, const Style &style) const
{
    // Along existing lines neither slope nor obstacles count.
    if (m_lines.isTaken(from) && m_lines.isTaken(to))
        return length * style.known;
    // Squared below, so up and down cost the same. With a style.slope of 0.08 a rise of 5.12
    // metres over 64 gives 1, which doubles the cost; an obstacle adds 15 * 64 = 960.
    const float slope = (m_ground[to] - m_ground[from]) / (length * style.slope);
    const float obstacle = m_isObstacle[std::size_t(to)] ? 15 : 0;
    return length * ((1 + slope * slope) * (1 + style.hindrance * m_hindrance[to]) + obstacle);
}

/// The cheapest way to a node that is a goal. \a remaining never tells more than it costs from a
/// node to the next goal.
template <class IsGoal, class Remaining>
std::vector<int> WayFinder::search(int from, IsGoal isGoal, Remaining remaining, const Style &style)
{
    struct Open
    {
        float expected, costs;
        int node;
        // Turned round, because priority_queue puts the greatest on top and the cheapest is
        // wanted.
        bool operator<(const Open &other) const { return expected > other.expected; }
    };
    std::priority_queue<Open> open;
    // Clears just the nodes of the previous search instead of the whole grid.
    for (const int node : m_touched)
        m_costs[std::size_t(node)] = unreached;
    m_touched.clear();
    const auto reach = [&](int node, int previous, float costs) {
        m_touched.push_back(node);
        m_costs[std::size_t(node)] = costs;
        m_previous[std::size_t(node)] = previous;
        open.push({costs + remaining(node), costs, node});
    };

    reach(from, -1, 0);
    while (!open.empty()) {
        const Open here = open.top();
        open.pop();
        // A node reached again at less cost still has its old entry in the queue, which is skipped
        // here.
        if (here.costs > m_costs[std::size_t(here.node)])
            continue;
        if (isGoal(here.node)) {
            std::vector<int> way;
            for (int node = here.node; node >= 0; node = m_previous[std::size_t(node)])
                way.push_back(node);
            std::reverse(way.begin(), way.end());
            return way;
        }
        const int column = here.node % nodes, row = here.node / nodes;
        for (const auto &move : moves) {
            const int x = column + move.x, y = row + move.y;
            if (x < 0 || y < 0 || x >= nodes || y >= nodes)
                continue;
            const int next = y * nodes + x;
            // Closed nodes stay passable on existing lines, so roads into a closed settlement can
            // still be used.
            if (m_isClosed[std::size_t(next)] && !m_lines.isTaken(next))
                continue;
            const float length = move.length * float(spacing);
            const float sum = here.costs + costs(here.node, next, length, style);
            if (sum < m_costs[std::size_t(next)])
                reach(next, here.node, sum);
        }
    }
    return {};
}

std::vector<Polyline> WayFinder::connect(const std::vector<P2D> &places, const Style &style)
{
    const auto isOpen = [&](const P2D &place) {
        const int node = m_ground.nearestNode(place);
        return m_lines.isTaken(node) || !m_isClosed[std::size_t(node)];
    };
    // One closed place gives up the whole connection, as does a part without a way below; nothing
    // is drawn then.
    if (!std::all_of(places.begin(), places.end(), isOpen))
        return {};

    std::vector<int> way{m_ground.nearestNode(places.front())};
    for (std::size_t i = 1; i < places.size(); ++i) {
        const int goal = m_ground.nearestNode(places[i]);
        const P2D there = m_ground.position(goal);
        const auto remaining = [&](int node) {
            return style.known * float(distance(m_ground.position(node), there));
        };
        const auto part = search(
            way.back(), [&](int node) { return node == goal; }, remaining, style);
        if (part.empty())
            return {};
        // Leaves out the first node, which ended the part before.
        way.insert(way.end(), part.begin() + 1, part.end());
    }
    return build(way, style);
}

std::vector<Polyline> WayFinder::connectToNetwork(const P2D &from, const Style &style)
{
    const auto isGoal = [&](int node) { return m_lines.isTaken(node); };
    const auto remaining = [](int) { return 0.0f; };
    return build(search(m_ground.nearestNode(from), isGoal, remaining, style), style);
}

/// Leaves out what runs along a way that is there.
std::vector<Polyline> WayFinder::build(const std::vector<int> &way, const Style &style)
{
    std::vector<Polyline> lines;
    std::vector<int> part;
    const auto finish = [&] {
        if (part.size() > 1)
            lines.push_back(rounded(m_lines.draw(part, style.smoothing)));
        part.clear();
    };
    // Noted before drawing, so that parts drawn here do not count as lines that were there.
    std::vector<bool> wasTaken;
    for (const int node : way)
        wasTaken.push_back(m_lines.isTaken(node));
    for (std::size_t i = 0; i < way.size(); ++i) {
        // A step between two taken nodes is left out. If of five nodes 2 and 3 are taken, the
        // lines are 0-1-2 and 3-4, both ending on the existing line; the lone node 2 left in
        // between is dropped by finish.
        if (i > 0 && wasTaken[i - 1] && wasTaken[i])
            finish();
        part.push_back(way[i]);
        if (wasTaken[i] && part.size() > 1) {
            finish();
            part.push_back(way[i]);
        }
    }
    finish();
    return lines;
}
