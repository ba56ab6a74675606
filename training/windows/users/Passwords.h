#pragma once

#include <QCoreApplication>

class QWidget;
class SLConfig;

/// The rules for passwords that several dialogs share. Each tells the user what is wrong.
class Passwords
{
    Q_DECLARE_TR_FUNCTIONS(Passwords)

public:
    /// Asks for the administrator's password when there is one, unless \a guard is switched off.
    static bool admitAdministrator(QWidget *parent, bool SLConfig::*guard = nullptr);

    /// Whether the settings let a user have this password.
    static bool isLongEnough(QWidget *parent, const QString &password);
    static bool isRepeated(QWidget *parent, const QString &password, const QString &repetition);
    static void sayWrong(QWidget *parent);
};
