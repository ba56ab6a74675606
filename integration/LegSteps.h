#pragma once

#include <vector>

class Path;

/// Metres. Heights, and all that follows from them, are taken along a line in steps of this length.
constexpr double longestStep = 40;

/// Into how many equal steps each leg of \a line is cut. A leg of 1,000 km or more stays whole: it
/// leads to a stray point, as loggers write without a fix. Only when the others would need more
/// than 100,000 steps do these grow.
std::vector<int> stepsOfLegs(const Path &line);
