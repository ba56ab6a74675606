/*
 * Finds a walk along the roads that passes near the given places in their order. The roads are cut
 * into short steps and joined into a network wherever they share a cell. For each leg a search
 * from the current node gives the cheapest ways, and the reachable node nearest to the next place
 * becomes the goal and the start of the leg after it.
 */
#include "sample/landscape/RoadRoute.h"

#include <algorithm>
#include <map>
#include <queue>

namespace {

constexpr double cellSize = 25; ///< metres; roads that pass the same cell meet there

struct Node
{
    // That of the first point that fell into the cell.
    P2D position;
    std::vector<std::pair<int, double>> edges; ///< to which node, at which costs
};

std::vector<Node> makeNetwork(const Landscape &landscape)
{
    std::vector<Node> nodes;
    std::map<std::pair<long, long>, int> cells;
    const auto nodeAt = [&](const P2D &p) {
        const auto [cell, isNew] = cells.try_emplace(
            {std::lround(p.x / cellSize), std::lround(p.y / cellSize)}, int(nodes.size()));
        if (isNew)
            nodes.push_back({p, {}});
        return cell->second;
    };
    for (const Road &road : landscape.roads) {
        // Costs per metre: 100 metres of street count as 150, of a larger road as 300, so a walk
        // accepts detours over tracks.
        const double dislike = road.kind >= Road::Track ? 1 : road.kind == Road::Street ? 1.5 : 3;
        int from = nodeAt(road.line.front());
        for (size_t i = 1; i < road.line.size(); ++i) {
            const V2D way = road.line[i] - road.line[i - 1];
            // Steps are shorter than half a cell, so crossing roads are likely to share one: 100
            // metres make 9 steps.
            const int steps = int(way.length() / (cellSize / 2)) + 1;
            for (int step = 1; step <= steps; ++step) {
                const int to = nodeAt(road.line[i - 1] + way * (double(step) / steps));
                const double costs = dislike * distance(nodes[from].position, nodes[to].position);
                nodes[from].edges.emplace_back(to, costs);
                // Adds the way back and moves on to the next node in one go.
                nodes[to].edges.emplace_back(std::exchange(from, to), costs);
            }
        }
    }
    return nodes;
}

/// For each node the next one on the cheapest way to \a start; -1 when there is none.
std::vector<int> findWaysTo(const std::vector<Node> &nodes, int start)
{
    std::vector<int> next(nodes.size(), -1);
    using Step = std::tuple<double, int, int>; // costs, to, from
    std::priority_queue<Step, std::vector<Step>, std::greater<>> open;
    for (open.emplace(0, start, start); !open.empty();) {
        const auto [costs, node, from] = open.top();
        open.pop();
        // The cheapest entry comes out first, so a node met again already has its best way.
        if (next[node] >= 0)
            continue;
        next[node] = from;
        for (const auto &[neighbour, more] : nodes[node].edges)
            open.emplace(costs + more, neighbour, node);
    }
    return next;
}

/// Among those that \a ways reach.
int findNearest(const std::vector<Node> &nodes, const std::vector<int> &ways, const P2D &place)
{
    int nearest = -1;
    for (int i = 0; i < int(nodes.size()); ++i) {
        if (ways[i] >= 0
            && (nearest < 0
                || distance(nodes[i].position, place) < distance(nodes[nearest].position, place)))
            nearest = i;
    }
    return nearest;
}

} // namespace

Polyline findWalk(const Landscape &landscape, const std::vector<P2D> &places)
{
    const std::vector<Node> nodes = makeNetwork(landscape);
    // A list of zeros counts each node as reachable, as no search has been made yet.
    int here = findNearest(nodes, std::vector<int>(nodes.size()), places.front());
    Polyline walk = {nodes[here].position};
    for (size_t i = 1; i < places.size(); ++i) {
        const std::vector<int> ways = findWaysTo(nodes, here);
        const int goal = findNearest(nodes, ways, places[i]);
        const size_t legStart = walk.size();
        // The ways lead back to the start, so the leg is gathered from its goal and then turned
        // round, without touching earlier legs.
        for (int node = goal; node != here; node = ways[node])
            walk.push_back(nodes[node].position);
        std::reverse(walk.begin() + legStart, walk.end());
        here = goal;
    }
    return walk;
}
