#include "tests/support/map/MainWindow.h"

#include "tests/support/Events.h"
#include "views/Globals.h"

#include <QCoreApplication>

MainWindow::MainWindow(int edition) : installation(edition)
{
    eventLoopRunning = true;
    ConfigManager::instance()->language = 1031; // of four
    window.endProcess = [] {};
    window.showAtStart();
    deliverEvents();
}

MainWindow::~MainWindow()
{
    eventLoopRunning = false;
    static_cast<Settings &>(*ConfigManager::instance()) = settingsBefore;
}

QAction &MainWindow::action(const char *name) const
{
    QAction *found = window.findChild<QAction *>(name);
    if (!found)
        qFatal("The main window has no action %s.", name);
    return *found;
}
