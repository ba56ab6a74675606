#include "HalcyonGui/main/ProjectFileDialog.h"
#include "core/ProjectManager.h"
#include "tests/support/Dialogs.h"
#include "tests/support/map/MainWindow.h"
#include "tests/support/map/MapObjects.h"

#include <gtest/gtest.h>

struct ProjectCommandsTest : testing::Test, MainWindow, MapObjects
{
    const QString saveQuestion = "noch nicht gesichert";

    void saveAs(const QString &name)
    {
        Dialogs::expectFile(name);
        ASSERT_TRUE(window.saveProjectAs());
    }
    /// A copy of "Tour.lft" whose second object is of no known kind.
    void writeDamagedProject()
    {
        QFile whole("Tour.lft"), damaged("Kaputt.lft");
        ASSERT_TRUE(whole.open(QIODevice::ReadOnly) && damaged.open(QIODevice::WriteOnly));
        QByteArray text = whole.readAll();
        const QByteArray kind = "<GeoObjectType>";
        damaged.write(text.insert(text.lastIndexOf(kind) + kind.size(), '7'));
    }
};

TEST_F(ProjectCommandsTest, theProgramEndsOnlyWhenTheWorkIsSavedOrGivenUp)
{
    bool hasEnded = false;
    window.endProcess = [&] { hasEnded = true; };
    addPoint("a");

    Dialogs::expectMessage(saveQuestion, QMessageBox::Cancel);
    window.close();
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    Dialogs::expectFile({});
    window.close();

    QDir().mkdir("weg");
    saveAs("weg/Tour");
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

TEST_F(ProjectCommandsTest, objectsDrawnAfterClosingAreWorkToo)
{
    EXPECT_EQ(window.windowTitle(), "Karte - [Neu.lft]");
    action("closeProject_Action").trigger();
    EXPECT_EQ(window.windowTitle(), "Karte - [kein Projekt geladen]");
    EXPECT_FALSE(action("loadAddProject_Action").isEnabled());

    manager.createLineAction->trigger();
    Dialogs::expectMessage(saveQuestion, QMessageBox::Yes);
    Dialogs::expectFile("Spät.LFT");
    action("newProject_Action").trigger();
    EXPECT_TRUE(QFile::exists("Spät.LFT") && action("loadAddProject_Action").isEnabled());
    EXPECT_TRUE(list.isEmpty() && !page() && !window.isPickingActive() && !history.canUndo());
}

TEST_F(ProjectCommandsTest, savingUnderAnotherNameAsksBeforeReplacingAndKeepsTheHeader)
{
    addPoint("a");
    ProjectManager::instance()->setDescription("<b>Rund</b> um den See");
    saveAs("Tour");
    Dialogs::expectFile("Tour");
    Dialogs::expectMessage("überschreiben", QMessageBox::No);
    saveAs("Runde");
    EXPECT_TRUE(window.windowTitle().endsWith("/Runde.lft]"));

    Dialogs::expect<ProjectFileDialog>([&](ProjectFileDialog &dialog) {
        emit dialog.currentChanged(installation.filePath("Runde.lft"));
        emit dialog.currentChanged(installation.filePath("West.cfg"));
        EXPECT_EQ(dialog.getProjectname(), "Neues Projekt");
        EXPECT_EQ(dialog.getDescription(), "<b>Rund</b> um den See");
        EXPECT_EQ(dialog.findChild<QLabel *>("countLabel")->text(), "1");
        EXPECT_FALSE(dialog.findChild<QWidget *>("editButton")->isEnabled());
        dialog.reject();
    });
    EXPECT_FALSE(window.loadProject());
    EXPECT_EQ(rows(), "*a");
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
    EXPECT_EQ(rows(), "*b a");
    EXPECT_FALSE(ProjectManager::instance()->isModified());

    manager.editCopyObjectAction->trigger();
    Dialogs::expectFile("Tour.lft");
    manager.loadAddProjectAction->trigger();
    EXPECT_EQ(rows(), "*b (1) a (1) Kopie von b b a");
    EXPECT_FALSE(history.canUndo());

    Dialogs::expectMessage(saveQuestion, QMessageBox::No);
    Dialogs::expectMessage("Das Projekt konnte nicht geladen werden!");
    EXPECT_FALSE(window.loadProject("Kaputt.lft"));
    EXPECT_EQ(window.windowTitle(), "Karte - [Neu.lft]");
    EXPECT_TRUE(list.isEmpty() && registry.getObjectCount() == 0);
}
