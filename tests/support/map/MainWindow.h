#pragma once

#include "HalcyonGui/main/WinHalcyon.h"
#include "core/ConfigManager.h"
#include "tests/support/map/TestInstallation.h"

/// The map program's main window on the test installation, as it comes up for the first time: both
/// map windows side by side. A fixture derives from it and from testing::Test.
struct MainWindow
{
    explicit MainWindow(int edition = 8);
    ~MainWindow();

    /// By its object name, anywhere in the window.
    QAction &action(const char *name) const;

    Settings settingsBefore = *ConfigManager::instance();
    TestInstallation installation;
    WinHalcyon window{"Karte", "West.cfg", installation.filePath("")};
};
