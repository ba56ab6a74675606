/*
 * Checks the binary form of a tile, from the single bytes up to whole sets of features, and the
 * search for a point along a street. Sets are written to bytes and read back by two helpers, and
 * most tests then shorten or damage the bytes and look at what the set still holds. Reading
 * reports failure by its result and by isLoaded, while lists read before the fault stay in the
 * set.
 */
#include "FeatureFixture.h"

#include "mapdata/features/FeatureCity.h"
#include "mapdata/features/FeatureSet.h"
#include "mapdata/features/FeatureSimpleStreet.h"
#include "mapdata/features/FeatureStreetName.h"

#include <gtest/gtest.h>

#include <limits>

using Bytes = std::vector<std::uint8_t>;

namespace {

Bytes write(FeatureSet &set)
{
    LoadSaveFeature file;
    EXPECT_TRUE(set.writeTile(file));
    return file.getBytes();
}

bool read(const Bytes &bytes, FeatureSet &set)
{
    LoadSaveFeature file(bytes);
    return set.readTile(file);
}

/// Every kind of feature once.
void fill(FeatureSet &set)
{
    auto poi = std::make_unique<FeaturePOI>();
    poi->setId(7);
    poi->setCategory(8);
    poi->setPoiType(designedPoiType);
    poi->setPosition({100, 200});
    auto city = std::make_unique<FeatureCity>();
    city->setId(cityNameId);
    city->setPosition({300, 400});
    auto lane = std::make_unique<FeatureSimpleStreet>();
    lane->setStreetId(12);
    lane->setShape(makeShape({{0, 0}, {200, 0}}));
    auto name = std::make_unique<FeatureStreetName>();
    name->setId(mainStreetNameId);
    // Has to happen before the lane is moved into its list below, which leaves this pointer empty.
    lane->createNamePositions(*name);

    set.addList(makeList(std::move(poi)));
    set.addList(makeList(makeHighway(3, {{0, 0}, {10, 20}, {30, 20}})));
    set.addList(makeList(std::move(lane)));
    set.addList(makeList(std::move(name)));
    set.addList(makeList(std::move(city)));
    set.addList(makeList(std::make_unique<FeatureLine>()));
}

} // namespace

TEST(FeatureTileTest, recordsHaveTheirFixedLayout)
{
    FeatureSet set(1);
    // These coordinates are exact as 32-bit floats, so the bytes can be compared without a
    // tolerance.
    auto highway = makeHighway(3, {{1, 2}, {0.5, -2}});
    // Four different bytes show the order: the lowest is written first.
    highway->setId(0x01020304);
    highway->setBoundingBox({P2D(0.5, -2), P2D(1, 2)});
    set.addList(makeList(std::move(highway)));

    const Bytes one = {0, 0, 0x80, 0x3F}, two = {0, 0, 0, 0x40}, half = {0, 0, 0, 0x3F},
                minusTwo = {0, 0, 0, 0xC0};
    // The tile starts with its version 1 and the number of lists in four bytes. A list has the
    // marker 2, its kind, here 4 for highways, and the number of features in four bytes.
    Bytes expected = {1, 1, 0, 0, 0, /* list */ 2, 4, 1, 0, 0, 0, /* base */ 0, 4, 3, 2, 1, 0};
    const auto append = [&](const Bytes &bytes) {
        expected.insert(expected.end(), bytes.begin(), bytes.end());
    };
    // The box is written as its lower corner and then its upper one, x before y.
    for (const Bytes &number : {half, minusTwo, one, two})
        append(number);
    // Type 1 and class 3 come first, then the shape with its number of points in four bytes.
    append({1, 3, /* shape */ 0, 2, 0, 0, 0});
    for (const Bytes &number : {one, two, half, minusTwo})
        append(number);
    EXPECT_EQ(write(set), expected);
}

TEST(FeatureTileTest, everyKindComesBackAsItWasWritten)
{
    FeatureSet set(1), copy(1);
    fill(set);
    const Bytes bytes = write(set);
    ASSERT_TRUE(read(bytes, copy));
    EXPECT_TRUE(copy.isLoaded());
    // Comparing the bytes of a second writing covers the fields of all kinds without asking for
    // them one by one.
    EXPECT_EQ(write(copy), bytes);

    ASSERT_EQ(copy.getLists().size(), 6u);
    // A cast to a reference throws if the feature came back as another kind.
    const auto &poi = dynamic_cast<FeaturePOI &>(*copy.getLists()[0].features[0]);
    EXPECT_EQ(poi.getPoiType(), designedPoiType);
    EXPECT_EQ(poi.getPosition(), V2D(100, 200));
}

TEST(FeatureTileTest, aTileCutAnywhereKeepsTheListsBeforeTheCut)
{
    FeatureSet whole(1);
    fill(whole);
    const Bytes bytes = write(whole);
    std::size_t lists = 0;
    // Tries each length short of the whole. A longer piece may not give fewer lists than a shorter
    // one, and a list counts once it is complete, so the sixth is missing even when one byte is
    // cut.
    for (std::size_t length = 0; length < bytes.size(); ++length) {
        FeatureSet set(1);
        ASSERT_FALSE(read(Bytes(bytes.begin(), bytes.begin() + long(length)), set)) << length;
        ASSERT_FALSE(set.isLoaded());
        ASSERT_GE(set.getLists().size(), lists);
        lists = set.getLists().size();
    }
    EXPECT_EQ(lists, 5u);
}

