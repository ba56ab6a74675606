/*
 * Converts between tile names, keys and boxes, two bits a level: a name is read from the left into
 * the key, and taking off the lowest bits yields level 1 first.
 */
#include "mapdata/features/FeatureTileKey.h"

std::uint32_t keyFromName(const std::string &tileName)
{
    const int depth = int(tileName.size()) - 1;
    if (depth < 0 || depth > maxFeatureTileDepth || tileName.back() != '3')
        return 0;
    // "023" goes from 1 to 4 to 18. Without the leading 1, "3" and "03" would both be 0.
    std::uint32_t key = 1;
    for (int i = 0; i < depth; ++i) {
        const char digit = tileName[i];
        if (digit < '0' || digit > '3')
            return 0;
        key = key << 2 | std::uint32_t(digit - '0');
    }
    return key;
}

bool isValidTileKey(std::uint32_t key)
{
    // If 0, 2 or 3 is left at the end, the leading 1 was missing or at an odd bit.
    while (key > 3)
        key >>= 2;
    return key == 1;
}

int getTileDepth(std::uint32_t key)
{
    return int(getTileName(key).size()) - 1;
}

std::string getTileName(std::uint32_t key)
{
    std::string name = "3";
    for (; key > 3; key >>= 2)
        name.insert(name.begin(), char('0' + (key & 3)));
    return name;
}

BBox2D getTileBox(std::uint32_t key, const BBox2D &root)
{
    BBox2D box = root;
    // The box shrinks from the root inwards: 18 takes the south-west quarter, then the north-west
    // one of that.
    for (; key > 3; key >>= 2) {
        const P2D middle((box.min.x + box.max.x) / 2, (box.min.y + box.max.y) / 2);
        const bool isEast = key & 1, isSouth = key & 2;
        box = {middle, P2D(isEast ? box.max.x : box.min.x, isSouth ? box.min.y : box.max.y)};
    }
    return box;
}
