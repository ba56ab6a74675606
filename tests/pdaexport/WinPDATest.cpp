/*
 * Runs the map export through its dialog, from the menu action to the files on the PC or the
 * device, and sends tours to the navigator and back. The dialogs block the code that opens them,
 * so a test first queues its answers in the order in which the dialogs will come and triggers the
 * action last. meanwhile() reaches into a running export by watching its progress dialog.
 * Afterwards the file tree is compared as a whole, so a leftover file fails a test too.
 */
#include "pdaexport/dialogs/WinPDA.h"

#include "core/XML_File.h"
#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "pdaexport/dialogs/WinGamma.h"
#include "pdaexport/sync/PDAWidget.h"
#include "pdaexport/sync/SyncWidget.h"
#include "tests/support/Dialogs.h"
#include "tests/support/FullDisk.h"
#include "tests/support/MobileMap.h"
#include "tests/support/Panel.h"
#include "tests/support/TestDevice.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QApplication>
#include <QProgressDialog>
#include <QTest>
#include <gtest/gtest.h>

// Bases are built in this order and destroyed in reverse, so the simulated device is there before
// the main window and outlives it.
struct WinPDATest : testing::Test, TestDevice, MainWindow, MapObjects
{
    /// The dialog will come, and export into \a folder.
    void expectExport(const QString &folder, int format = -1)
    {
        // The lambda runs later, inside the dialog, and so takes folder and format by value. A
        // format of -1 leaves the dialog's own choice.
        Dialogs::expect<WinPDA>([=](WinPDA &) {
            panel.get<QtDirectoryBrowser>("dirview").openPath(folder);
            if (format >= 0)
                panel.get<QComboBox>("combo_Format").setCurrentIndex(format);
            panel.click("Button_Export");
        });
    }
    /// Once, as soon as the progress dialog's label holds \a label.
    void meanwhile(const QString &label, std::function<void(QProgressDialog &)> happen)
    {
        auto *timer = new QTimer(&dialog);
        // With an interval of 0 the timer looks again on each turn of the event loop. Until the
        // export has made its progress dialog, findChild() returns null and nothing happens.
        QObject::connect(timer, &QTimer::timeout, [=] {
            auto *progress = window.findChild<QProgressDialog *>();
            if (progress && progress->labelText().contains(label)) {
                // Stopped before the call, because happen() may run an event loop of its own and
                // would otherwise be entered again.
                timer->stop();
                happen(*progress);
            }
        });
        timer->start(0);
    }
    std::string label(const char *name) const
    {
        return panel.get<QLabel>(name).text().toStdString();
    }

    WinPDA &dialog = *window.getWinPDA();
    Panel panel{dialog};
};

TEST_F(WinPDATest, bothFilesOfVersionOneReachTheDeviceAndTheFolderIsRemembered)
{
    expectExport("\\Storage Card", 0);
    Dialogs::expectMessage("Der Export war erfolgreich.");
    action("APDA").trigger();
    EXPECT_EQ(files(),
              "device/Storage Card/NeueKarte.g2g|device/Storage Card/NeueKarte.g2g.blobdir");
    EXPECT_EQ(MobileMap(path("device/Storage Card/NeueKarte.g2g")).tile(0, 0, 3).width(), 64);

    // The settings travel as a string into a second dialog, as they would over a restart. It
    // exports without choosing a folder, so success depends on the folder having been restored.
    XML_File saving, loading;
    saving.openStringForSave("Test");
    dialog.saveSettings(saving);
    loading.openStringForLoad(saving.closeToString(), "Test");
    WinPDA restarted;
    EXPECT_TRUE(restarted.loadSettings(loading));
    Dialogs::expect<WinPDA>([](WinPDA &shown) { shown.slotExport(); });
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    Dialogs::expectMessage("Der Export war erfolgreich.");
    EXPECT_EQ(restarted.run(installation.box(0), 32, nullptr, nullptr), 1);
    // This export writes a single file, so the .blobdir of the earlier version-one map must have
    // been removed along with the overwritten map.
    EXPECT_EQ(files(), "device/Storage Card/NeueKarte.g2g");
}

