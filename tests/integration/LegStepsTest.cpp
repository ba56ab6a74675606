/*
 * Checks into how many steps each leg of a line is divided: about one per 40 m, and fewer when the
 * whole line would need too many.
 */
#include "integration/LegSteps.h"

#include "geoobjects/model/Path.h"

#include <gtest/gtest.h>

TEST(LegStepsTest, growOnlyOnLinesThatWouldNeedTooMany)
{
    const struct
    {
        const char *name;
        int legs;
        double length; ///< of each, in metres
        int steps;     ///< of each
    } cases[] = {
        {"a day's ride", 100, 2000, 51},
        {"4,000 km", 8, 500'000, 12'501},
        {"5,000 km", 10, 500'000, 10'001},
        {"around the world, point by point", 120'000, 333, 1},
        {"stray points, 999 km away", 1000, 999'000, 101},
        {"stray points, 1,000 km away", 1000, 1'000'000, 1},
        {"a point that is nowhere", 1, NAN, 1},
    };
    for (const auto &c : cases) {
        Path line;
        for (int i = 0; i <= c.legs; ++i) {
            PathPoint point;
            // Going back and forth between two places gives each leg the same length.
            point.setPositions({}, {i % 2 * c.length, 0});
            line.appendPoint(point, true);
        }
        EXPECT_EQ(stepsOfLegs(line), std::vector<int>(c.legs, c.steps)) << c.name;
    }
}
