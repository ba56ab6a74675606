#pragma once

#include "sample/landscape/Landscape.h"

/// Finds houses for town hall, inns, shops and the like, and places for the stations.
void addPointsOfInterest(Landscape &landscape);
