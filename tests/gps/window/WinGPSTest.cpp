/*
 * Runs the GPS window against a device held in memory, so that a test sets what the device answers
 * and reads back what it was sent. Tests press buttons or call slots, announce the expected
 * message boxes beforehand, and then compare the object rows, the undo history and the records on
 * the device. The window in the fixture owns the device; tests of live positions use the main
 * window's own GPS window instead, because recording has to work together with its object list and
 * project.
 */
#include "gps/window/WinGPS.h"

#include "HalcyonGui/objects/ObjectDrag.h"
#include "core/CoordManager.h"
#include "core/ProjectManager.h"
#include "gps/devices/GPSMagellan.h"
#include "tests/gps/Records.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QMimeData>
#include <QProgressDialog>
#include <QThread>
#include <QTimer>

namespace {

/// It can do everything, and keeps what it is sent.
struct Device : GPSModels
{
    // Some tests switch it to the type that cannot split tracks; canSplitTracks() follows at once.
    QString type = "Garmin GPS";
    // When false, lists come back null, the route count is -1, and take() reports a missing cable.
    bool isThere = true;
    bool isStuck = false; ///< until the transfer is cancelled; then it answers, but not at once
    // Message that give() reports although it still hands over the records.
    QString leftOut;
    std::vector<GpsTrack> tracks;
    std::vector<GpsRoute> routes;
    std::vector<GpsWaypoint> waypoints;

    void waitWhileStuck() const
    {
        // The transfer's thread is asked to stop by an interruption request, which has to be
        // polled.
        while (isStuck && !QThread::currentThread()->isInterruptionRequested())
            QThread::msleep(5);
        // The late answer leaves time to check that the window waits for the thread and drops the
        // result.
        if (isStuck)
            QThread::msleep(200);
    }
    template <class Record>
    GpsList<Record> give(const std::vector<Record> &records)
    {
        waitWhileStuck();
        // The result of fail() is ignored on purpose: a message can accompany a list that arrives.
        // Only the null pointer below means failure; an empty vector is a valid answer.
        fail(leftOut);
        return isThere ? std::make_unique<std::vector<Record>>(records) : nullptr;
    }
    // Serves both directions: loadRoute() copies from the device to the caller, the send methods
    // from the caller to the device.
    template <class Record>
    bool take(Record &held, const Record &sent)
    {
        waitWhileStuck();
        // Copied before the device is found missing, so a test can see what was sent even when the
        // transfer fails.
        held = sent;
        return isThere || fail("Kabel fehlt");
    }

    QString getTypeName() const override { return type; }
    bool supportsTracks() override { return true; }
    bool supportsRoutes() override { return true; }
    bool supportsWaypoints() override { return true; }
    bool canSplitTracks() override { return type != GPSMagellan::typeName; }
    bool canGetRouteName() override { return true; }
    int getRouteCount() override { return isThere ? int(routes.size()) : -1; }
    QString getRouteName(int index) override { return routes.at(index).name; }
    bool loadRoute(int index, GpsRoute &route) override { return take(route, routes.at(index)); }
    GpsList<GpsTrack> loadAllTracks() override { return give(tracks); }
    GpsList<GpsRoute> loadAllRoutes() override { return give(routes); }
    GpsList<GpsWaypoint> loadAllWaypoints() override { return give(waypoints); }
    bool sendTracks(const std::vector<GpsTrack> &sent) override { return take(tracks, sent); }
    bool sendRoutes(const std::vector<GpsRoute> &sent) override { return take(routes, sent); }
    bool sendWaypoints(const std::vector<GpsWaypoint> &sent) override
    {
        return take(waypoints, sent);
    }
};

struct WindowWithDevice : WinGPS
{
    // The member below is initialised before this body runs. The model pointer takes ownership of
    // the device, so nothing here may delete it, and the reference is good only while that pointer
    // keeps it.
    WindowWithDevice() { m_devices.kinds[0].model.reset(&device); }
    Device &device = *new Device;
};

struct WinGPSTest : testing::Test, MainWindow, MapObjects
{
    // A second GPS window beside the one inside the main window. The order matters: the device is
    // reached through gps, and the panel looks up its widgets in it.
    WindowWithDevice gps;
    Device &device = gps.device;
    Panel panel{gps};

