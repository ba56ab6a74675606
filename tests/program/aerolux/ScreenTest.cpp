/*
 * Checks that windows fit a small screen, that they grow with the font resolution, and that docked
 * panels come back as they were saved. QT_FONT_DPI takes effect at program start, so such cases
 * run the same executable again for one DISABLED_ suite and judge it by its exit code. The
 * DISABLED_ suites hold the expectations of those child runs and depend on what the parent set up:
 * environment variables, or panels arranged and then stored with slotSaveWins(). The SmallScreen
 * test is also handed to runInEdition for two editions.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/main/update/Updater.h"
#include "tests/program/aerolux/OtherEdition.h"
#include "tests/program/aerolux/Pictures.h"
#include "tests/support/Dialogs.h"
#include "training/windows/courses/WinVelmontSaveCourse.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QApplication>
#include <QDockWidget>
#include <QFileDialog>
#include <QHeaderView>
#include <QLayout>
#include <QTreeView>

namespace {

/// Starts the program once more for the test \a name, with these variables set.
bool passesAfterRestart(const QString &name, QStringList variables = {})
{
    // The variables stand before the program path, so env sets them for the child alone: env
    // QT_FONT_DPI=192 RATIO=2 program --gtest_filter=DISABLED_Scaled.* and so on. A crash or a
    // failed start gives a nonzero result as well.
    return QProcess::execute("env", variables << QCoreApplication::applicationFilePath()
                                              << "--gtest_also_run_disabled_tests"
                                              << "--gtest_filter=DISABLED_" + name + ".*")
           == 0;
}

QDockWidget *dock(const char *name)
{
    return g_mainWindow->findChild<QDockWidget *>(name);
}

bool areObjectsInFront()
{
    // A panel behind another tab has nothing on the screen, so its visible region is empty
    // although it was not closed.
    return !dock("Objekt-Manager")->visibleRegion().isEmpty();
}

} // namespace

TEST(SmallScreen, holdsEveryWindowWithAllPanelsOpen)
{
    const QSize room(1366, 690); // 768 less title bar and panel
    for (auto *panel : g_mainWindow->findChildren<QDockWidget *>())
        panel->show();
    // Computes the layout now; otherwise the minimum sizes below could still be those from before
    // the panels were shown.
    g_mainWindow->layout()->activate();
    for (QWidget *window : QApplication::topLevelWidgets()) {
        SCOPED_TRACE(window->metaObject()->className());
        // The larger value counts in each direction: a hint of 1200 x 700 and a set minimum of
        // 1300 x 600 give 1300 x 700, which is too high for the room.
        const QSize least = window->minimumSizeHint().expandedTo(window->minimumSize());
        if (window->windowType() != Qt::Popup) {
            EXPECT_TRUE(least.width() <= room.width() && least.height() <= room.height())
                << least.width() << " x " << least.height();
        }
    }
}

TEST(DISABLED_Scaled, theMapKeepsTheWidthOfItsLines)
{
    // Without the variable this is 0 and the assertion below fails, so the test needs the parent's
    // environment.
    const int ratio = qEnvironmentVariableIntValue("RATIO");
    ASSERT_EQ(g_view2D->devicePixelRatioF(), ratio);
    g_view2D->setMeasureLine({50, 10}, {50, 100});
    g_view2D->setMeasureLineVisible(true);
    const QImage picture = finalPicture(g_view2D);

    // Counts dark pixels in one row across the vertical line at x = 50. With ratio 2 these are
    // pixels 90 to 109 of row 200 / 2 = 100, and 4 of them must be dark.
    int width = 0;
    for (int x = 45 * ratio; x < 55 * ratio; ++x)
        width += qGreen(picture.pixel(x, 50 * ratio)) < 100;
    EXPECT_EQ(width, 2 * ratio);
}

TEST(DISABLED_LargeLetters, findRoomInTheDialogs)
{
    for (const char *command : {"loadProject_Action", "fileImport_GPX__Datei_Action"}) {
        Dialogs::expect<QFileDialog>([](QFileDialog &dialog) {
            const auto &files = *dialog.findChild<QTreeView *>("treeView");
            // The header's length is the sum of its columns; if it fits the viewport, nobody has
            // to scroll sideways to see the date.
            EXPECT_LE(files.header()->length(), files.viewport()->width());
            EXPECT_GT(files.columnWidth(0), 200);
            EXPECT_GT(files.columnWidth(3),
                      files.fontMetrics().horizontalAdvance("27 Dec 2026 03:23:49"));
            dialog.reject();
        });
        g_mainWindow->findChild<QAction *>(command)->trigger();
    }
    WinVelmontSaveCourse course;
    // The window is never shown here, so its fields get their widths from this call.
    course.layout()->activate();
    EXPECT_GT(course.leName->width(), course.leName->fontMetrics().horizontalAdvance(
                                          "Mit dem Rad rund um den Tannheimer See und zurück"));
    Updater updates{UpdateSource()};
    updates.slotUpdateSelected(nullptr);
    EXPECT_GE(updates.height(), updates.layout()->minimumSize().height());
}

TEST(ScreenTest, aSmallOneHoldsTheWindowsOfBothKindsOfEdition)
{
    for (const char *edition : {"4", "6"})
        runInEdition(edition, "SmallScreen.*");
}

TEST(ScreenTest, windowsGrowByWholeStepsWithItsResolution)
{
    // 144 is 1.5 times the usual 96 dpi and must still give the ratio 1; 192 is twice as much and
    // gives 2.
    EXPECT_TRUE(passesAfterRestart("Scaled", {"QT_FONT_DPI=144", "RATIO=1"}));
    EXPECT_TRUE(passesAfterRestart("Scaled", {"QT_FONT_DPI=192", "RATIO=2"}));
}

TEST(ScreenTest, dialogsGrowWithTheLettersInBetween)
{
    EXPECT_TRUE(passesAfterRestart("LargeLetters", {"QT_FONT_DPI=144"}));
}

TEST(DISABLED_SavedTab, isInFront)
{
    EXPECT_TRUE(QTest::qWaitFor(areObjectsInFront));
}

TEST(ScreenTest, theTabThatWasSavedInFrontIsThereAfterARestart)
{
    dock("SmartMap")->setFloating(false);
    // Tabifying puts the second panel on top of the first, so the object panel has to be raised
    // before the state is saved.
    g_mainWindow->tabifyDockWidget(dock("Objekt-Manager"), dock("SmartMap"));
    g_mainWindow->layout()->activate();
    dock("Objekt-Manager")->raise();
    ASSERT_TRUE(QTest::qWaitFor(areObjectsInFront));
    g_mainWindow->slotSaveWins();
    EXPECT_TRUE(passesAfterRestart("SavedTab"));
}

TEST(DISABLED_ClosedPanel, hasItsButtonOff)
{
    EXPECT_TRUE(dock("Objekt-Manager")->isHidden());
    EXPECT_FALSE(g_mainWindow->findChild<QAction *>("AObject")->isChecked());
}

TEST(ScreenTest, aPanelThatWasClosedStaysSoAfterARestart)
{
    dock("Objekt-Manager")->close();
    g_mainWindow->slotSaveWins();
    EXPECT_TRUE(passesAfterRestart("ClosedPanel"));
}