TEST(FeatureTileTest, damagedTilesFail)
{
    struct Case
    {
        const char *name;
        bool isGood;
        Bytes bytes;
    };
    const Bytes nan = {0, 0, 0xC0, 0x7F};
    // Kind 0 passes in an empty list, where no feature has to be made, and fails as soon as there
    // is one. The huge counts stand in tiles of a few bytes, so reading has to end in an error
    // when the bytes run out. The city has an x that is not a number.
    const Case cases[] = {
        {"no lists", true, {1, 0, 0, 0, 0}},
        {"another version", false, {2, 0, 0, 0, 0}},
        {"an empty list of no kind", true, {1, 1, 0, 0, 0, 2, 0, 0, 0, 0, 0}},
        {"a feature of no kind", false, {1, 1, 0, 0, 0, 2, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0}},
        {"another marker", false, {1, 1, 0, 0, 0, 3, 6, 0, 0, 0, 0}},
        {"four billion lists", false, {1, 255, 255, 255, 255}},
        {"four billion features", false, {1, 1, 0, 0, 0, 2, 6, 255, 255, 255, 255}},
        {"four billion points", false, {1, 1, 0, 0,   0,   2,   4,   1, 0, 0, 0, 0, 1, 0, 0, 0, 0,
                                        0, 0, 0, 0,   0,   0,   0,   0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
                                        1, 3, 0, 255, 255, 255, 255, 0, 0, 0, 0, 0, 0, 0, 0}},
        {"a city nowhere", false, {1, 1, 0, 0, 0, 2, 7,    1,    0, 0, 0, 0, 1,
                                   0, 0, 0, 0, 0, 0, 0xC0, 0x7F, 0, 0, 0, 0}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        FeatureSet set(1);
        EXPECT_EQ(read(c.bytes, set), c.isGood);
        EXPECT_EQ(set.isLoaded(), c.isGood);
    }
}

TEST(FeatureTileTest, aFailedTileDoesNotPileUp)
{
    FeatureSet whole(1), set(1);
    fill(whole);
    Bytes bytes = write(whole);
    bytes.pop_back();
    // A new reading replaces what the failed one left; otherwise the set would hold 15 lists after
    // three rounds.
    for (int i = 0; i < 3; ++i)
        EXPECT_FALSE(read(bytes, set));
    EXPECT_EQ(set.getLists().size(), 5u);
}

TEST(FeatureTileTest, accessEndsWithTheBuffer)
{
    LoadSaveFeature file(Bytes{1, 0, 0, 0, 9});
    EXPECT_EQ(file.readUInt32(), 1u);
    // One byte is left for a number of two. The result is 0, the error is set, and the position
    // stays, so the 9 can still be read.
    EXPECT_EQ(file.readUInt16(), 0);
    EXPECT_TRUE(file.hasError());
    EXPECT_EQ(file.readByte(), 9);

    // There is room for four bytes. The second number would need six in all and is left out whole,
    // not cut to fit.
    LoadSaveFeature small(4);
    small.writeUInt16(7);
    small.writeUInt32(1);
    EXPECT_TRUE(small.hasError());
    EXPECT_EQ(small.getBytes(), (Bytes{7, 0}));
}

TEST(StreetShapeTest, findsThePointAtADistance)
{
    struct Case
    {
        const char *name;
        StreetShape shape;
        double distance;
        V2D point;
    };
    const StreetShape corner = makeShape({{0, 0}, {10, 0}, {10, 10}});
    const StreetShape line = makeShape({{0, 0}, {10, 0}, {20, 0}, {30, 0}, {40, 0}});
    // Distances before the start or beyond the end give the end points, and an empty shape gives
    // (0, 0). A distance of 20.005 snaps to the point at 20. The doubled point adds a stretch of
    // length 0, which must not be divided by: 6 is 5 + 0 + 1 and ends at (5, 1).
    const Case cases[] = {
        {"nothing", {}, 5, {0, 0}},
        {"a single point", makeShape({{3, 4}}), 5, {3, 4}},
        {"before the start", corner, -1, {0, 0}},
        {"after the corner", corner, 15, {10, 5}},
        {"beyond the end", corner, 25, {10, 10}},
        {"between points", line, 27.5, {27.5, 0}},
        {"a hair beside a point", line, 20.005, {20, 0}},
        {"over a doubled point", makeShape({{0, 0}, {5, 0}, {5, 0}, {5, 10}}), 6, {5, 1}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        const V2D point = c.shape.getPointAtDistance(c.distance);
        EXPECT_DOUBLE_EQ(point.x, c.point.x);
        EXPECT_DOUBLE_EQ(point.y, c.point.y);
    }
}
