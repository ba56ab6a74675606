/*
 * Tests the conversion of positions between longitude and latitude, the national grids and the
 * map, and their texts in both directions. Tables of cases hold known positions, and most tests
 * first choose a map or display system because the later calls depend on it. The CoordManager is
 * one shared object; it is destroyed after each test, so that systems, origin and listeners don't
 * reach the next one.
 */
#include "core/CoordManager.h"

#include "core/IWinCoordWidget.h"

#include <QLocale>
#include <gtest/gtest.h>

struct CoordManagerTest : testing::Test
{
    // Bound when the fixture is made, which creates a new instance after the last one was
    // destroyed. It must not be used after TearDown().
    CoordManager &coords = *CoordManager::instance();

    void TearDown() override { CoordManager::destroyInstance(); }

    // Both texts in one string, so that a case can state them together.
    QString texts(double longitude, double latitude, bool withCaptions = false)
    {
        QString x, y;
        coords.formatPosition(longitude, latitude, &x, &y, withCaptions);
        return x + " | " + y;
    }
};

struct Listener : IWinCoordWidget
{
    int updates = 0;
    void updateDisplay() override { ++updates; }
};

// A tolerance of 0 demands the exact values.
static void expectNear(const P2D &p, double x, double y, double tolerance)
{
    EXPECT_NEAR(p.x, x, tolerance);
    EXPECT_NEAR(p.y, y, tolerance);
}

TEST_F(CoordManagerTest, convertsEveryGridThereAndBack)
{
    const struct
    {
        const char *name;
        int system, zone;
        // Longitude before latitude, and easting before northing. In Gauss-Krüger and UTM the
        // easting begins with the zone: 3500074 lies in zone 3 and 32500000 in zone 32.
        P2D geographic, grid;
    } cases[] = {
        {"Gauss-Krueger", CoordSystem::GaussKrueger, 3, {9, 50}, {3500074.183, 5540406.662}},
        {"LuRef", CoordSystem::LuRef, 0, {6.13, 49.6117}, {77244.797, 75231.092}},
        {"CH1903", CoordSystem::Ch1903, 0, {7.438632495, 46.951082877}, {600000.006, 200000.012}},
        {"BMN", CoordSystem::Bmn, -1, {16.37, 48.2}, {752814.760, 340177.453}},
        {"UTM", CoordSystem::Utm, 32, {9, 50}, {32500000, 5538630.703}},
    };
    // Fails when a system is added without a case for it here.
    EXPECT_EQ(std::size(cases), CoordSystem::Last) << "every system but the geographic one";
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        coords.setMapSystem(c.system, c.zone);
        // Map positions are grid positions less this origin: the easting 3500074.183 becomes
        // 3499074.183 on the map.
        coords.setOrigin(1000, 2000);
        expectNear(coords.geographicToGrid(c.geographic), c.grid.x, c.grid.y, 0.01);
        expectNear(coords.geographicToMap(c.geographic), c.grid.x - 1000, c.grid.y - 2000, 0.01);
        // Degrees: a millionth is about 0.1 m on the ground, while the grid values above are held
        // to 1 cm.
        expectNear(coords.gridToGeographic(c.grid), c.geographic.x, c.geographic.y, 1e-6);
        expectNear(coords.mapToGeographic(c.grid.x - 1000, c.grid.y - 2000), c.geographic.x,
                   c.geographic.y, 1e-6);

        // Without a zone it follows from the position.
        expectNear(coords.geographicToSystem(c.geographic, c.system, -1), c.grid.x, c.grid.y, 0.01);
        expectNear(coords.systemToGeographic(c.grid, c.system, -1), c.geographic.x, c.geographic.y,
                   1e-6);
    }
}

TEST_F(CoordManagerTest, aSystemWithoutAGridGivesNoGridPosition)
{
    coords.setOrigin(1000, 2000);
    // The geographic system has no grid, and the two others lie just outside the valid range. All
    // three must give exactly 0, 0 instead of a position that looks real.
    for (const int system : {int(CoordSystem::Geographic), CoordSystem::Last + 1, -1}) {
        coords.setMapSystem(system, 3);
        expectNear(coords.geographicToMap(9, 50), 0, 0, 0);
        expectNear(coords.gridToGeographic(3500000, 5540000), 0, 0, 0);
    }
    // Asked for directly, the geographic system returns the position unchanged.
    expectNear(coords.geographicToSystem(9, 50, CoordSystem::Geographic, 3), 9, 50, 0);
}

