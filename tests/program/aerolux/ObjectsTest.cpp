/*
 * Plays a user who loads the example, then builds up an own project of lines, an area and signs,
 * undoes it, flies along a line and saves it. Mouse and keys are sent to the real views, and the
 * results are read from the current object, the list and the project text. Pixel positions and
 * object counts carry over from test to test, so a changed click in one shifts the numbers in
 * later ones. The last test is run by the one before it, in a second process.
 */
#include "HalcyonGui/main/ProjectFileDialog.h"
#include "HalcyonGui/map/Win3D.h"
#include "HalcyonGui/objects/WinConvertDialog.h"
#include "HalcyonGui/pages/WinTextEditorDialog.h"
#include "HalcyonGui/widgets/GuiFunctions.h"
#include "core/ProjectManager.h"
#include "engine/DispOpenGL.h"
#include "tests/program/aerolux/Pictures.h"
#include "tests/support/Dialogs.h"
#include "tests/support/map/MapObjects.h"
#include "views/WAerolux.h"

#include <QDockWidget>
#include <QProcess>
#include <QTest>
#include <QUndoView>
#include <gtest/gtest.h>

// One story: each test goes on where the one before has ended.

namespace {

// An unreadable file gives an empty array, so two unreadable files would count as equal. One side
// of a comparison must be known to have content.
QByteArray contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// The whole project as text, to tell by one comparison whether anything in it has changed.
QString projectText()
{
    return ProjectManager::instance()->toXmlString();
}

} // namespace

struct ObjectsTest : testing::Test, MapObjects
{
    template <class Object>
    Object &current() const
    {
        // With no current object the cast gives null too. The program is then ended, since the
        // later tests build on this object.
        auto *object = dynamic_cast<Object *>(manager.getCurrentObject());
        if (!object)
            qFatal("The current object is not of this kind: %s", rows().c_str());
        return *object;
    }
    void clickMap(const std::vector<QPoint> &places)
    {
        for (const QPoint &place : places) {
            Input::click(g_view2D, place);
            // Draws before the next click, so that it meets the view as the last one has left it.
            g_view2D->renderNow();
        }
    }
    void drawLine(const std::vector<QPoint> &places)
    {
        manager.createLineAction->trigger();
        clickMap(places);
        // Escape ends the drawing; until then further clicks would add points.
        Input::key(g_view2D, Qt::Key_Escape);
    }
    void clickHistory(int row)
    {
        auto *view = g_mainWindow->findChild<QUndoView *>();
        const QModelIndex entry = view->model()->index(row, 0);
        // A row outside the visible part has no place in the viewport to click on, so it is
        // scrolled in first.
        view->scrollTo(entry);
        Input::click(view->viewport(), view->visualRect(entry).center());
    }
};

TEST_F(ObjectsTest, theExampleProjectIsSeenInBothViews)
{
    const QImage bare2D = finalPicture(g_view2D), bare3D = finalPicture(g_view3D);
    Dialogs::expectFile("Beispiel.lft"); // the dialog begins in the project folder
    manager.loadProject_Action->trigger();
    EXPECT_GE(list.countItems(), 6);
    EXPECT_GT(countChangedPixels(bare2D, finalPicture(g_view2D)), 300);
    EXPECT_GT(countChangedPixels(bare3D, finalPicture(g_view3D)), 300);
}

TEST_F(ObjectsTest, everyPageFitsASmallScreenAndShowingItChangesNothing)
{
    const QString before = projectText();
    // Objects of the same kind share a page, so a set counts the different ones.
    QSet<const ObjectPage *> pages;
    for (int row = 0; row < list.countItems(); ++row) {
        clickRow(row);
        ASSERT_TRUE(page());
        pages += page();
        // Backwards, so that each page is left with its first tab open.
        for (int tab = page()->tabs()->count() - 1; tab >= 0; --tab)
            page()->tabs()->setCurrentIndex(tab);
    }
    EXPECT_EQ(pages.size(), 6);
    EXPECT_LE(g_mainWindow->minimumSizeHint().height(), 690);
    EXPECT_LE(manager.minimumSizeHint().width(), 360);
    // Filling the controls of a page must not write their values back into the objects.
    EXPECT_TRUE(projectText() == before && !ProjectManager::instance()->isModified());
    // No question about saving is answered here, because the project is unmodified.
    g_mainWindow->slotNewProject();
    EXPECT_TRUE(list.isEmpty());
}

