#pragma once

#include "sample/landscape/Landscape.h"

/// The way of a walker through some places, along the landscape's roads; he likes tracks and paths
/// best. It begins and ends where a road passes nearest to the first and the last place.
Polyline findWalk(const Landscape &landscape, const std::vector<P2D> &places);
