/*
 * Checks that translated texts reach menus, panels and the login window, and that open forms
 * change when another translator is installed while the program runs. The first test relies on the
 * translation file loaded at the start, the second on a translator of its own that turns source
 * texts into capitals.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/Win2D.h"
#include "core/ProjectManager.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/Panel.h"
#include "tests/support/training/TrainingModule.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "views/Globals.h"

#include <QDockWidget>
#include <QLabel>
#include <QMenu>
#include <QTranslator>

// Started with tests/translations/FewTexts.ts as the installation's translation.

namespace {

QStringList labelsOf(const QWidget &window)
{
    QStringList texts;
    // The search goes down through nested widgets, so labels of a form inside a form are included.
    for (const QLabel *label : window.findChildren<QLabel *>())
        texts << label->text();
    return texts;
}

QString menuTitle(const char *name)
{
    return g_mainWindow->findChild<QMenu *>(name)->title();
}

} // namespace

TEST(TranslationTest, reachesTheWindowsOfTheMapAndOfTheTraining)
{
    EXPECT_EQ(menuTitle("windowMenu"), "&Window");
    EXPECT_EQ(menuTitle("extrasMenu"), "Extras") << "not translated";
    EXPECT_EQ(Panel{*g_mainWindow}.get<QDockWidget>("SmartMap").windowTitle(), "Overview map");
    EXPECT_EQ(g_mainWindow->getWin2D()->toolsMenu->title(), "2D &tools");

    Panel{*g_mainWindow}.get<QAction>("ActionVelmontErgoStrideline").trigger();
    Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &login) {
        EXPECT_TRUE(labelsOf(login).contains("Who is training?"));
        EXPECT_TRUE(labelsOf(TrainingModule::window()).contains("Not logged in"));
        login.reject();
    });
    deliverEvents();
    TrainingModule::window().close();
}

TEST(TranslationTest, theFormsFollowALaterTranslationAndLeaveTheProjectAlone)
{
    struct : QTranslator
    {
        // A translator without a loaded file calls itself empty, and installing an empty one sends
        // no language change to the windows.
        bool isEmpty() const override { return false; }
        QString translate(const char *, const char *text, const char *, int) const override
        {
            return QString(text).toUpper();
        }
    } capitals;
    for (QDockWidget *dock : g_mainWindow->findChildren<QDockWidget *>())
        dock->show();

    // The translator installed last is asked first, so "Extras" becomes "EXTRAS" whatever the
    // earlier one says. It uninstalls itself when capitals goes out of scope.
    QCoreApplication::installTranslator(&capitals);
    deliverEvents();
    EXPECT_EQ(menuTitle("extrasMenu"), "EXTRAS");
    EXPECT_TRUE(labelsOf(*g_mainWindow).contains("VERKNÜPFUNG :")) << "a form in a form";
    // Setting the texts of a form anew must not be taken for an edit by the user.
    EXPECT_FALSE(ProjectManager::instance()->isModified());
}