TEST_F(CoordManagerTest, knowsWhetherAPositionLiesOnTheMap)
{
    coords.setMapSystem(CoordSystem::GaussKrueger, 3);
    // Before a map box is set, no position is on the map.
    EXPECT_FALSE(coords.isInsideMap(9, 50));
    // The box is in grid coordinates, one kilometre each way. 9°, 50° falls on about 3500074,
    // 5540407 and so inside; a tenth of a degree further east is some 7 km away.
    coords.setMapBox({{3500000, 5540000}, {3501000, 5541000}});
    EXPECT_TRUE(coords.isInsideMap(9, 50));
    EXPECT_FALSE(coords.isInsideMap(9.1, 50));
}

TEST_F(CoordManagerTest, anotherDisplaySystemReachesEveryListenerOnce)
{
    Listener first, second, third;
    for (Listener *listener : {&first, &second, &third})
        coords.addListener(listener);
    coords.removeListener(&second);
    // Removing a listener that is already gone does nothing; above all, the third one must still
    // get its update.
    coords.removeListener(&second);

    coords.setDisplaySystem(CoordSystem::Ch1903, 2);
    EXPECT_EQ(first.updates, 1);
    EXPECT_EQ(second.updates, 0);
    EXPECT_EQ(third.updates, 1);
    // The Swiss grid calls the easting y and the northing x, so the captions are the other way
    // round.
    EXPECT_EQ(coords.getXCaption(), "y: ");
    EXPECT_EQ(coords.getYCaption(), "x:   ");

    coords.setDisplaySystem(CoordSystem::GaussKrueger, 0);
    // Each system remembers its own sub type, even while another one is displayed.
    EXPECT_EQ(coords.getSystemInfo(CoordSystem::Ch1903).subType, 2);
}

TEST_F(CoordManagerTest, aSystemTypeOutOfADamagedSettingsFileIsIgnored)
{
    // Neither setter may take such a number as an index. The display stays with Gauss-Krüger, and
    // the description of the unknown system is empty.
    for (const int system : {-1, 100, 123456789}) {
        coords.setDisplaySystem(system, 1);
        coords.setRememberedSubType(system, 1);
        EXPECT_EQ(coords.getDisplaySystem(), CoordSystem::GaussKrueger);
        EXPECT_TRUE(coords.getSystemInfo(system).zones.empty());
    }
}

TEST_F(CoordManagerTest, describesZonesAndStepsOfASystem)
{
    const CoordSystemInfo utm = coords.getSystemInfo(CoordSystem::Utm);
    ASSERT_EQ(utm.zones.size(), 4u);
    EXPECT_EQ(utm.zones[3].number, 34);
    // The middle meridian of a UTM zone is 6 times its number less 183, so zone 34 has 21°.
    EXPECT_EQ(utm.zones[3].centralMeridian, 21);
    ASSERT_EQ(utm.steps.size(), 18u);
    EXPECT_EQ(utm.steps[1], 20);
    // Eighteen steps that reach 5,000,000 and have 20 in second place fit the row 10, 20, 50 over
    // six powers of ten.
    EXPECT_EQ(utm.steps[17], 5e6);
    EXPECT_EQ(utm.subSystemNames[1], "MGRS (UTMRef)");

    const CoordSystemInfo geographic = coords.getSystemInfo(CoordSystem::Geographic);
    ASSERT_EQ(geographic.steps.size(), 44u);
    // Ten seconds of arc, as a part of a degree.
    EXPECT_DOUBLE_EQ(geographic.steps[35], 1 / 360.0);
    EXPECT_EQ(geographic.steps[43], 20);
    EXPECT_NEAR(coords.getSystemInfo(CoordSystem::Bmn).zones[2].west, 14.833333333333332, 1e-12);
}

