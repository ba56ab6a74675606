/*
 * Checks the error reporter, whose thresholds and output are global to the process. A report
 * passes the print threshold first, then goes to the file or to standard error, and may finally
 * end the process. Because this state outlives a test, the fixture puts it back, and tests that
 * end the process or need a fresh start run in a child process.
 */
#include "base/LumError.h"

#include "Reported.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

#include <thread>
#include <vector>

namespace {

struct LumErrorTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("errors.txt");

    // Runs before the members are destroyed, so the output has left the file when its folder is
    // removed.
    ~LumErrorTest() override
    {
        LumError_setErrorLevelPrint(2);
        LumError_setErrorLevelWait(9);
        LumError_setErrorLevelBreak(9);
        LumError_init(); // back to standard error
    }

    // A missing file gives the same empty result as an empty one.
    QByteArray written() const
    {
        QFile in(file);
        return in.open(QIODevice::ReadOnly) ? in.readAll() : QByteArray();
    }
};

} // namespace

TEST_F(LumErrorTest, aReportNamesItsClassPlaceAndMessage)
{
    struct Case
    {
        int threshold, level;
        const char *text;
    };
    // A report is written when its level reaches the threshold: 1 stays silent at 2, while 2 is
    // printed. A negative level prints the message without its heading.
    const Case cases[] = {
        {2, 1, ""},
        {2, 2, "\nWarning in Mat::op(): index 7\n"},
        {2, 4, "\nError in Mat::op(): index 7\n"},
        {2, 8, "\nFatal Error in Mat::op(): index 7\n"},
        {-1, 0, "\nWarning in Mat::op(): index 7\n"},
        {-1, -1, "index 7\n"},
    };
    for (const Case &c : cases) {
        LumError_setErrorLevelPrint(c.threshold);
        EXPECT_EQ(reported([&] { LumError(c.level, "Mat::op()", "index %d", 7); }), c.text);
    }
}

TEST_F(LumErrorTest, endsTheProcessOnlyAfterAReportThatWasWritten)
{
    const auto report = [](int print, int wait) {
        LumError_setErrorLevelPrint(print);
        LumError_setErrorLevelWait(wait);
        LumError_setErrorLevelBreak(4);
        LumError(4, "here", "broken");
        // Reached only if LumError returned, so exit code 7 tells that the process was not ended
        // by the report.
        std::_Exit(7);
    };
    EXPECT_EXIT(report(2, 4), testing::ExitedWithCode(1), "Error in here: broken");
    // Level 4 reaches the break threshold but not the print threshold of 9, so nothing is written
    // and the process goes on.
    EXPECT_EXIT(report(9, 9), testing::ExitedWithCode(7), "");
}

TEST_F(LumErrorTest, aThresholdOutOfRangeIsReportedAndChangesNothing)
{
    const std::string text = reported([] {
        LumError_setErrorLevelPrint(10);
        LumError_setErrorLevelWait(-1);
        LumError_setErrorLevelBreak(10);
    });
    EXPECT_EQ(text, "\nError in LumError_setErrorLevelPrint(): value out of range\n"
                    "\nError in LumError_setErrorLevelWait(): value out of range\n"
                    "\nError in LumError_setErrorLevelBreak(): value out of range\n");
    EXPECT_EQ(LumError_getErrorLevelPrint(), 2);
    EXPECT_EQ(LumError_getErrorLevelWait(), 9);
    EXPECT_EQ(LumError_getErrorLevelBreak(), 9);
}

TEST_F(LumErrorTest, theFileHoldsEveryReportWholeAlsoFromSeveralThreads)
{
    LumError_setOutputFile(qPrintable(file));
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] {
            for (int k = 0; k < 50; ++k)
                LumError(4, "thread", "a message");
        });
    }
    for (std::thread &thread : threads)
        thread.join();
    // 4 threads with 50 reports each make 200. As all reports are alike, their order does not
    // matter, but one broken up by another would.
    EXPECT_EQ(written(), QByteArray("\nError in thread: a message\n").repeated(200));

    // Setting the same file again empties it.
    LumError_setOutputFile(qPrintable(file));
    EXPECT_EQ(written(), "");
    LumError_setOutputFile(qPrintable(dir.filePath("missing/errors.txt")));
    // A file that cannot be opened sends the reports to standard error.
    EXPECT_EQ(reported([] { LumError(4, "a", "b"); }), "\nError in a: b\n");
    LumError_setOutputFile("/dev/null");
    EXPECT_EQ(reported([] { LumError(4, "a", "b"); }), "");
}

TEST_F(LumErrorTest, theEnvironmentSetsThresholdAndFileUnlessTheProgramDid)
{
    // Runs in the child process. Once the program has set a file, the environment is ignored
    // altogether: the threshold stays 2, the report of level 0 is dropped and the file named by
    // ERROUT is not created.
    const auto firstReport = [&](bool programSetsFile) {
        qputenv("ERRORLEVEL", "abc"); // counts as 0
        qputenv("ERROUT", file.toLocal8Bit());
        if (programSetsFile)
            LumError_setOutputFile(qPrintable(file + "2"));
        LumError(0, "start", "first");
        std::fprintf(stderr, "threshold %d, file <%s>", LumError_getErrorLevelPrint(),
                     written().trimmed().constData());
        std::_Exit(0);
    };
    // The style is a global flag of the test library and is put back for the tests that follow.
    const auto style = testing::FLAGS_gtest_death_test_style;
    testing::FLAGS_gtest_death_test_style = "threadsafe"; // a new process, where nothing is set yet
    EXPECT_EXIT(firstReport(false), testing::ExitedWithCode(0),
                "threshold 0, file <Warning in start: first>");
    EXPECT_EXIT(firstReport(true), testing::ExitedWithCode(0), "threshold 2, file <>");
    testing::FLAGS_gtest_death_test_style = style;
}