    void addLines(const QStringList &names)
    {
        // Each line gets three points, which the later tests count on, for example with a limit of
        // two points per track.
        for (const QString &name : names)
            addLine(name, {{10, 10}, {50, 50}, {90, 10}});
        registry.selectAll(true);
    }
    // Sends both events even if the first is refused, so false means that neither was accepted.
    // The cast to QObject is needed because QWidget::event is protected.
    bool drop(const QMimeData &data)
    {
        QDragEnterEvent enter({}, Qt::CopyAction, &data, Qt::LeftButton, {});
        QDropEvent drop({}, Qt::CopyAction, &data, Qt::LeftButton, {});
        static_cast<QObject &>(gps).event(&enter);
        static_cast<QObject &>(gps).event(&drop);
        return enter.isAccepted() || drop.isAccepted();
    }
    bool dropSelectedRows() { return drop(*ObjectDrag::make(registry.getSelectedObjects())); }
};

QStringList entries(const QComboBox &box)
{
    QStringList texts;
    for (int i = 0; i < box.count(); ++i)
        texts += box.itemText(i);
    return texts;
}

std::string names(const std::vector<GpsWaypoint> &points)
{
    QStringList texts;
    for (const GpsWaypoint &point : points)
        texts += point.name;
    return texts.join(' ').toStdString();
}

TEST(GpsEditionTest, eachKindOffersItsPagesAndKeepsItsSettings)
{
    // One sign per page, '+' if it can be opened: "----+" is a kind that offers only the last of
    // five pages. The second edition has one page less.
    const std::pair<int, const char *> editions[] = {
        {8, "Garmin +++++ Suunto ----+ GPS Maus ---++ Magellan +++-+ "},
        {6, "Garmin ++++ Suunto ---+ Magellan ++++ "}};
    for (const auto &[edition, expected] : editions) {
        MainWindow program(edition);
        auto &gps = *program.window.findChild<WinGPS *>();
        const Panel panel{gps};
        EXPECT_TRUE(program.action("AGPS").isVisible());
        EXPECT_TRUE(panel.get<QRadioButton>("radio_SerialConnect").isChecked());
        // Entered for the first kind only. The last kind has to show its own 30 below, and on
        // return the first one shows 0, so the negative number was raised to zero and kept.
        panel.enter("edit_MaxRoutePoint", "-5");
        gps.slotPortChanged(4);

        QString offered;
        const auto &kinds = panel.get<QComboBox>("combo_GPSType");
        const auto &pages = panel.get<QTabWidget>("tabwidget");
        for (int kind = 0; kind < kinds.count(); ++kind) {
            // The name is read back from the box after the call, which also proves that the box
            // follows the slot.
            gps.slotTypeChanged(kind);
            offered += kinds.currentText() + ' ';
            for (int page = 0; page < pages.count(); ++page)
                offered += pages.isTabEnabled(page) ? '+' : '-';
            offered += ' ';
        }
        EXPECT_EQ(offered.toStdString(), expected);
        EXPECT_EQ(panel.get<QLineEdit>("edit_MaxRoutePoint").text(), "30");
        gps.slotTypeChanged(0);
        EXPECT_EQ(panel.get<QLineEdit>("edit_MaxRoutePoint").text(), "0");
        EXPECT_EQ(panel.get<QComboBox>("combo_SerialPort").currentText(), "Com 5");
    }
}

TEST_F(WinGPSTest, eachImportIsOneUndoStep)
{
    // Holds one empty track, one nameless route and one nameless waypoint, to see what becomes of
    // each.
    device.tracks = {makeTrack("Spur", 2), makeTrack("Leer", 0)};
    device.routes = {makeRoute("Eins", 2), makeRoute("", 3)};
    device.waypoints = {{"Hütte", 9, 50}, {"", 9, 50}};
    panel.click("button_LoadAllTracks");
    panel.click("button_LoadAllRoutes");
    panel.click("button_LoadAllWaypoints");
    // The newest comes first. The empty track is left out, the nameless waypoint is called "WP",
    // and both routes are called "Route", the second with a number, whatever the device calls
    // them.
    EXPECT_EQ(rows(), "*WP Hütte Route (1) Route Spur");
    EXPECT_EQ(history.count(), 3);
    // Takes back the waypoints and the routes, so that only the track import remains. The next
    // import discards these two steps, which is why the history ends with 1 + 1 = 2.
    history.setIndex(1);
    EXPECT_EQ(rows(), "Spur");

    gps.slotUpdateRouteInfo();
    auto &choice = panel.get<QComboBox>("combo_LoadRoute");
    // A nameless route is offered by its position, counted from one.
    EXPECT_EQ(entries(choice), QStringList({"Eins", "* Route 2 *"}));
    EXPECT_EQ(panel.get<QLabel>("text_RouteAnz").text(), "2");
    choice.setCurrentIndex(1);
    panel.click("button_LoadRoute");
    EXPECT_EQ(rows(), "*Route Spur");
    // Three points tell the second route from "Eins", which has two.
    EXPECT_EQ(static_cast<Path *>(registry.getObject(1))->getNumPoints(), 3);
    EXPECT_EQ(history.count(), 2);
}

TEST_F(WinGPSTest, aFailedImportChangesNothing)
{
    device.routes = {makeRoute("Eins", 2)};
    // The route list has to be filled while the device is there, or the load below would stop at
    // the missing choice.
    gps.slotUpdateRouteInfo();
    device.isThere = false;
    // A single route fails with the device's own message; the null list and the count of -1 in the
    // loop lead to the general one.
    Dialogs::expectMessage("Kabel fehlt");
    gps.slotLoadRoute();
    for (auto slot : {&WinGPS::slotLoadAllTracks, &WinGPS::slotUpdateRouteInfo}) {
        Dialogs::expectMessage("Kein GPS gefunden.");
        (gps.*slot)();
    }
    // The failed update has emptied the list of routes, so even a direct call of the slot must ask
    // for a choice.
    EXPECT_FALSE(panel.get("button_LoadRoute").isEnabled());
    Dialogs::expectMessage("zunächst eine Route auswählen");
    gps.slotLoadRoute();
    EXPECT_EQ(history.count() + registry.getObjectCount(), 0);
    EXPECT_FALSE(QApplication::overrideCursor());
}

TEST_F(WinGPSTest, aTransferLeavesTheProgramAliveAndWhatComesAfterACancelDoesNotCount)
{
    addLines({"Eins"});
    addPoint("Hütte");
    registry.selectAll(true);
    device.tracks = {makeTrack("Spur", 2)};
    device.routes = {makeRoute("Tour", 2)};
    device.waypoints = {{"Rast", 9, 50}};
    // Fills the route list while the device still answers at once; slotLoadRoute() needs a choice.
    gps.slotUpdateRouteInfo();
    device.isStuck = true;

    int ticks = 0, ticksAfterCancel = 0;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] {
        auto *progress = qobject_cast<QProgressDialog *>(QApplication::activeModalWidget());
        // Tested first, so that a transfer already being cancelled is not clicked again.
        if (progress && progress->labelText().contains("wird abgebrochen")) {
            ++ticksAfterCancel;
        } else if (progress && ++ticks % 5 == 0) {
            EXPECT_EQ(progress->windowModality(), Qt::ApplicationModal);
            progress->findChild<QPushButton *>()->click();
        }
    });
    timer.start(10);
    for (auto slot : {&WinGPS::slotLoadAllTracks, &WinGPS::slotLoadAllRoutes,
                      &WinGPS::slotLoadAllWaypoints, &WinGPS::slotLoadRoute})
        (gps.*slot)();
    EXPECT_EQ(ticks, 20);
    // Each late answer takes 200 ms, about 20 ticks of 10 ms, so four imports give up to 80. The
    // low limit leaves room for a slow machine.
    EXPECT_GT(ticksAfterCancel, 20) << "the window stays, and the program is alive";
    // The device did deliver its records in the end, but after the cancel they must reach neither
    // the map nor the history.
    EXPECT_EQ(rows(), "*Hütte Eins");
    EXPECT_EQ(history.count(), 0);

    // The timer goes on clicking, so the exports are cancelled too. Unlike the imports they say
    // so.
    Dialogs::expectMessage("wurde abgebrochen");
    gps.slotExportTrack();
    Dialogs::expectMessage("wurde abgebrochen");
    gps.slotExportRoute();
    // The question about the name comes before the transfer, so it has to be answered before there
    // is anything to cancel.
    Dialogs::expectMessage("Der Wegpunkt", "Ja");
    Dialogs::expectMessage("wurde abgebrochen");
    gps.slotExportWaypoints();
}

