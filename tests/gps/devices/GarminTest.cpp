/*
 * Checks what GarminGPS sends through a GarminLink and how it reads lists back, without a
 * receiver. RecordingLink keeps the last text and returns it for any kind of list, so a test can
 * send a list, look at the raw fields and load the same text again, or put in one of its own with
 * hold. error takes the message of the call just before.
 */
#include "gps/devices/GarminGPS.h"

#include "tests/gps/Records.h"
#include "tests/support/PseudoTerminal.h"

#include <QFileInfo>

#include <sys/stat.h>
#include <sys/syscall.h>
#include <thread>

namespace {

/// A receiver on one port that keeps the last text.
struct RecordingLink : GarminLink
{
    int port = 1;
    QByteArray held;

    std::optional<QByteArray> read(List, int asked) override
    {
        return asked == port ? std::optional(held) : std::nullopt;
    }
    bool write(List, int asked, const QByteArray &text) override
    {
        if (asked == port)
            held = text;
        return asked == port;
    }
};

struct GarminTest : testing::Test
{
    // The model owns the link, so this reference holds only as long as the model. It has to be
    // declared first, as the model is built from it.
    RecordingLink &link = *new RecordingLink;
    GarminGPS model{std::unique_ptr<GarminLink>(&link)};

    // The fields are separated by null bytes, shown here as bars.
    std::string sent() const { return QByteArray(link.held).replace('\0', '|').toStdString(); }
    void hold(QByteArray text) { link.held = text.replace('|', '\0'); }
    std::string error() { return model.takeLastError().toStdString(); }
};

TEST_F(GarminTest, listsTravelAsFieldsAndNoNameEndsThemEarly)
{
    ASSERT_TRUE(model.sendTrack(makeTrack("A", 2)));
    EXPECT_EQ(sent(), "100|A|11.500000|48.100000|0.000000|11.600000|48.200000|0.000000|||");
    EXPECT_EQ(text(*model.loadAllTracks()), "A: 11.5/48.1/0, 11.6/48.2/0");

    GpsRoute route("");
    // An empty name would read as the end of the list, so Route and WP1 fill in, and the tab
    // becomes a space. The altitude 3 is sent as 0 and does not come back.
    route.points = {{"a\tb", 1, 2, 3}, {"", 4, 5}};
    ASSERT_TRUE(model.sendRoute(route));
    EXPECT_EQ(sent(), "100|Route|a b|1.000000|2.000000|0|WP1|4.000000|5.000000|0|||");
    EXPECT_EQ(text(*model.loadAllRoutes()), "Route: Route 1/2, Route 4/5");

    ASSERT_TRUE(model.sendWaypoints({{"SüdΩ", 1, 2, 3}, {"", 4, 5}}));
    // The literal is split, since the d would otherwise count as a further hex digit of the
    // escape.
    EXPECT_EQ(sent(), "100|S\xFC"
                      "d?|1.000000|2.000000|3.000000|WP1|4.000000|5.000000|0.000000||");
    EXPECT_EQ(text(*model.loadAllWaypoints()), "Süd? (Süd?) 1/2/3; WP1 (WP1) 4/5/0");
}

TEST_F(GarminTest, longLinesAreSplitOrCut)
{
    // 1200 points at a limit of 500 make 500, 500 and 200, or only the first 500 if they are not
    // distributed; 0 means no limit. The long track name is cut to 13 characters, and the number
    // takes the place of the last one. In the route's name it replaces the 13th and the rest
    // stays.
    const struct
    {
        const char *name;
        int count, limit;
        bool distribute;
        const char *tracks, *routes;
    } cases[] = {
        {"Tour", 1200, 500, true, "Tour 500, Tour1 500, Tour2 200",
         "Tour 500, Tour1 500, Tour2 200"},
        {"Cut", 1200, 500, false, "Cut 500", "Cut 500"},
        {"NoLimit", 1200, 0, true, "NoLimit 1200", "NoLimit 1200"},
        {"Empty", 0, 500, true, "Empty 0", "Empty 0"},
        {"abcdefghijklmno", 4, 2, true, "abcdefghijklm 2, abcdefghijkl1 2",
         "abcdefghijklmno 2, abcdefghijkl1no 2"},
    };
    for (const auto &c : cases) {
        model.setMaxTrackPoints(c.limit);
        model.setMaxRoutePoints(c.limit);
        model.setDistributeTrackPoints(c.distribute);
        model.setDistributeRoutePoints(c.distribute);
        ASSERT_TRUE(model.sendTrack(makeTrack(c.name, c.count)));
        EXPECT_EQ(sizes(*model.loadAllTracks()), c.tracks);
        ASSERT_TRUE(model.sendRoute(makeRoute(c.name, c.count)));
        EXPECT_EQ(sizes(*model.loadAllRoutes()), c.routes);
    }
}

TEST_F(GarminTest, usbIsTriedNextAndFailuresHaveTheirReason)
{
    link.port = GarminLink::usbPort;
    EXPECT_TRUE(model.sendRoutes({}));
    EXPECT_EQ(text(*model.loadAllTracks()), "");
    // The second point lacks its altitude and is dropped.
    hold("100|A|1|2|3|4|5");
    EXPECT_EQ(text(*model.loadAllTracks()), "A: 1/2/3");

    hold("");
    EXPECT_FALSE(model.loadAllRoutes());
    EXPECT_EQ(error(), "Es wurden keine Routen auf dem Gerät gefunden.");
    EXPECT_FALSE(model.loadAllWaypoints());
    EXPECT_EQ(error(), "Diese Version des Garmin-Protokolls kann nicht gelesen werden.");
    EXPECT_FALSE(model.sendTracks({}));
    EXPECT_EQ(error(), "Keine Tracks zum Übertragen ausgewählt.");

    link.port = 2;
    EXPECT_FALSE(model.loadAllTracks());
    EXPECT_EQ(error(), "Es wurde kein Garmin-GPS gefunden.");
    EXPECT_FALSE(model.sendTrack(makeTrack("A", 1)));
    EXPECT_EQ(error(), "Die Tracks konnten nicht übertragen werden.");
}

TEST_F(GarminTest, whoMayNotReadThePortIsToldWhichGroupMay)
{
    const PseudoTerminal line;
    const QByteArray port = qgetenv("AEROLUX_SERIAL_PORTS");
    const auto adviceFor = [&](mode_t permissions) {
        chmod(port, permissions);
        std::thread([&] {
            constexpr int nobody = 65534; // for this thread alone: root may read all
            // Raw system calls change the ids of this thread alone, where the library functions
            // would change the whole process. The user id goes last, as the right to change the
            // others ends with it.
            syscall(SYS_setgroups, 0, nullptr);
            syscall(SYS_setresgid, nobody, nobody, nobody);
            syscall(SYS_setresuid, nobody, nobody, nobody);
            link.port = 0;
            EXPECT_FALSE(model.loadAllTracks());
        }).join();
        return error();
    };
    const std::string plain = "Es wurde kein Garmin-GPS gefunden.";
    EXPECT_EQ(adviceFor(0444), plain);
    EXPECT_EQ(adviceFor(0000), plain) << "no group may";
    // Only now would belonging to the group help, so only now is it named, along with the port.
    const std::string told = adviceFor(0040);
    EXPECT_NE(told.find(QFileInfo(port).group().toStdString()), std::string::npos) << told;
    EXPECT_NE(told.find("\"Com 1\""), std::string::npos) << told;
}

} // namespace
