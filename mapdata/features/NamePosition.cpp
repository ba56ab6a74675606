/*
 * Reads and writes a possible place for a label and works out the ground its text would cover.
 * Text size and anchor code lead from the position to the text's lower left corner, from where a
 * rectangle is laid along the direction. Two labels are compared by enlarged rectangles, which
 * clash unless an edge of one has the whole other on its outer side.
 */
#include "mapdata/features/NamePosition.h"

#include "mapdata/features/LoadSaveFeature.h"

#include <algorithm>

namespace {

V2D leftOf(const V2D &direction)
{
    return {-direction.y, direction.x};
}

/// From \a start counter-clockwise.
std::array<V2D, 4> rectangle(const V2D &start, const V2D &along, const V2D &across)
{
    return {start, start + along, start + along + across, start + across};
}

/// Whether all of \a b lies on the outer side of one edge of \a a.
bool isSeparatedByEdge(const std::array<V2D, 4> &a, const std::array<V2D, 4> &b)
{
    for (int i = 0; i < 4; ++i) {
        const V2D edge = a[(i + 1) % 4] - a[i];
        // Corners run counter-clockwise, so the inside lies left of an edge, where the cross
        // product is positive. Touching gives 0 and counts as apart.
        if (std::all_of(b.begin(), b.end(),
                        [&](const V2D &corner) { return cross(edge, corner - a[i]) <= 0; }))
            return true;
    }
    return false;
}

} // namespace

bool areApart(const std::array<V2D, 4> &a, const std::array<V2D, 4> &b)
{
    // Both calls are needed, as the dividing edge may belong to either rectangle.
    return isSeparatedByEdge(a, b) || isSeparatedByEdge(b, a);
}

bool NamePosition::load(LoadSaveFeature &file)
{
    if (file.readByte() != 0)
        return false;
    position = file.readPoint();
    direction = file.readPoint();
    anchorCode = file.readByte();
    return !file.hasError();
}

void NamePosition::save(LoadSaveFeature &file) const
{
    file.writeByte(0);
    file.writePoint(position);
    file.writePoint(direction);
    file.writeByte(anchorCode);
}

V2D NamePosition::getAnchorOffset(const V2D &textSize) const
{
    // Code 5 is 1 and 1: a text of 80 by 10 moves back 40 and down 5, so its middle meets the
    // position. Where a part exceeds 2, there is no shift.
    const int h = anchorCode % 4, v = anchorCode / 4;
    if (!hasDirection() || h > 2 || v > 2)
        return {};
    const V2D along = direction.getNormalized();
    return along * (-h / 2. * textSize.x) + leftOf(along) * (-v / 2. * textSize.y);
}

BBox2D NamePosition::getBox(const V2D &textSize) const
{
    BBox2D box;
    if (!hasDirection())
        return box;
    const V2D along = direction.getNormalized();
    for (const V2D &corner : rectangle(position, along * textSize.x, leftOf(along) * textSize.y))
        box.extend(P2D(corner));
    return box;
}

std::array<V2D, 4> NamePosition::getRoom(const V2D &textSize) const
{
    const V2D unit = direction.getNormalized();
    const V2D along = unit * textSize.x, across = leftOf(unit) * textSize.y;
    const V2D start = position + getAnchorOffset(textSize);
    // Twice the text both ways around the same middle: 80 by 10 becomes 160 by 20, with 40 free at
    // each end and 5 above and below.
    return rectangle(start - along / 2 - across / 2, along * 2, across * 2);
}

bool NamePosition::overlaps(const V2D &textSize, const NamePosition &other,
                            const V2D &otherSize) const
{
    // Without a direction there is no rectangle to compare, so the position counts as overlapping
    // before getRoom() is called.
    return !hasDirection() || !other.hasDirection()
           || !areApart(getRoom(textSize), other.getRoom(otherSize));
}
