/*
 * Checks how three rows of frames share an area of 1000 x 900 and how a dropped frame changes the
 * rows. The current sizes of the frames serve as proportions for arrange(), so reset() gives them
 * known sizes before it fills the rows and lays them out. The tests then change a size, or drop a
 * frame, and compare the result.
 */
#include "training/plugin/FrameRows.h"

#include <QWidget>
#include <gtest/gtest.h>

namespace {

/// a b / status / c bars, in an area of 1000 x 900.
struct FrameRowsTest : testing::Test
{
    QWidget area;
    // Declared after the area, these are destroyed before it, so the parent does not try to delete
    // children that are members.
    QWidget a{&area}, b{&area}, status{&area}, c{&area}, bars{&area};
    FrameRows frames{&area};
    using Rows = std::array<FrameRows::Row, 3>;

    FrameRowsTest()
    {
        area.resize(1000, 900);
        for (QWidget *frame : {&a, &b, &status, &c})
            frame->setMinimumSize(100, 100);
        bars.setFixedWidth(250);
        reset();
    }

    void reset()
    {
        a.resize(300, 400);
        b.resize(200, 400);
        status.resize(500, 300);
        c.resize(400, 100);
        bars.resize(250, 100);
        frames.rows = {{{&a, &b}, {&status}, {&c, &bars}}};
        frames.arrange(&status, nullptr);
    }
};

// The status keeps its 300, and the other 600 are split 400 to 100, which gives 480 and 120. In
// the first row 300 to 200 becomes 600 to 400; in the last, c gets the 750 that the fixed bars
// leave.
TEST_F(FrameRowsTest, rowsShareWhatTheStatusLeavesAndFramesWhatAFixedOneLeaves)
{
    EXPECT_EQ(a.geometry(), QRect(0, 0, 600, 480));
    EXPECT_EQ(b.geometry(), QRect(600, 0, 400, 480));
    EXPECT_EQ(status.geometry(), QRect(0, 480, 1000, 300));
    EXPECT_EQ(c.geometry(), QRect(0, 780, 750, 120));
    EXPECT_EQ(bars.geometry(), QRect(750, 780, 250, 120));
}

// With a at 350 the last row gets 900 - 300 - 350 = 250. At 800 a would push it out, so the last
// row keeps its minimum of 100.
TEST_F(FrameRowsTest, aResizedFrameKeepsItsHeightAsFarAsTheOthersCanShrink)
{
    a.resize(600, 350);
    frames.arrange(&status, &a);
    EXPECT_EQ(b.height(), 350);
    EXPECT_EQ(c.geometry(), QRect(0, 650, 750, 250));

    a.resize(600, 800);
    frames.arrange(&status, &a);
    EXPECT_EQ(c.geometry(), QRect(0, 800, 750, 100));
}

// At a width of 300 the bars leave 50, less than the minimum of c. Widening the area again must
// bring c back to the full 750.
TEST_F(FrameRowsTest, aFrameSqueezedToItsMinimumFillsItsRowAgain)
{
    for (int width : {300, 1000}) {
        area.resize(width, 900);
        frames.arrange(&status, nullptr);
    }
    EXPECT_EQ(c.width(), 750);
}

// The rows need at least 500, but 350 are there. The status moves up to 350 - 300 = 50 and covers
// part of the first row.
TEST_F(FrameRowsTest, theStatusStaysInSightWhenNotAllRowsFit)
{
    area.resize(1000, 350);
    frames.arrange(&status, nullptr);
    EXPECT_EQ(status.geometry(), QRect(0, 50, 1000, 300));
}

TEST_F(FrameRowsTest, aDroppedFrameTakesThePlaceItIsNear)
{
    const Rows unchanged = frames.rows;
    // Less than 50 pixels is near enough, both for frames and for the status: at 551 its lower
    // edge is at 851, 49 from the bottom. When c leaves the bars alone in their row, a has to take
    // its place there.
    const struct
    {
        const char *name;
        QWidget *frame;
        QPoint position;
        Rows rows;
    } cases[] = {
        {"49 from its neighbour", &b, {49, 10}, {{{&b, &a}, {&status}, {&c, &bars}}}},
        {"50 from its neighbour", &b, {50, 10}, unchanged},
        {"at the right end", &a, {360, 10}, {{{&b, &a}, {&status}, {&c, &bars}}}},
        {"into another row", &b, {100, 800}, {{{&a}, {&status}, {&b, &c, &bars}}}},
        {"the bars are not left alone", &c, {100, 10}, {{{&c, &b}, {&status}, {&bars, &a}}}},
        {"the bars themselves move", &bars, {100, 10}, {{{&bars, &a, &b}, {&status}, {&c}}}},
        {"never into the status row", &a, {100, 600}, unchanged},
        {"status to the top", &status, {0, 49}, {{{&status}, {&a, &b}, {&c, &bars}}}},
        {"status not quite there", &status, {0, 50}, unchanged},
        {"status to the bottom", &status, {0, 551}, {{{&a, &b}, {&c, &bars}, {&status}}}},
    };
    for (const auto &[name, frame, position, rows] : cases) {
        // Dropping changes the rows, so each case starts from the same layout.
        reset();
        if (frame == &status)
            frames.dropStatus(frame, position.y());
        else
            frames.drop(frame, position, position.x() + 20, &status, &bars);
        EXPECT_EQ(frames.rows, rows) << name;
    }
}

} // namespace
