/*
 * Feeds pulses, rates and faults to simulated devices and checks what the rider gets back: marks,
 * warnings, displayed values, the status line and spoken sentences. The first three tests ride
 * through the control and then read what it has left in windows, shown and status. The last one
 * drives an Announcer directly on a Training of its own, where time passes through clock.advance()
 * and speech comes out of tick().
 */
#include "platform/WriteFile.h"
#include "sample/training/SamplePhrases.h"
#include "tests/training/control/Ride.h"
#include "training/control/Announcer.h"
#include "training/control/Training.h"
#include "training/control/VoiceStrings.h"

namespace {

struct FeedbackTest : Ride
{
    FeedbackTest() { setProgram(CourseType::Fitness, &SLPathPoint::watt, {100, 100}); }
};

TEST_F(FeedbackTest, thePulseIsMarkedOutsideItsBandAndWarnedOfOnceAboveItsLimit)
{
    addRider(DeviceKind::Ergometer);
    ASSERT_TRUE(start());
    control.setPulseBand(true, 120, 140);
    control.setPulseLimit(true, 150);
    // A pulse below the band bears no mark until the band has been reached once: 110 is unmarked
    // at first, but not after 125. 160 adds no warning because the pulse has stayed above the
    // limit since 151. 150 is not above the limit and ends that excess, so 153 brings the second
    // warning.
    const std::tuple<int, const char *, int> steps[] = {
        {110, "", 0},      {125, "", 0},      {110, "band", 0}, {145, "band", 0},
        {151, "limit", 1}, {160, "limit", 1}, {150, "band", 1}, {153, "limit", 2}};
    for (const auto &[pulse, mark, warnings] : steps) {
        set(DataId::Pulse, pulse);
        ride(2);
        EXPECT_EQ(windows.marks[DisplayData::Pulse], mark) << pulse;
        EXPECT_EQ(windows.warnings, warnings) << pulse;
    }
    // 153 of the limit of 150 is 102 percent.
    EXPECT_EQ(shown[0][DisplayData::PulsePercent], 102);
}

TEST_F(FeedbackTest, aGoalCountsDownAndGivesWayToTheValueAndAStopShowsAverages)
{
    addRider(DeviceKind::Ergometer);
    ASSERT_TRUE(start());
    control.setGoals(true, 20, false, 0, false, 0);
    set(DataId::Pulse, 0);
    rideUntil(15);
    EXPECT_EQ(shown[0][DisplayData::Time], 5);
    rideUntil(25);
    EXPECT_EQ(shown[0][DisplayData::Time], 0);
    set(DataId::Pulse, 120);
    set(DataId::Rate, 80);
    rideUntil(50);
    EXPECT_EQ(shown[0][DisplayData::Time], 50);

    setInfo(*devices[0], InfoId::Running, 0);
    ride(3);
    // The averages treat 0 differently: half of the 50 seconds had no rate, which makes 40 of 80,
    // while seconds without a pulse do not count and leave 120.
    EXPECT_EQ(shown[0][DisplayData::Rate], 40);
    EXPECT_EQ(shown[0][DisplayData::Pulse], 120);
}

TEST_F(FeedbackTest, theWorstTroubleOfTheDevicesIsNamed)
{
    setProgram(CourseType::Pulse, &SLPathPoint::pulse, {130});
    // Faults set earlier stay in place, so the text shows which of them ranks highest.
    const auto statusAfter = [&](int rider, int id, int value) {
        setInfo(*devices[rider], id, value);
        ride(2);
        return status.toStdString();
    };
    addRider(DeviceKind::Treadmill);
    ASSERT_TRUE(start());
    set(DataId::Pulse, 0);
    EXPECT_EQ(statusAfter(0, InfoId::Running, 1), "Puls fehlt");
    EXPECT_EQ(statusAfter(0, InfoId::NoSoftwareControl, 1), "Softwaresteuerung nicht möglich");
    EXPECT_EQ(statusAfter(0, InfoId::Running, 0), "Bitte Laufband starten");
    EXPECT_EQ(statusAfter(0, InfoId::Connected, 0), "Keine Verbindung!");

    statusAfter(0, InfoId::Connected, 1);
    control.endTraining(true);
    addRider(DeviceKind::Treadmill);
    addRider(DeviceKind::Treadmill);
    ASSERT_TRUE(start());
    set(DataId::Pulse, 0, 2);
    EXPECT_EQ(statusAfter(0, InfoId::Running, 1), "Softwaresteuerung bei Gerät 1 nicht möglich");
    EXPECT_EQ(statusAfter(0, InfoId::NoSoftwareControl, 0), "Pulse fehlt 3");
    EXPECT_EQ(statusAfter(0, InfoId::Running, 0), "Gerät 1 steht");
    statusAfter(1, InfoId::Connected, 0);
    EXPECT_EQ(statusAfter(2, InfoId::Connected, 0), "Keine Verbindung zu Geräten 2, 3");
}

TEST_F(FeedbackTest, announcementsTakeTurnsAndWaitForEachOther)
{
    ASSERT_TRUE(writeFile(folder + "voice.xml", samplePhrases()));
    // The name differs from the written one in its letter case, so loading must find it on a
    // case-sensitive file system too.
    ASSERT_TRUE(VoiceStrings::instance()->load(folder + "Voice.XML"));
    Training training;
    training.running = true;
    training.riders.emplace_back(SLUser(), connect(DeviceKind::Ergometer), false);
    training.riders[0].user.setEnergyUnit(1);
    QString said;
    Announcer announcer(training, windows, [&](const QString &text) { said = text.simplified(); });
    announcer.reset();
    announcer.setOn(true);
    // What was said before, by reached() for example, is dropped, so the result is what this one
    // tick says.
    const auto saidAfter = [&](int milliseconds) {
        said.clear();
        clock.advance(milliseconds);
        announcer.tick();
        return said.toStdString();
    };

    windows.nextValue = {DisplayData::Time, 3725};
    EXPECT_EQ(saidAfter(1999), "");
    EXPECT_EQ(saidAfter(1), "Zeit 1 Stunden 2 Minuten 5 Sekunden");
    windows.nextValue = {DisplayData::Energy, 12.7};
    announcer.reached(3);
    EXPECT_EQ(saidAfter(19999), "") << "still speaking";
    EXPECT_EQ(saidAfter(1), "Energie 12 Kilokalorien");

    announcer.reached(100);
    training.coolDown.emplace().duration = 42;
    announcer.setPhrase("Cooldown", 3000);
    EXPECT_EQ(saidAfter(2999), "");
    EXPECT_EQ(saidAfter(1), "Auslaufen, noch 42 Sekunden.");
}

} // namespace
