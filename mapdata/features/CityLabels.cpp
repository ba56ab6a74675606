/*
 * Collects city names with their measured boxes and draws those that find room. add() computes
 * size and box, place() settles the labels one after another against those already placed, and
 * drawCityLabels() draws the result and empties the collection for the next round. Labels settled
 * earlier never move; a later one gives way downwards or is left out.
 */
#include "mapdata/features/CityLabels.h"

#include "mapdata/features/FeatureText.h"

#include <algorithm>

namespace {

constexpr double gap = 0.01; ///< between two names, metres

using PlacedBoxes = std::multimap<double, BBox2D>; ///< by their top edge

int getUnderline(int sizeClass)
{
    return sizeClass == 1 ? DoubleUnderline : sizeClass == 2 ? SingleUnderline : NoUnderline;
}

/// Moves the label below the names that reach into its upper half. False when another is in its
/// way.
bool findPlace(CityLabels::Label &label, const PlacedBoxes &placed)
{
    // Taken before any move, so the label can sink by little more than half its height in total.
    const double centre = (label.box.min.y + label.box.max.y) / 2;
    const double limit = label.box.max.y + label.box.height();

    auto other = placed.lower_bound(label.box.min.y);
    while (other != placed.end() && other->second.min.y <= limit) {
        if (other->second.isDisjoint(label.box)) {
            ++other;
            continue;
        }
        if (centre >= other->second.min.y)
            return false;
        // A label from 0 to 1 under a name whose lower edge is at 0.8 moves down by 1 - 0.8 + 0.01
        // = 0.21, which puts its top at 0.79.
        const V2D down(0, label.box.max.y - other->second.min.y + gap);
        label.box = BBox2D(label.box.min - down, label.box.max - down);
        label.start = label.start - down;
        // The lower edge has sunk, so names that were below the label before may now be in reach.
        other = placed.lower_bound(label.box.min.y);
    }
    return true;
}

} // namespace

void CityLabels::add(const std::string &name, const P2D &centre, int adminLevel, double size)
{
    Label label;
    label.name = name;
    label.sizeClass = adminLevel >= 1 && adminLevel <= 4 ? adminLevel : 5;
    // Level 1 gives 1.6 times the size, level 4 the size itself, and level 8 or more 0.2 times.
    // Levels of 0 and below keep the size.
    label.size = adminLevel > 0 ? size * (1.8 - 0.2 * std::min(adminLevel, 8)) : size;

    // Measuring uses the shared text style, so the size must be set there first.
    getTextStyle().size = label.size;
    double width = 0, height = 0;
    measureText(getUnderline(adminLevel), getTextStyle(), name, width, height);
    label.box =
        BBox2D(centre - V2D(0.6 * width, 0.9 * height), centre + V2D(0.6 * width, 0.6 * height));
    label.start = centre - V2D(0.5 * width, 0.5 * height);
    add(std::move(label));
}

std::vector<CityLabels::Label> CityLabels::place() const
{
    std::vector<Label> found;
    PlacedBoxes placed;
    for (const auto &[sizeClass, labels] : m_labels) {
        // Taken from the back, the labels with the highest keys in a class get their place first.
        for (auto next = labels.rbegin(); next != labels.rend(); ++next) {
            // A copy, because findPlace() moves the label and the collection must stay as it is.
            Label label = next->second;
            if (!findPlace(label, placed))
                continue;
            placed.emplace(label.box.max.y, label.box);
            found.push_back(std::move(label));
            if (found.size() == capacity)
                return found;
        }
    }
    return found;
}

void CityLabels::drawCityLabels()
{
    for (const Label &label : place()) {
        // The shared style still has the size of whatever was measured or drawn last.
        getTextStyle().size = label.size;
        drawLabel(label.name, label.start, {1, 0}, label.size, getTextStyle(),
                  getUnderline(label.sizeClass));
    }
    m_labels.clear();
}
