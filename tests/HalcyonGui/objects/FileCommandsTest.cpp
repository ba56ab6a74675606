/*
 * Runs the import, export and container commands against real files in a temporary folder. The
 * commands block in their dialogs, so a test first lines up the answers with Dialogs::expectFile,
 * expectMessage or expect, in the order in which the dialogs will come, and then starts the
 * command. What counts afterwards is the files in the folder, the objects in the registry and the
 * steps in the undo history. The fixture also demands that no command leaves its override cursor
 * behind.
 */
#include "HalcyonGui/exchange/WinBundesland.h"
#include "core/CoordManager.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Folder.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QApplication>
#include <QFileDialog>
#include <QProgressDialog>
#include <QTest>
#include <QTextEdit>
#include <QTimer>

struct FileCommandsTest : testing::Test, MainWindow, MapObjects
{
    Folder folder;

    FileCommandsTest()
    {
        // Both folders lead into the temporary one, so plain names such as "a.b" are enough as
        // answers to the file dialogs.
        ConfigManager::instance()->importDir = ConfigManager::instance()->exportDir = folder / "";
    }
    ~FileCommandsTest() override { EXPECT_FALSE(QApplication::overrideCursor()); }

    /// A row of a list of points.
    static QByteArray pointRow(const char *text, bool isInside = true)
    {
        // The inside place is pixel (100, 100) of the 2D view turned into geographic coordinates,
        // so it lies on the map wherever the view stands.
        const P2D place =
            isInside ? CoordManager::instance()->gridToGeographic(gridAt({100, 100})) : P2D(29, 31);
        return QByteArray::number(place.x, 'f') + ',' + QByteArray::number(place.y, 'f') + ",\""
               + text + "\"\n";
    }
};

TEST_F(FileCommandsTest, severalLinesGoIntoFilesOfTheirOwnAfterOneQuestion)
{
    addLine("Nord/Süd", {{10, 10}, {50, 50}});
    addPoint("Punkt");
    addLine("Zwei", {{20, 20}, {60, 60}, {70, 20}});
    manager.slotSelectAll();
    // Only the second file is there already. One existing file among several is enough for the
    // question, and nothing may be written before the answer.
    folder.write("a_1.txt", "old");
    Dialogs::expectFile("a.b");
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    // "No" leads back to the file dialog and "Cancel" ends the command. Both a.b and a.b.TXT stand
    // for a_0.txt and a_1.txt, since the name counts only up to its first dot.
    Dialogs::expectFile("a.b.TXT");
    Dialogs::expectMessage("überschreiben", QMessageBox::Cancel);
    manager.slotExportASCII();
    EXPECT_EQ(Dialogs::proposedFiles().first().section('/', -1), "Nord_Süd");
    EXPECT_EQ(folder.read("a_1.txt"), "old");

    Dialogs::expectFile("a.b");
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    manager.slotExportASCII();
    // The lines are numbered from 0 and the point between them takes no number. "Zwei" has three
    // points, hence three line ends in a_1.txt.
    ASSERT_EQ(folder.list(), "a_0.txt a_1.txt");
    EXPECT_EQ(readFile(folder / "a_1.txt")->count('\n'), 3);
}

TEST_F(FileCommandsTest, anUnsuitableSelectionIsRefusedAndAFailedWriteIsTold)
{
    const struct
    {
        void (WinObject::*command)();
        // A null withoutSelection marks a command for which the refusal is not tried.
        const char *withoutSelection, *failure;
    } cases[] = {
        {&WinObject::slotExportPTH, "min. eine Linie", "nicht geschrieben"},
        {&WinObject::slotExportASCIILUREF, "min. eine Linie", "nicht exportiert"},
        {&WinObject::slotExportOVL, "kein Objekt", "nicht geschrieben"},
        {&WinObject::slotExportKML, "Keine Objekte", "nicht geöffnet"},
        {&WinObject::slotExportCRS, "Keine Linien-Objekte", "nicht geöffnet"},
        {&WinObject::slotExportSGN, "Keine Punkte zum exportieren vorhanden", "nicht geschrieben"},
        {&WinObject::slotExportGPX, nullptr, "nicht exportiert"},
    };
    addLine("Weg", {{10, 10}, {50, 50}});
    addPoint("Punkt");
    for (const auto &c : cases) {
        list.selectAll(false);
        if (c.withoutSelection) {
            Dialogs::expectMessage(c.withoutSelection);
            (manager.*c.command)();
        }
        manager.slotSelectAll();
        // Not even root can create a file in /proc/self, so the write fails whatever rights the
        // test runs with.
        Dialogs::expectFile("/proc/self/x");
        // This command also asks for a region, after the file and before it writes.
        if (c.command == &WinObject::slotExportSGN)
            Dialogs::expect<WinBundesland>([](WinBundesland &region) { region.accept(); });
        Dialogs::expectMessage(c.failure);
        (manager.*c.command)();
    }
}

