/*
 * Works through the dialogs for login, users and settings by triggering actions of the main
 * window, and checks what remains in the window, the settings and the user database. A dialog
 * blocks the code that opens it, so its handler is registered with Dialogs::expect() before the
 * action, and questions that come up inside are often registered from within that handler.
 * SLConfig and SLUserDB are single instances which the program and the tests share. A restart or a
 * new reading of the settings separates what was stored from what was merely in memory.
 */
#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/FullDisk.h"
#include "tests/support/training/TrainingModule.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/devices/DeviceBase.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/settings/ModuleStorage.h"
#include "training/windows/settings/WinVelmontConfig.h"
#include "training/windows/settings/WinVelmontStudio.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "training/windows/users/WinVelmontPassword.h"
#include "training/windows/users/WinVelmontUsers.h"

#include <QDir>
#include <QInputDialog>
#include <QTest>

namespace {

struct AdministrationTest : TrainingModule
{
    static SLConfig &config() { return *SLConfig::instance(); }

    // The text is captured by value because the dialog opens after this function has returned.
    static void expectInput(const QString &text)
    {
        Dialogs::expect<QInputDialog>([text](QInputDialog &dialog) {
            dialog.setTextValue(text);
            dialog.accept();
        });
    }

    // Opens the settings, lets the given function fill them in and confirms. If a password guards
    // them, the caller has to register it with expectInput() first.
    static void changeSettings(const std::function<void(WinVelmontConfig &)> &change)
    {
        Dialogs::expect<WinVelmontConfig>([&](WinVelmontConfig &settings) {
            change(settings);
            settings.pbOk->click();
        });
        trigger("actionSettings");
    }
};

TEST_F(AdministrationTest, aUserMadeAtTheLoginCanLogInAtOnceWithWhatWasEntered)
{
    Dialogs::expect<WinVelmontLogin>([](WinVelmontLogin &login) {
        // Opens the page for a new user. Its handler is registered further down, but still before
        // the action runs.
        login.pbNewUser->click();
        login.pbOk->click();
    });
    Dialogs::expect<WinVelmontUsers>([](WinVelmontUsers &users) {
        // Without a name the page refuses to save. What is entered next is therefore stored by the
        // Yes to the question that pbCancel asks about unsaved changes.
        Dialogs::expectMessage("Namen");
        users.pbSave->click();
        users.leName->setText("D'Amour");
        users.sbWeight->setValue(64.5);
        users.deBirthday->setDate({1980, 2, 29});
        users.cbRouteUnit->setCurrentIndex(1);
        users.chCrossIncline->setChecked(false);
        users.leCustomValue4->setText("Größe M");
        Dialogs::expectMessage("Änderungen", QMessageBox::Yes);
        users.pbCancel->click();
    });
    trigger("actionLogin");

    const SLUser *user = window().currentUser();
    ASSERT_NE(user, nullptr);
    EXPECT_EQ(user->getName(), "D'Amour");
    EXPECT_EQ(user->getWeight(), 64.5);
    EXPECT_EQ(user->getBirthday(), QDate(1980, 2, 29));
    EXPECT_EQ(user->getRouteUnit(), 1);
    EXPECT_FALSE(user->isEnableGradeFromPitchCross());
    EXPECT_EQ(user->getCustomValue4(), "Größe M");
}

TEST_F(AdministrationTest, theLoggedInUserFollowsHisChangesAndIsLoggedOutBeforeHeIsDeleted)
{
    const SLUser user = addUser("Berg");
    logIn(user);
    const auto withHisPage = [&](std::function<void(WinVelmontUsers &)> action) {
        Dialogs::expect<WinVelmontUsers>([&](WinVelmontUsers &users) {
            // The group is saved before the user is chosen, so that his page can offer it in
            // cbGroup. Delivering the events lets the page follow the choice before the action
            // works on it.
            users.pbNewGroup->click();
            users.leGroupName->setText("Verein");
            users.pbSave->click();
            users.tree->setCurrentUser(user.getID());
            deliverEvents();
            action(users);
            users.pbCancel->click();
        });
        trigger("actionUsers");
    };

    withHisPage([](WinVelmontUsers &users) {
        users.cbGroup->setCurrentText("Verein");
        users.pbSave->click();
    });
    // The local user is a copy with the old group, so the window is asked for its own.
    EXPECT_EQ(window().currentUser()->getGroup().getName(), "Verein");

    withHisPage([](WinVelmontUsers &users) {
        Dialogs::expectMessage("gelöscht", QMessageBox::Yes);
        users.pbDelete->click();
    });
    EXPECT_EQ(window().currentUser(), nullptr);
    EXPECT_TRUE(SLUserDB::instance()->getAllUsers().empty());
}

TEST_F(AdministrationTest, theLoginBeginsWithWhoWasHereLast)
{
    const auto preselected = [] {
        std::string name;
        Dialogs::expect<WinVelmontLogin>([&](WinVelmontLogin &login) {
            // With nobody to log in there may be no current item to read, and the name stays
            // empty.
            if (login.pbOk->isEnabled())
                name = login.tree->currentItem()->text(0).toStdString();
            login.reject();
        });
        trigger("actionLogin");
        return name;
    };
    addUser("Adam");
    SLUser last = addUser("Tal");
    // Nobody has logged in yet, so the first of the list is offered. After the login of Tal and a
    // restart it is he, and once he is removed the choice falls back to the first.
    EXPECT_EQ(preselected(), "Adam, Kim");
    logIn(last);
    restartProcess();
    EXPECT_EQ(preselected(), "Tal, Kim");
    last.remove();
    EXPECT_EQ(preselected(), "Adam, Kim");
}

TEST_F(AdministrationTest, theLoginOpensToTheRightPasswordAlone)
{
    // Each case is a user of his own, with the password stored for him and the one typed. A null
    // complaint means that the login succeeds.
    const struct
    {
        const char *name, *stored, *typed;
        const char *chosen; ///< null: none is required
        const char *complaint;
    } cases[] = {
        {"empty", "", "", nullptr, nullptr},
        {"right", "Tür", "Tür", nullptr, nullptr},
        {"wrong", "Tür", "Tor", nullptr, "Das Passwort ist falsch!"},
        {"left out", "Tür", "", nullptr, "Das Passwort ist falsch!"},
        {"other case", "Tür", "tür", nullptr, "Das Passwort ist falsch!"},
        {"typed by somebody else", "", "Tür", nullptr, "Das Passwort ist falsch!"},
        {"required but empty", "", "", "vier", nullptr},
        {"too short", "", "", "Tür", "Das Passwort muss mindestens 4 Zeichen enthalten!"},
    };
    // The limit counts characters: "Tür" has three of them but four bytes in UTF-8 and has to be
    // refused, while "vier" just suffices.
    config().minimumPassword = 4;
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        SLUser user = addUser(c.name);
        user.setPassword(c.stored);
        user.save();
        // A pointer converts to true unless it is null, so a new password is demanded just in the
        // cases that choose one.
        config().passwordRequired = c.chosen;

        // A refused accept() leaves the dialog open. It has to be rejected then, or the action
        // would not return.
        const auto tryAndGiveUp = [](QDialog &dialog) {
            dialog.accept();
            if (dialog.isVisible())
                dialog.reject();
        };
        Dialogs::expect<WinVelmontLogin>([&](WinVelmontLogin &login) {
            login.tree->setCurrentUser(user.getID());
            login.lePassword->setText(c.typed);
            tryAndGiveUp(login);
        });
        if (c.chosen) {
            Dialogs::expect<WinVelmontPassword>([&](WinVelmontPassword &dialog) {
                dialog.leNew->setText(c.chosen);
                dialog.leRepeat->setText(c.chosen);
                tryAndGiveUp(dialog);
            });
        }
        if (c.complaint)
            Dialogs::expectMessage(c.complaint);
        trigger("actionLogin");

        EXPECT_EQ(window().currentUser() != nullptr, !c.complaint);
        if (c.chosen && !c.complaint) {
            EXPECT_TRUE(window().currentUser()->checkPassword(c.chosen));
        }
        window().slotLogout();
    }
}

