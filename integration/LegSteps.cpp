/*
 * Measures the legs of a line and turns each length into a number of equal steps, at least one.
 */
#include "integration/LegSteps.h"

#include "geoobjects/model/Path.h"

std::vector<int> stepsOfLegs(const Path &line)
{
    constexpr double strayLeg = 1e6, mostSteps = 1e5;
    std::vector<double> lengths;
    double wholeLength = 0;
    for (int i = 1; i < line.getNumPoints(); ++i) {
        const double length =
            distance(line.getPoint(i - 1)->getPosition(), line.getPoint(i)->getPosition());
        lengths.push_back(length < strayLeg ? length : 0); // also when it is no number
        wholeLength += lengths.back();
    }
    const double step = std::max(longestStep, wholeLength / mostSteps);
    std::vector<int> steps;
    // A leg of 100 m at a step of 40 gives int(2.5 + 1) = 3 steps of 33.3 m; a length of 0, as
    // stray legs have here, gives 1.
    for (const double length : lengths)
        steps.push_back(int(length / step + 1));
    return steps;
}
