#include "sample/training/SampleTraining.h"

#include <QGuiApplication>
#include <cstdio>

/// The sample's training folder without the map, for a host of the plug-in.
int main(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen"); // its pictures need fonts, but no screen
    const QGuiApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.size() != 3) {
        std::fputs("usage: make-training-folder INSTALL_FOLDER DATA_FOLDER\n", stderr);
        return 2;
    }
    return writeTrainingFolder(arguments[1] + '/', arguments[2] + '/') ? 0 : 1;
}
