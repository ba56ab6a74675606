/*
 * Checks what is made of a stored training: the filled-in test protocol, the CSV export and a
 * course built from the power ridden. Each test puts together a StoredTraining in memory from
 * owner, device, samples and results and compares the text or the course points, so no database or
 * device is needed. Numbers are expected in German form, which is why the fixture changes the
 * default locale and puts it back at the end.
 */
#include "training/courses/SLPath.h"
#include "training/devices/DeviceIds.h"
#include "training/evaluation/StoredTraining.h"
#include "training/evaluation/TestProtocol.h"
#include "training/evaluation/TrainingCsv.h"

#include <QLocale>
#include <gtest/gtest.h>

namespace {

struct ProtocolAndCsvTest : testing::Test
{
    // Takes the default locale while the members are initialised, before the constructor body
    // replaces it, so the destructor can restore it.
    QLocale usersLocale;
    StoredTraining stored;

    ProtocolAndCsvTest()
    {
        QLocale::setDefault(QLocale::German);
        stored.owner.setName("D'Arc");
        stored.owner.setFirstName("Jörg");
        stored.deviceKind = DeviceKind::Ergometer;
        stored.deviceType = "Rad-Ergometer";
        stored.deviceModel = "Übungsrad";
    }
    ~ProtocolAndCsvTest() override { QLocale::setDefault(usersLocale); }

    // Use the returned reference before adding another sample, which may move them all in memory.
    SLTrainingData &addSample(int seconds, double power, double pulse = 0)
    {
        SLTrainingData &sample = stored.samples.emplace_back();
        sample.setPointInTime(seconds);
        sample.setPower(power);
        sample.setPulse(pulse);
        return sample;
    }

