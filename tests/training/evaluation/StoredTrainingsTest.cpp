/*
 * Drives the dialog that lists a user's saved trainings: choosing a ghost for a race, deleting,
 * turning a ride into a course, exporting it as CSV and printing protocols. A test stores its
 * trainings first, fills the dialog with list() and then clicks buttons or calls slots. The
 * dialogs and messages which such an action opens are announced before it, in the order in which
 * they come up, because the action does not return until they are answered. With the map program
 * switched on, deletion works on a single training instead of the whole selection.
 */
#include "core/ProgramKind.h"
#include "platform/WriteFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/FullDisk.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/SLCourseManager.h"
#include "training/evaluation/StoredTraining.h"
#include "training/evaluation/TestProtocol.h"
#include "training/evaluation/WinVelmontExportTrainingData.h"
#include "training/evaluation/WinVelmontPrintViewer.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/TreeItems.h"
#include "training/windows/courses/WinVelmontSaveCourse.h"

#include <QPrintDialog>
#include <QPrinter>
#include <QPushButton>
#include <QTreeWidget>

namespace {

using Dialog = WinVelmontSelectTrainingdata;

// The main window has to own the selection dialog from the start, because the reference to it is
// bound while the fixture is constructed. The user is stored but not logged in; tests that need a
// rider call logIn themselves.
struct StoredTrainingsTest : TrainingModule
{
    SLUser user = addUser("Meier");
    Dialog &dialog = *window().findChild<Dialog *>();

    // Stores a ride of 130 seconds on the given day of June 2024 and returns its id. Seconds 0 to
    // 59 carry 100 W and seconds 60 to 129 carry 150 W, which makes two full minutes of different
    // load and ten seconds over.
    int addTraining(const QString &name, int day, int deviceKind = DeviceKind::Ergometer,
                    const QString &courseId = "1")
    {
        SLTraining training;
        training.setDeviceID(simulatedTrainerId(deviceKind));
        training.setCourseID(courseId);
        training.create(name, {{2024, 6, day}, {9, 30}}, &user);
        std::vector<SLTrainingData> samples(130);
        for (int second = 0; second < 130; ++second) {
            samples[second].setPointInTime(second);
            samples[second].setPower(second < 60 ? 100 : 150);
        }
        training.saveTrainingData(samples);
        return training.getID();
    }

    /// Opens the evaluation and leaves it again: its buttons work on what was selected.
    void list()
    {
        // selectTrainings blocks until the dialog is closed, so the rejection has to be arranged
        // beforehand. The entries stay in the tree afterwards.
        Dialogs::expect<Dialog>([](Dialog &open) { open.reject(); });
        dialog.selectTrainings({user}, Dialog::Evaluation);
    }

    QTreeWidget &tree() { return *dialog.findChild<QTreeWidget *>(); }

    static QPushButton &button(const QWidget &parent, const char *name)
    {
        // Without this option findChild would also search nested widgets and could return a button
        // of the same name from a window further down.
        return *parent.findChild<QPushButton *>(name, Qt::FindDirectChildrenOnly);
    }
};

// Five trainings are stored and two may be offered: one is riding already, one belongs to course 2
// and one was ridden on a rower. The newest of the two is selected at first; the panel keys then
// have to end the dialog with the oldest one selected.
TEST_F(StoredTrainingsTest, aGhostRaceOffersTheFittingTrainingsToThePanelKeys)
{
    const int newest = addTraining("neu", 20), oldest = addTraining("alt", 1);
    const QList<int> riding{addTraining("fährt schon", 25)};
    addTraining("anderer Kurs", 26, DeviceKind::Ergometer, "2");
    addTraining("anderes Gerät", 27, DeviceKind::Rower);

    Dialogs::expect<Dialog>([&](Dialog &) {
        EXPECT_EQ(dialog.getAllTrainingItems().size(), 2);
        EXPECT_EQ(dialog.getSelectedTrainingIds(), QList{newest});
        EXPECT_FALSE(button(dialog, "pbDelete").isEnabled());
        for (const int key : {3, 1, 1, 4})
            pressButton(key);
    });
    EXPECT_EQ(
        dialog.selectTrainings({user}, Dialog::GhostRace, "1", DeviceKind::Ergometer, &riding), 1);
    EXPECT_EQ(dialog.getSelectedTrainingIds(), QList{oldest});
}

// All three entries are selected, yet under the map program one slotDelete asks about one training
// and removes one. After that the ordinary deletion takes the two that are left in a single step.
TEST_F(StoredTrainingsTest, thePlugInDeletesTheSelectionAndTheMapProgramTheCurrentEntry)
{
    for (const int day : {1, 2, 3})
        addTraining("Fahrt", day);
    list();
    tree().selectAll();
    setMapProgram(true);
    // The count is checked before each answer, so the second pass also shows that the No of the
    // first has left all three in place.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        EXPECT_EQ(user.getTrainings().size(), 3u);
        Dialogs::expectMessage("--> Fahrt", answer);
        dialog.slotDelete();
    }
    setMapProgram(false);
    EXPECT_EQ(user.getTrainings().size(), 2u);

