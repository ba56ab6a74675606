#pragma once

#include "sample/landscape/Relief.h"
#include "sample/painting/GridLines.h"

/// Finds ways through the hills as road builders do: not too steep, around the lake, over the river
/// where it is quickly crossed, and along the ways that are there already.
class WayFinder
{
public:
    struct Style
    {
        float slope;     ///< that doubles the costs
        float hindrance; ///< how much wet meadows and the like count
        float known;     ///< costs of a metre on a way that is there already
        int smoothing;
    };

    explicit WayFinder(const Landscape &landscape);

    /// The new parts of the way through some places.
    std::vector<Polyline> connect(const std::vector<P2D> &places, const Style &style);
    /// The same to the nearest way that is there; nothing when one is near.
    std::vector<Polyline> connectToNetwork(const P2D &from, const Style &style);
    /// No way that is searched from now on passes here, unless there is one already.
    void close(const P2D &centre, double radius);
    /// Ways cross it at a right angle, on a bridge.
    void addObstacle(const Polyline &line);

private:
    template <class IsGoal, class Remaining>
    std::vector<int> search(int from, IsGoal isGoal, Remaining remaining, const Style &style);
    std::vector<Polyline> build(const std::vector<int> &way, const Style &style);
    float costs(int from, int to, float length, const Style &style) const;

    Field m_ground, m_hindrance;
    std::vector<char> m_isClosed, m_isObstacle;
    GridLines m_lines;

    // Of the search that runs
    std::vector<float> m_costs;
    std::vector<int> m_previous, m_touched;
};
