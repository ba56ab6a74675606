#include "platform/RunInCopy.h"

#include <QIODevice>

#include <gtest/gtest.h>

TEST(RunInCopyTest, whoHasReadEnoughWaitsForNoMore)
{
    const auto writeMuch = [](QIODevice &answers) { answers.write(QByteArray(1 << 20, 'x')); };
    int times = 0; // twice when the copy has hung
    runInCopy(500, writeMuch, [&](QIODevice &answers) { times += answers.getChar(nullptr); });
    EXPECT_EQ(times, 1);
}
