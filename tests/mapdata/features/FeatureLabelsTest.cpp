/*
 * Checks where names go on the map: the anchor offsets of a position, which street names and city
 * names are chosen when they get in each other's way, where a street puts its names, and how large
 * a text is. The label tests fill a collection with add and then ask it for the result, through
 * two small helpers that turn it into something easy to compare. A text size of 100 by 10 is
 * shared by the position and street name tests, so distances in their cases are to be read against
 * it.
 */
#include "FeatureFixture.h"

#include "mapdata/features/CityLabels.h"
#include "mapdata/features/FeatureSimpleStreet.h"
#include "mapdata/features/FeatureStreetName.h"
#include "mapdata/features/FeatureText.h"
#include "mapdata/features/StreetNameLabels.h"

#include <gtest/gtest.h>

namespace {

const BBox2D everywhere{P2D(-1e4, -1e4), P2D(1e4, 1e4)};
const V2D textSize(100, 10);

// Writes the chosen labels in their order as text@x with a space after each, so the expected
// strings end in a space too.
std::string choose(const StreetNameLabels &labels)
{
    std::string texts;
    for (const auto *label : labels.choose())
        texts += label->text + "@" + std::to_string(int(label->position.position.x)) + " ";
    return texts;
}

// The boxes are 50 wide and 10 high and differ in height only. A top of 94 gives a box from 84 to
// 94 whose text starts at 86.
std::vector<CityLabels::Label> place(std::initializer_list<std::pair<int, double>> classesAndTops)
{
    CityLabels labels;
    for (const auto &[sizeClass, top] : classesAndTops)
        labels.add({{P2D(0, top - 10), P2D(50, top)}, "x", P2D(5, top - 8), 1, sizeClass});
    return labels.place();
}

} // namespace

TEST(NamePositionTest, anchorCodesMoveTheTextAroundItsPoint)
{
    // Codes count 1 for half a width and 4 for half a height: 10 is 2 * 4 + 2 and moves the text
    // by its full width and height. Codes 3 and 12 have no third step to take and leave the text
    // where it is.
    const std::pair<int, V2D> cases[] = {{0, {0, 0}},       {1, {-50, 0}},  {2, {-100, 0}},
                                         {4, {0, -5}},      {5, {-50, -5}}, {6, {-100, -5}},
                                         {10, {-100, -10}}, {3, {0, 0}},    {12, {0, 0}}};
    for (const auto &[code, offset] : cases) {
        // The direction is 3 long to show that its length does not scale the offset.
        const NamePosition position{{7, 7}, {3, 0}, code};
        EXPECT_EQ(position.getAnchorOffset(textSize), offset) << code;
    }
    // The offset turns with the text. Here the text runs upwards, so half its width becomes -50 in
    // y, and half its height, across the direction, becomes +5 in x.
    const NamePosition upwards{{0, 0}, {0, 2}, 5};
    EXPECT_EQ(upwards.getAnchorOffset(textSize), V2D(5, -50));
}

TEST(NamePositionTest, namesKeepHalfTheirSizeApart)
{
    const NamePosition first{{0, 0}, {1, 0}, 0};
    struct Case
    {
        const char *name;
        NamePosition other;
        bool overlaps;
    };
    // Two texts of 100 by 10 need 200 between their points along the line, or 20 across it: one
    // text's own size plus half a size from both. Exactly that distance is free already. A name
    // without a direction is in the way at whatever distance.
    const Case cases[] = {
        {"close behind on the same line", {{199, 0}, {1, 0}, 0}, true},
        {"a text's width behind", {{200, 0}, {1, 0}, 0}, false},
        {"close above", {{0, 19}, {1, 0}, 0}, true},
        {"a text's height above", {{0, 20}, {1, 0}, 0}, false},
        {"crossing", {{50, -50}, {0, 1}, 0}, true},
        {"askew, with boxes that meet", {{160, 70}, {1, 1}, 0}, false},
        {"no direction", {{5000, 0}, {0, 0}, 0}, true},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(first.overlaps(textSize, c.other, textSize), c.overlaps);
        // The answer must not depend on which of the two is asked.
        EXPECT_EQ(c.other.overlaps(textSize, first, textSize), c.overlaps);
    }
}

TEST(StreetNameLabelsTest, theEndsOfTheLastStreetsComeFirst)
{
    const auto along = [](double x) { return NamePosition{{x, 0}, {1, 0}, 0}; };
    StreetNameLabels labels;
    // Ends go before middles. Among the ends the street added last leads, and its last position
    // comes before its first; the middles follow in the order of adding.
    labels.add("A", textSize, {along(0), along(1000), along(2000)}, everywhere);
    labels.add("B", textSize, {along(3000), along(4000), along(5000)}, everywhere);
    EXPECT_EQ(choose(labels), "B@5000 B@3000 A@2000 A@0 A@1000 B@4000 ");

    // Choosing does not use the labels up, so more can be added afterwards. C stands 50 beside
    // A@1000, less than the 200 needed, and goes first as the newest street.
    labels.add("C", textSize, {along(1050)}, everywhere);
    EXPECT_EQ(choose(labels), "C@1050 B@5000 B@3000 A@2000 A@0 B@4000 ") << "C covers A's middle";

    StreetNameLabels fewer;
    // The name at 0 reaches to 100 and ends before the view begins at 450; the one at 500 lies
    // within it.
    fewer.add("A", textSize, {along(0), along(500)}, {P2D(450, -5), P2D(600, 5)});
    EXPECT_EQ(choose(fewer), "A@500 ") << "only what meets the view";
}

