/*
 * Follows a position from latitude and longitude to UTM zone, hemisphere, easting and northing, on
 * to an MGRS reference, and back again. The conversions are static functions that return 0 or an
 * error code and write through pointers. The ellipsoid and the forced zone are shared static
 * settings, which the fixture sets anew before each of its tests.
 */
#include "base/geodesy/GeoDatumConverter.h"

#include <gtest/gtest.h>

namespace {

using G = GeoDatumConverter;
// These static functions work in radians: multiply by this on the way in, divide on the way out.
constexpr double degree = M_PI / 180;

struct UtmTest : testing::Test
{
    int zone = 0;
    char hemisphere = 0;
    double easting = 0, northing = 0;

    // The last argument forces a zone, and 0 leaves the choice to the longitude. Setting it here
    // undoes an override made by an earlier test.
    UtmTest() { G::setUtmParameters(6378137, 1 / 298.257223563, 0); }

    // Leaves its results in the members of the fixture and returns the error code.
    int convert(double latitude, double longitude)
    {
        return G::geodeticToUtm(latitude * degree, longitude * degree, &zone, &hemisphere, &easting,
                                &northing);
    }
};

} // namespace

TEST_F(UtmTest, zonesFollowTheLongitudeExceptInNorwayAndOnSvalbard)
{
    struct Case
    {
        double latitude, longitude;
        int zone;
    };
    // Six-degree zones alone would put (60, 5) into 31 and (78, 9.5) into 32; the exceptions for
    // Norway and Svalbard make them 32 and 33. (60, 2) and (71, 8) lie next to the exceptions and
    // keep their ordinary zones.
    const Case cases[] = {{50, 10, 32},  {60, 5, 32},     {60, 2, 31},    {71, 8, 32},
                          {78, 15, 33},  {78, 9.5, 33},   {72, 40, 37},   {84, 15, 33},
                          {-33, 20, 34}, {10, 179.9, 60}, {10, -179.9, 1}};
    for (const Case &c : cases) {
        EXPECT_EQ(convert(c.latitude, c.longitude), 0);
        EXPECT_EQ(zone, c.zone) << c.latitude << ' ' << c.longitude;
    }
    EXPECT_EQ(convert(-80.6, 15), G::UtmLatitude);
}

TEST_F(UtmTest, justSouthOfTheEquatorNorthingsCountFromTheSouth)
{
    convert(-1e-7, 15);
    EXPECT_EQ(hemisphere, 'S');
    // Southern northings start from 10000000 at the equator, and 1e-7 degrees are about 0.011 m.
    EXPECT_NEAR(northing, 9999999.989, 0.001);
}

TEST_F(UtmTest, anOverrideTakesANeighbouringZoneOnly)
{
    G::setUtmParameters(6378137, 1 / 298.257223563, 31);
    // Longitude 10 belongs to zone 32, so 31 is a neighbour and accepted. The easting then lies
    // out of range, which is reported although the values are written. Longitude 16 belongs to
    // zone 33, two zones away, and is refused.
    EXPECT_EQ(convert(50, 10), G::UtmEasting);
    EXPECT_EQ(zone, 31);
    EXPECT_NEAR(easting, 1001451.26, 0.01);
    EXPECT_EQ(convert(50, 16), G::UtmZoneOverride);
}

TEST_F(UtmTest, positionsComeBackWithTheKnownOffset)
{
    double latitude = 0, longitude = 0;
    // This is the grid position of 50 north, 10 east. The expected longitude lies 0.0000029
    // degrees further east, about 0.2 m.
    EXPECT_EQ(G::utmToGeodetic(32, 'N', 571666.4475, 5539109.815, &latitude, &longitude), 0);
    EXPECT_NEAR(latitude / degree, 49.9999999973, 1e-9);
    EXPECT_NEAR(longitude / degree, 10.0000029, 1e-7);

    // Here too the position is written in spite of the error code.
    EXPECT_EQ(G::utmToGeodetic(32, 'N', 100000, 8900000, &latitude, &longitude), G::UtmNorthing);
    EXPECT_NEAR(latitude / degree, 79.54, 0.01);
    EXPECT_NEAR(longitude / degree, -11.12, 0.01);
}

TEST(MgrsTest, positionsBecomeReferences)
{
    struct Case
    {
        int zone;
        char hemisphere;
        double easting, northing;
        int precision;
        const char *text;
    };
    // The precision is the number of digits per coordinate, and values are rounded, not cut: 71666
    // becomes 717 with three digits. With none, 571666 rounds to 600000, which moves the column
    // letter from N to P. In the last case, band V of zone 31, the easting 520000 comes out as
    // 500000.
    const Case cases[] = {
        {32, 'N', 571666.4475, 5539109.815, 5, "32UNA7166639110"},
        {32, 'N', 571666.4475, 5539109.815, 3, "32UNA717391"},
        {32, 'N', 571666.4475, 5539109.815, 1, "32UNA74"},
        {32, 'N', 571666.4475, 5539109.815, 0, "32UPA"},
        {34, 'S', 259583.222, 6245888.045, 5, "34HBH5958345888"},
        {31, 'N', 166021.443, 0, 5, "31NAA6602100000"},
        {31, 'S', 500000, 9999988.947, 5, "31MEV0000099989"},
        {31, 'N', 520000, 6650000, 5, "31VEG0000050000"},
    };
    for (const Case &c : cases) {
        std::string text;
        EXPECT_EQ(G::utmToMgrs(c.zone, c.hemisphere, c.easting, c.northing, c.precision, &text), 0);
        EXPECT_EQ(text, c.text);
    }
}

