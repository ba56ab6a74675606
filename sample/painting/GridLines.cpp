/*
 * Draws node ways as smoothed lines and remembers where each node ended up, so later ways through
 * a taken node start from that place.
 */
#include "sample/painting/GridLines.h"

#include "sample/landscape/Noise.h"

GridLines::GridLines(const Field &grid)
    : m_grid(grid), m_places(std::size_t(grid.count())), m_isTaken(m_places.size())
{
}

/// On the line that has taken the node, else a little beside it: straight lines of nodes are not to
/// be seen as such.
P2D GridLines::place(int node) const
{
    if (isTaken(node))
        return m_places[std::size_t(node)];
    const P2D p = m_grid.position(node);
    const double size = 5 * m_grid.spacing(), reach = 0.6 * m_grid.spacing();
    return p + reach * V2D(layeredNoise(p, size, 2, 81), layeredNoise(p, size, 2, 91));
}

Polyline GridLines::draw(const std::vector<int> &way, int smoothing,
                         const std::function<void(Polyline &)> &bend)
{
    Polyline line;
    for (const int node : way)
        line.push_back(place(node));

    for (int pass = 0; pass < smoothing; ++pass) {
        // The old place of the previous point, as line[i - 1] has already moved. The ends stay
        // fixed.
        P2D before = line.front();
        for (std::size_t i = 1; i + 1 < line.size(); ++i) {
            const P2D here = line[i];
            line[i] = weightedSum(0.25, before, 0.5, here, 0.25, line[i + 1]);
            before = here;
        }
    }
    if (bend)
        bend(line);
    // The first line through a node settles its place; later ones leave it, or they would part
    // from lines already returned.
    for (std::size_t i = 0; i < way.size(); ++i) {
        const auto node = std::size_t(way[i]);
        if (!m_isTaken[node])
            m_places[node] = line[i];
        m_isTaken[node] = true;
    }
    return line;
}
