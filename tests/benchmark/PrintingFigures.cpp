#include "Figure.h"
#include "Program.h"

#include "platform/EndProcess.h"
#include "views/Globals.h"
#include "views/Map2DViewer.h"
#include "views/Viewer2D.h"
#include "views/printing/WPrintPoster.h"

#include <QApplication>
#include <QPrintDialog>
#include <QPrinter>
#include <QPushButton>
#include <QSpinBox>
#include <QTimer>

#include <fstream>

namespace {

/// The most that was resident so far, in MB.
double peakMemory()
{
    // Not getrusage(): its peak begins with that of the process that started this one.
    std::ifstream status("/proc/self/status");
    std::string word;
    while (status >> word && word != "VmHWM:") {
    }
    double kibibytes = 0;
    status >> kibibytes;
    return kibibytes * 1024 / 1e6;
}

/// The whole region on so many A4 pages across and down. False when no file came of it.
bool printPoster(int pages)
{
    const QString pdf = QString("poster%1.pdf").arg(pages);
    g_winPrintPoster->printPoster();
    for (QSpinBox *count : g_winPrintPoster->findChildren<QSpinBox *>())
        count->setValue(pages);
    QTimer::singleShot(0, [pdf] {
        auto *dialog = g_winPrintPoster->findChild<QPrintDialog *>();
        dialog->printer()->setOutputFileName(pdf);
        dialog->printer()->setPageSize(QPageSize(QPageSize::A4));
        dialog->done(QDialog::Accepted);
    });
    g_winPrintPoster->findChild<QPushButton *>("printButton")->click();
    return QFile::remove(pdf);
}

void measureInProgram()
{
    g_view2D->getNavigator()->viewAll();
    for (const int pages : {1, 3}) {
        if (printPoster(pages))
            tell(peakMemory());
    }
    endProcess(0);
}

void startWhenRunning()
{
    QTimer::singleShot(2000, qApp, eventLoopRunning ? measureInProgram : startWhenRunning);
}

} // namespace

const Probe posterProbe = {"poster", startWhenRunning};

bool measurePrinting(const std::string &folder)
{
    const std::vector<double> peaks = runProgram(posterProbe, folder);
    return peaks.size() == 2
           && isWithin("peak memory of a poster, 3 x 3 pages against 1", 1.5 * peaks[0], {peaks[1]},
                       "MB");
}
