/*
 * Builds the shared shuffle table from a seed and reads it back through lookup. For a given count
 * the rows must be a permutation of 0 to count - 1 that depends on the seed alone. Each build
 * replaces the table for later lookups.
 */
#include "resources/pictures/ShuffleTable.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {

std::vector<int> rowsOf(int count)
{
    std::vector<int> rows;
    for (int i = 0; i < count; ++i)
        rows.push_back(ShuffleTable::lookup(count, i));
    return rows;
}

TEST(ShuffleTableTest, mixesEveryRowOnceAndAlwaysAlike)
{
    for (const int count : {255, 256, 700, 3000}) {
        SCOPED_TRACE(count);
        std::vector<int> sorted(size_t(count), 0);
        std::iota(sorted.begin(), sorted.end(), 0);

        ShuffleTable::build(4711);
        const std::vector<int> rows = rowsOf(count);
        EXPECT_TRUE(std::is_permutation(rows.begin(), rows.end(), sorted.begin()));
        EXPECT_NE(rows, sorted);

        ShuffleTable::build(4712);
        EXPECT_NE(rowsOf(count), rows);
        ShuffleTable::build(4711);
        EXPECT_EQ(rowsOf(count), rows);
    }
    // With these arguments the table stays in order, so row 17 maps to itself.
    ShuffleTable::build(0, 0);
    EXPECT_EQ(ShuffleTable::lookup(256, 17), 17);
}

} // namespace