TEST_F(WinPDATest, theNavigatorsFolderIsMadeAndAFailedTransferCanBeRepeated)
{
    // This device lacks the Maps folder, which the export has to make; the stick has it already,
    // so a transfer to the wrong device would succeed there and show in files().
    makeFolder("device/Storage Card/App/RangerPND");
    makeFolder("stick/Storage Card/App/RangerPND/Maps");
    expectExport("");
    meanwhile("auf den PND", [&](QProgressDialog &) { pullOutAndPlugIn("stick"); });
    Dialogs::expect<QMessageBox>([&](QMessageBox &retry) {
        // While the question is open another window must not connect to the stick, or the repeat
        // could end up on a device the user did not choose.
        EXPECT_FALSE(SyncWidget().showIfConnected());
        retry.button(QMessageBox::Yes)->click();
    });
    // The first repeat comes while the stick is still plugged in and is refused. Only after
    // plugIn() has brought the first device back does the second one succeed.
    Dialogs::expectMessage("keine Verbindung");
    Dialogs::expect<QMessageBox>([&](QMessageBox &retry) {
        plugIn();
        retry.button(QMessageBox::Yes)->click();
    });
    Dialogs::expectMessage("Der Export war erfolgreich.");
    action("ATarn").trigger();
    EXPECT_EQ(files(), "device/Storage Card/App/RangerPND/Maps/NeueKarte.g2g");

    pullOut();
    QDir(path("stick")).removeRecursively();
    Dialogs::expectMessage("keine Verbindung zum PND");
    action("ATarn").trigger();
}

TEST_F(WinPDATest, whateverGoesWrongTheOlderMapsStayAndNothingElse)
{
    std::optional<FullDisk> full;
    using Happening = std::function<void(QProgressDialog &)>;
    const Happening cancel = [](QProgressDialog &progress) { progress.cancel(); };
    const Happening fill = [&](QProgressDialog &) { full.emplace(1000); };
    const Happening pull = [&](QProgressDialog &) { pullOut(); };
    // The action is triggered again in the midst of an export. No further dialog is announced for
    // it, so the second start must do nothing; then the first export is cancelled.
    const Happening restart = [&](QProgressDialog &progress) {
        action("ATarn").trigger();
        progress.cancel();
    };
    // "during" is the text of the progress label at which the fault strikes: "vorbereitet" while
    // the tiles are made, "auf den PDA" during the transfer. An empty message means that the
    // export has to end without one, as after a cancel.
    const struct
    {
        const char *fault;
        QString folder, during;
        int format;
        Happening happen;
        QString message;
    } cases[] = {
        {"cancelled", path("pc"), "vorbereitet", 0, cancel, ""},
        {"a second start", path("pc"), "vorbereitet", 1, restart, ""},
        {"full, version 1", path("pc"), "vorbereitet", 0, fill, "nicht in den Ordner"},
        {"full, version 2", path("pc"), "vorbereitet", 1, fill, "nicht in den Ordner"},
        {"transfer cancelled", "\\", "auf den PDA", 0, cancel, ""},
        {"device full", "\\", "auf den PDA", 0, fill, "gescheitert"},
        {"device pulled out", "\\", "auf den PDA", 1, pull, "gescheitert"},
    };
    put("pc/NeueKarte.g2g", "older");
    put("device/NeueKarte.g2g", "older");
    for (const auto &c : cases) {
        SCOPED_TRACE(c.fault);
        expectExport(c.folder, c.format);
        Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
        meanwhile(c.during, c.happen);
        // A failed transfer first offers to try again and reports the failure only after a No. A
        // failure in a PC folder is reported at once.
        if (c.message == "gescheitert")
            Dialogs::expectMessage("erneut versuchen", QMessageBox::No);
        if (!c.message.isEmpty())
            Dialogs::expectMessage(c.message);
        action("APDA").trigger();
        // The disk and the device are restored before the comparison, since the device's older map
        // is read as well. Both places hold an older map from the start, so each case goes through
        // the overwrite question.
        full.reset();
        plugIn();
        EXPECT_EQ(files(), "device/NeueKarte.g2g|pc/NeueKarte.g2g");
        EXPECT_EQ(content("pc/NeueKarte.g2g") + content("device/NeueKarte.g2g"), "olderolder");
        EXPECT_FALSE(QApplication::overrideCursor());
    }

    expectExport(path("pc"));
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    action("tarnKartenexportPCAction").trigger();
    expectExport("/proc"); // read-only for everybody
    Dialogs::expectMessage("nicht in den Ordner /proc");
    action("tarnKartenexportPCAction").trigger();
}

