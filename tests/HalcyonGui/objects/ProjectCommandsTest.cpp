/*
 * Plays through saving, loading, adding and closing projects in the main window, together with the
 * questions and failures on the way. The answers to dialogs are queued with Dialogs::expect...
 * before the call that opens them, in the order in which they will be asked. The tests then look
 * at the return value, the files on disk, the object list and the modified mark. The thread
 * through them is that neither the user's work nor a file on disk may be lost unasked, be it by
 * cancelling, by a failed write or by a damaged file.
 */
#include "HalcyonGui/main/ProjectFileDialog.h"
#include "HalcyonGui/pages/WinTextEditorDialog.h"
#include "core/ProjectManager.h"
#include "platform/ReadFile.h"
#include "platform/WriteFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/FullDisk.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <QFileSystemModel>
#include <QListView>
#include <QTest>
#include <gtest/gtest.h>

struct ProjectCommandsTest : testing::Test, MainWindow, MapObjects
{
    const QString saveQuestion = "noch nicht gesichert";

    void saveAs(const QString &name)
    {
        Dialogs::expectFile(name);
        // A failed ASSERT leaves only this helper; the calling test goes on.
        ASSERT_TRUE(window.saveProjectAs());
    }
    /// What saving under another name proposes; nothing is saved.
    QString proposal()
    {
        // An empty name stands for cancelling the file dialog.
        Dialogs::expectFile({});
        EXPECT_FALSE(window.saveProjectAs());
        return Dialogs::proposedFiles().last();
    }
    /// As a click on its row.
    void pick(ProjectFileDialog &dialog, const QString &name) const
    {
        auto &rows = *dialog.findChild<QListView *>("listView");
        const auto &files = static_cast<QFileSystemModel &>(*rows.model());
        // QFileDialog writes a highlighted name into the name field only while that field has no
        // focus. A real click on the list would have taken the focus away.
        dialog.findChild<QLineEdit *>("fileNameEdit")->clearFocus();
        rows.selectionModel()->select(files.index(installation.filePath(name)),
                                      QItemSelectionModel::ClearAndSelect
                                          | QItemSelectionModel::Rows);
    }
    /// A copy of "Tour.lft" whose second object is of no known kind.
    void writeDamagedProject()
    {
        // Needs a "Tour.lft" saved before. Both files are closed on return, so the copy is
        // complete when a dialog reads it.
        QFile whole("Tour.lft"), damaged("Kaputt.lft");
        ASSERT_TRUE(whole.open(QIODevice::ReadOnly) && damaged.open(QIODevice::WriteOnly));
        QByteArray text = whole.readAll();
        const QByteArray kind = "<GeoObjectType>";
        // The digit goes in front of the last type number, so a 1 would become 71. The first
        // object stays readable, which is what makes a half loaded project possible.
        damaged.write(text.insert(text.lastIndexOf(kind) + kind.size(), '7'));
    }
};

TEST_F(ProjectCommandsTest, theProgramEndsOnlyWhenTheWorkIsSavedOrGivenUp)
{
    bool hasEnded = false;
    // Replaces the real ending, which would take the test program with it.
    window.endProcess = [&] { hasEnded = true; };
    addPoint("a");

    Dialogs::expectMessage(saveQuestion, QMessageBox::Cancel);
    window.close();
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    // Agreeing to save and then cancelling the file dialog must keep the window open too.
    Dialogs::expectFile({});
    window.close();

    QDir().mkdir("weg");
    saveAs("weg/Tour");
    // Without its folder the file can no longer be written, so the next attempt to save fails
    // after the user has said yes.
    QDir("weg").removeRecursively();
    addPoint("b");
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    Dialogs::expectMessage("Projekt konnte nicht gespeichert werden!");
    window.close();
    EXPECT_FALSE(hasEnded);
    EXPECT_EQ(rows(), "*b a");
    EXPECT_EQ(page(), manager.winMarkerPOI);

    Dialogs::expectMessage(saveQuestion, QMessageBox::No);
    window.close();
    EXPECT_TRUE(hasEnded);
}

