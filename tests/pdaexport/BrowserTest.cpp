/*
 * Drives the PC browser and the device browser of a sync window and checks copies in both
 * directions, drops, refreshes and the column menu. A device path such as \Storage Card\tour.gpx
 * stands for a file below device/, or below stick/ once that is plugged in, so results are read
 * from the file tree with files() and content(). Dialogs are announced before the step that opens
 * them.
 */
#include "pdaexport/browser/QtDirectoryBrowser.h"

#include "pdaexport/sync/SyncWidget.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/FullDisk.h"
#include "tests/support/Panel.h"
#include "tests/support/TestDevice.h"

#include <QHeaderView>
#include <QMimeData>
#include <QProgressDialog>
#include <gtest/gtest.h>

struct BrowserTest : testing::Test, TestDevice
{
    BrowserTest()
    {
        // The values repeat after 256 bytes but for the second term, which adds one per 256: byte
        // 0 is 0 and byte 256 is 1. No two blocks of 256 bytes are alike, so a lost, doubled or
        // swapped block shows in a comparison.
        for (int i = 0; i < 20000; ++i)
            bytes += char(i * 7 + i / 256);
        put("pc/tour.gpx", bytes);
        window.showIfConnected();
    }

    static std::string children(const QTreeWidgetItem *folder, int column = 0)
    {
        QStringList texts;
        for (int i = 0; i < folder->childCount(); ++i)
            texts << folder->child(i)->text(column).trimmed();
        return texts.join('|').toStdString();
    }
    static void dropOnSelection(QtDirectoryBrowser &browser, const FilePlace &file)
    {
        QMimeData data;
        data.setUrls({file.toUrl()});
        const QPoint place =
            browser.visualItemRect(browser.selectedItem()).topLeft() + QPoint(5, 5);
        // Shift asks for a move where both actions are offered; the check of dropAction() below
        // makes sure that the source still gets only a copy reported.
        QDragEnterEvent enter(place, Qt::CopyAction | Qt::MoveAction, &data, {}, Qt::ShiftModifier);
        QDropEvent drop(place, Qt::CopyAction | Qt::MoveAction, &data, {}, Qt::ShiftModifier);
        QCoreApplication::sendEvent(browser.viewport(), &enter);
        QCoreApplication::sendEvent(browser.viewport(), &drop);
        EXPECT_EQ(drop.dropAction(), Qt::CopyAction);
        deliverEvents();
    }

    QByteArray bytes;
    SyncWidget window;
    // Both references point into window and must stay declared after it, since members are
    // initialised in the order of declaration.
    QtDirectoryBrowser &pc = Panel{window}.get<QtDirectoryBrowser>("pcBrowser");
    QtDirectoryBrowser &device = Panel{window}.get<QtDirectoryBrowser>("deviceBrowser");
};

TEST_F(BrowserTest, theButtonsCopyAFileThereAndBack)
{
    put("pc/.hidden/back/tour.gpx", "older");
    window.openPath(path("pc/tour.gpx"), false);
    // The folder's real name is \Storage Card; a device path is found whatever its case.
    window.openPath("\\storage card", true);
    window.btRightToLeftClicked(); // a folder is not copied
    window.btLeftToRightClicked();
    EXPECT_EQ(children(device.selectedItem()), "tour.gpx");

    window.openPath("\\Storage Card\\tour.gpx", true);
    window.openPath(path("pc/.hidden/back/tour.gpx"), false);
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    window.btRightToLeftClicked();
    EXPECT_EQ(content("pc/.hidden/back/tour.gpx"), "older");
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    window.btRightToLeftClicked();
    EXPECT_EQ(content("pc/.hidden/back/tour.gpx"), bytes);

    window.close();
    EXPECT_FALSE(rapiInit(false));
}

TEST_F(BrowserTest, aCopyReachesOnlyTheDeviceThatIsShown)
{
    window.openPath(path("pc/tour.gpx"), false);
    window.openPath("\\Storage Card", true);
    pullOutAndPlugIn("stick");
    Dialogs::expectMessage("keine Verbindung");
    window.btLeftToRightClicked();

    // A connection now exists again, but this window still shows the device that was pulled out,
    // so its buttons must go on refusing until btRefresh().
    SyncWidget().showIfConnected(); // another window has found the stick
    Dialogs::expectMessage("keine Verbindung");
    window.btLeftToRightClicked();
    Dialogs::expectMessage("konnte nicht kopiert werden");
    dropOnSelection(device, {path("pc/tour.gpx")});
    EXPECT_EQ(files(), "pc/tour.gpx");

    window.btRefresh();
    window.openPath("\\Storage Card", true);
    window.btLeftToRightClicked();
    EXPECT_EQ(files(), "pc/tour.gpx|stick/Storage Card/tour.gpx");
}

