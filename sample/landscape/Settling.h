#pragma once

#include "sample/landscape/Relief.h"

/// The steps in which people have settled the sample landscape, in their order.

/// Towns lie at the river, villages beside brooks, hamlets where there is room between them.
std::vector<Settlement> findSites(const Landscape &landscape);
std::vector<Polyline> buildRailways(const Landscape &landscape);
/// Roads from place to place, then the tracks of the farmers and foresters.
std::vector<Road> buildRoads(const Landscape &landscape);
