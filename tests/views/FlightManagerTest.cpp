/*
 * Flies a 10 km line with a clock that the tests advance by hand, so long flights take no real
 * time. The fixture builds the line and starts the singleton manager, tick moves the clock and
 * then takes one step, and the signal spies record positions and ends.
 */
#include "views/FlightManager.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "geoobjects/model/Path.h"
#include "platform/Clock.h"

#include <QSignalSpy>
#include <gtest/gtest.h>

namespace {

struct FlightManagerTest : testing::Test
{
    ManualClock clock;
    FlightManager &flight = *FlightManager::instance();
    QSignalSpy positions{&flight, &FlightManager::sigSetPosition};
    QSignalSpy ends{&flight, &FlightManager::sigDeactivateFlight};

    FlightManagerTest()
    {
        auto *line = new Path;
        // The point at 4000 m stands twice, so the flight also has to get over an edge of length
        // zero.
        for (const double east : {0, 4000, 4000, 10000}) {
            PathPoint point;
            point.setPosition({4400000 + east, 5300000});
            line->appendPoint(point);
        }
        GeoObjectManager::instance()->addObject(line);
        flight.setPath(line);
        flight.setPositionPercent(0);
        flight.setSpeed(7);
        flight.setContinue(false);
        flight.setFlying(true);
    }
    ~FlightManagerTest() override { GeoObjectManager::instance()->removeAll(); }

    void tick(int milliseconds = 50)
    {
        clock.advance(milliseconds);
        flight.step(flight.getPath());
    }
    int percent() const { return positions.last().first().toInt(); }
};

} // namespace

TEST_F(FlightManagerTest, tenKilometresTakeTheirTime)
{
    for (const auto &[speed, seconds] : {std::pair(0, 500.0), std::pair(7, 10000 / 102.6)}) {
        flight.setSpeed(speed);
        flight.setFlying(true);
        ends.clear();
        const auto start = clock.now();
        // The cap of 20000 ticks is 1000 s, twice the slowest flight, so a flight that never ends
        // fails instead of hanging.
        for (int i = 0; i < 20000 && ends.isEmpty(); ++i)
            tick();
        EXPECT_NEAR((clock.now() - start) / 1000.0, seconds, 0.06);
    }
}

TEST_F(FlightManagerTest, anEndlessFlightBeginsAgainAndAPauseIsNoJump)
{
    flight.setContinue(true);
    flight.setPositionPercent(99);
    // At 102.6 m/s a minute would be 6156 m, yet less than the last 100 m may be flown here. The
    // next half second, 51.3 m, brings the start again, and two more pass 1 percent.
    tick(60000);
    EXPECT_EQ(percent(), 99);
    tick(500);
    EXPECT_EQ(percent(), 0);
    tick(500);
    tick(500);
    EXPECT_EQ(percent(), 1);
    EXPECT_TRUE(ends.isEmpty());
}

TEST_F(FlightManagerTest, endsWithItsLine)
{
    GeoObjectManager::instance()->removeAll();
    EXPECT_EQ(flight.getPath(), nullptr);
    EXPECT_EQ(ends.count(), 1);
}