TEST_F(WinGPSTest, whatWasLeftOnTheDeviceIsToldAndTheRestArrives)
{
    device.tracks = {makeTrack("Spur", 2)};
    device.leftOut = "nur die ersten";
    Dialogs::expectMessage(device.leftOut);
    gps.slotLoadAllTracks();
    EXPECT_EQ(rows(), "*Spur");
}

TEST_F(WinGPSTest, namesAreCutCheckedOnceForAllAndMadeUnique)
{
    addLines({"Rundweg Nord-Ost", "Eins", "Rundweg Nord-West", "Weg-1", "Weg (1)", "Weg [1]"});
    // The question shows the name already cut to 13 characters, and one "Ja" covers the other
    // names with special characters as well.
    Dialogs::expectMessage("Der Track \"Rundweg Nord-\" enthält", "Ja");
    Dialogs::expectMessage("Tracks wurden erfolgreich");
    gps.slotExportTrack();
    // Both long names become "Rundweg Nord-" when cut. The second gives up three characters for
    // "-A0", so it stays within 13.
    EXPECT_EQ(sizes(device.tracks), "Rundweg Nord- 3, Eins 3, Rundweg No-A0 3, Weg-1 3, "
                                    "Weg (1) 3, Weg [1] 3");

    // Route names are not cut here. "Nein" ends the export before anything is sent.
    Dialogs::expectMessage("Die Route \"Rundweg Nord-Ost\"", "Nein");
    Dialogs::expectMessage("wurde abgebrochen");
    gps.slotExportRoute();
    EXPECT_TRUE(device.routes.empty());
    Dialogs::expectMessage("Die Route \"Rundweg Nord-Ost\"", "Zeichen ersetzen");
    Dialogs::expectMessage("Routen wurden erfolgreich");
    gps.slotExportRoute();
    QStringList routes;
    for (const GpsRoute &route : device.routes)
        routes += route.name;
    // Replacing the characters turns both "Weg (1)" and "Weg [1]" into "Weg--1-", so names have to
    // be made unique after the replacement; the second gets "-AA" appended.
    EXPECT_EQ(routes.join(' ').toStdString(),
              "Rundweg-Nord-Ost Eins Rundweg-Nord-West Weg-1 Weg--1- Weg--1--AA");

    // A map without points and a map with points but no selection lead to different messages.
    Dialogs::expectMessage("Es müssen Punktobjekte");
    gps.slotExportWaypoints();
    for (const char *name : {"Gipfelkreuz", "Süd 1", "Gipfelkreuz", "Süd 2"})
        addPoint(name);
    registry.selectAll(false);
    Dialogs::expectMessage("zunächst Punkte auswählen");
    gps.slotExportWaypoints();
    registry.selectAll(true);
    device.type = GPSMagellan::typeName;
    Dialogs::expectMessage("Der Wegpunkt \"Süd", "Zeichen ersetzen");
    Dialogs::expectMessage("Wegpunkte wurden erfolgreich");
    gps.slotExportWaypoints();
    // Here the limit is 8: "Gipfelkr" is taken by the first, so its double keeps five letters
    // before "-AA". The replaced "ü" leaves "S-d-1" and "S-d-2", which differ anyway.
    EXPECT_EQ(names(device.waypoints), "Gipfelkr S-d-1 Gipfe-AA S-d-2");
}

