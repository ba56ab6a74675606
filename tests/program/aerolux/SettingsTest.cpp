/*
 * Checks that settings of several panels survive a restart. One test changes them, saves them with
 * the button of WinOptions and starts the same executable for the DISABLED_SettingsAgain suite,
 * which compares what it finds. The values in both tests belong together and have to be changed
 * together.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/main/WinOptions.h"
#include "gps/window/GpsFileExchange.h"
#include "platform/ReadFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Panel.h"

#include <QComboBox>
#include <QFileDialog>
#include <QProcess>
#include <gtest/gtest.h>

TEST(SettingsTest, theSampleHasASectionForEachPanel)
{
    const QByteArray shipped = readFile("Aerolux.xml").value_or("");
    for (const char *section : {"<GPS>", "<SEARCH>", "<PDA>", "<PATHS>"})
        EXPECT_TRUE(shipped.contains(section)) << section;
}

TEST(SettingsTest, thoseOfAllPanelsComeBackAfterARestart)
{
    const Panel window{*g_mainWindow};
    auto &receiver = window.get<QComboBox>("combo_GPSType");
    // Were the value already the one to be saved, the restart would prove nothing; the same holds
    // for the format below.
    ASSERT_NE(receiver.currentIndex(), 1);
    // Home and then Down lead to index 1 from any starting row, and unlike setCurrentIndex() keys
    // count as a choice of the user.
    Input::key(&receiver, Qt::Key_Home);
    Input::key(&receiver, Qt::Key_Down);
    window.get<QLineEdit>("lePLZArea").setText("471");
    auto &format = window.get<QComboBox>("combo_Format");
    ASSERT_NE(format.currentIndex(), 0);
    format.setCurrentIndex(0);
    Dialogs::expectFile(QDir().absoluteFilePath("Pfade/Nichts.rte"));
    Dialogs::expectMessage("nicht geschrieben"); // no line is selected, but the folder is noted
    GpsFileExchange::getInstance()->exportRoutes();
    Panel{*g_mainWindow->findChild<WinOptions *>()}.click("btSave");

    EXPECT_EQ(QProcess::execute(
                  QCoreApplication::applicationFilePath(),
                  {"--gtest_also_run_disabled_tests", "--gtest_filter=DISABLED_SettingsAgain.*"}),
              0);
}

/// What the test before expects of the program when it is started again.
TEST(DISABLED_SettingsAgain, areAsTheyWereSaved)
{
    const Panel window{*g_mainWindow};
    EXPECT_EQ(window.get<QComboBox>("combo_GPSType").currentIndex(), 1);
    EXPECT_EQ(window.get<QLineEdit>("lePLZArea").text(), "471");
    EXPECT_EQ(window.get<QComboBox>("combo_Format").currentIndex(), 0);
    Dialogs::expect<QFileDialog>([](QFileDialog &files) {
        // The import dialog must open in the folder that the failed export left behind.
        EXPECT_EQ(files.directory().dirName(), "Pfade");
        files.reject();
    });
    GpsFileExchange::getInstance()->importRoutes();
}
