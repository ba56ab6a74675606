/*
 * Pins how a PathPoint is blended, copied, made from a GPS record and hashed. Each test sets up
 * its own points; they share only the fixture's corner, the origin that pointAt adds to a place.
 */
#include "tests/geoobjects/Objects.h"

#include "gps/GpsRecords.h"

#include <cstring>

using PathPointTest = ObjectsFixture;

TEST_F(PathPointTest, blendsValuesThatOneEndHasAndClampsTheFraction)
{
    PathPoint a = pointAt({0, 0}), b = pointAt({100, 40}), between;
    a.setHeight(200);
    a.setLinkId(7);
    a.setDateTime(QDateTime({2024, 6, 15}, {9, 30}));
    b.setDateTime(a.getDateTime().addSecs(10));
    b.setLinkId(8);

    // The height that only one end has is blended with 0: 200 x 0.75 = 150. The time moves by 2.5
    // of the 10 seconds, cut to 2.
    between.interpolate(a, b, 0.25);
    EXPECT_EQ(between.getPosition(), corner + V2D(25, 10));
    EXPECT_EQ(between.getHeight(), 150);
    EXPECT_TRUE(between.hasHeight() && !between.hasPulse());
    EXPECT_EQ(between.getDateTime(), a.getDateTime().addSecs(2));

    between.interpolate(a, b, 2);
    EXPECT_EQ(between.getGeoPosition(), b.getGeoPosition());
    EXPECT_EQ(between.getLinkId(), 7);
}

TEST_F(PathPointTest, flagsReachALineButNotAPlainCopy)
{
    PathPoint point;
    point.setFlag(1);
    point.setFlag(32);
    // Flag 32 must be refused and not wrap round to flag 0.
    EXPECT_FALSE(point.hasFlag(0) || point.hasFlag(32));
    EXPECT_FALSE(PathPoint(point).hasFlag(1));
    Path path;
    path.appendPoint(point);
    EXPECT_TRUE(Path(path).getPoint(0)->hasFlag(1));
}

TEST_F(PathPointTest, takesOfAGpsRecordWhatItMarksAsPresent)
{
    GpsTrackPoint recorded(9, 50, 310);
    recorded.speed = 4;
    const PathPoint point(recorded);
    EXPECT_EQ(point.getHeight(), 310);
    EXPECT_FALSE(point.hasDateTime() || point.hasSpeed());
    EXPECT_NEAR(point.getPosition().x, 3500074.18, 0.01);
    EXPECT_FALSE(point.toGpsTrackPoint().position.hasAltitude);
}

TEST_F(PathPointTest, theFingerprintHoldsTheLowBitsOfEachValueTimesItsPlace)
{
    PathPoint point;
    point.setPulse(0.1);
    double words[8] = {};
    point.addToFingerprint(words, 2);
    std::uint64_t bits[8];
    std::memcpy(bits, words, sizeof bits);
    // Place 2 multiplies by 3. The product in floating point is 0x3FD3333333333334, and its lower
    // half is what is kept.
    EXPECT_EQ(bits[5], 0x33333334u); // 0.1 x 3
    EXPECT_EQ(bits[2], 0u);
}