TEST_F(WinGPSTest, theUserDecidesOnTracksThatAreTooLong)
{
    addLines({"Eins", "Zwei"});
    // Each line has three points, one more than allowed.
    panel.get<QLineEdit>("edit_MaxTrackPoint").setText("2");
    Dialogs::expectMessage("aufgeteilt werden?", QMessageBox::Cancel);
    Dialogs::expectMessage("wurde abgebrochen");
    gps.slotExportTrack();
    EXPECT_TRUE(device.tracks.empty());
    // Both answers send the tracks; they differ only in the flag that tells the device to
    // distribute the points. "Yes" comes last, so the flag is still set for the next part.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        Dialogs::expectMessage("aufgeteilt werden?", answer);
        Dialogs::expectMessage("erfolgreich");
        gps.slotExportTrack();
        EXPECT_EQ(device.getDistributeTrackPoints(), answer == QMessageBox::Yes);
    }

    device.type = GPSMagellan::typeName;
    device.isThere = false;
    // This type takes a single line and cannot split it, so the user is only asked whether to send
    // it anyway.
    Dialogs::expectMessage("nur die erste Linie");
    Dialogs::expectMessage("trotzdem übertragen werden?", QMessageBox::Yes);
    Dialogs::expectMessage("Kabel fehlt");
    gps.slotExportTrack();
    EXPECT_EQ(sizes(device.tracks), "Eins 3");
    // The flag left over from the earlier "Yes" has to be cleared for a device that cannot split.
    EXPECT_FALSE(device.getDistributeTrackPoints());
}

