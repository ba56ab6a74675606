/*
 * Rides courses built from points of distance and height and checks power, camera, markers, places
 * and what gets stored. The fixture points the application's callbacks at the global host, so a
 * test reads there what would have been drawn. A test adds riders, sets the route, starts, and
 * only then feeds device values and lets seconds pass. The first second of a ride brings no
 * distance, which the expected positions take into account.
 */
#include "tests/training/control/Ride.h"
#include "training/plugin/KeyMapper.h"

namespace {

struct Host
{
    std::map<int, P2D> markers;
    P3D eye;
    double markerSize = 0;
    std::map<int, QString> inlays;
} host;

struct MapCourseTest : Ride
{
    MapCourseTest()
    {
        // The callbacks write to this one global, so without the reset the markers and inlays of
        // an earlier test would remain.
        host = {};
        HostCallbacks &calls = ApplicationProxy::instance()->callbacks();
        calls.get3DFrom2D = [](double x, double y) { return V3D(x, y, 50); };
        calls.setPosition = [](double x, double y, int rider) { host.markers[rider] = P2D(x, y); };
        calls.setPositionSize = [](double size, double) { host.markerSize = size; };
        calls.set3DPosition = [](double x, double y, double z, double, double, double) {
            host.eye = P3D(x, y, z);
        };
        calls.setInlayPOIText = [](int inlay, QString value, QString caption) {
            host.inlays[inlay] = value + '|' + caption;
            return true;
        };
    }

