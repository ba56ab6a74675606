#pragma once

#include "sample/landscape/Landscape.h"

#include <vector>

/// Finds the line nearest to a place among thousands.
class SegmentGrid
{
public:
    struct Hit
    {
        double distance = 1e9; ///< metres
        P2D point;             ///< on the line
        int owner = -1;        ///< -1: nothing within the limit
    };

    SegmentGrid();

    void add(const Polyline &line, int owner);
    /// The nearest line within \a limit metres that does not belong to \a except.
    Hit nearest(const P2D &p, double limit, int except = -1) const;

private:
    struct Segment
    {
        P2D a, b;
        int owner;
    };
    std::vector<std::vector<Segment>> m_cells;
};

P2D nearestOnSegment(const P2D &p, const P2D &a, const P2D &b);
