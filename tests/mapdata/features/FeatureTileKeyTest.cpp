/*
 * Checks how tile names turn into numeric keys and back, and which square of the map a name stands
 * for.
 */
#include "mapdata/features/FeatureTileKey.h"

#include <gtest/gtest.h>

TEST(FeatureTileKeyTest, namesAndKeysBelongTogether)
{
    // A key is a 1 followed by two bits for each digit but the last 3: "023" gives 1 00 10, which
    // is 18. Sixteen digits fill 31 bits.
    const std::pair<const char *, std::uint32_t> cases[] = {
        {"3", 1}, {"23", 6}, {"023", 18}, {"3333333333333333", 0x7FFFFFFF}};
    for (const auto &[name, key] : cases) {
        EXPECT_EQ(keyFromName(name), key) << name;
        EXPECT_EQ(getTileName(key), name);
        EXPECT_TRUE(isValidTileKey(key)) << key;
    }
    // A name must end in 3, use digits up to 3 and have at most sixteen.
    for (const char *name : {"", "02", "024", "43", "33333333333333333"})
        EXPECT_EQ(keyFromName(name), 0u) << name;
    // The leading 1 has to stand on an even bit below bit 31.
    for (const std::uint32_t key : {0u, 2u, 8u, 0x80000000u, 0xFFFFFFFFu})
        EXPECT_FALSE(isValidTileKey(key)) << key;
}

TEST(FeatureTileKeyTest, digitsHalveTheSquareFromTheCoarsestLevelOn)
{
    // Read from the right: 3 is the whole square, 2 its lower left quarter up to (2, 2), and 0 the
    // upper left quarter of that.
    const BBox2D box = getTileBox(keyFromName("023"), {P2D(0, 0), P2D(4, 4)});
    EXPECT_EQ(box.min, P2D(0, 1));
    EXPECT_EQ(box.max, P2D(1, 2));
}
