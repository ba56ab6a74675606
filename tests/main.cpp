#include <QApplication>
#include <gtest/gtest.h>

#include <clocale>

/// Tests run inside an application object: it switches the process to the user's locale, as in
/// the real programs. Without a display the windows are drawn in memory.
int main(int argc, char **argv)
{
    if (qEnvironmentVariableIsEmpty("DISPLAY") && qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    qSetGlobalQHashSeed(0);
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
    QApplication application(argc, argv);
#ifdef TEST_AS_MAP_PROGRAM
    setlocale(LC_NUMERIC, "C");
#endif
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
