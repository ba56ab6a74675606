/*
 * Checks the record that pairs the pointer's position with a looked-up height: a request is taken,
 * answered, and counts only if the pointer has not moved meanwhile.
 */
#include "HalcyonGui/map/CursorHeight.h"

#include <gtest/gtest.h>

TEST(CursorHeightTest, aHeightIsShownOnlyWhereItWasLookedUp)
{
    CursorHeight record;
    EXPECT_FALSE(record.takeRequest()) << "the pointer has not been on the map yet";

    record.setPosition({100, 200});
    EXPECT_EQ(record.takeRequest(), QPoint(100, 200));
    record.setPosition({101, 200});
    EXPECT_FALSE(record.takeRequest()) << "one look-up at a time";
    record.answer(512);
    EXPECT_FALSE(record.getHeight()) << "the pointer has moved on";

    EXPECT_EQ(record.takeRequest(), QPoint(101, 200));
    record.answer(513);
    EXPECT_EQ(record.getHeight(), 513);
    EXPECT_FALSE(record.takeRequest()) << "it is known";

    record.setPosition({102, 200});
    // An empty answer leaves the height unknown, so the same position is asked for again; 514 then
    // settles it.
    for (const std::optional<int> answer : {std::optional<int>(), {514}}) {
        EXPECT_TRUE(record.takeRequest()) << "until the map can tell";
        record.answer(answer);
        EXPECT_EQ(record.getHeight(), answer);
    }
}
