#include "apps/aerolux/Start.h"
#include "platform/EndProcess.h"
#include "tests/support/Dialogs.h"
#include "views/Globals.h"

#include <QAbstractButton>
#include <QApplication>
#include <QFileInfo>
#include <QMessageBox>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

#include <cstdio>

// The tests run inside the started program: its event loop, its windows, a real display. With the
// argument --start-only the program ends as soon as it has come that far, and every message on the
// way is printed and answered with its first button. The story RideTest begins with "/velmont",
// TranslationTest with a translation in the place of the sample's.

namespace {

bool startOnly = false;

void lookAtProgress()
{
    if (auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget())) {
        std::printf("message: %s\n", qPrintable(box->text()));
        std::fflush(stdout); // whoever reads it may help
        if (!startOnly)
            endProcess(1);
        box->buttons().first()->click();
    } else if (eventLoopRunning) {
        Dialogs::watch();
        // A window manager gives the windows their size only when it shows them.
        for (QWidget *window : QApplication::topLevelWidgets()) {
            if (window->isVisible() && !QTest::qWaitForWindowExposed(window))
                std::printf("%s is not on the screen\n", window->metaObject()->className());
        }
        endProcess(startOnly ? 0 : RUN_ALL_TESTS());
    }
}

void watchStart()
{
    auto *timer = new QTimer(qApp);
    QObject::connect(timer, &QTimer::timeout, [timer] {
        if (eventLoopRunning)
            timer->stop();
        lookAtProgress();
    });
    timer->start(50);
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(watchStart)

int main(int argc, char **argv)
{
    testing::InitGoogleTest(&argc, argv);
    startOnly = argc > 1 && !strcmp(argv[1], "--start-only");

    static char training[] = "/velmont";
    std::vector<char *> arguments(argv, argv + argc);
    if (GTEST_FLAG_GET(filter).rfind("RideTest.", 0) == 0)
        arguments.push_back(training);
    if (GTEST_FLAG_GET(filter).rfind("TranslationTest.", 0) == 0) {
        QFile::remove("Aerolux.qm");
        QFile::copy(QFileInfo(argv[0]).path() + "/../tests/translations/FewTexts.qm", "Aerolux.qm");
    }
    arguments.push_back(nullptr);
    return startAerolux(int(arguments.size()) - 1, arguments.data());
}