TEST_F(WinGPSTest, onlyDroppedRowsStartTheExportOfThePageOrChooseTheLine)
{
    addLines({"Eins", "Zwei"});
    auto &pages = panel.get<QTabWidget>("tabwidget");
    pages.setCurrentIndex(1);
    Dialogs::expectMessage("Routen wurden erfolgreich");
    EXPECT_TRUE(dropSelectedRows());
    // The letter in the point names belongs to the route, so the second route has 'b' and its
    // points don't clash with those of the first.
    EXPECT_EQ(names(device.routes.at(1).points), "WPb1 WPb2 WPb3");

    // Deselects "Eins", which leaves "Zwei" as the one line for the drop on the tracking page.
    registry.getObject(0)->setSelected(false);
    QMimeData file, text;
    file.setUrls({QUrl::fromLocalFile("/stick/Tour.gpx")});
    // The text equals the name of a line, but only rows of the object list count.
    text.setText("Zwei");
    EXPECT_FALSE(drop(file) || drop(text));
    EXPECT_EQ(device.routes.size(), 2u);

    pages.setCurrentIndex(3);
    dropSelectedRows();
    EXPECT_EQ(panel.get<QComboBox>("combo_TrackingPath").currentText(), "Zwei");
}

TEST_F(WinGPSTest, positionsGoToTheOneLineThatWasChosen)
{
    auto &live = *window.findChild<WinGPS *>();
    auto &choice = Panel{live}.get<QComboBox>("combo_TrackingPath");
    Panel{live}.get<QCheckBox>("check_AddTrackPoints").setChecked(true);
    // Sends one position and returns the chosen entry with the number of points of each line,
    // oldest first. Every call may therefore add a point, and the expected numbers grow from check
    // to check.
    const auto record = [&] {
        const P2D place = CoordManager::instance()->gridToGeographic(gridAt({70, 70}));
        live.slotTracking(place.x, place.y);
        QString state = choice.currentText() + ':';
        for (const GvGeoObject *line : registry.getObjects())
            state += ' ' + QString::number(static_cast<const Path *>(line)->getNumPoints());
        return state.toStdString();
    };
    // Named like the entry for no choice, so a search by name alone would record into this line.
    addLine("-", {});
    addLine("Fahrt", {});
    live.slotActivateTrackSelection();
    EXPECT_EQ(record(), "-: 0 0") << "opening the list chooses nothing";

    choice.setCurrentIndex(choice.findText("Fahrt"));
    EXPECT_EQ(record(), "Fahrt: 0 1");
    Panel{*page()}.enter("nameLineEdit", "Heimweg");
    EXPECT_EQ(record(), "Heimweg: 0 2");
    // Takes back the new name only: recorded points are no undo steps, so the count goes on from 2
    // to 3.
    history.undo();
    EXPECT_EQ(record(), "Fahrt: 0 3");
    manager.lockAllAction->trigger();
    live.slotActivateTrackSelection();
    EXPECT_EQ(record(), "Fahrt: 0 4") << "a lock is for edits";
    manager.unlockAllAction->trigger();

    // With the chosen line gone, the position is recorded nowhere, and the other line stays at 0.
    Input::key(&list, Qt::Key_Delete, Qt::ShiftModifier);
    EXPECT_EQ(record(), "-: 0");
    history.undo();
    EXPECT_EQ(record(), "Fahrt: 0 5") << "it has come back, and the choice with it";
    history.redo();
    EXPECT_EQ(record(), "Fahrt: 0 6") << "a recording is not deleted by a redo";
    Input::key(&list, Qt::Key_Delete, Qt::ShiftModifier);
    // Emits the signal of a choice made by the user. The box already shows this entry after the
    // deletion, so setting the index would change nothing.
    choice.activated(0);
    history.undo();
    EXPECT_EQ(record(), "-: 0 6") << "the user chose otherwise meanwhile";
    choice.setCurrentIndex(choice.findText("Fahrt"));

    ASSERT_TRUE(ProjectManager::instance()->saveProjectAs("Kopie.lft"));
    ASSERT_TRUE(window.loadProject("Kopie.lft"));
    EXPECT_EQ(record(), "-: 0 6") << "the same name and identifier, but another project";
}

