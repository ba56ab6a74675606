/*
 * Tests how assumed speeds are read, from what a user types and from a settings file. Both keep
 * what is usable and leave out the rest without an error.
 */
#include "integration/profile/SpeedProfile.h"

#include "tests/support/Folder.h"

#include <QLocale>

TEST(SpeedProfileTest, takesOnlySensibleSpeeds)
{
    const struct
    {
        const char *typed;
        // Speed and pace share a limit: 0.1 min/km is 60 / 0.1 = 600 km/h.
        bool pace, isTaken;
    } cases[] = {{"0.1", true, true},    {"0.09", true, false}, {"16.659", true, true},
                 {"16.66", true, false}, {"600", false, true},  {"600.5", false, false},
                 {"nan", false, false},  {"zehn", false, false}};
    for (const auto &c : cases)
        EXPECT_EQ(parseSpeed(c.typed, c.pace).has_value(), c.isTaken) << c.typed;
    // The number is typed with the decimal sign of the user's locale, but the text comes back with
    // a point.
    EXPECT_EQ(speedText(*parseSpeed(QLocale::system().toString(10.5), false), false), "10.5");
    EXPECT_EQ(speedText(*parseSpeed("6", true), false), "10.0");
}

TEST(SpeedProfileTest, loadsWhatIsSoundOfAFile)
{
    const Folder folder;
    SpeedSettings settings;
    settings.load(folder.write("speeds.xml", R"(<Root><Current><Speed5>1.5</Speed5></Current>
        <count>2000000000</count><Profile_0><Speed0>1</Speed0></Profile_0>
        <Profile_2><Name>Rad</Name><SpeedM10>9</SpeedM10></Profile_2>
        <Profile_3><Name>Rad</Name></Profile_3><Profile_4><Name>-</Name></Profile_4>
        <Profile_5><Name>rad</Name></Profile_5></Root>)"));
    // Speeds missing from Current keep their standard, while those missing from a profile are 0.
    EXPECT_EQ(settings.assumedSpeeds.speed0, AssumedSpeeds::standard().speed0);
    EXPECT_EQ(settings.assumedSpeeds.speed5, 1.5);
    // Profile 0 has no name, 3 repeats one, and 4 is called "-", so all three are dropped. The gap
    // at 1 does not end the reading, and "rad" differs from "Rad".
    ASSERT_EQ(settings.speedProfiles.size(), 2u);
    EXPECT_TRUE(settings.speedProfiles[0] == (AssumedSpeeds{0, 0, 0, 0, 9}));
    EXPECT_EQ(settings.speedProfiles[1].name, "rad");
}