TEST_F(ObjectsTest, aLineIsDrawnInBothViewsAndReshaped)
{
    showPointIn2D(gridAt(g_view2D->rect().center()));
    manager.createLineAction->trigger();
    // Near the lower edge, where the 3D view shows ground and not sky. This becomes point 0.
    Input::click(g_view3D, {g_view3D->width() / 2, g_view3D->height() - 30});
    clickMap({{60, 100}, {140, 100}, {220, 100}});
    Input::key(g_view2D, Qt::Key_Escape);
    Path &line = current<Path>();
    ASSERT_EQ(line.getNumPoints(), 4);
    EXPECT_TRUE(g_view2D->getMapBox().contains(line.getPoint(0)->getPosition()));

    clickMap({{140, 100}});
    // Point 2 is the one at (140, 100), since the point from the 3D view counts first.
    Input::drag(g_view2D, {140, 100}, {140, 160});
    EXPECT_LT(distance(line.getPoint(2)->getPosition(), gridAt({140, 160})), 2);
    control("bInsertAfter").click();
    clickMap({{170, 160}, {200, 160}});
    Input::key(g_view2D, Qt::Key_Escape);
    Input::key(g_view2D, Qt::Key_Delete);
    // Four points, two inserted and one deleted.
    EXPECT_EQ(line.getNumPoints(), 5);
}

TEST_F(ObjectsTest, linesAreJoinedAndSplit)
{
    drawLine({{220, 300}, {220, 200}});
    Dialogs::expectMessage("Wollen Sie die Linien verbinden?", "Ja");
    // The end of the new line is dropped on the end of the old one at (220, 100).
    Input::drag(g_view2D, {220, 200}, {220, 100});
    ASSERT_EQ(rows(), "*Linie (1)");
    // 5 + 2 points, of which the two that meet become one.
    EXPECT_EQ(current<Path>().getNumPoints(), 6);

    clickMap({{140, 160}});
    control("bSplitPath").click();
    EXPECT_EQ(rows(), "*Linie Linie (1)");
    // From the split at (140, 160) to the end at (220, 300) there are four points: the split
    // itself, the inserted one, the joint and the end.
    EXPECT_EQ(current<Path>().getNumPoints(), 4);
}

TEST_F(ObjectsTest, anAreaAndEveryKindOfSignAreMadeAndChangedOnTheirPages)
{
    manager.createPolygonAction->trigger();
    clickMap({{40, 250}, {120, 250}, {80, 330}});
    EXPECT_EQ(current<Path>().getNumPoints(), 3);

    QPoint place(60, 380);
    for (QAction *create : {manager.createImagePointAction, manager.createTextPointAction,
                            manager.createMarkerPointAction, manager.createAnnotationAction}) {
        SCOPED_TRACE(create->text().toStdString());
        create->trigger();
        // Moves on before each click, so the signs stand apart: (110, 410), (160, 440) and so on.
        clickMap({place += QPoint(50, 30)});
        EXPECT_EQ(current<POI>().getName(), create->text());
        const QImage before = finalPicture(g_view2D);
        // Set on the page, but seen on the map: the control must reach the drawn sign.
        control<QSpinBox>("transparencySpinBox").setValue(70);
        EXPECT_GT(countChangedPixels(before, finalPicture(g_view2D)), 10);
    }
}