    void startAt(double speed)
    {
        ASSERT_TRUE(start());
        as<DeviceErgoMeter>().setGear(8);
        set(DataId::Speed, speed);
    }
};

TEST_F(MapCourseTest, thePowerFollowsTheSlopeEvenWherePointsCoincide)
{
    addRider(DeviceKind::Ergometer).setLimitPower(200);
    // The doubled points make stretches of no length, where height over distance would be 0 / 0.
    // The last stretch rises 20 m in 200 m, the 10 % expected below.
    setRoute({{0, 0}, {0, 0}, {100, 0}, {100, 0}, {300, 20}});
    startAt(20);
    ride(1);
    EXPECT_NEAR(power(), 83.57, 0.01);
    control.setCalculationParameters(true, 0, 0);
    set(DataId::Speed, 36);
    ride(1);
    EXPECT_NEAR(power(), 0.2 * (230 + 90 * 9.81 * 10 * 0.008) * 1.03, 1e-6);

    rideUntil(12);
    EXPECT_NEAR(shown[0][DisplayData::Gradient], 10, 1e-6);
    EXPECT_EQ(as<DeviceErgoMeter>().getGear(), 7) << "too hard for him";
    rideUntil(60);
    EXPECT_TRUE(isOver());
    EXPECT_EQ(stored().getTrainingData().back().getCoordY(), 300);
}

TEST_F(MapCourseTest, theCameraFollowsTheRiderAlsoBetweenTheDevicesReports)
{
    SLCameraPositions &cameras = *SLConfig::instance()->getCameraPositions();
    cameras.clear();
    cameras.add("Hinten", 100, 300, 0);
    cameras.add("Seite", 100, 300, 90);
    cameras.setSignFactor(1);
    addRider(DeviceKind::Ergometer).setRouteUnit(1);
    setRoute({{0, 0}, {500, 0}, {1000, 0}});
    startAt(36);
    // The rider starts at y 0 and get3DFrom2D gives him z 50, so 300 behind is -300 and 100 above
    // is 150.
    EXPECT_EQ(host.eye, P3D(1000, -300, 150));
    EXPECT_EQ(host.markerSize, 0.075);

    windows.shown = TrainingWindows::View::Fullscreen;
    ride(11);
    EXPECT_EQ(host.inlays[DisplayData::Time], "00:00:11|Zeit");
    EXPECT_EQ(host.inlays[DisplayData::Speed], "22.4|Meilen/h");
    const auto tap = [](void (KeyMapper::*button)(bool, int)) {
        (KeyMapper::instance()->*button)(true, 0);
        (KeyMapper::instance()->*button)(false, 0);
    };
    tap(&KeyMapper::button3Pressed);
    clock.advance(250);
    control.timerPollDeviceData();
    // 36 km/h are 10 m/s: 100 m at second 11, and 2.5 m more for the 250 ms without a new report.
    EXPECT_NEAR(host.markers[0].y, 102.5, 1e-6);
    EXPECT_NEAR(host.eye.x, 1300, 1e-6);

    // After the second camera comes the 2D map, during which the eye stays where it was although
    // the rider goes on.
    tap(&KeyMapper::button3Pressed);
    ride(1);
    EXPECT_EQ(host.inlays[-1], "Cam 0|") << "the 2D map";
    EXPECT_NEAR(host.eye.y, 102.5, 1e-6);
}

TEST_F(MapCourseTest, aTreadmillRisesWithTheCourseAndCountsItsOwnDistance)
{
    addRider(DeviceKind::Treadmill);
    setRoute({{0, 0}, {100, 0}, {200, 5}});
    ASSERT_TRUE(start());
    set(DataId::Speed, 7.2);
    set(DataId::Distance, 110);
    ride(3);
    // The reported 110 m and two seconds at 2 m/s make 114 m, on the stretch that rises 5 m in 100
    // m.
    EXPECT_NEAR(shown[0][DisplayData::Distance], 0.114, 1e-9);
    EXPECT_NEAR(as<DeviceLaufband>().getTargetIncline(), 5, 1e-9);
}

TEST_F(MapCourseTest, aStudioRaceHasPlacesAndEndsWithItsLastRider)
{
    for (int i = 0; i < 3; ++i)
        addRider(DeviceKind::Ergometer);
    setRoute({{0, 0}, {4000, 0}});
    ASSERT_TRUE(start());
    const auto placesAt = [&](const std::vector<double> &kilometres) {
        for (int i = 0; i < 3; ++i)
            devices[i]->setKeptDistance(kilometres[i]);
        ride(1);
        return std::vector{shown[0][DisplayData::Place], shown[1][DisplayData::Place],
                           shown[2][DisplayData::Place]};
    };
    // Equal distances share a place and the next place is left out, hence 3 and not 2 for the last
    // rider.
    EXPECT_EQ(placesAt({2, 3.5, 3.5}), (std::vector<double>{3, 1, 1}));
    EXPECT_EQ(placesAt({2, 4.1, 3.5}), (std::vector<double>{3, 1, 2}));
    EXPECT_FALSE(isOver());
    placesAt({4.2, 4.1, 4.3});
    EXPECT_TRUE(isOver());
    EXPECT_EQ(stored(1).getDistance(), 4.1);
    EXPECT_EQ(stored(2).getDistance(), 4.3);
}

TEST_F(MapCourseTest, aPacerRidesAsBeforeWaitsForTheRiderAndIsNotStored)
{
    addRider(DeviceKind::Ergometer);
    setRoute({{0, 0}, {2000, 0}});
    startAt(36);
    ride(100);
    const SLTraining earlier = stored();
    startAt(18);
    ride(50);
    control.addPacer(earlier);
    // The same training added again must not give a second pacer.
    control.addPacer(earlier);
    ASSERT_EQ(control.getRiderCount(), 2);
    ride(20);
    EXPECT_NEAR(host.markers[0].y, 345, 1e-6);
    // The pacer is placed by the time of the whole ride, not since he joined: 69 s x 10 m/s = 690
    // m, where 20 s would give only 200 m.
    EXPECT_NEAR(host.markers[1].y, 690, 11); // a replay is up to a second late

    const double waitingAt = host.markers[1].y;
    setInfo(*devices[0], InfoId::Running, 0);
    ride(20);
    EXPECT_EQ(host.markers[1].y, waitingAt);
    control.endTraining(true);
    EXPECT_EQ(users[0].getTrainings().size(), 2u);
    EXPECT_TRUE(SLUser().getTrainings().empty());
    EXPECT_EQ(factory().count(), 1);
}

} // namespace
