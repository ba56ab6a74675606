#pragma once

#include "base/shapes/BBox2D.h"

class Path;

/// Adds 1,000 signs of all kinds, 100 lines of 1,000 points and a recorded track of 100,000 points
/// to the registry, spread over \a area; \a density multiplies the points. Gives the track.
Path *addBigProject(const BBox2D &area, int density = 1);
