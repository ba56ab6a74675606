#include "platform/RunInCopy.h"

#include <QIODevice>
#include <QImage>

#include <gtest/gtest.h>

#include <unistd.h>

TEST(RunInCopyTest, whoHasReadEnoughWaitsForNoMore)
{
    const auto writeMuch = [](QIODevice &answers) { answers.write(QByteArray(1 << 20, 'x')); };
    int times = 0; // twice when the copy has hung
    runInCopy(500, writeMuch, [&](QIODevice &answers) { times += answers.getChar(nullptr); });
    EXPECT_EQ(times, 1);
}

TEST(RunInCopyTest, onlyACopyThatDoesNothingHasHungAndIsMadeAnew)
{
    int starts = 0, ends = 0;
    const auto read = [&](QIODevice &answers) {
        starts += answers.getChar(nullptr);
        ends += answers.getChar(nullptr);
    };
    runInCopy(
        500,
        [&](QIODevice &answers) {
            answers.putChar('s');
            while (starts == 0)
                pause();
            answers.putChar('e');
        },
        read);
    EXPECT_EQ(std::pair(starts, ends), std::pair(2, 1));

    const auto getLittleTime = [](QIODevice &answers) { // as on a busy computer
        answers.putChar('s');
        for (int turn = 0; turn < 35; ++turn) {
            for (const clock_t start = clock(); clock() - start < CLOCKS_PER_SEC / 200;) {
            }
            usleep(100'000);
        }
        answers.putChar('e');
    };
    runInCopy(500, getLittleTime, read);
    EXPECT_EQ(std::pair(starts, ends), std::pair(3, 2));
}

TEST(RunInCopyTest, aCopyMayTakeLittleMoreMemoryThanTheProgram)
{
    for (const int megabytes : {300, 1500}) {
        bool isDone = false;
        const auto take = [=](QIODevice &answers) {
            QImage picture(1024, megabytes << 8, QImage::Format_RGB32);
            picture.fill(0); // which does nothing when the system gave no memory
            answers.putChar('y');
        };
        runInCopy(5000, take, [&](QIODevice &answers) { isDone = answers.getChar(nullptr); });
        EXPECT_EQ(isDone, megabytes < 500) << megabytes;
    }
}