TEST_F(ProjectCommandsTest, whoMayStillStayIsAskedAboutTheProjectButKeepsItOpen)
{
    EXPECT_TRUE(window.settleChanges());
    addPoint("a");
    Dialogs::expectMessage(saveQuestion, QMessageBox::Cancel);
    EXPECT_FALSE(window.settleChanges());
    Dialogs::expectMessage(saveQuestion, QMessageBox::No);
    // "No" lets the caller go on but does not mark the work as saved, so the next call asks again.
    EXPECT_TRUE(window.settleChanges());
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    Dialogs::expectFile("Tour");
    EXPECT_TRUE(window.settleChanges());
    EXPECT_TRUE(window.settleChanges()) << "all is saved";
    EXPECT_EQ(rows(), "*a");
}

TEST_F(ProjectCommandsTest, twoWindowsOnOneProjectDoNotReplaceEachOthersWorkUnasked)
{
    const QString question = "von anderer Stelle geändert";
    addPoint("a");
    saveAs("Tour");
    // Written past the window, as a second one would do it.
    ASSERT_TRUE(writeFile(QString("Tour.lft"), "the other one's work"));
    addPoint("b");
    Dialogs::expectMessage(question, QMessageBox::No);
    EXPECT_FALSE(window.saveProject());
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    // Refusing to replace the file counts as not saved, and so the new project is not begun
    // either.
    Dialogs::expectMessage(question, QMessageBox::No);
    EXPECT_FALSE(window.newProject());
    EXPECT_EQ(readFile("Tour.lft"), QByteArray("the other one's work"));
    EXPECT_TRUE(ProjectManager::instance()->isModified());

    Dialogs::expectMessage(question, QMessageBox::Yes);
    EXPECT_TRUE(window.saveProject());
    // No question is queued for the second save: after the first one the file is the window's own
    // again.
    EXPECT_TRUE(window.saveProject());
    ASSERT_TRUE(writeFile(QString("Tour.lft"), "the other one's work"));
    Dialogs::expectFile("Tour");
    // The dialog's question about overwriting is enough. The one about a change made elsewhere
    // must not follow it.
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    EXPECT_TRUE(window.saveProjectAs()) << "asks once";
}

TEST_F(ProjectCommandsTest, aFolderInPlaceOfTheFileHoldsNobodysWork)
{
    addPoint("a");
    saveAs("Tour");
    ASSERT_TRUE(QFile::remove("Tour.lft") && QDir().mkdir("Tour.lft"));
    // Only the failure is told. A folder must not be taken for a file that somebody else has
    // changed.
    Dialogs::expectMessage("konnte nicht gespeichert");
    EXPECT_FALSE(window.saveProject());
}

TEST_F(ProjectCommandsTest, aNameThatCouldBeSavedUnderOnlyOnceIsRefused)
{
    // A "ü" takes two bytes in UTF-8, so 122 of them make 244, and 248 with ".lft". One "x" more
    // is already refused.
    const QString longest = QString(122, QChar(0xFC)); // 244 bytes
    addPoint("a");
    Dialogs::expectFile(longest + 'x');
    Dialogs::expectMessage("zu lang");
    // Its name is queued behind the refused one and its message, so a single saveProjectAs() has
    // to offer a second try.
    saveAs(longest);
    EXPECT_TRUE(window.saveProject());
}

TEST_F(ProjectCommandsTest, aNewDescriptionIsNotDroppedWithTheDialogUnasked)
{
    addPoint("a");
    saveAs("Tour");
    // Answers the dialog that comes up after "No" to overwriting. Declining to discard the
    // description keeps it open. "Cancel" to overwriting gives up the whole saving, and that again
    // leads to the question about the description.
    const auto cancel = [](ProjectFileDialog &dialog) {
        Dialogs::expectMessage("verworfen", QMessageBox::No);
        dialog.reject();
        EXPECT_TRUE(dialog.isVisible());
        Dialogs::expectMessage("überschreiben", QMessageBox::Cancel);
        Dialogs::expectMessage("verworfen", QMessageBox::Yes);
        Dialogs::enterFile(dialog, "Tour");
    };
    Dialogs::expect<ProjectFileDialog>([&](ProjectFileDialog &dialog) {
        Dialogs::expect<WinTextEditorDialog>([](WinTextEditorDialog &editor) {
            editor.setText("Eben geschrieben");
            editor.accept();
        });
        dialog.slotEditDescription();
        // "No" means another name is wanted, so the dialog comes back instead of ending with the
        // description lost.
        Dialogs::expectMessage("überschreiben", QMessageBox::No);
        Dialogs::expect<ProjectFileDialog>(cancel);
        Dialogs::enterFile(dialog, "Tour");
    });
    EXPECT_FALSE(window.saveProjectAs());
}

