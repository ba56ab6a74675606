#include "tests/support/Dialogs.h"

#include <QApplication>
#include <gtest/gtest.h>

/// Tests run inside an application object: it switches the process to the user's locale, as in
/// the real programs. Without a display the windows are drawn in memory.
int main(int argc, char **argv)
{
    if (qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("AEROLUX_SERIAL_PORTS", ""); // not those of this machine
    qSetGlobalQHashSeed(0);
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
    QApplication application(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    Dialogs::watch();
    return RUN_ALL_TESTS();
}