    std::string filled(const QString &page) const
    {
        return fillProtocol(page, stored).toStdString();
    }
};

TEST_F(ProtocolAndCsvTest, eachStageOfATestEndsInTheSlotOfItsPower)
{
    QString slots17;
    for (int slot = 0; slot <= 16; ++slot)
        slots17 += QString("{min%1}/{pulse%1} ").arg(slot);
    // With neither samples nor a step height the slots must stay empty and the start power 0,
    // without a division by zero.
    stored.training.setWithPWC(true);
    EXPECT_EQ(QString::fromStdString(filled(slots17 + "{startWatt} {avgRPM}")),
              QString("/ ").repeated(17) + "0 0")
        << "without samples and step height";

    stored.training.setStepHeight(50);
    stored.training.setResultMode(3);
    stored.training.setPWCResult(112.7);
    addSample(0, 50, 80);
    addSample(179, 50, 99);
    addSample(180, 100, 101);
    addSample(360, 150, 125);
    addSample(510, 150, 151);
    // Slot 0 holds the start, and the others are 25 W apart. The 50 W stage lands in slot 2 and
    // ends with the sample at 180 s, minute 3, where 100 W begins. The 100 W stage ends the same
    // way in slot 4 at minute 6. The last stage, at 150 W, has no successor and ends with its last
    // sample: 510 s is 8.5 minutes, cut to 8 in slot 6.
    EXPECT_EQ(filled(slots17), "0/80 / 3/101 / 6/125 / 8/151 / / / / / / / / / / ");
    // The result of 112.7 is cut, not rounded, and a placeholder with nothing to show here stays
    // in the text.
    EXPECT_EQ(filled("{startWatt} {resultMode} {percent2} {result} {course}"),
              "50 PWC Ausbelastung 121% - 140% 112 % {course}");

    stored.deviceKind = DeviceKind::Rower; // whose levels are 25 W each
    // The samples now hold levels: 50 W becomes 2 and 150 W becomes 6. Slots and start power must
    // still come out as before.
    for (SLTrainingData &sample : stored.samples)
        sample.setPower(sample.getPower() / 25);
    EXPECT_EQ(filled(slots17 + "{startWatt}"),
              "0/80 / 3/101 / 6/125 / 8/151 / / / / / / / / / / 50");
}

TEST_F(ProtocolAndCsvTest, aProtocolShowsWhatTheDeviceMeasuresInTheOwnersUnits)
{
    stored.deviceKind = DeviceKind::Treadmill;
    stored.owner.setRouteUnit(1);
    stored.training.setDuration(3725);
    stored.training.setDistance(10);
    addSample(0, 0, 0).setSpeed(8);
    addSample(1, 0, 120).setSpeed(12);
    stored.owner.setCity("<img>");
    EXPECT_EQ(filled("{city}"), "&lt;img&gt;");
    // The 10 km are 6.21 miles, and the mean speed of 10 becomes 6.2. The sample without a pulse
    // is left out of the average, otherwise it would be 60.
    EXPECT_EQ(filled("{trainingtime} {trainingdistance} {distanceUnit} {avgSpeed} {avgPulse}"),
              "01:02:05 6,21 Meilen 6,2 120");
    // A section that doesn't suit the device or has no data is turned into an HTML comment, with
    // its placeholders left unfilled.
    EXPECT_EQ(filled("{usePitchbegin}a{usePitchend}{usePowerbegin}b{usePowerend}"
                     "{useFitnessNoteBegin}{fitnessNote}{useFitnessNoteEnd}"),
              "a<!--b--><!--{fitnessNote}-->");
}

TEST_F(ProtocolAndCsvTest, theExportHasOneLineForEachSecond)
{
    SLPath course;
    course.setName("Hügel");
    course.setRemark("steil");
    stored.course = &course;
    // This is 100 hours and 5 seconds; the hours must not start again after 24.
    stored.training.setDuration(360005);
    stored.training.setDistance(1234.5);
    stored.training.recoveryAvailable = true;
    stored.training.recoveryNote = 2.3;
    stored.training.recoveryStartPulse = 150;
    stored.training.recoveryEndPulse = 110;
    stored.training.recoveryDifference = 40;
    addSample(4, 0).setGrade(-2);
    addSample(5, 100, 90).setGear(3);
    addSample(5, 120, 100).setGear(4);
    // Second 4 comes back after second 5. Only neighbouring samples of the same second are merged,
    // so this one gets a line of its own.
    addSample(4, 40, 105).setGrade(-1);
    // The two samples of second 5 are averaged: grades -6 and 0 give -3, power 100 and 120 give
    // 110, and gears 3 and 4 give 3, as the half is cut off.
    stored.samples[1].setGrade(-6);

    using Part = CsvPart;
    // The summary is worked out from the merged lines: power is (0 + 110 + 40) / 3 = 50. Pulse
    // leaves out the line with 0, giving (95 + 105) / 2 = 100 and a minimum of 95. Its rows keep
    // an order of their own, unlike the columns of the table, and distance has none.
    EXPECT_EQ(toCsv(stored, {Part::CommonInfo, Part::Power, Part::Distance, Part::Pitch, Part::Gear,
                             Part::Pulse, Part::PulsePercent})
                  .toStdString(),
              "Name:;D'Arc, Jörg\r\n"
              ";Rad-Ergometer;Übungsrad\r\n"
              "Kurs:;Hügel\r\n"
              "Kommentare:;steil\r\n"
              ";\r\n"
              "Datum:;\r\n"
              "Trainingszeit:;100:00:05\r\n"
              "Trainingstrecke:;1.234,50;km\r\n"
              "Energieverbrauch:;0;kJ\r\n"
              "Fitnessnote:;2,3;( Startpuls 150, Endpuls 110, Differenz 40 )\r\n"
              "\r\n\r\n"
              ";Durchschnitt;Maximum;Minimum\r\n"
              "Leistung (W);50;110;0\r\n"
              "Puls (1/min);100;105;95\r\n"
              "Puls-%;0;0;0\r\n"
              "Gang;1;3;0\r\n"
              "Steigung (%);-2,0;0,0;-3,0\r\n"
              "\r\n"
              "Zeit;Leistung (W);Weg (km);Steigung (%);Gang;Puls (1/min);Puls-%\r\n"
              "00:00:04;0;0,00;-2,0;0;0;0\r\n"
              "00:00:05;110;0,00;-3,0;3;95;0\r\n"
              "00:00:04;40;0,00;-1,0;0;105;0\r\n");
    EXPECT_EQ(toCsv(stored, {}), "Zeit\r\n00:00:04\r\n00:00:05\r\n00:00:04\r\n");
}

TEST_F(ProtocolAndCsvTest, aCourseIsMadeOfTheWholeMinutes)
{
    addSample(60, 100); // there is nothing to average before it
    EXPECT_EQ(stored.toPowerCourse()->getPointCount(), 0);
    addSample(61, 150);
    addSample(119, 170);
    // Closes the minute without counting towards it: the second point is (150 + 170) / 2 = 160.
    // The sample at second 60 isn't part of that average either, but gives the first point.
    addSample(120, 300);
    const auto course = stored.toPowerCourse();
    ASSERT_EQ(course->getPointCount(), 2);
    EXPECT_EQ(course->getPoint(0)->getWatt(), 100);
    EXPECT_EQ(course->getPoint(1)->getWatt(), 160);
}

} // namespace
