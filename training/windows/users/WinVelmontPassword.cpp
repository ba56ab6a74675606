/*
 * Checks the old password, the repetition and the length in turn, then stores the new password;
 * each failure returns before the base accept(), so the dialog stays open.
 */
#include "training/windows/users/WinVelmontPassword.h"

#include "training/courses/SLConfig.h"
#include "training/database/SLUser.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/users/Passwords.h"

WinVelmontPassword::WinVelmontPassword(int userId, QWidget *parent)
    : VelmontDialog(parent), m_userId(userId)
{
    setupUi(this);
    SLUser user;
    user.load(userId);
    // Who has no password yet has nothing to enter here, and accept() skips the check of it under
    // the same condition.
    leOld->setEnabled(!user.hasEmptyPassword());
    lbRequired->setVisible(user.hasEmptyPassword() && SLConfig::instance()->passwordRequired);
}

void WinVelmontPassword::accept()
{
    SLUser user;
    user.load(m_userId);
    if (!user.hasEmptyPassword() && !user.checkPassword(leOld->text()))
        return Passwords::sayWrong(this);
    if (!Passwords::isRepeated(this, leNew->text(), leRepeat->text())
        || !Passwords::isLongEnough(this, leNew->text()))
        return;

    user.setPassword(leNew->text());
    if (!user.save())
        return Prompts::warn(this, tr("Das Passwort konnte nicht gespeichert werden!"));
    VelmontDialog::accept();
}