TEST_F(WinPDATest, aDeviceThatComesWhileAMapIsExportedToThePCIsFound)
{
    expectExport(path("pc"));
    meanwhile("vorbereitet", [&](QProgressDialog &) {
        pullOutAndPlugIn("stick");
        // Unlike a transfer that waits for its own device, an export to the PC does not keep
        // another window from connecting to a new one.
        EXPECT_TRUE(SyncWidget().showIfConnected());
    });
    Dialogs::expectMessage("Der Export war erfolgreich.");
    action("tarnKartenexportPCAction").trigger();
}

TEST_F(WinPDATest, aBadNameNoFolderAndTooLargeAMapAreRefused)
{
    // The map is too large throughout, yet a bad name or a missing folder brings up its own
    // message alone, so the size has to be checked last.
    Dialogs::expect<WinPDA>([&](WinPDA &) {
        EXPECT_EQ(label("txt_freeText"), "in \\\nin \\Storage Card\\");
        panel.get("Edit_Name").setFocus();
        for (const char *name : {"", "..", "../x", "a\\b"}) {
            panel.enter("Edit_Name", name);
            Dialogs::expectMessage("korrekten Bezeichner");
            panel.click("Button_Export");
        }
        panel.get<QLineEdit>("Edit_Name").setText("Karte");
        Dialogs::expectMessage("mehr als 1024MB");
        panel.click("Button_Export");
        panel.get<QtDirectoryBrowser>("dirview").clearSelection();
        Dialogs::expectMessage("zulässigen Zielpfad");
        panel.click("Button_Export");
        panel.click("Button_Cancel");
    });
    dialog.setExportMode(WinPDA::Pc);
    // At 0.1 even the small test map is estimated at more than 1024 MB, which the dialog above
    // relies on. run() returns 0 when no map was exported.
    EXPECT_EQ(dialog.run(installation.box(0), 0.1, nullptr, nullptr), 0);
}

TEST_F(WinPDATest, whatTheDeviceCantTakeIsRefusedBeforeTheFirstTile)
{
    makeFolder("card/RangerPND"); // a navigator's card in a reader
    // The device is now the card itself, with RangerPND directly at its top. This must be set
    // before the action opens the dialog, which is to select \Storage Card by itself.
    qputenv("AEROLUX_DEVICE", QFile::encodeName(path("card")));
    Dialogs::expect<WinPDA>([&](WinPDA &) {
        auto &folders = panel.get<QtDirectoryBrowser>("dirview");
        auto &name = panel.get<QLineEdit>("Edit_Name");
        ASSERT_TRUE(folders.selectedItem());
        EXPECT_EQ(folders.selectedItem()->path(), "\\Storage Card");
        // The colon is refused for the device only: the same name is accepted below for a PC
        // folder and ends up as pc/12:30.g2g.
        name.setText("12:30");
        Dialogs::expectMessage("korrekten Bezeichner");
        panel.click("Button_Export");

        name.setText("Karte");
        folders.openPath("\\");
        Dialogs::expectMessage("zulässigen Zielpfad");
        panel.click("Button_Export");
        folders.openPath(path("pc"));
        name.setText("12:30");
        Dialogs::expectMessage("Der Export war erfolgreich.");
        panel.click("Button_Export");
    });
    action("APDA").trigger();
    EXPECT_EQ(files(), "pc/12:30.g2g");
}

