/*
 * Turns the command line into one SampleInstallation and reports in text and exit code whether it
 * could be written.
 */
#include "core/ProgramKind.h"
#include "sample/installation/SampleInstallation.h"

#include <QCommandLineParser>
#include <QGuiApplication>

#include <cstdio>

/// make-sample FOLDER [--edition N] [--levels N]
int main(int argc, char **argv)
{
    // Has to come before QGuiApplication, which picks its platform plugin when constructed;
    // offscreen needs no display.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    // On Unix, QGuiApplication adopts the locale of the environment, so the decimal point is
    // restored after it.
    setlocale(LC_NUMERIC, "C");
    setMapProgram(true);

    QCommandLineParser parser;
    parser.setApplicationDescription("Writes a sample installation of the map program.");
    parser.addHelpOption();
    parser.addPositionalArgument("FOLDER", "where it is made");
    parser.addOption({"edition", "number of the edition (1, 2, 4 to 8)", "N", "6"});
    parser.addOption({"levels", "picture levels, 3 to 8; fewer are made sooner", "N",
                      QString::number(SampleRegion::pictureLevels)});
    parser.process(application);

    const Edition edition = findEdition(parser.value("edition").toInt());
    // A word that isn't a number gives 0. showHelp ends the process, so nothing below runs with a
    // missing folder.
    if (parser.positionalArguments().size() != 1 || edition.number == 0)
        parser.showHelp(1);

    SampleInstallation sample(parser.positionalArguments().first(), edition,
                              parser.value("levels").toInt());
    if (!sample.write()) {
        std::fprintf(stderr, "The sample's %s could not be written.\n",
                     qPrintable(sample.failure()));
        return 1;
    }
    std::printf("Made the sample of edition %d (%s) in %s\n", edition.number,
                qPrintable(edition.word), qPrintable(sample.programFolder()));
}
