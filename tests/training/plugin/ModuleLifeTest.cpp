/*
 * Takes the whole module through its life within a test host: starting, riding, closing and
 * starting again, logging riders out, and losing the folder or the file with its data. A ride
 * needs a login, a chosen course and startTraining() in this order, after which ride() lets
 * seconds pass. Questions that an action will bring up are announced before it. The host's two map
 * windows are lent to the module and have to come back unharmed.
 */
#include "platform/WriteFile.h"
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/evaluation/WinVelmontSelectTrainingdata.h"
#include "training/plugin/ApplicationKeyFilter.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLAutomaticLogout.h"
#include "training/plugin/SLWindowManager.h"
#include "training/windows/main/WinVelmontDeviceStatus.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "training/windows/users/WinVelmontUsers.h"

#include <QDir>
#include <QMdiArea>
#include <QProcess>
#include <QToolBar>

namespace {

struct ModuleLifeTest : TrainingModule
{
    ApplicationProxy &proxy = *ApplicationProxy::instance();
};

TEST_F(ModuleLifeTest, closedInFullScreenItGivesTheMapWindowsBackAndCanRunAgain)
{
    const SLUser user = addUser("Berg");
    addMapCourse("Runde", 500);
    const WinVelmontMain *first = &window();
    // The second run shows that closing leaves nothing behind that would disturb a new start; the
    // main window stays the same object.
    for (int run = 0; run < 2; ++run) {
        startModule();
        EXPECT_EQ(&window(), first);
        logIn(user);
        chooseCourse(CourseType::Animation, "Runde");
        EXPECT_EQ(host.shownCourse, host.headers[0]->idText);
        EXPECT_TRUE(host.window2D.isVisible() && host.window3D.isVisible());
        startTraining();
        ride(3);
        EXPECT_LE(window().getWindowManager()->missingHeight(), 0); // it has grown to fit
        trigger("actionFullscreenView");
        EXPECT_TRUE(host.window3D.isFullScreen());

        Dialogs::expectMessage("gespeichert werden?", QMessageBox::No);
        ASSERT_TRUE(window().close());

        // The exchange empties the host's record, so the second run is compared with its own calls
        // alone. The module must report its closing before it returns the windows.
        EXPECT_EQ(std::exchange(host.ending, {}),
                  QStringList({"Close", "ReturnWin2D", "ReturnWin3D"}));
        EXPECT_EQ(host.shownCourse, "");
        EXPECT_EQ(proxy.getKeyFilter(), nullptr);
        for (const QWidget *map : {&host.window2D, &host.window3D}) {
            // A map window that still had a parent would be destroyed together with the module's
            // window.
            EXPECT_EQ(map->parent(), nullptr);
            EXPECT_FALSE(map->isFullScreen() || map->cursor().shape() == Qt::BlankCursor);
        }
    }
}

// Cancel has to keep both the module and the ride: it goes on running, and the unsaved data is
// still there.
TEST_F(ModuleLifeTest, neitherMinimisingNorACancelledQuestionEndsIt)
{
    addProgram("Kurz", CourseType::Fitness, {100});
    logIn(addUser("Berg"));
    chooseCourse(CourseType::Fitness, "Kurz");
    startTraining();
    ride(3);

    window().showMinimized();
    Dialogs::expectMessage("gespeichert werden?", QMessageBox::Cancel);
    EXPECT_FALSE(window().close());

    EXPECT_TRUE(proxy.isRunning());
    EXPECT_TRUE(control().hasUnsavedData(-1));
}

TEST_F(ModuleLifeTest, aCourseOfTheHostIsAskedForUntilItComesAndThenKept)
{
    // Static, because the callback captures nothing and could not use an ordinary local variable.
    // It is set to 0 separately so that a repeated run of the test starts afresh.
    static int questions;
    questions = 0;
    addMapCourse("Runde", 500);
    const QString id = host.headers[0]->idText;
    proxy.callbacks().getPath = [](QString wanted) {
        return ++questions == 1 ? nullptr : TestHost::callbacks().getPath(wanted);
    };

    // The host must not be asked about an id it has not listed: that would use up the first
    // question, and the next line would already get a path. For the known id the first answer is
    // null and is not kept; the second is, so the third call asks nothing.
    EXPECT_EQ(proxy.getCoursePath("unknown"), nullptr);
    EXPECT_EQ(proxy.getCoursePath(id), nullptr);
    ASSERT_NE(proxy.getCoursePath(id), nullptr);
    EXPECT_TRUE(proxy.getCoursePath(id)->isLinkedToMapPath());
    EXPECT_EQ(questions, 2);
}

TEST_F(ModuleLifeTest, aRiderWhoWalksAwayIsLoggedOutWithHisTrainingSaved)
{
    SLConfig::instance()->autoLogout = true;
    SLConfig::instance()->autoLogoutTime = 1;
    const SLUser user = addUser("Berg");
    addProgram("Lang", CourseType::Fitness, {100, 100, 100});
    logIn(user);
    chooseCourse(CourseType::Fitness, "Lang");
    startTraining();
    ride(10);
    pressKey(Qt::Key_Space);
    ride(1);
    const int ridden = control().getRiderTime(0);

    const QLabel &status = *window().getDeviceStatus()->findChild<QLabel *>();
    QList<int> announced;
    Dialogs::expect<WinVelmontSelectTrainingdata>([&](QDialog &evaluation) {
        // One turn stands for one second: the devices are polled and the logout timer is called by
        // hand, 60 times for the one minute set above. The evaluation has to stay open until the
        // last turn and be closed by the logout.
        for (int left = 59; left >= 0; --left) {
            EXPECT_TRUE(evaluation.isVisible());
            control().timerPollDeviceData();
            proxy.getAutomaticLogout()->timerEvent();
            // The status line is read after both calls, so a countdown text counts only if it is
            // really on show.
            if (status.text() == QString("Automatische Benutzerabmeldung in %1s").arg(left))
                announced += left;
        }
        EXPECT_FALSE(evaluation.isVisible());
    });
    pressKey(Qt::Key_A); // whatever the real timer has counted so far
    trigger("actionEvaluate");

    // The countdown appears in the last half minute, and then in every other second, which leaves
    // the line free for its usual text in between.
    EXPECT_EQ(announced, QList<int>({28, 26, 24, 22, 20, 18, 16, 14, 12, 10, 8, 6, 4, 2}));
    EXPECT_EQ(status.text(), "Nicht angemeldet");
    EXPECT_EQ(window().currentUser(), nullptr);
    EXPECT_FALSE(control().isRunning() || control().hasUnsavedData(-1));
    EXPECT_EQ(user.getTrainings().at(0).getDuration(), ridden);
    // One more second without a rider must pass without trouble.
    ride(1);
}

TEST_F(ModuleLifeTest, theFirstWindowHasRoomForItsWholeToolBar)
{
    window().close();
    // The width is read when the module starts, so it is set between closing and starting again.
    SLConfig::instance()->mainWidth = SLConfig::firstWidth;
    startModule();
    const auto &toolBar = *window().findChild<QToolBar *>();
    EXPECT_GE(toolBar.width(), toolBar.sizeHint().width());
}

TEST_F(ModuleLifeTest, withARiderGoTheDiagramsThatTheHostHasOpenedForHim)
{
    const SLUser user = addUser("Berg"), other = addUser("Muster");
    // Stands in for the host's diagram: a window belonging to the main window, and an open popup
    // as its child. Both are top-level widgets, which is why openViews() rises by 2.
    proxy.callbacks().openProfile = [](std::vector<SLPath *>, QWidget *mainWindow) {
        auto *view = new QLabel("Kurven", mainWindow, Qt::Window);
        view->show();
        (new QLabel("Drucken", view, Qt::Popup))->show(); // its menu
    };
    const auto openViews = [] {
        int count = 0;
        for (const QWidget *widget : QApplication::topLevelWidgets())
            count += widget->isVisible() && widget != &window();
        return count;
    };
    // Four ways for a rider to leave, each of which has to close the diagram and its popup.
    // Deleting the record comes last, since the other passes still log this user in.
    const std::pair<const char *, std::function<void()>> ways[] = {
        {"logout", [] { trigger("actionLogout"); }},
        {"nobody is asked", [] { window().slotLogout(); }},
        {"a studio", [&] { enterStudio({other}); }},
        {"his record is deleted", [&] {
             Dialogs::expect<WinVelmontUsers>([&](WinVelmontUsers &users) {
                 users.tree->setCurrentUser(user.getID());
                 deliverEvents();
                 Dialogs::expectMessage("gelöscht", QMessageBox::Yes);
                 users.pbDelete->click();
                 EXPECT_TRUE(users.isVisible());
                 users.reject();
             });
             trigger("actionUsers");
         }}};
    for (const auto &[name, leave] : ways) {
        SCOPED_TRACE(name);
        logIn(user);
        const int before = openViews();
        proxy.openProfile({new SLPath});
        EXPECT_EQ(openViews(), before + 2);
        leave();
        EXPECT_EQ(openViews(), before);
    }
}

// Two folders are involved: the module's own data folder, which is lost and comes back first, and
// the shared folder with the riders, which is replaced and finally removed. The message has to
// name the one that is missing.
TEST_F(ModuleLifeTest, withoutItsDataFolderItWritesNothingAndFindsTheRidersOnceTheDiskIsBack)
{
    const QTemporaryDir hostFolder, riders;
    SLConfig::instance()->globalDataFolder = riders.path();
    window().close();
    startModule();
    const SLUser user = addUser("Berg");
    stopProcess();
    const QString disk = folders.root.filePath("data"), away = folders.root.filePath("away");
    const QString before = QDir::currentPath();
    // An empty folder becomes the current one, so that a file written to a relative path for want
    // of the data folder would show up in it.
    QDir::setCurrent(hostFolder.path());
    ASSERT_TRUE(QDir().rename(disk, away));
    ASSERT_TRUE(writeFile(disk, "")); // so that no folder can be made there

    proxy.initialize(qApp, &host.window2D, &host.window3D);
    Dialogs::expectMessage("Benutzerdatenbank " + folders.data);
    proxy.execute();
    deliverEvents();
    // Each command has to try again and name the folder, instead of opening its window with an
    // empty list.
    for (const char *command : {"actionLogin", "actionUsers", "actionStudio"}) {
        Dialogs::expectMessage("Benutzerdatenbank " + folders.data);
        trigger(command);
    }
    EXPECT_TRUE(QDir(hostFolder.path()).isEmpty());

    QFile::remove(disk);
    ASSERT_TRUE(QDir().rename(away, disk));
    Dialogs::expect<WinVelmontLogin>([&](WinVelmontLogin &login) {
        login.tree->setCurrentUser(user.getID());
        login.pbOk->click();
    });
    trigger("actionLogin");
    ASSERT_NE(window().currentUser(), nullptr);
    EXPECT_EQ(window().currentUser()->getName(), "Berg");
    trigger("actionLogout");

    // The copy has the same names and contents but consists of new files. A database still open
    // from before would go on using the moved ones, so login and addUser have to work with the
    // copy.
    ASSERT_TRUE(QDir().rename(riders.path(), away));
    ASSERT_EQ(QProcess::execute("cp", {"-r", away, riders.path()}), 0); // other files to the system
    Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &login) { login.reject(); });
    trigger("actionLogin");
    addUser("Tal");

    ASSERT_TRUE(QDir(riders.path()).removeRecursively());
    Dialogs::expectMessage("Benutzerdatenbank " + riders.path());
    trigger("actionLogin");
    // The current folder belongs to the whole process, and the temporary one is deleted when the
    // test ends.
    QDir::setCurrent(before);
}

// The file is filled with 5000 bytes that are no database. A single message is announced for
// starting and closing together, so a second one would be unexpected, and the bytes must be the
// same afterwards: the damaged file is neither repaired nor replaced by an empty database.
TEST_F(ModuleLifeTest, aDamagedDatabaseIsNamedOnceAndLeftAsItIs)
{
    window().close();
    QFile database(folders.data + ModuleFiles::userDatabase);
    const QByteArray rubbish(5000, 'x');
    database.open(QIODevice::WriteOnly);
    database.write(rubbish);
    database.close();

    Dialogs::expectMessage("Benutzerdatenbank");
    proxy.execute();
    deliverEvents();
    window().close();

    database.open(QIODevice::ReadOnly);
    EXPECT_EQ(database.readAll(), rubbish);
}

} // namespace