TEST_F(FileCommandsTest, badInputGivesItsMessageAndChangesNothing)
{
    const struct
    {
        QAction *command;
        const char *file, *content, *message;
    } cases[] = {
        {manager.fileImport_GPX__Datei_Action, "a.gpx", "<gpx><trk>", "nicht geöffnet"},
        {manager.fileImportASCIIOVLOverlayAction, "a.ovl", "DOMGVCRD", "binären"},
        {manager.fileImportSwissMapAction, "a.xol", "<gpx/>", "nicht geöffnet"},
        {manager.fileImportPTHFileAction, "a", "#\r\nPath protected by Copyright\r\n",
         "verschlüsselt"},
        {manager.fileImportPTHFileAction, "a.pth", "#", "nicht importiert"},
        {manager.fileImportSimpleASCIIPathAction, "a.txt", "ein Text", "ASCII-Datei konnte"},
        {manager.fileImport_ASCII_POI_Action, "a.asc", "a,b,c", "ASCII-POI-Datei konnte"},
        {manager.fileImport_ASCII__CSV_Action, "a.csv", "a,b,c", "CSV-Datei konnte"},
        {manager.fileImportSGNFileAction, "a.sgn", "[Sign0]\n", "nicht gelesen"},
        {manager.fileImport_CRS_Datei_Action, "a.CRS", "", "keine verwertbaren"},
        {manager.fileImport_CRS_Datei_Action, "a.crs", "<Course", "nicht interpretiert"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.file);
        Dialogs::expectFile(folder.write(c.file, c.content));
        Dialogs::expectMessage(c.message);
        c.command->trigger();
        // Neither count can be negative, so a sum of 0 means that both are 0. The cases share one
        // window, so an object left by one would also fail those after it.
        EXPECT_EQ(registry.getObjectCount() + history.count(), 0);
    }
    // a.txt is left from the loop. Enlarging it makes a file of this size without writing its
    // content.
    QFile::resize(folder / "a.txt", 50'000'001);
    Dialogs::expectFile(folder / "a.txt");
    Dialogs::expectMessage("zu groß");
    manager.slotImportASCII();
}

TEST_F(FileCommandsTest, allFilesOfAnImportAreOneUndoStepEvenWhenItEndsEarly)
{
    folder.write("1.TXT", "50.1,8.6\n50.2,8.7\n");
    folder.write("2.dat", "50.1,8.6\n50.2,8.7\n");
    folder.write("3.txt", "50.3,8.6\n50.4,8.7\n");
    folder.write("4.txt", "ein Text");
    folder.write("5.txt", "50.3,8.6\n50.4,8.7\n");
    Dialogs::expectFile(R"("1.TXT" "2.dat" "3.txt" "4.txt" "5.txt")");
    Dialogs::expectMessage("interpretiert");
    manager.slotImportASCII();
    // 2.dat repeats the points of 1.TXT and 5.txt those of 3.txt, yet just two objects may arrive.
    // The unreadable 4.txt ends the import, but what came before it stays, as a single step.
    EXPECT_EQ(list.countItems(), 2);
    ASSERT_EQ(history.count(), 1);
    history.undo();
    EXPECT_EQ(rows(), "");
    history.redo();
    EXPECT_EQ(list.countItems(), 2);
}

TEST_F(FileCommandsTest, aBadGpxFileIsPassedOverAndTheFolderIsRemembered)
{
    folder.write("in/1.gpx", "no XML");
    folder.write("in/2.gpx", R"(<gpx><wpt lat="50" lon="8"><name>Hütte</name></wpt></gpx>)");
    ConfigManager::instance()->importDir = folder / "in";
    // Unlike the ASCII import, this one goes on after a file that it cannot read.
    Dialogs::expectFile(R"("1.gpx" "2.gpx")");
    Dialogs::expectMessage("nicht geöffnet");
    manager.slotImportGPX();
    EXPECT_EQ(rows(), "*Hütte");
    EXPECT_TRUE(page() && manager.fileExport_GPX__Datei_Action->isEnabled());

    ConfigManager::instance()->importDir = folder / "";
    Dialogs::expect<QFileDialog>([&](QFileDialog &dialog) {
        // importDir points to the outer folder again, but the dialog has to open with the file
        // imported last.
        EXPECT_EQ(dialog.selectedFiles(), QStringList(folder / "in/2.gpx"));
        dialog.reject();
    });
    manager.slotImportGPX();
    EXPECT_EQ(history.count(), 1);
}

