/*
 * Takes created ids apart to pin where the time, its salted upper bits and the random number sit.
 */
#include "core/GvGUID.h"

#include <gtest/gtest.h>

#include <ctime>

TEST(GvGUIDTest, holdsTheTimeAndTheSalt)
{
    const GvGUID before = std::time(nullptr);
    const GvGUID plain = GvGUIDGenerator::instance().create(0);
    const GvGUID salted = GvGUIDGenerator::instance().create(1);
    const GvGUID after = std::time(nullptr);

    for (GvGUID id : {plain, salted}) {
        const GvGUID seconds = (id >> 10) & 0x3FFFFF;
        // The clock may tick between the calls, so either reading is accepted.
        EXPECT_TRUE(seconds == (before & 0x3FFFFF) || seconds == (after & 0x3FFFFF));
        EXPECT_LT(id & 0x3FF, 1000u);
        EXPECT_EQ(id >> 59, 0u); // the random number ends at bit 58
    }
    EXPECT_EQ((plain >> 32) & 0x1FF, before >> 22);
    // Salt 1 flips just the lowest of these bits.
    EXPECT_EQ((salted >> 32) & 0x1FF, (before >> 22) ^ 1);
}
