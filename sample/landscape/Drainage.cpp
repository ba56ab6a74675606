#include "sample/landscape/Drainage.h"

#include "sample/landscape/Noise.h"

#include <algorithm>
#include <memory>
#include <queue>

namespace {

/// Calls \a use with each neighbour of a node and its distance in nodes.
template <class Use>
void forNeighbours(const Field &field, int node, Use use)
{
    const int size = field.size(), column = node % size, row = node / size;
    for (int j = std::max(row - 1, 0); j <= std::min(row + 1, size - 1); ++j) {
        for (int i = std::max(column - 1, 0); i <= std::min(column + 1, size - 1); ++i) {
            if (i != column || j != row)
                use(j * size + i, i == column || j == row ? 1.0f : 1.41421f);
        }
    }
}

} // namespace

Drainage::Drainage(const Field &heights, const std::vector<Outlet> &outlets, const Inflow &inflow)
{
    const auto count = std::size_t(heights.count());
    receiver.assign(count, -1);
    area.assign(count, heights.spacing() * heights.spacing());
    order.reserve(count);

    // The water rises from the outlets on: "filled" is its level where it first reaches a node.
    std::vector<float> filled(count);
    using Shore = std::pair<float, int>;
    std::priority_queue<Shore, std::vector<Shore>, std::greater<Shore>> shore;
    const auto reach = [&](int node, int from, float level) {
        receiver[std::size_t(node)] = from;
        filled[std::size_t(node)] = level;
        shore.push({level, node});
    };
    for (const Outlet &outlet : outlets)
        reach(outlet.node, outlet.node, outlet.height);
    while (!shore.empty()) {
        const auto [level, node] = shore.top();
        shore.pop();
        order.push_back(node);
        forNeighbours(heights, node, [&, level = level, node = node](int next, float) {
            if (receiver[std::size_t(next)] < 0)
                reach(next, node, std::max(heights[next], level));
        });
    }

    for (const int node : order) {
        const float level = filled[std::size_t(node)];
        if (level > heights[node] || receiver[std::size_t(node)] == node)
            continue; // under water the way to the rim holds
        float steepest = 0;
        forNeighbours(heights, node, [&](int next, float distance) {
            // The eight directions of the grid are not to be seen in the valleys.
            const float chance = 0.6f + 0.8f * float(randomAt(node, next));
            const float slope = chance * (level - filled[std::size_t(next)]) / distance;
            if (slope > steepest) {
                steepest = slope;
                receiver[std::size_t(node)] = next;
            }
        });
    }

    area[std::size_t(inflow.node)] += inflow.area;
    for (auto node = order.rbegin(); node != order.rend(); ++node) {
        const int next = receiver[std::size_t(*node)];
        if (next != *node)
            area[std::size_t(next)] += area[std::size_t(*node)];
    }
}

void erode(Field &heights, const Field &uplift, const std::vector<Drainage::Outlet> &outlets,
           const Drainage::Inflow &inflow, int steps)
{
    // A river that drains A square metres ends up with a slope of hardness / A^0.6; slopes without
    // a river are those of slopeArea.
    constexpr float hardness = 400, power = 0.6f, slopeArea = 2e5f, rise = 15;

    // The rivers move so little in a step that their ways hold for the next one too.
    std::unique_ptr<Drainage> water;
    for (int step = 0; step < steps; ++step) {
        if (step % 2 == 0)
            water = std::make_unique<Drainage>(heights, outlets, inflow);
        for (const int node : water->order) {
            const int next = water->receiver[std::size_t(node)];
            if (next == node)
                continue;
            const int apart = std::abs(next - node);
            const bool isStraight = apart == 1 || apart == heights.size();
            const float length = float(heights.spacing()) * (isStraight ? 1.0f : 1.41421f);
            const float area = float(water->area[std::size_t(node)]) + slopeArea;
            const float cut = rise * std::pow(area, power) / (hardness * length);
            heights[node] = (heights[node] + rise * uplift[node] + cut * heights[next]) / (1 + cut);
        }
    }
}
