#pragma once

#include "platform/Clock.h"
#include "tests/support/training/TestHost.h"
#include "tests/support/training/TrainingFolders.h"
#include "training/control/SLTrainingControl.h"
#include "training/database/SLTraining.h"
#include "training/database/SLUser.h"
#include "training/devices/DeviceIds.h"
#include "training/windows/main/WinVelmontMain.h"

#include <QMessageBox>
#include <gtest/gtest.h>

/// The whole training module in a test host: the sample's training folder, a simulated device of
/// each kind, an empty database, and a clock that only ride() moves. The module runs, and nobody is
/// logged in. Dialogs are answered through tests/support/Dialogs.h.
struct TrainingModule : testing::Test
{
    TrainingModule();
    ~TrainingModule() override;

    /// Starts the module, unless it runs, and cancels its login.
    void startModule();
    /// Ends it as the end of the process would, and starts it anew on the same folders.
    void restartProcess();
    void stopProcess();

    /// Of 40 years and 70 kg, without a password.
    static SLUser addUser(const QString &name);
    /// A standard course with a point for each value: watts, km/h or, in a pulse course, pulse.
    void addProgram(const QString &name, int courseType, const std::vector<double> &minutes);
    void addCourse(SLPath course);
    void addMapCourse(const QString &name, double metres); ///< of the host

    /// On the first device of that kind.
    static void logIn(const SLUser &user, int deviceKind = DeviceKind::Ergometer);
    /// As many simulated ergometers as users.
    static void enterStudio(const std::vector<SLUser> &users);
    static void chooseCourse(int courseType, const QString &name);
    /// "Start", then the space bar, which sets simulated devices going.
    static void startTraining();
    void ride(double seconds) { ride(clock, seconds); }
    static void ride(ManualClock &clock, double seconds);
    /// "Ende", with that answer to the question whether to save.
    static void endTraining(QMessageBox::StandardButton answer = QMessageBox::Yes);

    static void trigger(const char *actionName); ///< which has to be enabled
    static void pressKey(Qt::Key key);
    /// Presses and releases button 1 to 4 as the panel of the current device does.
    static void pressButton(int button);

    static WinVelmontMain &window();
    static SLTrainingControl &control() { return *SLTrainingControl::instance(); }

    TrainingFolders folders;
    ManualClock clock{1000};
    TestHost host;
    QString statusText; ///< the controller's last
};
