#pragma once

#include <QCoreApplication>

class QWidget;

/// The settings file and the user database at their places. What goes wrong is told to the user.
class ModuleStorage
{
    Q_DECLARE_TR_FUNCTIONS(ModuleStorage)

public:
    /// Gives what the user is to be told, or nothing: there is no window yet.
    static QString readSettings();
    static void readGuardsAgain(); ///< another running copy may have set them
    static bool writeSettings();   ///< tells nothing
    static void writeSettings(QWidget *parent);

    static QString databaseFile(); ///< where the settings want it now
    /// Closes it first. Gives what the user is to be told, or nothing.
    static QString openDatabase();
};
