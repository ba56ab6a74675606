// Who is at the station: login, studio, logout, and the dialogs about users.
#include "training/windows/main/WinVelmontMain.h"

#include "training/control/SLTrainingControl.h"
#include "training/courses/SLConfig.h"
#include "training/database/SLUserDB.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/SLWindowManager.h"
#include "training/views/WinVelmontUserStatus.h"
#include "training/windows/common/DeviceChoices.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/main/Session.h"
#include "training/windows/settings/ModuleStorage.h"
#include "training/windows/settings/WinVelmontStudio.h"
#include "training/windows/users/Passwords.h"
#include "training/windows/users/WinVelmontLogin.h"
#include "training/windows/users/WinVelmontPassword.h"
#include "training/windows/users/WinVelmontUsers.h"

#include <QAction>

/// The disk that the database lies on may have gone, or come back: then it has to be opened anew.
/// Reading may still find the lost file. This writes a number that nobody uses.
bool WinVelmontMain::reachDatabase()
{
    if (SLUserDB::instance()->execute("PRAGMA user_version = 0"))
        return true;
    const QString complaint = ModuleStorage::openDatabase();
    if (!complaint.isEmpty())
        Prompts::warn(this, complaint);
    return complaint.isEmpty();
}

void WinVelmontMain::slotLogin()
{
    if (finishTraining() && reachDatabase())
        askWhoTrains();
}

void WinVelmontMain::askWhoTrains()
{
    WinVelmontLogin login(WinVelmontLogin::LogIn, this);
    if (!login.exec())
        return;

    SLConfig &config = *SLConfig::instance();
    config.lastUser = login.userIds().first();
    Session session = Session::ofUser(config.lastUser, login.deviceHandle());
    if (session.leadDevice())
        config.lastDevice = login.deviceHandle();
    const std::vector<int> types = courseTypesOf(session.deviceKind());
    beginSession(std::move(session), types.empty() ? 0 : types.front());
}

void WinVelmontMain::slotStudio()
{
    SLConfig *config = SLConfig::instance();
    if (!Passwords::admitAdministrator(this, &SLConfig::studioModeNeedsAdmin) || !finishTraining()
        || !reachDatabase())
        return;

    QMap<int, QString> typeNames;
    for (int type : courseTypeActions().keys())
        typeNames[type] = courseTypeActions()[type]->text();
    if (WinVelmontStudio(typeNames, this).exec())
        beginSession(Session::ofStudio(), config->getStudioModusConfig()->courseType);
}

void WinVelmontMain::beginSession(Session session, int courseType)
{
    endSession();
    *m_session = std::move(session);

    const SLUser *user = currentUser();
    ApplicationProxy::instance()->setAutoLogoutActive(user != nullptr);
    m_userStatus->slotFontChanged(user ? user->getFont() : SLConfig::instance()->studioModusFont);
    m_userStatus->setColumnOrder(SLUserDB::instance()->getUserStatusViews(layoutOwner()));
    updateActions();
    if (currentDevice())
        selectCourse(courseType);
}

void WinVelmontMain::slotLogout()
{
    closeDialogs();
    endSession();
}

void WinVelmontMain::endSession()
{
    endTraining();
    // Or the next rider would be asked about this one's training, and could discard it.
    if (!slotSaveTraining())
        SLTrainingControl::instance()->abandonTrainings();

    dropCourse();
    *m_session = {};
    setViewMode(SLWindowManager::Empty);
    closeOpenViews();
    ApplicationProxy::instance()->setAutoLogoutActive(false);
}

/// Such as the host's diagrams, which show a rider's data, and their menus, which outlive them.
/// What waits for an answer may be what has ended the session, and stays.
void WinVelmontMain::closeOpenViews()
{
    constexpr std::array views{Qt::Window, Qt::Dialog, Qt::Popup};
    for (QWidget *view : findChildren<QWidget *>()) {
        if (std::count(views.begin(), views.end(), view->windowType()) && view->isVisible()
            && !view->isModal())
            view->close();
    }
}

void WinVelmontMain::slotUsers()
{
    if (!Passwords::admitAdministrator(this, &SLConfig::manageUserNeedsAdmin) || !reachDatabase())
        return;

    WinVelmontUsers users(this);
    connect(&users, &WinVelmontUsers::aboutToDeleteUser, this, [this](int id) {
        if (m_session->hasUser(id))
            endSession();
    });
    users.exec();
    m_session->reloadUsers();
    updateActions();
}

void WinVelmontMain::slotPassword()
{
    WinVelmontPassword(currentUser()->getID(), this).exec();
    m_session->reloadUsers();
}
