/*
 * Starts the program as a process of its own with --start-only and judges it by its exit code and
 * the messages it prints. Most tests let make-sample build an installation in a temporary folder,
 * then some remove, spoil or move a part of it. start() leads the child there through its working
 * directory and AEROLUX_INSTALL_VALUES. In that mode the child answers message boxes itself and
 * ends with 0 once its event loop runs.
 */
#include "tests/support/Folder.h"

#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

struct Outcome
{
    // The child's own code, or a negative one that no test expects: -1 if it does not end in time,
    // -2 if it crashed.
    int exitCode;
    QString output;
};

/// Starts the program once more, in another installation. \a answer is called when it waits for a
/// message.
Outcome start(const QString &workingFolder, const QString &installValues,
              const std::function<void()> &answer = {})
{
    QProcess program;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("AEROLUX_INSTALL_VALUES", installValues);
    program.setProcessEnvironment(environment);
    program.setWorkingDirectory(workingFolder);
    program.start(QCoreApplication::applicationFilePath(), {"--start-only"});
    // Any first output counts as the message. Waiting does not consume it, so readAll() below
    // still returns it.
    if (answer && program.waitForReadyRead(60000))
        answer();
    // Another minute is allowed from here; a child that is still running then is killed when
    // program is destroyed.
    if (!program.waitForFinished(60000))
        return {-1, "does not end"};
    return {program.exitStatus() == QProcess::NormalExit ? program.exitCode() : -2,
            QString::fromLocal8Bit(program.readAll())};
}

} // namespace

TEST(StartTest, withoutAnInstallationSaysSoAndEndsWithCode1)
{
    const QTemporaryDir empty;
    // The folder is empty and the file "none" does not exist, so the message has to name the full
    // path of the file it looked for.
    const Outcome outcome = start(empty.path(), empty.filePath("none"));
    EXPECT_EQ(outcome.exitCode, 1);
    EXPECT_TRUE(outcome.output.contains("Die Installation ist unvollständig.")
                && outcome.output.contains(empty.filePath("Version.txt")))
        << qPrintable(outcome.output);
}

TEST(StartTest, withoutATerrainSaysSoAndEndsWithCode1)
{
    // One sample serves all cases, as building it takes a process run; each case therefore has to
    // leave it whole.
    const Folder sample;
    ASSERT_EQ(QProcess::execute(QCoreApplication::applicationDirPath() + "/make-sample",
                                {sample.dir.path(), "--levels", "4"}),
              0);
    const struct
    {
        const char *file;
        const char *junk; ///< null: the file is missing
    } cases[] = {
        {"map/DEM/hoehen.blob", nullptr},
        {"program/DEM/hoehen.qthf", nullptr},
        {"program/SD/Dataconfig.xml", nullptr},
        {"program/SD/tk25_3D.cfg", "junk"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.file);
        // Keeps the good bytes to put them back at the end of the round; otherwise the next case
        // would fail because of this one.
        const QByteArray sound = readFile(sample / c.file).value();
        QFile::remove(sample / c.file);
        if (c.junk)
            sample.write(c.file, c.junk);
        const Outcome outcome = start(sample / "program", sample / "install-values");
        EXPECT_EQ(outcome.exitCode, 1);
        EXPECT_TRUE(outcome.output.contains("Das Gelände")) << qPrintable(outcome.output);
        sample.write(c.file, sound);
    }
}

TEST(StartTest, goesOnWhenTheDataMediumIsThere)
{
    const Folder sample;
    ASSERT_EQ(QProcess::execute(QCoreApplication::applicationDirPath() + "/make-sample",
                                {sample.dir.path(), "--levels", "4"}),
              0);
    const QString data = sample / "program/SD", away = sample / "program/away";
    ASSERT_TRUE(QDir().rename(data, away));
    // The folder gets its name back while the child is running, after its first output, so the
    // start can find the data on a later try.
    const Outcome outcome =
        start(sample / "program", sample / "install-values", [&] { QDir().rename(away, data); });
    EXPECT_EQ(outcome.exitCode, 0);
    EXPECT_TRUE(outcome.output.contains("Bitte legen Sie den Datenträger"));
    EXPECT_FALSE(outcome.output.contains("Das Gelände")) << qPrintable(outcome.output);
}

TEST(StartTest, everyEditionComesUpWithoutAMessage)
{
    for (const char *edition : {"1", "2", "4", "5", "7", "8"}) {
        SCOPED_TRACE(edition);
        const QTemporaryDir folder;
        ASSERT_EQ(QProcess::execute(QCoreApplication::applicationDirPath() + "/make-sample",
                                    {folder.path(), "--edition", edition, "--levels", "4"}),
                  0);
        const Outcome outcome =
            start(folder.filePath("program"), folder.filePath("install-values"));
        EXPECT_EQ(outcome.exitCode, 0);
        // The child prints this prefix before each message box text, so its absence covers
        // messages of any wording.
        EXPECT_FALSE(outcome.output.contains("message:")) << qPrintable(outcome.output);
    }
}