TEST_F(ObjectsTest, everyStepIsUndoneAndDoneAgainInTheHistoryList)
{
    Dialogs::expect<WinConvertDialog>([](QDialog &dialog) { dialog.accept(); });
    manager.fileConvertPOIAction->trigger();
    EXPECT_EQ(page(), manager.winPicPOI);
    manager.editCopyObjectAction->trigger();
    EXPECT_EQ(current<POI>().getName(), "Kopie von Beschriftung");

    const QString last = projectText();
    g_mainWindow->findChild<QDockWidget *>("History")->show();
    // The count is taken once. Undoing does not lower it, as the undone steps stay in the history.
    for (int steps = history.count(); steps > 0; --steps) {
        manager.editUndoAction->trigger();
        g_view2D->renderNow();
    }
    EXPECT_TRUE(list.isEmpty() && !page());
    // Row 0 is the state before the first step, so row count() is the last step. One click does
    // them all again.
    clickHistory(history.count());
    // Two lines, an area, four signs and the copy.
    EXPECT_EQ(list.countItems(), 8);
    EXPECT_TRUE(projectText() == last);
}

TEST_F(ObjectsTest, theUserFliesAlongTheLine)
{
    // The lines were made first and stand at the bottom; this is row 6 of 8, the upper one of the
    // two.
    clickRow(list.countItems() - 2);
    const P2D start = current<Path>().getPoint(0)->getPosition();
    QAction &flight = *g_mainWindow->getWin3D()->AFlight;
    flight.trigger();
    // The slider moves by itself only while the flight goes on.
    EXPECT_TRUE(QTest::qWaitFor([&] { return control<QSlider>("positionSlider").value() > 5; }));
    EXPECT_LT(distance(g_mainWindow->getWin3D()->getCameraGridPosition(), start),
              current<Path>().getLength());

    // The flight loses its line here and has to end by itself; the wait gives it time for that.
    Input::key(&list, Qt::Key_Delete, Qt::ShiftModifier); // in full flight
    QTest::qWait(200);
    EXPECT_FALSE(flight.isChecked());
    // The line is needed again for the project that is saved next.
    manager.editUndoAction->trigger();
}

TEST_F(ObjectsTest, allIsFoundAgainAfterARestart)
{
    // Order, visibility and lock are changed from what new objects have, so that the saved file
    // has to carry them.
    manager.button_PrioBottom->click();
    clickRow(0, {}, ObjectListViewItem::VisibleColumn);
    control("lockButton").click();
    EXPECT_TRUE(current<POI>().isLocked() && !current<POI>().isVisible());

    Dialogs::expect<ProjectFileDialog>([](ProjectFileDialog &dialog) {
        dialog.findChild<QLineEdit *>("nameLineEdit")->setText("Rund um den See");
        dialog.slotEditDescription();
        Dialogs::enterFile(dialog, QDir().absoluteFilePath("Vorher"));
    });
    // The editor is opened from within the handler above, so its answer must be registered before
    // the save begins too.
    Dialogs::expect<WinTextEditorDialog>([](WinTextEditorDialog &editor) {
        editor.setText("<p>Mit <b>Rast</b> in der Hütte</p>");
        editor.accept();
    });
    manager.saveProject_Action->trigger();
    EXPECT_TRUE(contentOf("Vorher.lft").contains("font-weight:600;\">Rast"));

    // Waits for the second process. Its result is 0 only if the test there has passed; Qt gives -2
    // if it cannot start and -1 if it crashes.
    EXPECT_EQ(QProcess::execute(QCoreApplication::applicationFilePath(),
                                {"--gtest_also_run_disabled_tests", "--gtest_filter=*Restarted*"}),
              0);
    // Loading and saving again must give the same file to the byte. As strings, a difference is
    // printed readably.
    EXPECT_EQ(contentOf("Nachher.lft").toStdString(), contentOf("Vorher.lft").toStdString());
}

/// What the test before has the program do when it is started again.
TEST(DISABLED_Restarted, savesTheProjectOnceMore)
{
    // The second process inherits the working directory and so finds the file by its bare name.
    // The prefix DISABLED_ keeps this test out of an ordinary run, where the file may not exist.
    ASSERT_TRUE(g_mainWindow->loadProject("Vorher.lft"));
    Dialogs::expectFile(QDir().absoluteFilePath("Nachher"));
    EXPECT_TRUE(g_mainWindow->saveProjectAs());
}
