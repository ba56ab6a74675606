/*
 * Checks the parts of the device code that need no receiver: settings saved and loaded as XML
 * text, the reason given for a refusal, and the shortening of names. The settings go round through
 * saved() and load(), which have to use the same root name, "Test".
 */
#include "gps/devices/GpsDevices.h"

#include "core/XML_File.h"
#include "gps/devices/GPSMaus.h"
#include "gps/devices/TransferNames.h"
#include "tests/gps/Records.h"

namespace {

QString saved(const GpsDevices &devices)
{
    XML_File root;
    root.openStringForSave("Test");
    devices.saveSettings(root);
    return root.closeToString();
}

bool load(GpsDevices &devices, const QString &text)
{
    XML_File root;
    return root.openStringForLoad(text, "Test") && devices.loadSettings(root);
}

TEST(GpsDevicesTest, settingsComeBackAlsoInAnEditionWithFewerKinds)
{
    GpsDevices devices(8);
    devices.current = 3;
    GPSModels &magellan = devices.currentModel();
    magellan.setPort(5);
    magellan.setBaud(9600);
    magellan.setMaxTrackPoints(7);
    magellan.setMaxRoutePoints(0);
    magellan.setDistributeTrackPoints(false);
    magellan.setDistributeRoutePoints(false);
    magellan.setConnectionType(GPSModels::Usb);

    GpsDevices fewer(6), again(8);
    ASSERT_TRUE(load(fewer, saved(devices)));
    // The kind at index 3 of eight lies at index 2 of six, so the choice cannot be carried over as
    // a bare index. The text saved from the shorter list still gives back all eight kinds
    // unchanged.
    EXPECT_EQ(fewer.current, 2);
    ASSERT_TRUE(load(again, saved(fewer)));
    EXPECT_EQ(saved(again), saved(devices));
    EXPECT_EQ(again.currentModel().getBaud(), 9600);

    ASSERT_TRUE(load(again, saved(devices).replace("<Connectiontype>1", "<Connectiontype>3")));
    EXPECT_EQ(again.currentModel().getConnectionType(), GPSModels::Usb);
    // The replacement hits opening and closing tags alike, so the text stays well-formed and
    // load() fails because the entry is missing.
    for (const char *missing : {"NumModels", "Model_1", "Type", "Selected_Model"})
        EXPECT_FALSE(load(again, saved(devices).replace(missing, "Other"))) << missing;
}

TEST(GpsDevicesTest, aRefusalNamesTheWidestReason)
{
    GPSMaus mouse;
    GpsRoute route("");
    EXPECT_FALSE(mouse.loadRoute(0, route));
    EXPECT_EQ(mouse.takeLastError(), "Es können keine Routen verwaltet werden.");
    EXPECT_EQ(mouse.takeLastError(), "");

    // Once tracks are supported in general, the refusal speaks of the single track instead.
    struct : GPSMaus
    {
        bool supportsTracks() override { return true; }
    } logger;
    GpsTrack track("");
    EXPECT_FALSE(logger.loadTrack(0, track));
    EXPECT_EQ(logger.takeLastError(), "Es kann kein einzelner Track geladen werden.");
    EXPECT_EQ(logger.getTrackCount(), -1);
    EXPECT_EQ(logger.takeLastError(), "");
}

TEST(TransferNamesTest, noNameComesTwiceHoweverMany)
{
    TransferNames few;
    EXPECT_EQ(few.addWaypoint("H-tte-AA", 8), "H-tte-AA");
    EXPECT_EQ(few.addWaypoint("H-tte", 8), "H-tte");
    // "-AA" is already taken by the plain name added first, so the second "H-tte" gets "-AB": 5 +
    // 3 = 8 characters.
    EXPECT_EQ(few.addWaypoint("H-tte", 8), "H-tte-AB");

    TransferNames tracks, waypoints;
    for (int i = 0; i < 1000; ++i) {
        const QString track = tracks.addTrack("Rundweg-Nord-");
        const QString waypoint = waypoints.addWaypoint("Gipfelkr", 8);
        ASSERT_FALSE(hasInvalidCharacters(track + waypoint));
        ASSERT_EQ(track.size() + waypoint.size(), 13 + 8);
    }
}

} // namespace
