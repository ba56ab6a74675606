/*
 * Checks in a child process that quitting ends the program with code 0, even while a device job
 * ignores the request to stop for a full minute.
 */
#include "gps/window/DeviceTransfer.h"

#include <QApplication>
#include <QThread>
#include <QTimer>
#include <gtest/gtest.h>

TEST(DeviceTransferTest, theProgramEndsSoonWhateverTheDeviceDoes)
{
    testing::GTEST_FLAG(death_test_style) = "threadsafe";
    const auto endMeanwhile = [] {
        QTimer::singleShot(500, qApp, &QCoreApplication::quit);
        runTransfer(
            [] {
                while (!QThread::currentThread()->isInterruptionRequested())
                    QThread::msleep(5);
                // Matched by EXPECT_EXIT, this output proves that the job was asked to stop before
                // the process ended.
                fputs("asked to stop", stderr);
                QThread::sleep(60);
            },
            nullptr);
    };
    EXPECT_EXIT(endMeanwhile(), testing::ExitedWithCode(0), "asked to stop");
}
