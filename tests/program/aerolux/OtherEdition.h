#pragma once

#include <QCoreApplication>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// Starts the program once more, on a small sample of that edition, for the tests in \a filter.
inline void runInEdition(const char *edition, const QString &filter)
{
    const QTemporaryDir folder;
    ASSERT_EQ(QProcess::execute(QCoreApplication::applicationDirPath() + "/make-sample",
                                {folder.path(), "--edition", edition, "--levels", "4"}),
              0);
    QProcess program;
    program.setWorkingDirectory(folder.filePath("program"));
    program.start("env", {"AEROLUX_INSTALL_VALUES=" + folder.filePath("install-values"),
                          QCoreApplication::applicationFilePath(), "--gtest_filter=" + filter});
    EXPECT_TRUE(program.waitForFinished(90000) && program.exitStatus() == QProcess::NormalExit
                && program.exitCode() == 0)
        << "edition " << edition << '\n'
        << program.readAll().constData();
}