TEST_F(CoordManagerTest, showsPositionsInEveryForm)
{
    // The angles hold the edge cases: 59.99999999° must carry over to 60° 0' instead of showing 60
    // seconds, -0.1275° keeps its minus before a zero degree, and -1e-9° loses it because all that
    // is shown is zero. A position at 60° east has no UTM text and gives "Error" with an empty
    // second half.
    const struct
    {
        int system, subType;
        P2D position;
        bool withCaptions;
        QString texts;
    } cases[] = {
        {0, 0, {9, 50}, false, "3500074 | 5540407"},
        {0, 7, {9, 50}, true, "Rechts: 3500074.1835 | Hoch: 5540406.6624"},
        {1, 0, {8.5, 47.25}, false, "8° 30' 0.00\" | 47° 15' 0.00\""},
        {1, 0, {8.5, 59.99999999}, false, "8° 30' 0.00\" | 60° 0' 0.00\""},
        {1, 1, {8.5, 47.26}, true, "Länge: 8° 30.0000' | Breite: 47° 15.6000'"},
        {1, 9, {8.5, -47.25}, false, "8.500000° | -47.250000°"},
        {1, 0, {-3.7, -1e-9}, false, "-3° 42' 0.00\" | 0° 0' 0.00\""},
        {1, 1, {-0.1275, -33.9}, false, "-0° 7.6500' | -33° 54.0000'"},
        {2, 0, {9, 48.5}, false, "32 500000 | 5371876"},
        {2, 0, {9, 48}, true, "32T Rechts: 500000.0 | Hoch: 5316300.2"},
        {2, 1, {10, 50}, false, "32U NA 71666... | 32U NA ...39110"},
        {2, 1, {10, 50}, true, "32U NA Rechts: 71666 | Hoch: 39110"},
        {2, 1, {60, 50}, false, "Error | "},
        {4, 1, {7.438632495, 46.951082877}, true, "Rechts: 600000.0 | Hoch: 200000.0"},
    };
    for (const auto &c : cases) {
        coords.setDisplaySystem(c.system, c.subType);
        // Compared as std::string, so that a failure prints readable text.
        EXPECT_EQ(texts(c.position.x, c.position.y, c.withCaptions).toStdString(),
                  c.texts.toStdString());
    }
    coords.setDisplaySystem(CoordSystem::GaussKrueger, 7);
    // Called for its effect: formatting brings the sub type 7 down to 4, the highest for this
    // system. That is also why the case with 7 above shows four decimals.
    texts(9, 50);
    EXPECT_EQ(coords.getDisplaySubType(), 4);
}

TEST_F(CoordManagerTest, readsBackWhatItShows)
{
    // All six systems, each with its first two sub types.
    for (int system = 0; system <= 5; ++system) {
        for (const int subType : {0, 1}) {
            coords.setDisplaySystem(system, subType);
            QString x, y;
            coords.formatPosition(9, 48.5, &x, &y);
            SCOPED_TRACE((x + " | " + y).toStdString());
            // Starts as false, so that a parser which never sets it fails the test.
            bool isRead = false;
            const P2D position = coords.parsePosition(x, y, &isRead);
            EXPECT_TRUE(isRead);
            // About three metres in latitude, since some of the texts are rounded to whole metres.
            expectNear(position, 9, 48.5, 3e-5);
        }
    }
}

TEST_F(CoordManagerTest, readsAnglesAsPeopleTypeThem)
{
    // Marks may be missing or surrounded by blanks: in "8° 30" the last number counts as minutes.
    // The sign holds for the whole angle, also before a zero: -0° 7' 39" is -(7 / 60 + 39 / 3600)
    // = -0.1275.
    const struct
    {
        const char *text;
        double degrees;
    } cases[] = {
        {"8.5", 8.5},
        {"8,5", QLocale().decimalPoint() == ',' ? 8.5 : 0}, // else refused
        {"48.123", 48.123},
        {"8°30'", 8.5},
        {"8° 30", 8.5},
        {"8°30'36\"", 8.51},
        {"30'", 0.5},
        {"-3° 42'", -3.7},
        {" -0° 7' 39\" ", -0.1275},
        {"-30'", -0.5},
        {"-180", -180},
    };
    coords.setDisplaySystem(CoordSystem::Geographic, 0);
    for (const auto &c : cases) {
        SCOPED_TRACE(c.text);
        // A refused text gives 0, which is what "8,5" must yield where the decimal sign is a
        // point.
        EXPECT_NEAR(coords.parsePosition(c.text, "50").x, c.degrees, 1e-9);
    }
}

