/*
 * Checks that a quarter cut out of a height grid describes the same surface as the whole, and that
 * a missing sample spoils only the triangles that touch it.
 */
#include "engine/HeightGrid.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(HeightGridTest, aQuarterShowsTheSameSurface)
{
    struct Case
    {
        const char *name;
        int columns, rows;
        int quarterColumns;
    };
    // 5 columns are 4 cells, and half of them need 3 columns. 3 cells cannot be halved, so the
    // quarter has samples at half the distance and 4 columns again.
    const Case cases[] = {
        {"even number of cells", 5, 3, 3},
        {"odd number of cells", 4, 4, 4},
        {"a single cell", 2, 2, 2},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        std::vector<float> heights;
        for (int i = 0; i < c.columns * c.rows; ++i)
            heights.push_back(float(i * i % 17));
        const HeightGrid grid(c.columns, c.rows, heights);
        for (int index = 0; index < 4; ++index) {
            const HeightGrid quarter = grid.quarter(index);
            EXPECT_EQ(quarter.columns(), c.quarterColumns);
            for (int i = 0; i <= 100; ++i) {
                const double u = i % 10 / 10., v = i / 10 / 10.;
                // Different start values, so that two calls that set nothing do not look equal.
                double whole = -1, part = -2;
                // Bit 0 of the index chooses the half in u and bit 1 that in v: index 3 maps (0.5,
                // 0.5) to (0.75, 0.75).
                grid.interpolate((u + (index & 1)) / 2, (v + (index >> 1)) / 2, whole);
                quarter.interpolate(u, v, part);
                ASSERT_NEAR(whole, part, 1e-4) << index << ' ' << u << ' ' << v;
            }
        }
    }
}

TEST(HeightGridTest, aHoleReachesToTheNextSamples)
{
    const HeightGrid grid(3, 3, {1, 1, 1, 1, NAN, 1, 1, 1, 1});
    double height = 0;
    EXPECT_FALSE(grid.interpolate(0.5, 0.5, height));
    EXPECT_FALSE(grid.interpolate(0.4, 0.4, height));
    EXPECT_TRUE(grid.interpolate(0.5, 0, height));
    EXPECT_TRUE(grid.interpolate(0.9, 0.05, height)); // its triangle touches only good samples
    EXPECT_EQ(grid.minimum(), 1);
}