    Dialogs::expectMessage("die 2 selektierten", QMessageBox::No);
    Dialogs::expectMessage("die 2 selektierten", QMessageBox::Yes);
    dialog.slotDelete();
    dialog.slotDelete();
    EXPECT_TRUE(user.getTrainings().empty());
    EXPECT_FALSE(button(dialog, "pbApply").isEnabled());
}

// Separates the highlighted entry from the current one: "markiert" is highlighted without being
// current, "abgewählt" is current without being highlighted. Deletion has to go by the highlight.
TEST_F(StoredTrainingsTest, theMapProgramDeletesOnlyAHighlightedTraining)
{
    addTraining("markiert", 1);
    addTraining("abgewählt", 2);
    list();
    dialog.getAllTrainingItems()[0]->setSelected(true);
    tree().currentItem()->setSelected(false);
    setMapProgram(true);
    Dialogs::expectMessage("markiert", QMessageBox::Yes);
    dialog.slotDelete();
    // Nothing is highlighted any more, so this call must neither ask nor delete. No message is
    // announced for it.
    dialog.slotDelete();
    setMapProgram(false);
    ASSERT_EQ(user.getTrainings().size(), 1u);
    EXPECT_EQ(user.getTrainings()[0].getName(), "abgewählt");
}

TEST_F(StoredTrainingsTest, aTrainingBecomesACourseOfTheUserWhoIsLoggedIn)
{
    addTraining("Fahrt", 1);
    list();
    EXPECT_FALSE(button(dialog, "pbNew").isEnabled());
    logIn(user);
    list();
    Dialogs::expect<WinVelmontSaveCourse>([](WinVelmontSaveCourse &save) { save.accept(); });
    // click() does nothing on a disabled button, so the course found below also proves that
    // filling the dialog after the login has enabled it.
    button(dialog, "pbNew").click();

    const auto courses = SLCourseManager::instance()->getUserCourses(CourseType::Fitness, &user, 0);
    ASSERT_EQ(courses.size(), 1);
    EXPECT_EQ(courses[0]->displayName, "Fahrt");
    // The 130 seconds give one point for each full minute, 100 W and 150 W; the last ten seconds
    // add none.
    ASSERT_EQ(courses[0]->path->getPointCount(), 2);
    EXPECT_EQ(courses[0]->path->getPoint(1)->getWatt(), 150);
}

TEST_F(StoredTrainingsTest, anExportThatFailsSaysSoAndCanBeTriedAgain)
{
    addTraining("Berg/Tal", 15, DeviceKind::Treadmill);
    list();
    const QString file = folders.root.filePath("Läufe.csv");
    Dialogs::expect<WinVelmontExportTrainingData>([&](WinVelmontExportTrainingData &exporter) {
        QLineEdit &name = *exporter.findChild<QLineEdit *>();
        // The proposed name is built from date, time and training name. The slash of "Berg/Tal"
        // becomes an underscore, since it would otherwise name a folder, and the time is written
        // with a hyphen.
        EXPECT_TRUE(name.text().endsWith("/VELMONT/15.06.2024 09-30 -- Berg_Tal.csv"));
        // The folder "missing" does not exist, so the first export fails with a message and the
        // dialog must stay open. The file chosen next lets the second attempt succeed.
        name.setText(folders.root.filePath("missing/a.csv"));
        exporter.slotExport();
        EXPECT_TRUE(exporter.isVisible());
        exporter.slotChoiceFile();
        exporter.slotExport();
    });
    Dialogs::expectMessage("a.csv' kann nicht geschrieben werden!");
    Dialogs::expectFile(file);
    button(dialog, "pbExport").click();

    QFile csv(file);
    ASSERT_TRUE(csv.open(QIODevice::ReadOnly));
    // The leading line break means that other lines come before the column titles; the first
    // sample has to follow the titles directly.
    EXPECT_TRUE(csv.readAll().contains("\r\nZeit;Weg (km);Geschwindigkeit (km/h);Energie (kJ);"
                                       "Steigung (%);Puls (1/min);Puls-%\r\n00:00:00;"));
    // Loading the user again shows that the folder of the successful export was stored and not
    // just kept in memory.
    user.load(user.getID());
    EXPECT_EQ(user.getExportDir(), folders.root.path());
}