TEST_F(ProjectCommandsTest, aFullDiskIsToldAndCostsNeitherTheOldFileNorTheNewWork)
{
    const QString failure = "Projekt konnte nicht gespeichert werden!";
    addPoint("a");
    saveAs("Tour");
    const auto saved = readFile("Tour.lft");
    // Lasts until the end of the test, so the saves below run into it while the one above does
    // not.
    const FullDisk disk(100);

    Dialogs::expect<ProjectFileDialog>([](ProjectFileDialog &dialog) {
        dialog.findChild<QLineEdit *>("nameLineEdit")->setText("Neuer Name");
        // QFileDialog makes accept() protected, while it is public in QDialog. Being virtual, it
        // still runs the dialog's own version.
        static_cast<QDialog &>(dialog).accept();
    });
    Dialogs::expectMessage("überschreiben", QMessageBox::Yes);
    Dialogs::expectMessage(failure);
    EXPECT_FALSE(window.saveProjectAs());
    Dialogs::expectMessage(failure);
    EXPECT_FALSE(window.saveProject());
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    Dialogs::expectMessage(failure);
    // Loading asks to save first and must not go on when that fails, or the new work would be
    // gone.
    EXPECT_FALSE(window.loadProject("Tour.lft"));

    EXPECT_EQ(readFile("Tour.lft"), saved);
    // The name typed in the dialog is kept although it could not be written.
    EXPECT_EQ(ProjectManager::instance()->getProjectName(), "Neuer Name");
    EXPECT_TRUE(ProjectManager::instance()->isModified());
}

TEST_F(ProjectCommandsTest, objectsDrawnAfterClosingAreWorkToo)
{
    EXPECT_EQ(window.windowTitle(), "Karte - [Neu.lft]");
    action("closeProject_Action").trigger();
    EXPECT_EQ(window.windowTitle(), "Karte - [kein Projekt geladen]");
    EXPECT_FALSE(action("loadAddProject_Action").isEnabled());

    // No project is open at this moment, and still the new line has to lead to the question about
    // saving.
    manager.createLineAction->trigger();
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    // An ending in capitals is accepted as it is; no second ".lft" is added.
    Dialogs::expectFile("Spät.LFT");
    action("newProject_Action").trigger();
    EXPECT_TRUE(QFile::exists("Spät.LFT") && action("loadAddProject_Action").isEnabled());
    EXPECT_TRUE(list.isEmpty() && !page() && !window.isPickingActive() && !history.canUndo());
}

