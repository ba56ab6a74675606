/*
 * Collects candidate street names while tiles are drawn, then picks among them greedily. choose()
 * walks the queue from its front and keeps a label if its room is clear of the rooms kept before
 * it, so the queue's order is the priority, and add() sets that order. placeStreetNames() draws
 * the choice and empties the queue for the next frame.
 */
#include "mapdata/features/StreetNameLabels.h"

#include "mapdata/features/FeatureText.h"

#include <algorithm>

namespace {

struct Room
{
    explicit Room(const StreetNameLabels::Label &label)
        : corners(label.position.getRoom(label.textSize))
    {
        for (const V2D &corner : corners)
            box.extend(P2D(corner));
    }

    bool overlaps(const Room &other) const
    {
        // The box test is cheap and comes first; the edge test runs just for pairs whose boxes
        // meet.
        return !box.isDisjoint(other.box) && !areApart(corners, other.corners);
    }

    std::array<V2D, 4> corners;
    BBox2D box;
};

} // namespace

void StreetNameLabels::add(const std::string &text, const V2D &textSize,
                           const std::vector<NamePosition> &positions, const BBox2D &view)
{
    for (std::size_t i = 0; i < positions.size() && m_candidates.size() < capacity; ++i) {
        const NamePosition &position = positions[i];
        if (!position.hasDirection() || position.getBox(textSize).isDisjoint(view))
            continue;
        // If positions A, B, C all qualify, the queue becomes C, A, older candidates, B.
        if (i == 0 || i + 1 == positions.size())
            m_candidates.push_front({text, textSize, position});
        else
            m_candidates.push_back({text, textSize, position});
    }
}

std::vector<const StreetNameLabels::Label *> StreetNameLabels::choose() const
{
    std::vector<const Label *> chosen;
    std::vector<Room> taken;
    for (const Label &label : m_candidates) {
        const Room room(label);
        if (std::any_of(taken.begin(), taken.end(),
                        [&](const Room &other) { return room.overlaps(other); }))
            continue;
        // The pointers lead into m_candidates, so they last until that queue is cleared.
        chosen.push_back(&label);
        taken.push_back(room);
    }
    return chosen;
}

void StreetNameLabels::placeStreetNames(double size)
{
    for (const Label *label : choose()) {
        const NamePosition &position = label->position;
        const V2D start = position.position + position.getAnchorOffset(label->textSize);
        drawLabel(label->text, P2D(start), position.direction, size, getTextStyle(), NoUnderline);
    }
    m_candidates.clear();
}
