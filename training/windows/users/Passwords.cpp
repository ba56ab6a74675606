#include "training/windows/users/Passwords.h"

#include "core/FillText.h"
#include "training/courses/SLConfig.h"
#include "training/windows/common/Prompts.h"
#include "training/windows/settings/ModuleStorage.h"

#include <QInputDialog>

bool Passwords::admitAdministrator(QWidget *parent, bool SLConfig::*guard)
{
    ModuleStorage::readGuardsAgain();
    const SLConfig *config = SLConfig::instance();
    if ((guard && !(config->*guard)) || config->isAdminPasswordUnset())
        return true;

    QInputDialog dialog(parent);
    dialog.setWindowTitle(tr("Administrator"));
    dialog.setLabelText(tr("Bitte geben Sie das Administrator-Passwort ein:"));
    dialog.setTextEchoMode(QLineEdit::Password);
    dialog.setCancelButtonText(tr("Abbruch"));
    if (!dialog.exec())
        return false;
    if (config->checkAdminPassword(dialog.textValue()))
        return true;
    sayWrong(parent);
    return false;
}

bool Passwords::isLongEnough(QWidget *parent, const QString &password)
{
    const SLConfig *config = SLConfig::instance();
    const int minimum = std::max(1, config->minimumPassword);
    if (!config->passwordRequired || password.size() >= minimum)
        return true;
    Prompts::warn(parent, fillText(tr("Das Passwort muss mindestens %i Zeichen enthalten!"),
                                   {QString::number(minimum)}));
    return false;
}

bool Passwords::isRepeated(QWidget *parent, const QString &password, const QString &repetition)
{
    if (password != repetition)
        Prompts::warn(parent, tr("Die beiden Passwörter stimmen nicht überein!"));
    return password == repetition;
}

void Passwords::sayWrong(QWidget *parent)
{
    Prompts::warn(parent, tr("Das Passwort ist falsch!"));
}