TEST(CityLabelsTest, lowerNamesMoveDownOrAreLeftOut)
{
    // The first box covers 90 to 100 and the second 84 to 94. The second moves until its top is
    // 0.01 below 90, and its start goes down by the same 4.01.
    const auto moved = place({{1, 100}, {1, 94}});
    ASSERT_EQ(moved.size(), 2u);
    EXPECT_DOUBLE_EQ(moved[1].box.max.y, 90 - 0.01);
    EXPECT_DOUBLE_EQ(moved[1].start.y, 86 - 4 - 0.01);

    // A box from 86 to 96 has its middle at 91, inside the first one, and is dropped instead of
    // moved.
    EXPECT_EQ(place({{1, 100}, {1, 96}}).size(), 1u) << "its middle is covered";
    // The second box now ends at 79.99. The third has its middle at 79, just below that, so it
    // still moves down instead of going.
    EXPECT_EQ(place({{1, 100}, {1, 94}, {1, 84}}).size(), 3u) << "one pushes the next";

    // A smaller class is a larger town. It is placed first at 87 to 97, which covers the middle of
    // the other box at 95.
    const auto ranked = place({{5, 100}, {2, 97}});
    ASSERT_EQ(ranked.size(), 1u) << "the larger town first, wherever it lies";
    EXPECT_EQ(ranked[0].sizeClass, 2);
}

TEST(CityLabelsTest, aFrameHasRoomForSoManyNamesTheLargestTownsFirst)
{
    CityLabels labels;
    const auto add = [&](int count, int sizeClass) {
        // The boxes are 1 wide and 2 apart, so none covers another and only the limit can leave
        // names out.
        for (int i = 0; i < count; ++i)
            labels.add({{P2D(2 * i, 0), P2D(2 * i + 1, 1)}, "x", P2D(2 * i, 0), 1, sizeClass});
    };
    add(1'000'000, 3);
    add(1, 2);
    const auto placed = labels.place();
    ASSERT_EQ(placed.size(), 10'000u);
    EXPECT_EQ(placed[0].sizeClass, 2);
}

TEST(FeatureSimpleStreetTest, namesStandAtTheEndsAndEverySixtyMetres)
{
    // Anchor code 4 lets the text begin at its point and 6 lets it end there, so the names at both
    // ends stay above the street; 5 centres it. A street of 9 is too short for a name, and one of
    // 60 gets a single name in its middle.
    const std::pair<double, std::vector<NamePosition>> cases[] = {
        {9, {}},
        {60, {{{30, 0}, {40, 0}, 5}}},
        {100, {{{0, 0}, {30, 0}, 4}, {{100, 0}, {30, 0}, 6}}},
        {150, {{{0, 0}, {30, 0}, 4}, {{75, 0}, {40, 0}, 5}, {{150, 0}, {30, 0}, 6}}},
    };
    for (const auto &[length, expected] : cases) {
        SCOPED_TRACE(length);
        FeatureSimpleStreet street;
        street.setShape(makeShape({{0, 0}, {length, 0}}));
        FeatureStreetName name;
        street.createNamePositions(name);
        const auto &positions = name.getNamePositions();
        ASSERT_EQ(positions.size(), expected.size());
        for (std::size_t i = 0; i < expected.size(); ++i) {
            EXPECT_EQ(positions[i].position, expected[i].position);
            EXPECT_EQ(positions[i].direction, expected[i].direction);
            EXPECT_EQ(positions[i].anchorCode, expected[i].anchorCode);
        }
    }
}

TEST(FeatureTextTest, measuresGrowWithSizeTextAndUnderline)
{
    const auto measure = [](int underline, double size, const char *text) {
        TextStyle style;
        style.size = size;
        V2D result;
        measureText(underline, style, text, result.x, result.y);
        return result;
    };
    const V2D plain = measure(NoUnderline, 100, "HH");
    // The size is in points and the result in pixels at 96 to the inch: 2 * 0.722 * 100 * 96 / 72
    // is about 192.5.
    EXPECT_NEAR(plain.x, 2 * 0.722 * 100 * 96 / 72, 0.5) << "the font's own widths";
    EXPECT_NEAR(measure(NoUnderline, 50, "HHHH").x, plain.x, 1e-6);
    // The second line under the text adds a tenth to the height.
    EXPECT_NEAR(measure(DoubleUnderline, 100, "H").y, 1.1 * plain.y, 1e-6);
    EXPECT_LT(measure(NoUnderline, 100, "\xC3\xA4").x, plain.x) << "UTF-8: one letter";
}
