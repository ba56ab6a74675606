/*
 * Plays a GPS receiver by writing NMEA sentences to a pseudo terminal, and watches the recorded
 * line, the 2D camera and the position marker. The test of the sample's own edition checks the
 * tabs of the GPS window and then runs the LivePosition test in a second process with edition 4.
 * There the settings are chosen first, then tracking is started, and after each sentence the test
 * waits for the point to arrive.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/Win2D.h"
#include "core/CoordManager.h"
#include "gps/window/WinGPS.h"
#include "tests/program/aerolux/OtherEdition.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Panel.h"
#include "tests/support/PseudoTerminal.h"
#include "tests/support/map/MapObjects.h"

#include <QTest>
#include <gtest/gtest.h>

namespace {

QByteArray sentenceAt(const P2D &grid)
{
    // Degrees and minutes in one number, as NMEA has them: 47.5 becomes 4700 + 30 = 4730.00000.
    // Five decimals of a minute are about 2 centimetres.
    const auto field = [](double degrees) {
        return QByteArray::number(int(degrees) * 100 + (degrees - int(degrees)) * 60, 'f', 5);
    };
    // The letters N and E are fixed in the sentence, so the place must have positive latitude and
    // longitude.
    const P2D place = CoordManager::instance()->gridToGeographic(grid);
    return "$GPGGA,123519," + field(place.y) + ",N," + field(place.x)
           + ",E,1,08,0.9,545,M,47,M,,\r\n";
}

// A failed assertion leaves this function only; the calling test goes on.
void choose(QComboBox &box, const QString &entry)
{
    box.showPopup();
    box.hidePopup();
    // An unknown entry gives -1, which empties the box and is caught by the next line.
    box.setCurrentIndex(box.findText(entry));
    ASSERT_EQ(box.currentText(), entry);
    // Qt sends activated() only for a choice by the user, not for setCurrentIndex(), so it is sent
    // by hand.
    emit box.activated(box.currentIndex());
}

/// The sample's edition has no live position: the program is started once more, in another one.
TEST(GpsTest, theLivePositionIsRecordedInTheEditionsThatHaveIt)
{
    EXPECT_EQ(Panel{*g_mainWindow->findChild<WinGPS *>()}.get<QTabWidget>("tabwidget").count(), 4);
    runInEdition("4", "LivePosition.*");
}

TEST(LivePosition, sentencesOnASerialLineBecomeTheLine)
{
    // The same number is chosen as "Com 3" below.
    const PseudoTerminal receiver(3);
    MapObjects objects;
    const Path &line = *objects.addLine("Fahrt", {});
    objects.addPoint("Rast");
    // The newer sign stands in row 0, so row 1 is the line.
    objects.clickRow(1);
    g_mainWindow->findChild<QAction *>("AGPS")->setChecked(true);
    const Panel panel{*g_mainWindow->findChild<WinGPS *>()};
    choose(panel.get<QComboBox>("combo_GPSType"), "GPS Maus");

    Dialogs::expectMessage("Kein GPS gefunden.");
    panel.click("button_StartTracking");
    EXPECT_FALSE(panel.get("button_EndTracking").isEnabled());

    choose(panel.get<QComboBox>("combo_SerialPort"), "Com 3");
    choose(panel.get<QComboBox>("combo_TrackingIntervall"), "4 pro Sekunde");
    choose(panel.get<QComboBox>("combo_TrackingPath"), "Fahrt");
    panel.click("check_AddTrackPoints");
    panel.click("check_ShowTrackPos");
    panel.click("button_StartTracking");
    ASSERT_TRUE(panel.get("button_EndTracking").isEnabled());

    const BBox2D map = g_view2D->getMapBox();
    // A place outside the map, beyond its lower left corner, must not be recorded.
    receiver.send(sentenceAt(map.min - V2D(5000, 5000)));
    // Longer than two intervals of 250 milliseconds.
    QTest::qWait(600);
    EXPECT_EQ(line.getNumPoints(), 0);

    for (int step = 0; step < 3; ++step) {
        const P2D place = map.min + V2D(3000 + 400 * step, 4000);
        receiver.send(sentenceAt(place));
        ASSERT_TRUE(QTest::qWaitFor([&] {
            // An empty line asks for point -1, so the result is tested before it is used.
            const PathPoint *last = line.getPoint(line.getNumPoints() - 1);
            return last && distance(last->getPosition(), place) < 0.5;
        }));
        const V3D camera = g_view2D->getCameraPosition();
        EXPECT_LT(distance(P2D(camera.x, camera.y), place), 2);
        choose(panel.get<QComboBox>("combo_SerialBaud"), "9600"); // it goes on with other settings
    }
    // Three places 400 metres apart make 800; a place received repeatedly must add no length.
    EXPECT_NEAR(line.getLength(), 800, 2);
    EXPECT_EQ(objects.rows(), "Rast *Fahrt");
    EXPECT_EQ(objects.control<QLabel>("countWaypointValue").text().toInt(), line.getNumPoints());

    const V3D onTheCourse = g_view2D->getCameraPosition();
    g_mainWindow->getWin2D()->setInteractive(false); // as while the training has it
    receiver.send(sentenceAt(map.min + V2D(5000, 4000)));
    // The last place was at 3800, so 1200 metres are added and the line reaches about 2000.
    ASSERT_TRUE(QTest::qWaitFor([&] { return line.getLength() > 1900; }));
    EXPECT_EQ(g_view2D->getCameraPosition(), onTheCourse);
    g_mainWindow->getWin2D()->setInteractive(true);
    // No sentence is sent here: the view catches up with the position it already has.
    ASSERT_TRUE(QTest::qWaitFor([&] { return g_view2D->getCameraPosition() != onTheCourse; }));

    const QImage withMarker = g_view2D->grabFramebuffer();
    panel.click("button_EndTracking");
    const int count = line.getNumPoints();
    const QPoint middle = withMarker.rect().center();
    // The view follows the position, so the marker is in the middle, and only this square of 60
    // pixels is compared.
    const QRect around(middle - QPoint(30, 30), QSize(60, 60));
    const QImage withoutMarker = g_view2D->grabFramebuffer().copy(around);
    EXPECT_NE(withoutMarker, withMarker.copy(around));
    QTest::qWait(600);
    EXPECT_EQ(line.getNumPoints(), count);

    panel.click("button_StartTracking");
    // A new start must not show the marker at the old position before a sentence has come.
    EXPECT_EQ(g_view2D->grabFramebuffer().copy(around), withoutMarker)
        << "the position is not known";
    panel.click("button_EndTracking");
}

} // namespace
