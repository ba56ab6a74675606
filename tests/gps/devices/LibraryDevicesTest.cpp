#include "gps/devices/GPSMagellan.h"
#include "gps/devices/SuuntoGPS.h"

#include "tests/gps/Records.h"
#include "tests/gps/devices/module/StandIn.h"

#include <QSet>

namespace {

const QString standInFile = "libgps_stand_in.so";
const QString foreignLibrary = "libm.so.6";

template <class Model>
struct WithStandIn : testing::Test
{
    WithStandIn() { held = {}; }
    std::string error() { return model.takeLastError().toStdString(); }

    // The order of these members matters: held needs the loaded library, and the model opens the
    // same file, so that both reach one state.
    QLibrary library{driverLibraryPath(standInFile)};
    StandIn &held = *reinterpret_cast<decltype(&standIn)>(library.resolve("standIn"))();
    Model model{driverLibraryPath(standInFile)};
};

using SuuntoTest = WithStandIn<SuuntoGPS>;
using MagellanTest = WithStandIn<GPSMagellan>;

TEST_F(SuuntoTest, tracksComeWithTheirValues)
{
    // Degrees arrive as ten-millionths, so 481000000 is 48.1. Speed 250 becomes 2.5, and 65535
    // must become 6553.5 and not a negative value.
    held.suuntoTracks = {{}, {{2005, 2, 1, 12, 34, 56, 481000000, -115000000, 520, 250, 65535}}};
    GpsTrack track = makeTrack("alt", 2);
    // Number 7 lies beyond the two held tracks and yields the last one, Track 1; -1 further down
    // yields the first, which is empty. The old points of the target are replaced.
    ASSERT_TRUE(model.loadTrack(7, track));
    EXPECT_EQ(describe(track), "Track 1: -11.5/48.1/520 2005-02-01 12:34:56.0");
    EXPECT_EQ(track.points[0].speed, 2.5);
    EXPECT_EQ(track.points[0].extraValue, 6553.5);
    EXPECT_EQ(sizes(*model.loadAllTracks()), "Track 0 0, Track 1 1");

    held.results["GetTrackPoints"] = 1;
    EXPECT_FALSE(model.loadTrack(1, track));
    EXPECT_EQ(error(), "Trackpunkte konnten nicht gelesen werden.");
    EXPECT_EQ(track.getNumPoints(), 1);
    EXPECT_TRUE(model.loadTrack(-1, track)); // it has no points to ask for
    EXPECT_FALSE(model.loadAllTracks());
    EXPECT_EQ(error(), "Fehler beim Laden der Tracks.");
}

TEST_F(SuuntoTest, routesGoWholeAndComeBack)
{
    EXPECT_FALSE(model.loadAllRoutes());
    EXPECT_EQ(error(), "Konnte keine Routen laden.");
    GpsRoute route("Über den Berg und durchs Tal");
    // Digits beyond the ten-millionths are cut, not rounded: -11.50000009 becomes -115000000,
    // where rounding would give -115000001.
    route.addWaypoint({"A", -11.50000009, 48.50000009, 520.9});
    ASSERT_TRUE(model.sendRoutes({route, makeRoute("Lang", 250)}));
    EXPECT_EQ(held.suuntoRoutes[0].points[0].longitude + 0, -115000000);
    EXPECT_EQ(sizes(*model.loadAllRoutes()), "Über den Berg und d 1, Lang 250");

    held.results["GetRouteHeader"] = 1;
    EXPECT_EQ(model.getRouteName(0), "");
    ASSERT_TRUE(model.loadRoute(0, route));
    EXPECT_EQ(text(route.points), "A -11.5/48.5/520");
    // GetRoutePoints would still report success here, so the refusal comes from the count in the
    // header.
    held.suuntoRoutes[0].header.pointCount = 2'000'000;
    EXPECT_FALSE(model.loadRoute(0, route));
    EXPECT_EQ(error(), "Konnte Route nicht laden.");

    held.results["PutRoute"] = 1;
    EXPECT_FALSE(model.sendRoutes({route, route}));
    EXPECT_EQ(error(), "Übertragen der Routen fehlgeschlagen.");
    EXPECT_EQ(held.suuntoRoutes.size(), 3u);
}

TEST_F(SuuntoTest, theSearchSetsThePort)
{
    // SearchOnPort accepts the port stored under this name, so the single search succeeds once
    // searchOnPorts() has set port 3.
    held.results["SearchOnPorts"] = 3;
    EXPECT_FALSE(model.searchOnPort());
    EXPECT_TRUE(model.searchOnPorts() && model.searchOnPort());
    EXPECT_EQ(model.getPort(), 3);
}

TEST(MissingLibraryTest, isGivenAsTheReason)
{
    SuuntoGPS absent;
    EXPECT_FALSE(absent.supportsTracks() || absent.supportsSerial() || absent.loadAllWaypoints());
    EXPECT_EQ(absent.takeLastError(), "Suunto-DLL konnte nicht geladen werden.");
    SuuntoGPS incomplete(foreignLibrary);
    EXPECT_EQ(incomplete.getTrackCount(), -1);
    EXPECT_EQ(incomplete.takeLastError(), "Suunto-DLL fehlerhaft.");

    for (const QString &file : {driverLibraryPath("libnone.so"), foreignLibrary}) {
        GPSMagellan magellan(file);
        EXPECT_FALSE(magellan.loadAllTracks() || magellan.sendWaypoints({}));
        EXPECT_EQ(magellan.takeLastError(), "DLL konnte nicht geladen werden.");
    }
}

TEST_F(MagellanTest, aNameMayFillItsField)
{
    GpsWaypoint point("Gipfelkreuz", 11.5, 48.1);
    point.setComment("X");
    ASSERT_TRUE(model.sendWaypoints({point}));
    EXPECT_EQ(text(*model.loadAllWaypoints()), "Gipfelkr (X) 11.5/48.1/0");
    ASSERT_TRUE(model.sendWaypoint(point));
    EXPECT_EQ(text(*model.loadAllWaypoints()), "Gipfelk (X) 11.5/48.1/0");
}

TEST_F(MagellanTest, routesAndWaypointsShareOneTable)
{
    ASSERT_TRUE(model.sendRoutes({makeRoute("Rundwanderung", 2), makeRoute("B", 3)}));
    EXPECT_EQ(text(*model.loadAllWaypoints()), "");

    auto &[waypoints, routes] = held.magellanTables;
    // Route points count from 1. Number 99 leads nowhere, which frees WP10 for the plain list of
    // waypoints that no route uses. WP11 at 0/0 and Pol at latitude 95 are dropped from both
    // lists.
    routes[1].points[0] = 99;
    waypoints[3].latitude = waypoints[3].longitude = 0;
    waypoints.push_back({95, 1, 0, 0, "Pol", "", ""});
    EXPECT_EQ(text(*model.loadAllRoutes()), "Rundwan: WP00 (WP00) 11.5/48.1/0, "
                                            "WP01 (WP01) 11.6/48.2/0; B: WP12 (WP12) 11.7/48.3/0");
    EXPECT_EQ(text(*model.loadAllWaypoints()), "WP10 (WP10) 11.5/48.1/0");
}

TEST_F(MagellanTest, ofAFullerReceiverWhatFitsIsLoadedAndTheRestIsTold)
{
    auto &[waypoints, routes] = held.magellanTables;
    held.magellanTrack.assign(2001, {48, 11});
    waypoints.assign(503, {48, 11, 0, 0, "A", "", ""});
    routes.assign(20, {"Tour", 1, {503}});
    EXPECT_EQ(model.loadAllRoutes()->at(19).getNumPoints(), 1);
    EXPECT_EQ(error(), "");

    routes.push_back({"Rest", 1, {1}});
    EXPECT_EQ(model.loadAllRoutes()->size(), 20u);
    EXPECT_EQ(error().find("Es wurden nur die ersten 20 von 21 Routen"), 0u);
    // Of the 503 waypoints the routes use numbers 503 and 1, the latter through the route that was
    // not loaded, which leaves 501.
    EXPECT_EQ(model.loadAllWaypoints()->size(), 500u);
    EXPECT_EQ(error(), "Es wurden nur die ersten 500 von 501 Wegpunkten übertragen.");
    EXPECT_EQ(sizes(*model.loadAllTracks()), "Track 2000");
    EXPECT_EQ(error(), "Es wurden nur die ersten 2000 von 2001 Trackpunkten übertragen.");
}

TEST_F(MagellanTest, whatDoesNotFitIsLeftOutAndTold)
{
    const auto &[waypoints, routes] = held.magellanTables;
    EXPECT_FALSE(model.sendWaypoints(makeRoute("", 600).points));
    EXPECT_EQ(error(), "Es wurden nur die ersten 500 von 600 Wegpunkten übertragen.");
    EXPECT_EQ(waypoints.size(), 500u);
    EXPECT_FALSE(model.sendRoute(makeRoute("Tour", 45)));
    EXPECT_EQ(error(), "Es wurden nur die ersten 30 von 45 Punkten der Route \"Tour\" übertragen.");
    EXPECT_FALSE(model.sendRoutes(std::vector(21, makeRoute("Tour", 2))));
    EXPECT_EQ(routes.size(), 20u);
    // Routes are sent whole or not at all when the 500 waypoints run out: 16 routes of 30 points
    // take 480, a 17th would need 510.
    EXPECT_FALSE(model.sendRoutes(std::vector(20, makeRoute("Tour", 30))));
    EXPECT_EQ(error(), "Es wurden nur die ersten 16 von 20 Routen übertragen.");

    QSet<QString> names;
    for (const MagellanWaypointRecord &point : waypoints)
        names += point.name;
    EXPECT_EQ(names.size(), 480);

    held.results["UploadToGPS"] = -26;
    EXPECT_FALSE(model.sendRoute(makeRoute("Tour", 45)));
    EXPECT_EQ(error(), "Wegpunktname ist nicht eindeutig.");
}

TEST_F(MagellanTest, theTrackLosesOnlyItsEmptyRecords)
{
    const struct
    {
        int limit;
        bool distribute;
        // The limit of 2 takes effect only with distribution switched on, and a limit of 0 means
        // none.
        std::size_t sent;
    } cases[] = {{2, true, 2}, {2, false, 3}, {0, true, 3}};
    for (const auto &c : cases) {
        model.setMaxTrackPoints(c.limit);
        model.setDistributeTrackPoints(c.distribute);
        ASSERT_TRUE(model.sendTracks({makeTrack("Tour", 3)}));
        EXPECT_EQ(held.magellanTrack.size(), c.sent);
    }
    held.magellanTrack[1].latitude = 0;
    EXPECT_EQ(text(*model.loadAllTracks()), "Track: 11.5/48.1/0, 11.7/48.3/0");
    held.results["DownloadTrackFromGPS"] = -3;
    EXPECT_FALSE(model.loadAllTracks());
    EXPECT_EQ(error(), "Kein GPS gefunden.");
}

} // namespace