TEST_F(AdministrationTest, whatIsTypedBehindTheChoiceOfARiderIsHisPassword)
{
    SLUser rider = addUser("Adam");
    rider.setPassword("Mut");
    rider.save();
    // This name begins like the password "Mut". Letters that ended up in the tree would search for
    // a name there and jump to this rider instead of the chosen one.
    const SLUser other = addUser("Muster");
    Dialogs::expect<WinVelmontLogin>([&](WinVelmontLogin &login) {
        login.tree->setFocus();
        // QTest hands the key straight to the widget it is given, so the test has to ask for the
        // one with the focus itself.
        QTest::keyClick(login.focusWidget(), Qt::Key_Down);
        EXPECT_EQ(login.userIds(), QList<int>{other.getID()});
        QTest::mouseClick(login.tree->viewport(), Qt::LeftButton, {},
                          login.tree->visualItemRect(login.tree->topLevelItem(0)).center());
        QTest::mouseClick(login.cbDevice, Qt::LeftButton);
        login.cbDevice->hidePopup();
        // After the click on the rider and a look at the devices, the "M" has to reach the
        // password. Tab moves the focus to cbDevice, and the "ut" typed there still has to
        // complete "Mut".
        QTest::keyClicks(login.focusWidget(), "M");
        QTest::keyClick(login.focusWidget(), Qt::Key_Tab);
        EXPECT_EQ(login.focusWidget(), login.cbDevice);
        QTest::keyClicks(login.focusWidget(), "ut");
        QTest::keyClick(login.focusWidget(), Qt::Key_Return);
    });
    trigger("actionLogin");
    ASSERT_TRUE(window().currentUser());
    EXPECT_EQ(window().currentUser()->getID(), rider.getID());
}

