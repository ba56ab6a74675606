#pragma once

#include "base/algebra/Vector.h"

/// From measures to counts and indices. Whatever the measure is (infinite, not a number, beyond the
/// range of int), the result is one that can be used.

/// No grid of cells or samples grows beyond this.
constexpr int maxGridCells = 2'000'000;

/// \a value without its fraction, kept within \a low and \a high; \a low for what is not a number.
inline int truncateWithin(double value, int low, int high)
{
    return value >= high ? high : value > low ? int(value) : low;
}

/// Which of \a count equal cells along \a extent holds \a offset; 0 when there is no extent.
inline int cellIndex(double offset, double extent, int count)
{
    return extent > baseEpsilon ? truncateWithin(offset / extent * count, 0, count - 1) : 0;
}

inline bool isFinitePoint(const P2D &p)
{
    return std::isfinite(p.x) && std::isfinite(p.y);
}