TEST_F(ProjectCommandsTest, theSaveDialogProposesNoOtherProjectsFile)
{
    ProjectManager &project = *ProjectManager::instance();
    QDir().mkdir("Touren");
    addPoint("a");
    saveAs("Touren/Tour");
    EXPECT_EQ(proposal(), "Tour.lft");

    ASSERT_TRUE(window.newProject());
    addPoint("b");
    EXPECT_EQ(proposal(), "Neues Projekt.lft");
    project.setProjectName("Nord/\"Süd\"");
    // The slash and both quotation marks cannot stay in the file name and become underscores:
    // Nord/"Süd" gives Nord__Süd_. The file dialog still begins in "Touren", where the project
    // before was saved.
    saveAs(proposal());
    EXPECT_TRUE(QFile::exists("Touren/Nord__Süd_.lft"));

    Dialogs::expectFile(installation.filePath("Touren/Tour.lft"));
    ASSERT_TRUE(window.addProject());
    // Adding a project does not make its file the target of the next save.
    EXPECT_EQ(proposal(), "Nord__Süd_.lft");

    Dialogs::expectMessage(saveQuestion, QMessageBox::No);
    action("closeProject_Action").trigger();
    Dialogs::expectFile("Tour.lft");
    ASSERT_TRUE(window.addProject());
    project.setProjectName("Tour");
    // The added file belongs to another project, and "Tour.lft" would replace it. The proposal
    // therefore gets a number.
    EXPECT_EQ(proposal(), "Tour (1).lft");

    // These two answers come before the cancelling queued in proposal(). What it returns is the
    // proposal of the second dialog, which keeps the name just chosen.
    Dialogs::expectFile("Nord__Süd_.lft");
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    EXPECT_EQ(proposal(), "Nord__Süd_.lft");

    QDir().mkdir("Stick");
    saveAs(installation.filePath("Stick/Tour"));
    // The folder to fall back on when that of the last file has disappeared.
    ConfigManager::instance()->projectDir = "Touren";
    QDir("Stick").removeRecursively();
    EXPECT_EQ(proposal(), "Tour (1).lft")
        << "the folder is gone, another \"Tour\" is where it begins";
    ASSERT_TRUE(window.newProject());
    addPoint("c");
    project.setProjectName("Tour");
    EXPECT_EQ(proposal(), "Tour (1).lft");
}

TEST_F(ProjectCommandsTest, savingUnderAnotherNameAsksBeforeReplacingAndKeepsTheHeader)
{
    addPoint("a");
    ProjectManager::instance()->setDescription("<b>Rund</b> um den See");
    saveAs("Tour");
    // First a name that is taken and "No" to replacing it, then the free one queued by saveAs.
    Dialogs::expectFile("Tour");
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    saveAs("Runde");
    EXPECT_TRUE(window.windowTitle().endsWith("/Runde.lft]"));
    // Any file that is no project will do.
    QFile::copy("West.cfg", "Kaputt.lft");
    QFile empty("Leer.lft");
    ASSERT_TRUE(empty.open(QIODevice::WriteOnly));
    // A readable project without objects, to tell a count of 0 from an unreadable file.
    empty.write("<!DOCTYPE LF3D-Project-File><LF3D-Project-File><Header/></LF3D-Project-File>");
    empty.close();

    Dialogs::expect<ProjectFileDialog>([&](ProjectFileDialog &dialog) {
        EXPECT_EQ(dialog.getDescription(), "<b>Rund</b> um den See") << "of the proposed file";
        pick(dialog, "Leer.lft");
        EXPECT_EQ(dialog.findChild<QLabel *>("countLabel")->text(), "0");
        pick(dialog, "Runde.lft");
        pick(dialog, "Kaputt.lft");
        // After the unreadable file the dialog still shows the values of "Runde.lft", which was
        // picked just before it.
        EXPECT_EQ(dialog.getProjectname(), "Runde") << "the file's, while it has no other";
        EXPECT_EQ(dialog.getDescription(), "<b>Rund</b> um den See");
        EXPECT_EQ(dialog.findChild<QLabel *>("countLabel")->text(), "1");
        const auto &shown = *dialog.findChild<QTextEdit *>();
        // The text may arrive only with later events, so it is waited for. It is compared without
        // its markup.
        EXPECT_TRUE(QTest::qWaitFor([&] { return shown.toPlainText() == "Rund um den See"; }));
        EXPECT_FALSE(dialog.findChild<QWidget *>("editButton")->isEnabled());
        dialog.reject();
    });
    EXPECT_FALSE(window.loadProject());
    EXPECT_EQ(rows(), "*a");
}