TEST_F(FileCommandsTest, aCourseThatIsAllAtZeroHasNoHeights)
{
    const QByteArray point = "<Trackpoint><Position><LatitudeDegrees>50</LatitudeDegrees>"
                             "<LongitudeDegrees>8</LongitudeDegrees></Position><AltitudeMeters>";
    for (const char *last : {"0.0", "7"}) {
        registry.removeAll();
        // The text breaks off inside the second track point, and both points must still be read.
        // They have the same place and are not merged.
        Dialogs::expectFile(folder.write("a.crs", "<Course><Name>Kurs</Name>" + point
                                                      + "0</AltitudeMeters>" + point + last));
        manager.slotImportCRS();
        ASSERT_EQ(registry.getObjectCount(), 1);
        const auto &line = static_cast<const Path &>(*registry.getObject(0));
        ASSERT_EQ(line.getNumPoints(), 2);
        // Heights count for the line as a whole: with 0 and 0.0 neither point has one, with 0 and
        // 7 both do, even the first at 0.
        for (const auto &each : line.getPoints())
            EXPECT_EQ(each->hasHeight(), line.getPoint(1)->getHeight() == 7);
    }
}

TEST_F(FileCommandsTest, theUserDecidesAboutPointsOutsideTheMapAndLongLists)
{
    const auto choose = [&](const QByteArray &text) {
        registry.removeAll();
        Dialogs::expectFile(folder.write("a.csv", text));
    };
    choose(pointRow("A") + pointRow("fern", false) + pointRow("C"));
    Dialogs::expectMessage("3 POIs, von denen allerdings\n 1 außerhalb", QMessageBox::Yes);
    manager.slotImportCSV();
    ASSERT_EQ(list.countItems(), 2);
    // Object 0 is C, the last row of the file, so the rows reach the registry in reverse order.
    EXPECT_EQ(static_cast<POI *>(registry.getObject(0))->getText(1), "C");

    choose(pointRow("fern", false));
    // Refusing the only point leaves nothing to import, which brings a second message.
    Dialogs::expectMessage("keine innerhalb", QMessageBox::No);
    Dialogs::expectMessage("keine verwertbaren");
    manager.slotImportCSV();

    choose(pointRow("A").repeated(1001));
    Dialogs::expectMessage("1001 so groß,\ndaß sie von dieser Software", QMessageBox::Yes);
    QTimer user;
    // The import blocks until it is done, so the cancelling has to come from a timer started
    // before it. With its interval of 0 it fires whenever events are handled. Waiting for the
    // first object makes sure that the import is stopped in the middle, and what it has made by
    // then stays.
    user.callOnTimeout([&] {
        auto *progress = qobject_cast<QProgressDialog *>(QApplication::activeModalWidget());
        if (progress && registry.getObjectCount() > 0)
            progress->cancel();
    });
    user.start();
    manager.slotImportCSV();
    EXPECT_GT(list.countItems(), 0);
    EXPECT_LT(list.countItems(), 1001);
}

TEST_F(FileCommandsTest, unpackingNamesTheFilesThatItWouldReplace)
{
    addPoint("Punkt");
    Dialogs::expectFile("tour");
    // A project without linked files has nothing to add, so packing asks whether to go on.
    Dialogs::expectMessage("keine integrierbaren", QMessageBox::Yes);
    manager.datei_Projekt_Container_packing_Action->trigger();
    folder.write("tour.lft", "newer");
    // The container gets another name, but the project in it is still called tour.lft, and that is
    // the file in danger.
    ASSERT_TRUE(QFile::rename(folder / "tour.lfz", folder / "other.lfz"));
    Dialogs::expectFile("other.lfz");
    Dialogs::expect<QDialog>([&](QDialog &question) {
        EXPECT_EQ(question.findChild<QTextEdit *>()->toPlainText(), folder / "tour.lft");
        // Return takes the answer that has the focus, which must be the one that keeps the newer
        // file.
        QTest::keyClick(question.focusWidget(), Qt::Key_Return);
    });
    manager.datei_Projekt_Container_expand_Action->trigger();
    EXPECT_EQ(folder.read("tour.lft"), "newer");
}

TEST_F(FileCommandsTest, packingNamesTheFilesThatGoInBeforeItWrites)
{
    const QString key = folder.write("home/.ssh/key", "secret");
    ASSERT_TRUE(QFile::link(key, folder / "photo.jpg"));
    addPoint("Punkt")->setLink(folder / "photo.jpg");
    for (const bool agrees : {false, true}) {
        Dialogs::expectFile("tour");
        Dialogs::expect<QDialog>([&](QDialog &question) {
            // The object links to photo.jpg, but the list has to show the file that the symbolic
            // link leads to, since its content is what would be packed.
            EXPECT_EQ(question.findChild<QTextEdit *>()->toPlainText(), key);
            agrees ? question.accept() : question.reject();
        });
        manager.datei_Projekt_Container_packing_Action->trigger();
        // The refusal comes first, while there is no container yet, so a file written too early
        // would be noticed.
        EXPECT_EQ(QFile::exists(folder / "tour.lfz"), agrees);
    }
}

TEST_F(FileCommandsTest, unpackingTellsOfAFileThatIsNoContainer)
{
    Dialogs::expectFile(folder.write("cut.lfz", "no container"));
    Dialogs::expectMessage("nicht gelesen");
    manager.datei_Projekt_Container_expand_Action->trigger();
}