TEST_F(BrowserTest, aDroppedFileIsCopiedButNeverOntoItself)
{
    // '#', '?' and %20 mean something in a URL, and the drop passes the name as one. It must
    // neither be cut at '#' nor have its %20 turned into a space.
    put("device/Storage Card/a#%20?.txt", "a");
    pc.openPath(path("pc/tour.gpx"));
    dropOnSelection(pc, {"\\Storage Card\\a#%20?.txt", true});
    EXPECT_EQ(children(pc.selectedItem()->parent()), "a#%20?.txt|tour.gpx");
    dropOnSelection(pc, {path("pc/tour.gpx")});
    EXPECT_EQ(content("pc/tour.gpx"), bytes);

    device.openPath("\\Storage Card");
    dropOnSelection(device, {path("pc/tour.gpx")});
    // This is the file the drop before has just made, now named by its PC path. Comparing the two
    // paths as text would miss that, and the copy would empty its own source.
    dropOnSelection(device, {path("device/Storage Card/tour.gpx")});
    EXPECT_EQ(content("device/Storage Card/tour.gpx"), bytes);
}

TEST_F(BrowserTest, refreshingKeepsWhatIsOpenAndFollowsTheFiles)
{
    for (const auto &[browser, folder, shown] :
         {std::tuple(&pc, QString("pc/x/"), path("pc/x")),
          std::tuple(&device, QString("device/x/"), QString("\\x"))}) {
        for (const char *name : {"a", "b", "z/inner"})
            put(folder + name, "1");
        browser->openPath(shown);
        // The pointer is used again after btRefresh(), so refreshing has to update the items in
        // place and not build new ones.
        QtDirectoryBrowserItem *item = browser->selectedItem();
        ASSERT_EQ(children(item, QtDirectoryBrowser::SizeColumn), "|1  B|1  B");
        item->childItem(0)->setExpanded(true);

        QFile::remove(path(folder + "a"));
        QFile::resize(path(folder + "b"), 5LL << 30);
        put(folder + "C", "");
        window.btRefresh();
        // The folder z comes first, then the files without regard to case: by character code C
        // would stand before b.
        EXPECT_EQ(children(item), "z|b|C");
        EXPECT_EQ(children(item, QtDirectoryBrowser::SizeColumn), "|5.0 GB|0  B");
        EXPECT_TRUE(item->child(0)->isExpanded());
        EXPECT_EQ(children(item->child(0)), "inner");
    }
    pullOut();
    window.btRefresh();
    EXPECT_EQ(children(device.topLevelItem(0)), "");
    EXPECT_FALSE(device.selectedItem());
}

TEST_F(BrowserTest, theHeadersMenuSwitchesColumns)
{
    // Qt keeps four bits for each of owner, user, group and others: 6, 6, 4 and 0 are read and
    // write for the first two and read for the group, hence rw-r-----.
    QFile::setPermissions(path("pc/tour.gpx"), QFile::Permissions(0x6640));
    pc.openPath(path("pc/tour.gpx"));
    pc.setFlagStyle(QtDirectoryBrowser::UnixStyle);
    EXPECT_EQ(pc.selectedItem()->text(QtDirectoryBrowser::FlagsColumn), "rw-r-----");
    Dialogs::expectMenu("Besitzer");
    Input::drag(pc.header()->viewport(), {9, 9}, {9, 9}, {}, Qt::RightButton);
    EXPECT_FALSE(pc.isColumnHidden(QtDirectoryBrowser::OwnerColumn));
}

TEST_F(BrowserTest, aCopyThatFailsLeavesTheOlderFileAndNothingElse)
{
    std::optional<FullDisk> full;
    const struct
    {
        const char *fault;
        std::function<void(QProgressDialog &)> happen;
        bool isTold;
    } cases[] = {
        {"cancelled", [](QProgressDialog &progress) { progress.cancel(); }, false},
        {"full", [&](QProgressDialog &) { full.emplace(10000); }, true},
        {"pulled out", [&](QProgressDialog &) { pullOut(); }, true},
    };
    put("device/tour.gpx", "older");
    for (const auto &c : cases) {
        SCOPED_TRACE(c.fault);
        QProgressDialog progress;
        // The timer fires when the running copy lets events through. Its lambda holds c and
        // progress by reference, which lasts because copyFile() returns before either goes out of
        // scope.
        QTimer::singleShot(0, [&] { c.happen(progress); }); // after the first block
        if (c.isTold)
            Dialogs::expectMessage("konnte nicht kopiert werden");
        EXPECT_FALSE(pc.copyFile(path("pc/tour.gpx"), "\\tour.gpx", false, true, nullptr, false,
                                 &progress, false, false));
        // Space and device must be back before the files are compared; the exact list also shows
        // that no partial file was left.
        full.reset();
        plugIn();
        EXPECT_EQ(content("device/tour.gpx"), "older");
        EXPECT_EQ(files(), "device/tour.gpx|pc/tour.gpx");
    }
    Dialogs::expectMessage("/proc/tour.gpx kann nicht geschrieben werden");
    EXPECT_FALSE(
        pc.copyFile("\\tour.gpx", "/proc", true, false, nullptr, true, nullptr, false, true));
}