TEST(MgrsTest, positionsOutsideTheGridLeaveTheTextAlone)
{
    std::string text = "before";
    // Each call has one argument out of range; the easting and the northing miss theirs by a
    // single metre.
    EXPECT_EQ(G::utmToMgrs(32, 'N', 500000, 5e6, 6, &text), G::MgrsPrecision);
    EXPECT_EQ(G::utmToMgrs(0, 'N', 500000, 5e6, 5, &text), G::MgrsZone);
    EXPECT_EQ(G::utmToMgrs(32, 'Q', 500000, 5e6, 5, &text), G::MgrsHemisphere);
    EXPECT_EQ(G::utmToMgrs(32, 'N', 99999, 5e6, 5, &text), G::MgrsEasting);
    EXPECT_EQ(G::utmToMgrs(32, 'N', 500000, 10000001, 5, &text), G::MgrsNorthing);
    EXPECT_EQ(text, "before");
}

TEST(MgrsTest, referencesBecomePositions)
{
    struct Case
    {
        const char *text;
        int zone;
        char hemisphere;
        double easting, northing;
    };
    // Missing digits stand for zeros, so "32UNA" is the south-western corner of its square and
    // "71" means 70000 east and 10000 north of it. Lower case and leading blanks are accepted, but
    // digits after an inner blank are not taken into account.
    const Case cases[] = {
        {"32UNA7166639110", 32, 'N', 571666, 5539110},
        {"  32una7166639110", 32, 'N', 571666, 5539110},
        {"32UNA", 32, 'N', 500000, 5500000},
        {"32UNA71", 32, 'N', 570000, 5510000},
        {"32UNA 71666 39110", 32, 'N', 500000, 5500000},
        {"31MAA6602100000", 31, 'S', 166021, 10000000},
        {"34HBH5958345888", 34, 'S', 259583, 6245888},
        {"31VEG0000050000", 31, 'N', 500000, 6650000},
    };
    for (const Case &c : cases) {
        int zone = 0;
        char hemisphere = 0;
        double easting = 0, northing = 0;
        EXPECT_EQ(G::mgrsToUtm(c.text, &zone, &hemisphere, &easting, &northing), 0) << c.text;
        EXPECT_EQ(zone, c.zone) << c.text;
        EXPECT_EQ(hemisphere, c.hemisphere) << c.text;
        EXPECT_EQ(easting, c.easting) << c.text;
        EXPECT_EQ(northing, c.northing) << c.text;
    }
}

TEST(MgrsTest, wrongReferencesAreRefused)
{
    struct Case
    {
        const char *fault, *text;
    };
    // Square NA of zone 32 lies at northing 5500000, and row letters repeat every 2000000 m; band
    // T reaches neither that row nor the one at 3500000.
    const Case cases[] = {
        {"nothing", ""},
        {"an odd number of digits", "32UNA716663911"},
        {"too many digits", "32UNA716663911071666"},
        {"three digits for the zone", "032UNA7166639110"},
        {"a zone beyond 60", "61UNA7166639110"},
        {"no zone", "UNA7166639110"},
        {"the letter I", "32UIA7166639110"},
        {"the letter O", "32UNO7166639110"},
        {"no such zone around Svalbard", "32XNA7166639110"},
        {"a row beyond V", "32UNW7166639110"},
        {"a column of another zone", "32USA7166639110"},
        {"a square outside its band", "32TNA7166639110"},
        {"a polar band", "32ANA7166639110"},
    };
    for (const Case &c : cases) {
        int zone = 0;
        char hemisphere = 0;
        double easting = 0, northing = 0;
        EXPECT_EQ(G::mgrsToUtm(c.text, &zone, &hemisphere, &easting, &northing), G::MgrsString)
            << c.fault;
    }
}

TEST_F(UtmTest, referencesLeadBackToTheirPositionAllOverTheEarth)
{
    // Start and steps keep within the latitudes that UTM covers and give about 8300 positions, in
    // both hemispheres and all zones.
    for (double latitude = -79.7; latitude < 84; latitude += 3.1) {
        for (double longitude = -179.9; longitude < 180; longitude += 2.3) {
            G::setUtmParameters(6378137, 1 / 298.257223563, 0);
            ASSERT_EQ(convert(latitude, longitude), 0);
            std::string text;
            ASSERT_EQ(G::utmToMgrs(zone, hemisphere, easting, northing, 5, &text), 0);

            int zoneBack = 0;
            char hemisphereBack = 0;
            double eastingBack = 0, northingBack = 0;
            ASSERT_EQ(G::mgrsToUtm(text, &zoneBack, &hemisphereBack, &eastingBack, &northingBack),
                      0)
                << text;
            EXPECT_EQ(zoneBack, zone);
            EXPECT_EQ(hemisphereBack, hemisphere);
            // Five digits round to whole metres, so up to half a metre is lost; the rest of the
            // tolerance is for floating-point error.
            EXPECT_NEAR(eastingBack, easting, 0.5001) << text;
            EXPECT_NEAR(northingBack, northing, 0.5001) << text;
        }
    }
}
