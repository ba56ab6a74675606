/*
 * Checks how a tile's key gives its name, level and box. A child's key is four times its parent's
 * plus a digit from 0 to 3, and the name puts that digit in front.
 */
#include "engine/TileKey.h"

#include <gtest/gtest.h>

TEST(TileKeyTest, namesAndPlacesFollowTheKey)
{
    struct Case
    {
        unsigned key;
        const char *name;
        int level;
        BBox2D box;
    };
    // 56 = 4 * 14 + 0 is child 0, the north-west one, of tile 14: "0" before "23", and the upper
    // left quarter of that tile's box.
    const Case cases[] = {
        {3, "3", 0, {{0, 0}, {8, 8}}},    {12, "03", 1, {{0, 4}, {4, 8}}}, // north-west
        {13, "13", 1, {{4, 4}, {8, 8}}},                                   // north-east
        {14, "23", 1, {{0, 0}, {4, 4}}},                                   // south-west
        {56, "023", 2, {{0, 2}, {2, 4}}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.key);
        EXPECT_EQ(TileKey::name(c.key), c.name);
        EXPECT_EQ(TileKey::level(c.key), c.level);
        const BBox2D box = TileKey::box(c.key, {{0, 0}, {8, 8}});
        EXPECT_EQ(box.min, c.box.min);
        EXPECT_EQ(box.max, c.box.max);
    }
}