TEST_F(WinPDATest, theFiguresOfAWholeCountryKeepTheirFirstDigit)
{
    Dialogs::expect<WinPDA>([&](WinPDA &) {
        auto &area = panel.get<QLabel>("txt_area");
        area.setText("135791.0 (24680.1)");
        // The layout gives the label its new width only when events are handled, hence the wait. A
        // label narrower than its size hint would cut the figures off.
        EXPECT_TRUE(QTest::qWaitFor([&] { return area.width() >= area.sizeHint().width(); }));
        dialog.reject();
    });
    action("APDA").trigger();
}

TEST_F(WinPDATest, aCorridorIsEstimatedAndExportedAlthoughItsLineGoes)
{
    const P2D middle = installation.box(0).min + V2D(4096, 4096);
    // A line of a single point has a circle for its corridor. With a radius of 1000 m that is 3.1
    // square kilometres, the figure in brackets below.
    addLine("Punkt", {{50, 50}})->getPoint(0)->setPosition(middle);
    Dialogs::expect<WinPDA>([&](WinPDA &) {
        EXPECT_EQ(label("txt_freeText"), "in \\\nin \\Storage Card\\");
        dialog.slotPathSelect("Punkt");
        panel.get<QSlider>("sliderTileSize").setValue(1000);
        EXPECT_EQ(label("tlTileSize") + label("txt_area") + label("txt_mem"),
                  "1000 m100.0 (3.1)0.6 (0.5)"); // few megabytes, for the map is coarse
        panel.click("Button_Export");
    });
    // The line is deleted while the tiles are being made, so the export must not depend on the
    // line object any more once it has started.
    meanwhile("vorbereitet", [&](QProgressDialog &) { registry.removeAll(); });
    Dialogs::expectMessage("Der Export war erfolgreich.");
    action("pdaMapAction").trigger();
    const MobileMap map(path("device/Storage Card/NeueKarte.g2g"));
    // The point lies 4096 m east, and 4096 / 32 = 128. The second point, 1500 m further on, is
    // outside the radius of 1000 m and so white.
    EXPECT_NEAR(map.colourAt(middle).red(), 128, 4);
    EXPECT_GT(map.colourAt(middle + V2D(1500, 0)).blue(), 240);
}

TEST_F(WinPDATest, theWhiteTilesAroundACorridorCountForItsSize)
{
    Path *line = addLine("Quer", {{50, 50}, {60, 60}});
    line->setPointPosition(0, installation.box(0).min);
    line->setPointPosition(1, installation.box(0).min + V2D(390'000, 390'000));
    Dialogs::expect<WinPDA>([&](WinPDA &) {
        dialog.slotPathSelect("Quer");
        // At 2 m per pixel a tile is 1024 m wide, and 382 of them span 391168 m, enough for the
        // line's 390000 m and its margin. At 7948 bytes for each tile, white alone comes to about
        // 1106 MB, which is already over the limit of 1024.
        const double tiles = 382 * 382, white = tiles * 7948 / (1 << 20);
        const std::string sizes = label("txt_mem");
        EXPECT_NEAR(atoi(&sizes.at(sizes.find('(') + 1)), white + 50, 30);
        Dialogs::expectMessage("mehr als 1024MB");
        panel.click("Button_Export");
        dialog.reject();
    });
    EXPECT_EQ(dialog.run(installation.box(0), 2, nullptr, nullptr), 0);
}

