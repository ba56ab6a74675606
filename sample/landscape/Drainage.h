#pragma once

#include "sample/landscape/Field.h"

/// Where the rain of a relief runs off: every node hands its water to a lower neighbour, out of a
/// hollow over its lowest rim.
struct Drainage
{
    struct Outlet
    {
        int node;
        float height; ///< stays as it is
    };
    struct Inflow
    {
        int node;
        double area; ///< of the land beyond the grid, square metres
    };

    Drainage(const Field &heights, const std::vector<Outlet> &outlets, const Inflow &inflow);

    std::vector<int> order;    ///< outlets first, every node behind its receiver
    std::vector<int> receiver; ///< an outlet is its own
    std::vector<double> area;  ///< that drains through a node, square metres
};

/// Lets a land rise and its rivers cut into it, until valleys and ridges have found their places.
/// \a uplift has the nodes of \a heights; 1 makes hills of some hundred metres.
void erode(Field &heights, const Field &uplift, const std::vector<Drainage::Outlet> &outlets,
           const Drainage::Inflow &inflow, int steps);