TEST_F(WinGPSTest, theRecordedLineStaysWhenItIsJoinedToAnother)
{
    auto &live = *window.findChild<WinGPS *>();
    const V3D camera = g_view2D->getCameraPosition();
    g_view2D->moveCamera({camera.x, camera.y, g_view2D->height() / 2.0});
    const auto joinAndRecord = [&](bool isRecording) {
        // Takes back the join of the previous run, but not the point recorded in it.
        history.setIndex(0);
        Panel{live}.get<QCheckBox>("check_AddTrackPoints").setChecked(isRecording);
        clickRow(0);
        g_view2D->renderNow();
        // The last point of "Weg", which the drag then moves onto the first point of "Fahrt".
        static_cast<Path *>(manager.getCurrentObject())->setSelectedPoint(1);
        Dialogs::expectMessage("Wollen Sie die Linien verbinden?", "Ja");
        Input::drag(g_view2D, {150, 100}, {50, 200});
        const P2D place = CoordManager::instance()->gridToGeographic(gridAt({300, 200}));
        live.slotTracking(place.x, place.y);
        return rows() + std::to_string(static_cast<Path *>(registry.getObject(0))->getNumPoints());
    };
    addLine("Fahrt", {{50, 200}, {150, 200}, {250, 200}});
    addLine("Weg", {{50, 100}, {150, 100}});
    live.slotActivateTrackSelection();
    auto &choice = Panel{live}.get<QComboBox>("combo_TrackingPath");
    choice.setCurrentIndex(choice.findText("Fahrt"));
    // The joined ends become one point: 2 + 3 - 1 = 4, and the recorded position makes 5. The
    // recorded line survives, although "Weg" was the one dragged.
    EXPECT_EQ(joinAndRecord(true), "*Fahrt5");
    // "Fahrt" still has the point recorded before, so 2 + 4 - 1 = 5 with no new one. Without
    // recording, the dragged line survives.
    EXPECT_EQ(joinAndRecord(false), "*Weg5");
}

TEST_F(WinGPSTest, linesBecomeRoutesWithNamesOfTheirOwn)
{
    const Path line(makeTrack("Tour", 2));
    // Without a letter the first point is plain "WP" and the numbers start with the second.
    EXPECT_EQ(names(line.toGpsRoute(0).points), "WP WP1");
    std::vector<GpsRoute> routes{line.toGpsRoute('a')};
    // The same line and letter again: both the route name and the point numbers have to go on
    // where the first route stopped.
    line.appendAsGpsRoute(routes, 'a');
    EXPECT_EQ(text(routes), "Tour: WPa 11.5/48.1, WPa1 11.6/48.2; "
                            "Tour1: WPa2 11.5/48.1, WPa3 11.6/48.2");
    EXPECT_EQ(Path(routes[0]).getName(), "Linie");
}

} // namespace

TEST_F(WinGPSTest, theKindsKeepTheirNamesInAnotherLanguage)
{
    gps.slotTypeChanged(1);
    QMetaObject::invokeMethod(&gps, "languageChange");
    // The texts are set anew, but the chosen kind must stay and its name must not be translated.
    EXPECT_EQ(panel.get<QComboBox>("combo_GPSType").currentText(), "Suunto");
}