TEST_F(AdministrationTest, theSettingsAreKeptWhenTheDesktopEndsTheProgram)
{
    const SLUser user = addUser("Berg");
    logIn(user, DeviceKind::Treadmill);
    const int device = window().currentDevice()->getHandle();
    // Emits the signal alone. It goes through the meta-object because Qt keeps the signal private,
    // and the program runs on.
    const auto quit = [] { QMetaObject::invokeMethod(qApp, "aboutToQuit"); };
    {
        // Writing fails while this object lives. The second quit() comes after its scope and has
        // to save in spite of the failure before.
        const FullDisk full(0);
        quit(); // tells nothing
    }
    quit();
    // Replaces the values in memory by those of the file, so that the checks below see what was
    // really written.
    ModuleStorage::readSettings();
    EXPECT_EQ(config().lastUser, user.getID());
    EXPECT_EQ(config().lastDevice, device);
}

TEST_F(AdministrationTest, theAdministratorsPasswordGuardsWhatItShouldUntilItIsRemoved)
{
    const auto setPassword = [](WinVelmontConfig &settings, const QString &password) {
        settings.gbAdminPassword->setChecked(true);
        settings.leAdminPassword->setText(password);
        settings.leAdminRepeat->setText(password);
    };
    changeSettings([&](WinVelmontConfig &settings) {
        setPassword(settings, "Chef");
        for (auto *guard :
             {settings.chExitNeedsAdmin, settings.chUsersNeedAdmin, settings.chStudioNeedsAdmin})
            guard->setChecked(true);
    });

    // The wrong password differs from "Chef" in its case alone. Five actions ask for it although
    // three boxes were checked: actionSettings and actionEvaluateSeveral have no box of their own
    // here.
    for (const char *action :
         {"actionSettings", "actionUsers", "actionStudio", "actionEvaluateSeveral", "actionExit"}) {
        expectInput("chef");
        Dialogs::expectMessage("falsch");
        trigger(action);
    }
    EXPECT_TRUE(ApplicationProxy::instance()->isRunning());

    // The input opens the settings, where an empty new password removes the old one. The three
    // boxes are left checked but have no effect without a password, so leaving asks nothing.
    expectInput("Chef");
    changeSettings([&](WinVelmontConfig &settings) { setPassword(settings, ""); });
    trigger("actionExit");
    EXPECT_FALSE(ApplicationProxy::instance()->isRunning());
}