TEST_F(StoredTrainingsTest, anExportReplacesAFileOnlyWhenTheUserAgrees)
{
    addTraining("Fahrt", 1);
    list();
    const QString file = folders.root.filePath("velmont.xml.csv");
    ASSERT_TRUE(writeFile(file, QByteArray("alt")));
    Dialogs::expect<WinVelmontExportTrainingData>([&](WinVelmontExportTrainingData &exporter) {
        exporter.findChild<QLineEdit *>()->setText(file.chopped(4)); // the ending is added
        exporter.slotExport();
        // Three bytes are the old content "alt": the No to the first question must leave the file
        // untouched. The Yes to the second replaces it.
        EXPECT_EQ(QFile(file).size(), 3);
        exporter.slotExport();
    });
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    button(dialog, "pbExport").click();
    EXPECT_GT(QFile(file).size(), 1000);
}

TEST_F(StoredTrainingsTest, aMissingTemplateGivesTheGermanOneOrAMessage)
{
    StoredTraining stored = *StoredTraining::load(addTraining("Fahrt", 1));
    stored.language = 1033;
    EXPECT_TRUE(makeProtocol(stored));

    // The first half gets a protocol for language 1033 while this template is there. Once it is
    // gone there is nothing to fall back on, and printing ends in a message instead of the viewer.
    ASSERT_TRUE(QFile::remove(ApplicationProxy::instance()->getInstallDir()
                              + "Media/TrainingTemplate1031.templ"));
    list();
    Dialogs::expectMessage("Vorlage");
    button(dialog, "pbPrint").click();
}

TEST_F(StoredTrainingsTest, noProtocolIsPrintedWhileSomebodyRides)
{
    addTraining("Fahrt", 1);
    addProgram("Kurs", CourseType::Fitness, {100});
    logIn(user);
    chooseCourse(CourseType::Fitness, "Kurs");
    startTraining();
    list();
    // The viewer may open during a ride, but slotPrint must answer with a message instead of a
    // print dialog, for which no expectation is set. The viewer stays open then and has to be
    // rejected.
    Dialogs::expect<WinVelmontPrintViewer>([](WinVelmontPrintViewer &viewer) {
        viewer.slotPrint();
        viewer.reject();
    });
    Dialogs::expectMessage("Während eines Trainings");
    button(dialog, "pbPrint").click();
}

TEST_F(StoredTrainingsTest, protocolsArePrintedUntilOneIsDeclined)
{
    StoredTraining stored = *StoredTraining::load(addTraining("Fahrt", 1));
    stored.training.recoveryAvailable = true;
    for (const bool isTest : {false, true}) {
        stored.training.setWithPWC(isTest);
        const QString page = makeProtocol(stored).value();
        // A brace left in the page would be a placeholder that was not filled in. The search
        // starts at the body because style rules in the head may use braces themselves.
        EXPECT_FALSE(page.mid(page.indexOf("<body>")).contains('{')) << page.toStdString();
    }

    addTraining("Fahrt", 2);
    addTraining("Fahrt", 3);
    list();
    tree().selectAll();
    const QString pdf = folders.root.filePath("Protokoll.pdf");
    // Three trainings are selected, but two viewers are announced. The first protocol is printed,
    // the second fails and is then declined with a key, so the third must not come up at all.
    Dialogs::expect<WinVelmontPrintViewer>(
        [](WinVelmontPrintViewer &viewer) { viewer.slotPrint(); });
    Dialogs::expect<QPrintDialog>([&](QPrintDialog &choice) {
        // A file name ending in .pdf makes QPrinter write a PDF file, so no real printer is
        // needed.
        choice.printer()->setOutputFileName(pdf);
        choice.done(QDialog::Accepted);
    });
    Dialogs::expect<WinVelmontPrintViewer>([](WinVelmontPrintViewer &viewer) {
        // Lasts until the end of the lambda and thus covers the second protocol alone; the first
        // was printed before it.
        const FullDisk full(4096);
        viewer.slotPrint();
        pressButton(2);
    });
    Dialogs::expect<QPrintDialog>([&](QPrintDialog &choice) {
        EXPECT_EQ(choice.printer()->outputFileName(), pdf);
        choice.done(QDialog::Accepted);
    });
    Dialogs::expectMessage("konnte nicht gedruckt werden");
    button(dialog, "pbPrint").click();
    // Read after both attempts: the failed print into the same file must not leave a stump in
    // place of the first protocol.
    EXPECT_GT(QFile(pdf).size(), 5000);
}

} // namespace
