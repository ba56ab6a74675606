#pragma once

#include <QCoreApplication>

class QWidget;

/// Message boxes that can be answered with the panel buttons as well.
class Prompts
{
    Q_DECLARE_TR_FUNCTIONS(Prompts)

public:
    enum Answer { Yes, No, Cancel };

    static void warn(QWidget *parent, const QString &text);
    /// For what can't be taken back: "Nein" is the default.
    static bool confirm(QWidget *parent, const QString &text);
    /// "Ja" is the default. A box that is closed, also by the automatic logout, is cancelled.
    static Answer ask(QWidget *parent, const QString &text);
};