TEST_F(ProjectCommandsTest, aHighlightedFileReplacesNoTextOfTheUsersOwn)
{
    using Dialog = ProjectFileDialog;
    const auto nothing = [](Dialog &) {};
    const auto typeName = [](Dialog &dialog) {
        QTest::keyClicks(dialog.findChild<QLineEdit *>("nameLineEdit"), " 2");
    };
    const auto describe = [](Dialog &dialog) {
        Dialogs::expect<WinTextEditorDialog>([](WinTextEditorDialog &editor) {
            editor.setText("Eben geschrieben");
            editor.accept();
        });
        dialog.slotEditDescription();
    };
    // Only a new project with untouched texts takes over those of the highlighted file. A typed
    // name, a new description or one the project already had protects name and description
    // together.
    const struct
    {
        const char *description;
        std::function<void(Dialog &)> work;
        const char *shownName, *shownDescription;
    } cases[] = {{"", nothing, "Fremd", "Fremder Text"},
                 {"", typeName, "Neues Projekt 2", "keine Beschreibung"},
                 {"", describe, "Neues Projekt", "Eben geschrieben"},
                 {"Von früher", nothing, "Neues Projekt", "Von früher"}};

    ProjectManager &project = *ProjectManager::instance();
    addPoint("a");
    project.setProjectName("Fremd");
    project.setDescription("Fremder Text");
    saveAs("Fremd");
    for (const auto &c : cases) {
        SCOPED_TRACE(c.shownDescription);
        ASSERT_TRUE(window.newProject());
        project.setDescription(c.description);
        Dialogs::expect<Dialog>([&](Dialog &dialog) {
            c.work(dialog);
            pick(dialog, "Fremd.lft");
            // The count is that of the project to be saved, which is empty, and not the 1 of
            // "Fremd.lft".
            EXPECT_EQ(dialog.findChild<QLabel *>("countLabel")->text(), "0") << "of its own";
            EXPECT_EQ(dialog.getProjectname(), c.shownName);
            EXPECT_TRUE(dialog.getDescription().contains(c.shownDescription));
            // Goes past reject(), which would ask about the new description.
            static_cast<QDialog &>(dialog).done(QDialog::Rejected);
        });
        window.saveProjectAs();
    }
}

TEST_F(ProjectCommandsTest, theFirstEditAfterAddingAProjectCanBeUndone)
{
    Path &line = *addLine("a", {{10, 10}, {50, 50}});
    saveAs("Tour");
    line.changePointPosition(1, gridAt({60, 60}));
    const P2D before = line.getPoint(1)->getPosition();
    Dialogs::expectFile("Tour.lft");
    ASSERT_TRUE(window.addProject());
    // Moves the same point as before the adding. Were the two moves taken for one, undoing would
    // not lead back to the place in between.
    line.changePointPosition(1, gridAt({90, 90}));
    history.undo();
    EXPECT_LT(distance(line.getPoint(1)->getPosition(), before), 0.01);
}

TEST_F(ProjectCommandsTest, aDamagedProjectIsNeverHalfThere)
{
    addPoint("a");
    addPoint("b");
    saveAs("Tour");
    writeDamagedProject();

    Dialogs::expectFile("Kaputt.lft");
    Dialogs::expectMessage("Projekt konnte nicht hinzugeladen werden!");
    manager.loadAddProjectAction->trigger();
    // The readable first object of the damaged file must not be added either.
    EXPECT_EQ(rows(), "*b a");
    EXPECT_FALSE(ProjectManager::instance()->isModified());

    manager.editCopyObjectAction->trigger();
    Dialogs::expectFile("Tour.lft");
    manager.loadAddProjectAction->trigger();
    // Added objects whose names are taken get a number, and "*" is on the newest one.
    EXPECT_EQ(rows(), "*b (1) a (1) Kopie von b b a");
    // The copy made before could be undone, but adding a project empties the history.
    EXPECT_FALSE(history.canUndo());

    Dialogs::expectMessage(saveQuestion, QMessageBox::No);
    Dialogs::expectMessage("Das Projekt konnte nicht geladen werden!");
    EXPECT_FALSE(window.loadProject("Kaputt.lft"));
    // The old project was given up before the loading failed, so an empty new one is left and not
    // the part that could be read.
    EXPECT_EQ(window.windowTitle(), "Karte - [Neu.lft]");
    EXPECT_TRUE(list.isEmpty() && registry.getObjectCount() == 0);
}
