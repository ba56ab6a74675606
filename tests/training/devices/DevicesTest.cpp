#include "platform/WriteFile.h"
#include "tests/training/devices/StandInDevices.h"
#include "training/database/SLUserDB.h"
#include "training/devices/CustomEventKeyPanel.h"

#include <QThread>
#include <cmath>

namespace {

struct DevicesTest : StandInDevices
{
    // The clock has to move first, since the devices work out their new values from it when
    // triggered.
    void pass(int milliseconds)
    {
        clock.advance(milliseconds);
        factory().triggerAll();
    }

    // Device must match the kind: otherwise the cast gives null, and the next line already uses
    // the pointer. A simulation starts paused and counts as running only after the pause is
    // lifted.
    template <class Device>
    std::unique_ptr<Device> startSimulated(int kind)
    {
        std::unique_ptr<Device> device(
            dynamic_cast<Device *>(factory().addDemoDevice(kind).release()));
        EXPECT_TRUE(device->startTraining(0, 0));
        EXPECT_FALSE(device->isRunning());
        device->setSimulationPaused(false);
        return device;
    }
};

struct KeyListener : QObject
{
    QStringList heard;

    // The cast is unchecked, so nothing but key events may be posted to this object. A first press
    // also counts as pressed, so it has to be asked for before "held".
    void customEvent(QEvent *event) override
    {
        const auto &key = static_cast<CustomEventKeyPanel &>(*event);
        heard << QString::number(key.key)
                     + (key.firstPress ? " down"
                        : key.pressed  ? " held"
                                       : " up");
    }
};

TEST_F(DevicesTest, aSimulatedErgometerRidesWithoutHardware)
{
    const auto bike = startSimulated<DeviceErgoMeter>(DeviceKind::Ergometer);
    EXPECT_EQ(bike->getTypeName(), "Rad-Ergometer");
    bike->setTargetPower(123);
    // Less than a second yields no new data. The 999 ms are not lost, though: with the next 1501
    // they make the 2.5 seconds below.
    pass(999);
    EXPECT_FALSE(bike->hasNewData());
    pass(1501);
    EXPECT_TRUE(bike->hasNewData());
    // Asking clears the flag, so the second call must say no.
    EXPECT_FALSE(bike->hasNewData());
    EXPECT_EQ(bike->getTime(), 2.5);
    // The target is rounded to a step the device can set: 123 gives 120 here, and 149 gives 150
    // further down.
    EXPECT_EQ(bike->getPower(), 120);
    EXPECT_EQ(bike->getEnergy(), 120 * 4 * 2.5);

    bike->setTargetPower(149);
    // NaN is refused and the target of 149 stays in force.
    EXPECT_FALSE(bike->setTargetPower(NAN));
    for (int i = 0; i < 120; ++i)
        pass(1000);
    EXPECT_EQ(bike->getPower(), 150);
    EXPECT_NEAR(bike->getPulse(), 140, 3);
    EXPECT_NEAR(bike->getRpm(), 60, 4);
    EXPECT_NEAR(bike->getDistance(), 650, 50);
}

TEST_F(DevicesTest, theOtherSimulatedKindsKeepToTheirModels)
{
    const auto belt = startSimulated<DeviceLaufband>(DeviceKind::Treadmill);
    const auto cross = startSimulated<DevicePitchCrosstrainer>(DeviceKind::CrossTrainer);
    const auto boat = startSimulated<DeviceRudergeraet>(DeviceKind::Rower);
    belt->setTargetSpeed(10);
    belt->setTargetIncline(4.7);
    // Both this and the 99 for the rower are beyond the range. They are not refused but limited,
    // to the highest incline and to 16.
    cross->setTargetIncline(99);
    boat->setTargetPower(99);
    for (int i = 0; i < 100; ++i)
        pass(1000);

    EXPECT_EQ(belt->getDistance(), 270);
    EXPECT_NEAR(belt->getPulse(), 110, 3);
    EXPECT_EQ(cross->getTypeName(), "Cross-Ergometer mit Höhenverstellung");
    EXPECT_EQ(cross->getIncline(), cross->getMaxIncline());
    EXPECT_EQ(boat->getPower(), 16);
    EXPECT_GT(boat->getStrokes(), 33);
    EXPECT_GT(boat->getMaxStrokePower(), 130);
}

TEST_F(DevicesTest, devicesAreStillThereAfterARestart)
{
    // The count is absurd and the numbering has gaps, yet Device_7 has to be found. Device_1 has
    // no handle and is dropped.
    ASSERT_TRUE(writeFile(
        folder + "VelmontDemo.xml",
        QByteArray("<Root><DeviceCount>2147483647</DeviceCount>"
                   "<Device_0><Handle>1000004</Handle><Type>4</Type></Device_0><Device_1><Type>2</"
                   "Type></Device_1>"
                   "<Device_7><Handle>1000001</Handle><Type>9</Type></Device_7></Root>")));
    restartFactory();
    // The new handle follows the highest one read, 1000004, and not the first free one.
    EXPECT_EQ(factory().addDevice(DeviceKind::Rower, 0, 0, 0), 1000005);
    ASSERT_EQ(factory().listDevicePorts(), std::vector<int>{1});
    const int real = factory().addDevice(factory().listPossibleTypes().at(0), 1, 0, 0);
    factory().removeDevice(1000004);

    restartFactory();
    // Left are the real device, 1000001 and 1000005, in the order of their handles. The middle one
    // stays in the list although its type 9 is unknown, so no device can be created from it.
    ASSERT_EQ(factory().count(), 3);
    EXPECT_EQ(factory().createDevice(0)->getHandle(), real);
    EXPECT_FALSE(factory().createDevice(1));
    EXPECT_EQ(factory().createDevice(2)->getTypeName(), "Ruder-Ergometer");
}

TEST_F(DevicesTest, withoutTheDriverThereIsNoDeviceAndNoCrash)
{
    // The factory keeps the driver loaded, so it has to go before the file is removed.
    DeviceFactory::destroyInstance();
    QFile::remove(folder + KorvaniLibrary::fileName);
    restartFactory();
    EXPECT_FALSE(factory().isDriverInUse());
    EXPECT_EQ(factory().addDevice(27, 1, 0, 0), -1);
    EXPECT_FALSE(factory().addDemoDevice(DeviceKind::Ergometer));
    EXPECT_TRUE(factory().listDevicePorts().empty());
    EXPECT_EQ(DeviceBase::getTypeNameForTrainer(27), "Unbekannt");
}

TEST_F(DevicesTest, withoutAnInstallFolderNoDriverIsTakenFromTheWorkingFolder)
{
    const QString before = QDir::currentPath();
    QDir::setCurrent(folder);
    for (const char *installDir : {"", "./"}) {
        DeviceFactory::destroyInstance();
        DeviceFactory::createInstance(installDir, folder)->pollThread()->stop();
        EXPECT_EQ(DeviceBase::getTypeNameForTrainer(27), "Unbekannt") << installDir;
        EXPECT_TRUE(factory().listDevicePorts().empty());
    }
    // The working folder belongs to the whole process, and the temporary one is about to be
    // deleted.
    QDir::setCurrent(before);
}

TEST_F(DevicesTest, programsGoToTheDeviceAndBack)
{
    const auto bike = connect(DeviceKind::Ergometer);
    EXPECT_GT(bike->writeCourseXml("Programme", "<Höhe/>"), 0);
    EXPECT_EQ(bike->readCourseXml("Programme"), "<Höhe/>");
    bike->writeCourseBlock({7, 8});
    // A short block comes back at its full length of 384 values, filled up with zeros.
    std::vector<std::uint16_t> padded{7, 8};
    padded.resize(384);
    EXPECT_EQ(bike->readCourseBlock(), padded);
}

TEST_F(DevicesTest, aReplayFollowsTheTimeItIsGivenAndStandsAtItsEnd)
{
    ASSERT_TRUE(SLUserDB::instance()->open(folder + "users.db"));
    const SLUser user;
    SLTraining training;
    training.create("Gestern", &user);
    for (int second = 0; second < 3; ++second) {
        SLTrainingData sample;
        sample.setPointInTime(second);
        sample.setSpeed(10 + second);
        training.addTrainingData(sample);
    }
    const auto ghost = factory().addGhostDevice(DeviceKind::Treadmill, &training);
    // Closed before the replay starts, so the ghost has to live on the samples it took when it was
    // created.
    SLUserDB::instance()->close();

    ghost->startTraining(0, 0);
    // The samples hold 10, 11 and 12 for the seconds 0 to 2. Giving second 1 twice must yield 11
    // twice, although the clock moves on by 800 ms each round. Second 3 lies past the last sample,
    // so the device stands.
    const std::pair<int, double> speedAt[] = {{0, 0}, {1, 11}, {1, 11}, {2, 12}, {3, 0}};
    for (const auto &[second, speed] : speedAt) {
        ghost->setGhostPaused(false);
        ghost->setGhostTime(second);
        pass(800);
        EXPECT_EQ(ghost->isRunning() ? ghost->getSpeed() : 0, speed) << second;
    }
    EXPECT_FALSE(static_cast<DeviceLaufband &>(*ghost).startBelt());
}

TEST_F(DevicesTest, aHeldKeyRepeatsByTheCountOfCycles)
{
    const auto bike = connect(DeviceKind::Ergometer);
    KeyListener listener;
    factory().pollThread()->enableButtons(&listener);
    for (int cycle = 1; cycle <= 30; ++cycle) {
        setKey(*bike, 2, cycle >= 3 && cycle < 23);
        const int before = listener.heard.size();
        factory().pollThread()->runCycle();
        // Delivers the posted events at once, so that an entry heard now belongs to this cycle and
        // can be labelled with it.
        QCoreApplication::sendPostedEvents(&listener);
        if (listener.heard.size() > before)
            listener.heard.last() += " in " + QString::number(cycle);
    }
    // Repeats come on cycles divisible by 8 and not at a fixed distance from the press: pressed in
    // 3, the key repeats after 5 cycles and then after 8. The release in 23 comes just before the
    // next one.
    EXPECT_EQ(listener.heard.join(", ").toStdString(),
              "2 down in 3, 2 held in 8, 2 held in 16, 2 up in 23");
}

TEST_F(DevicesTest, thePollThreadReportsKeysWhileDevicesComeAndGo)
{
    KeyListener listener;
    // Unlike restartFactory(), this leaves the poll thread running.
    DeviceFactory::createInstance(folder, folder)->pollThread()->enableButtons(&listener);
    const auto bike = connect(DeviceKind::Ergometer);
    setKey(*bike, 4, true);
    const SLTraining training;
    for (int round = 0; round < 60; ++round) {
        // The device is destroyed at the end of this statement, while the poll thread may be going
        // through the devices.
        startSimulated<DeviceErgoMeter>(DeviceKind::Ergometer)->setTargetPower(100);
        factory().addGhostDevice(DeviceKind::Rower, &training)->startTraining(0, 0);
        clock.advance(1000);
        QThread::msleep(5);
        factory().removeGhostDevices();
        factory().removeDemoDevices();
    }
    DeviceFactory::destroyInstance();
    // The listener lives in this thread, which runs no event loop, so the events have been waiting
    // since the first round. They are delivered only once the factory is gone.
    QCoreApplication::sendPostedEvents(&listener);
    EXPECT_EQ(listener.heard.value(0), "4 down");
}

} // namespace
