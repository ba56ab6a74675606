/*
 * Turns tile keys into levels, names, places and boxes, and places back into keys. A key holds its
 * whole path as base-4 digits, so dividing by 4 leads to the parent and in the end to the root.
 */
#include "engine/TileKey.h"

namespace TileKey {

int level(unsigned key)
{
    int level = 0;
    while (key > root) {
        key = parent(key);
        ++level;
    }
    return level;
}

std::string name(unsigned key)
{
    std::string name;
    for (; key > 0; key /= 4)
        name += char('0' + key % 4);
    return name;
}

std::pair<int, int> place(unsigned key)
{
    if (key <= root)
        return {0, 0};
    const auto [column, row] = place(parent(key));
    return {2 * column + int(key & 1), 2 * row + int(key >> 1 & 1)};
}

// at(2, 1, 2) takes child 2 of the root, which is 14, and then child 1 of that: 57. place(57)
// gives {1, 2} back.
unsigned at(int level, int column, int row)
{
    return level == 0 ? root
                      : child(at(level - 1, column / 2, row / 2), column % 2 + 2 * (row % 2));
}

BBox2D childBox(const BBox2D &parent, int index)
{
    const P2D middle((parent.min.x + parent.max.x) / 2, (parent.min.y + parent.max.y) / 2);
    const bool isEast = index & 1, isSouth = index & 2;
    return BBox2D({isEast ? middle.x : parent.min.x, isSouth ? parent.min.y : middle.y},
                  {isEast ? parent.max.x : middle.x, isSouth ? middle.y : parent.max.y});
}

BBox2D box(unsigned key, const BBox2D &rootBox)
{
    return key <= root ? rootBox : childBox(box(parent(key), rootBox), indexInParent(key));
}

} // namespace TileKey
