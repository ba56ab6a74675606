#pragma once

#include "base/algebra/Vector.h"

#include <vector>

/// The ends of the line, the points at the ascending indices \a kept, and as few others as it takes
/// to keep every point nearer than \a tolerance to the result.
std::vector<P2D> simplifyLine(const std::vector<P2D> &line, double tolerance,
                              const std::vector<size_t> &kept = {});

/// To the nearest point of the straight piece from \a a to \a b.
double squaredDistanceToChord(const P2D &point, const P2D &a, const P2D &b);