TEST_F(WinPDATest, theBrightnessIsKeptUnlessItIsCancelled)
{
    Dialogs::expect<WinPDA>([&](WinPDA &) {
        // The 80 is confirmed, the -20 is cancelled and must leave the 80 in force. The map tells
        // them apart: a negative value would darken red below its 128, whereas 80 lifts it beyond
        // 245.
        for (const auto &[text, button] :
             {std::pair("80", "buttonOK"), std::pair("-20", "buttonCancel")}) {
            // The copies in the capture are needed because C++17 does not let a lambda capture
            // structured bindings by name.
            Dialogs::expect<WinGamma>([text = text, button = button](WinGamma &gamma) {
                Panel{gamma}.get<QLineEdit>("lineEdit_brightness_all").setText(text);
                Panel{gamma}.click(button);
            });
            panel.click("button_Gamma");
        }
        Dialogs::expectMessage("Der Export war erfolgreich.");
        panel.click("Button_Export");
    });
    action("APDA").trigger();
    // (128, 128, 0) has the lightness 0.25, whose root is 0.5.
    const MobileMap map(path("device/Storage Card/NeueKarte.g2g"));
    EXPECT_GT(map.colourAt(installation.box(0).min + V2D(4096, 4096)).red(), 245);
}

TEST_F(WinPDATest, aTourGoesToTheNavigatorAndComesBack)
{
    // The file is there to make the navigator's folder exist; Tracks is missing and has to be made
    // by the export.
    put("device/Storage Card/App/RangerPND/notes.txt", "");
    Dialogs::expectMessage("eine Linie auswählen");
    action("tarnLinie_exportieren").trigger();
    // An empty name becomes Tour. In the other one the leading dot, the slash, the colon and the
    // question mark each turn into '_', so "../Rund: Köln?" cannot lead out of Tracks.
    for (const char *name : {"", "../Rund: Köln?"}) {
        addLine(name, {{50, 50}, {90, 60}, {120, 99}});
        clickRow(0);
        Dialogs::expectMessage("erfolgreich exportiert");
        action("tarnLinie_exportieren").trigger();
    }
    const QString tour = "device/Storage Card/App/RangerPND/Tracks/_._Rund_ Köln_.gpx";
    EXPECT_EQ(files(), "device/Storage Card/App/RangerPND/Tracks/Tour.gpx|" + tour.toStdString()
                           + "|device/Storage Card/App/RangerPND/notes.txt");

    put(tour, "older");
    Dialogs::expectMessage("überschreiben", QMessageBox::No); // and nothing more
    action("tarnLinie_exportieren").trigger();
    EXPECT_EQ(content(tour), "older");
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    Dialogs::expectMessage("erfolgreich exportiert");
    action("tarnLinie_exportieren").trigger();

    // The ending counts in any case, so broken.GPX is tried and fails. x.gpx.bak is listed but not
    // imported, which is why four double clicks bring only three messages.
    put("device/Storage Card/App/RangerPND/Tracks/broken.GPX", "<gpx");
    put("device/Storage Card/App/RangerPND/Tracks/x.gpx.bak", "");
    action("tarnLinie_importierenAction").trigger();
    // The picker does not block, so trigger() has returned while it is still open, and it is
    // looked up among the top-level widgets.
    PDAWidget *picker = nullptr;
    for (QWidget *shown : QApplication::topLevelWidgets())
        picker = picker ? picker : qobject_cast<PDAWidget *>(shown);
    ASSERT_TRUE(picker);
    EXPECT_EQ(picker->windowHandle()->transientParent(), window.windowHandle());
    const auto *tracks = picker->findChild<QtDirectoryBrowser *>()->selectedItem();
    ASSERT_EQ(tracks->childCount(), 4);
    // The messages follow the order of the list, sorted without regard to case: _._Rund_
    // Köln_.gpx, broken.GPX, Tour.gpx and last x.gpx.bak, which stays silent.
    for (const char *message : {"erfolgreich", "nicht", "erfolgreich"})
        Dialogs::expectMessage(message + QString(" importiert"));
    for (int i = 0; i < 4; ++i)
        picker->slotItemDoubleClicked(tracks->childItem(i));
    // Two lines were added above and two tours imported. A single undo takes back one import, not
    // both.
    ASSERT_EQ(registry.getObjects().size(), 4u);
    EXPECT_EQ(static_cast<Path *>(registry.getObjects()[3])->getNumPoints(), 3);
    history.undo();
    EXPECT_EQ(registry.getObjects().size(), 3u);
    delete picker;
}
