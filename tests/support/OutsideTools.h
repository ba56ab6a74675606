#pragma once

#include <QProcess>

#include <gtest/gtest.h>

/// Runs a program that we did not write (gpsbabel, xmllint) and gives its output. It fails the test
/// when the program fails.
inline QByteArray runTool(const QString &program, const QStringList &arguments)
{
    QProcess tool;
    tool.start(program, arguments);
    const bool succeeded =
        tool.waitForFinished() && tool.exitStatus() == QProcess::NormalExit && tool.exitCode() == 0;
    EXPECT_TRUE(succeeded) << qPrintable(program) << ": "
                           << tool.readAllStandardError().constData();
    return tool.readAllStandardOutput();
}

/// The value of an XPath expression in a file, which must be well-formed.
inline std::string xpath(const QString &file, const QString &expression)
{
    return runTool("xmllint", {"--xpath", "string(" + expression + ')', file})
        .trimmed()
        .toStdString();
}

/// What gpsbabel reads in a file, as a table with commas and a heading: the waypoints for \a what
/// "-w", the points of the tracks for "-t".
inline std::string babelTable(const QString &format, const QString &file, const char *what)
{
    return runTool("gpsbabel", {what, "-i", format, "-f", file, "-o", "unicsv,utc=0", "-F", "-"})
        .replace('\r', "")
        .toStdString();
}
