/*
 * Checks the texts for a measured line and area: the unit, the rounding, the angle clockwise from
 * north and the optional height difference.
 */
#include "HalcyonGui/map/MapMeasuring.h"

#include <gtest/gtest.h>

TEST(MapMeasuringTest, aLineReadsItsLengthAndItsAngleFromNorth)
{
    const struct
    {
        const char *name;
        P2D to; ///< from (1000, 1000)
        // (300, 400) gives 500 m and 36.9°. 999.6 m is below a kilometre, so it stays in metres
        // and rounds to 1000 m. The last line points to about 359.99°, which must read 0.0° and
        // not 360.0°.
        const char *text;
    } cases[] = {
        {"both ways", {1300, 1400}, "500 m Azimuth: 36.9° "},
        {"no length", {1000, 1000}, "0 m Azimuth: 0.0° "},
        {"rounded after the choice of the unit", {1999.6, 1000}, "1000 m Azimuth: 90.0° "},
        {"a kilometre", {2000, 1000}, "1.00 km Azimuth: 90.0° "},
        {"south", {1000, 900}, "100 m Azimuth: 180.0° "},
        {"west", {900, 1000}, "100 m Azimuth: 270.0° "},
        {"a hair west of north", {999.99, 1100}, "100 m Azimuth: 0.0° "},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(MapMeasuring::describeLine({1000, 1000}, c.to, -2.2).toStdString(),
                  std::string(c.text) + "Höhenunterschied: -2.2 m.");
    }
    EXPECT_EQ(MapMeasuring::describeLine({1000, 1000}, {1300, 1400}, std::nullopt),
              "500 m Azimuth: 36.9°.");
}

TEST(MapMeasuringTest, anAreaIsReadInTheUnitThatSuitsIt)
{
    // The area comes in km²: 0.01 is 10000 m², and from 0.05 on the text stays in km².
    EXPECT_EQ(MapMeasuring::describeArea(0.01), "Fläche: 10000.00 m²");
    EXPECT_EQ(MapMeasuring::describeArea(0.0499), "Fläche: 49900.00 m²");
    EXPECT_EQ(MapMeasuring::describeArea(0.05), "Fläche: 0.05 km²");
}