TEST_F(CoordManagerTest, refusesTypingErrorsAndWhatIsNotOnEarth)
{
    using namespace CoordSystem;
    // The texts fail for different reasons: a letter o typed for a zero, a missing half, a digit
    // too many, a sign inside an angle, or a place beyond 180° or the pole. "inf" and "1e30" are
    // here because common number parsers accept them.
    const struct
    {
        int system;
        const char *x, *y;
    } cases[] = {
        {GaussKrueger, "344664o", "5540407"},
        {GaussKrueger, "3446640", ""},
        {GaussKrueger, "-446640", "5540407"},
        {GaussKrueger, "1e30", "5540407"},
        {GaussKrueger, "3446640", "55404070"},
        {GaussKrueger, "3446640", "45540407"}, // once round the earth
        {Utm, "32 571666", "1e39"},
        {Utm, "32 571666", "55391100"},
        {Utm, "32U NA 7166o...", "32U NA ...39110"},
        {LuRef, "80000", "1e30"},
        {Ch1903, "60000000", "200000"},
        {Bmn, "abc", "300000"},
        {Geographic, "Ost", "50"},
        {Geographic, "inf", "50"},
        {Geographic, "-", "50"},
        {Geographic, "8", ""},
        {Geographic, "8° 3o'", "50"},
        {Geographic, "8° 30' W", "50"},
        {Geographic, "8° -30'", "50"},
        {Geographic, "181", "50"},
        {Geographic, "8", "-90° 1'"},
    };
    for (const auto &c : cases) {
        coords.setDisplaySystem(c.system, 0);
        // Starts as true, so that the refusal must really be written to it.
        bool isRead = true;
        coords.parsePosition(c.x, c.y, &isRead);
        EXPECT_FALSE(isRead) << c.x << " | " << c.y;
    }
}

TEST_F(CoordManagerTest, readsUtmAndMgrsTexts)
{
    // The accepted cases all name one place. The reference has only the last five digits of each
    // value: 571666 and 5539110 become 71666 and 39110 in the square NA. Joined digits are split
    // in the middle, and small letters are as good as capitals.
    const struct
    {
        const char *name;
        QString x, y;
        bool isRead;
    } cases[] = {
        {"zone in front", "32571666", "5539110", true},
        {"zone apart", "32 571666", "5539110", true},
        {"both halves", "32U NA 71666...", "32U NA ...39110", true},
        {"one text in x", "32una7166639110", "", true},
        {"one text in y", "", "32UNA 71666 39110", true},
        {"split over both", "32UNA71666", "39110", true},
        {"halves of two squares", "32U NA 71666...", "32U MA ...39110", false},
        {"no zone", "571666", "5539110", false},
        {"zone 30", "30571666", "5539110", false},
        {"reference of zone 30", "30UWA7166639110", "", false},
        {"southern band", "32HNA7166639110", "", false},
        {"far too long", "32UNA" + QString(40, '7'), "", false},
        {"nothing", "", "", false},
    };
    coords.setDisplaySystem(CoordSystem::Utm, 1);
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        // Neither the expected position nor the 0, 0 of a refusal, so both values must be written
        // in either case.
        double longitude = 1, latitude = 1;
        EXPECT_EQ(coords.parsePosition(c.x, c.y, &longitude, &latitude), c.isRead);
        expectNear({longitude, latitude}, c.isRead ? 10 : 0, c.isRead ? 50 : 0, 3e-5);
    }
}

TEST_F(CoordManagerTest, aTypedEastingStaysWhereItIs)
{
    coords.setDisplaySystem(CoordSystem::Utm, 0);
    QString x, y;
    // The text goes to degrees and back. Neither the zone nor the last metre may change on the
    // way, or a typed position would creep each time it is shown.
    coords.formatPosition(coords.parsePosition("33 603694", "5339111"), &x, &y, false);
    EXPECT_EQ(x + ' ' + y, "33 603694 5339111");
}

TEST_F(CoordManagerTest, aShortGaussKruegerEastingLiesInZone3)
{
    coords.setDisplaySystem(CoordSystem::GaussKrueger, 0);
    // Six digits lack the zone in front, so 500074 is read as 3500074.
    expectNear(coords.parsePosition("500074", "5540407"), 9, 50, 1e-5);
    // A seventh digit in front does choose the zone: 4 has its middle meridian at 4 * 3 = 12°. The
    // round easting isn't the exact grid value of 12°, hence the wider tolerance.
    expectNear(coords.parsePosition("4500000", "5540407"), 12, 50, 1e-2);
}