TEST_F(AdministrationTest, theGuardsFollowWhatHappensToTheSettingsFileMeanwhile)
{
    const QString file = folders.data + ModuleFiles::settings;
    // The changed copy is written past the running program, whose own config() knows nothing of
    // the password. If close() asks for it nevertheless, the guard goes by the file.
    SLConfig otherCopy = config();
    otherCopy.setAdminPassword("geheim");
    otherCopy.exitNeedsAdmin = true;
    ASSERT_TRUE(otherCopy.write(file));
    Dialogs::expect<QInputDialog>([](QInputDialog &password) { password.reject(); });
    ASSERT_FALSE(window().close());

    // No password opens a file that is lost, but to remove it does, as the user is told.
    ASSERT_TRUE(QFile::remove(file + ".bak") && QFile::resize(file, 0));
    // The file is empty and its backup is gone, so there is no password left to compare with, but
    // the question still comes. Once the file itself is removed, close() succeeds without one.
    config().read(file);
    Dialogs::expect<QInputDialog>([](QInputDialog &password) { password.reject(); });
    ASSERT_FALSE(window().close());
    ASSERT_TRUE(QFile::remove(file));
    EXPECT_TRUE(window().close());
}

TEST_F(AdministrationTest, everySettingOutlivesTheProcess)
{
    changeSettings([](WinVelmontConfig &settings) {
        for (auto *check : settings.findChildren<QCheckBox *>())
            check->setChecked(true);
        settings.sbAutoLogoutTime->setValue(17);
        settings.sbMinimumPassword->setValue(6);
        settings.leSoundFile->setText("/töne/gong.wav");
        settings.sbSignFactor->setValue(2.5);
        settings.pbAddCamera->click();
        // Row and column count from 0: this is the angle of the fourth position, read back below
        // as positions().at(3).
        static_cast<QSpinBox *>(settings.cameraTable->cellWidget(3, 3))->setValue(90);
        settings.pbAddReal->click(); // there is one port
        expectInput("Laufband");
        settings.pbAddSimulated->click();
    });
    const SLUser user = addUser("Berg");
    enterStudio({user});
    window().setGeometry(20, 30, 900, 650);
    restartProcess();

    EXPECT_TRUE(config().autoLogout && config().exitNeedsAdmin && config().manageUserNeedsAdmin
                && config().studioModeNeedsAdmin && config().passwordRequired);
    EXPECT_EQ(config().autoLogoutTime, 17);
    EXPECT_EQ(config().minimumPassword, 6);
    EXPECT_EQ(config().maxPulseSoundFile, "/töne/gong.wav");
    EXPECT_EQ(config().getCameraPositions()->getSignFactor(), 2.5);
    EXPECT_EQ(config().getCameraPositions()->positions().at(3).angle, 90);
    EXPECT_EQ(config().getStudioModusConfig()->count(), 1);
    EXPECT_EQ(window().size(), QSize(900, 650));
    const auto devices = listDevices();
    // Stops the test on another number, since the lines below index the list. The real device
    // stands first and the simulated treadmill last.
    ASSERT_EQ(devices.size(), 6u);
    EXPECT_FALSE(devices[0]->isDemo());
    EXPECT_EQ(config().getKeyPosition(devices[0]->getHandle()), 2);
    EXPECT_EQ(devices[5]->getDeviceType(), DeviceKind::Treadmill);
}

TEST_F(AdministrationTest, anotherDataFolderLogsOutAndHasItsOwnUsers)
{
    logIn(addUser("Berg"), DeviceKind::Treadmill);
    const int device = window().currentDevice()->getHandle();
    // Confirming the settings without a change of folder must not log anybody out.
    changeSettings([](WinVelmontConfig &) {});
    EXPECT_NE(window().currentUser(), nullptr);

    const QString other = folders.root.filePath("Verein");
    QDir().mkpath(other);
    changeSettings([&](WinVelmontConfig &settings) { settings.leDataFolder->setText(other); });
    EXPECT_EQ(window().currentUser(), nullptr);
    EXPECT_EQ(config().lastDevice, device);
    EXPECT_EQ(config().lastUser, -1) << "his number is another one's there";
    EXPECT_TRUE(SLUserDB::instance()->getAllUsers().empty());
    EXPECT_TRUE(QFile::exists(other + '/' + ModuleFiles::userDatabase));

    // An empty field leads back to the former folder, where Berg is still the one user.
    changeSettings([](WinVelmontConfig &settings) { settings.leDataFolder->clear(); });
    EXPECT_EQ(SLUserDB::instance()->getAllUsers().size(), 1u);
}

} // namespace
