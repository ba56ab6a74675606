/*
 * Triggers the help, legend, about and partner commands of a main window and watches what leaves
 * the program: messages, opened addresses and started programs. Messages land in a list through a
 * hook, and small shell scripts stand in for the outside programs and note their arguments in a
 * file. The tests first try a command without its file or program, then supply it and trigger
 * again.
 */
#include "HalcyonGui/main/help/WLegend.h"
#include "HalcyonGui/main/help/WinAbout.h"
#include "core/Messages.h"
#include "platform/InstallValues.h"
#include "platform/WriteFile.h"
#include "tests/support/OpenedUrls.h"
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"

#include <QAction>
#include <QDir>
#include <QTest>
#include <gtest/gtest.h>

namespace {

struct HelpCommandsTest : testing::Test
{
    OpenedUrls opened;
    QStringList told;
    // The hook and PATH belong to the whole process, so the destructor puts both back for the
    // tests that follow.
    MessageHook hookBefore;
    const QByteArray pathBefore = qgetenv("PATH");

    HelpCommandsTest()
    {
        MessageHook hook;
        hook.tell = [this](const QString &, const QString &text) { told << text; };
        hookBefore = setMessageHook(hook);
    }
    ~HelpCommandsTest() override
    {
        setMessageHook(hookBefore);
        qputenv("PATH", pathBefore);
    }

    /// A program that notes its arguments in "started".
    static void writeProgram(const QString &name)
    {
        ASSERT_TRUE(writeFile(name, "#!/bin/sh\necho \"$@\" > started\n"));
        QFile::setPermissions(name, QFile::ReadOwner | QFile::ExeOwner);
    }
    static QString argumentsOfProgram()
    {
        QFile file("started");
        // The script runs on its own, so the file may come late. Even without arguments echo
        // writes a line break, which makes the size positive; trimmed() then gives an empty text.
        EXPECT_TRUE(QTest::qWaitFor([&] { return file.size() > 0; })
                    && file.open(QIODevice::ReadOnly));
        return file.readAll().trimmed();
    }
};

} // namespace

TEST_F(HelpCommandsTest, helpOpensInTheChosenLanguageAsWellAsItCan)
{
    MainWindow program(8);
    // Only the current folder is searched, so an installed viewer cannot be found and the step
    // without one is the same on each machine.
    qputenv("PATH", QDir::currentPath().toUtf8());
    program.action("AHelp").trigger();
    EXPECT_TRUE(told.value(0).contains("help/help_de.chm"));

    // With both forms present but no viewer, the HTML page opens in a window of the program. Once
    // kchmviewer can be found, the CHM file is preferred.
    ASSERT_TRUE(QDir().mkpath("Help")
                && writeFile(QString("Help/help_de.html"), "<title>Erste Schritte</title>")
                && writeFile(QString("Help/help_de.chm"), "ITSF"));
    program.action("AHelp").trigger();
    const QWidgetList windows = QApplication::topLevelWidgets();
    EXPECT_TRUE(std::any_of(windows.begin(), windows.end(), [](QWidget *window) {
        // Closing within the condition happens only for the window with the right title.
        return window->windowTitle() == "Erste Schritte" && window->close();
    }));

    writeProgram("kchmviewer");
    program.action("AHelp").trigger();
    EXPECT_EQ(argumentsOfProgram(), QDir::currentPath() + "/Help/help_de.chm");
}

TEST_F(HelpCommandsTest, theLegendIsAsLargeAsItsPictureAndTheAboutBoxGoesWithAClick)
{
    MainWindow program(1);
    program.action("LegendeAction").trigger();
    const auto *legend = program.window.findChild<WLegend *>();
    EXPECT_TRUE(told.size() == 1 && legend->isHidden());

    QImage picture(600, 900, QImage::Format_RGB32);
    picture.fill(Qt::white);
    // The format is given because the ending f3d does not tell it to save().
    picture.save("legende.f3d", "BMP");
    program.action("LegendeAction").trigger();
    // The legend is 20 wider than the picture. It opens 500 high and can be drawn out to the
    // picture's full 900.
    EXPECT_EQ(legend->size(), QSize(620, 500));
    EXPECT_EQ(legend->maximumSize(), QSize(620, 900));

    program.action("AAbout").trigger();
    auto *about = program.window.findChild<WinAbout *>();
    EXPECT_EQ(about->windowTitle(), "Über Das Interaktive Landfolio. Veldra");
    Input::click(&Panel{*about}.get("dataLabel"), {5, 5});
    EXPECT_TRUE(about->isHidden());
}

TEST_F(HelpCommandsTest, opensThePartnersPageAndEndsForHisUpdateOnlyWhenThatHasStarted)
{
    MainWindow program(6);
    program.action("extrasKestrelInternetAction").trigger();
    EXPECT_EQ(opened.urls.value(0).scheme(), "https");
    int ends = 0;
    // Counting replaces the real end, which would take the test with it. Without update.exe there
    // is a message and no end.
    program.window.endProcess = [&] { ++ends; };
    program.action("extrasRNAVUpdateAction").trigger();
    EXPECT_TRUE(ends == 0 && told.size() == 1);

    writeProgram("update.exe");
    program.action("extrasRNAVUpdateAction").trigger();
    EXPECT_EQ(argumentsOfProgram(), "");
    EXPECT_EQ(ends, 1);
}

TEST_F(HelpCommandsTest, startsThePartnersHelpdeskWithItsConfiguration)
{
    MainWindow program(6);
    InstallValues values;
    // The helpdesk is looked for in a subfolder of this directory, while its configuration is
    // expected directly in it.
    values.set("SOFTWARE", "CommonFilesDir", QDir::currentPath());
    ASSERT_TRUE(values.save("values") && QDir().mkpath("Kestrel"));
    qputenv("AEROLUX_INSTALL_VALUES", "values");
    writeProgram("Kestrel/helpdesk");
    program.action("KestrelFAQAction").trigger();
    qunsetenv("AEROLUX_INSTALL_VALUES");
    // echo puts one blank between arguments, so the doubled blanks come from what was passed.
    EXPECT_EQ(argumentsOfProgram(), "-v  -did  -c " + QDir::currentPath() + "/helpdesk.cfg");
}
