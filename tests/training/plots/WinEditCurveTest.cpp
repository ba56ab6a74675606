/*
 * Edits a course through the table, the buttons, the keys and the mouse, and checks that the
 * table, both plots and the course agree afterwards. A test fills the course with addMinutes,
 * hands it over with open() and then uses type, press or drag. The table has a column for each
 * minute, and as a rule empty ones follow at the end, which shown() reports as 0; filling the
 * first of them lengthens the course.
 */
#include "training/plots/WinEditCurve.h"

#include "tests/support/Dialogs.h"
#include "tests/support/Events.h"
#include "tests/support/Input.h"
#include "training/courses/SLPath.h"
#include "training/devices/DeviceIds.h"

#include <QTableWidget>
#include <QTest>
#include <gtest/gtest.h>
#include <qwt_plot.h>
#include <qwt_plot_curve.h>

namespace {

using Values = std::vector<double>;

// The order of the members matters. The references are taken from the editor and must come after
// it, and the course comes first so that it outlives the editor, which is given a pointer to it.
struct WinEditCurveTest : testing::Test
{
    SLPath course;
    WinEditCurve editor;
    QTableWidget &table = *editor.findChild<QTableWidget *>();
    // The two plots are told apart by their order among the editor's children alone.
    QwtPlot &overview = *editor.findChildren<QwtPlot *>()[0];
    QwtPlot &plot = *editor.findChildren<QwtPlot *>()[1];

    // Appends copies of one point in which a single value is set. It also makes the course a
    // Fitness course, so a test that needs another type has to set it afterwards.
    void addMinutes(int count, void (SLPathPoint::*set)(double), double value)
    {
        course.setCourseType(CourseType::Fitness);
        SLPathPoint point;
        (point.*set)(value);
        while (count-- > 0)
            course.addPoint(point);
    }

    // The window is shown and its events are delivered so that the plots have their final layout
    // before drag() turns values into pixels. It may be called again to hand the course over anew.
    void open(int deviceKind = DeviceKind::Ergometer, int maxLength = -1, int minLength = -1,
              int growBlock = 1)
    {
        editor.resize(800, 600);
        editor.show();
        editor.initPlots();
        editor.setCourse(&course, deviceKind, maxLength, minLength, growBlock, -1, -1, -1, -1);
        editor.linkCurves();
        deliverEvents();
    }

    void type(int minute, const QString &text, int row = 0)
    {
        // Changes the item directly, without a cell editor; the table reports this as a changed
        // item.
        table.item(row, minute)->setText(text);
    }

    void press(int minute, Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        table.setCurrentCell(0, minute);
        QTest::keyClick(&table, key, modifiers);
    }

    void drag(int minute, double from, double to)
    {
        // Aims 20 seconds into the minute, which is inside its bar. Both ends are worked out
        // before the button goes down, so movement of the plot during the drag does not shift the
        // target.
        const auto pixel = [&](double value) {
            return QPoint(qRound(plot.transform(QwtPlot::xBottom, 60 * minute + 20)),
                          qRound(plot.transform(QwtPlot::yLeft, value)));
        };
        Input::mouse(plot.canvas(), QEvent::MouseMove, pixel(from), {}, Qt::NoButton);
        Input::drag(plot.canvas(), pixel(from), pixel(to));
    }

    /// The first row of the table, which both plots have to agree with.
    Values shown() const
    {
        Values cells;
        for (int minute = 0; minute < table.columnCount(); ++minute)
            cells.push_back(QLocale().toDouble(table.item(0, minute)->text()));
        for (const QwtPlot *each : {&overview, &plot}) {
            // The cast is valid because itemList returns just the items whose type id is that of a
            // curve.
            auto *bars =
                static_cast<QwtPlotCurve *>(each->itemList(QwtPlotItem::Rtti_PlotCurve)[0]);
            Values drawn;
            for (int minute = 0; minute < int(bars->dataSize()); ++minute)
                drawn.push_back(bars->sample(minute).y());
            // An ASSERT cannot be used here, since it needs a function that returns nothing.
            EXPECT_EQ(drawn, cells);
        }
        return cells;
    }
};

// 123 comes down to 120, 500 to the highest load of 400, and text that is no number gives the
// lowest load of 25. The 60 goes into the empty minute 4, and a new empty one follows.
TEST_F(WinEditCurveTest, typedValuesAreSnappedAndTheEmptyMinuteLengthensTheCourse)
{
    addMinutes(4, &SLPathPoint::setWatt, 100);
    open();
    type(0, "123");
    type(1, "500");
    type(2, "no number");
    type(4, "60");
    EXPECT_EQ(shown(), (Values{120, 400, 25, 100, 60, 0}));
    // One bar already stands at 400 and one at 25, so a step up or down for the whole course is
    // refused instead of flattening its shape.
    editor.slotIncCurve();
    editor.slotDecCurve();
    EXPECT_EQ(shown(), (Values{120, 400, 25, 100, 60, 0})) << "there is no room either way";
    press(5, Qt::Key_Tab);
    EXPECT_EQ(shown(), (Values{120, 400, 25, 100, 60, 0})) << "nothing was typed";

    // The empty minute belongs to the table and not to the course: six columns, five points.
    ASSERT_EQ(editor.course()->getPointCount(), 5);
    EXPECT_EQ(course.getPoint(4)->getWatt(), 60);
    EXPECT_FALSE(course.anyPointHasInclination());
}

TEST_F(WinEditCurveTest, keysInsertRemoveAndStepMinutes)
{
    for (const int watt : {100, 398, 27})
        addMinutes(1, &SLPathPoint::setWatt, watt);
    open(DeviceKind::CrossTrainer);
    press(1, Qt::Key_Up);
    press(2, Qt::Key_Down);
    // Insert repeats minute 0 and moves the rest to the right, where 398 has been stepped to 400
    // and 27 to 25.
    press(0, Qt::Key_Insert);
    EXPECT_EQ(shown(), (Values{100, 100, 400, 25}));
    press(2, Qt::Key_Delete);
    EXPECT_EQ(shown(), (Values{100, 100, 25}));

    // The cross trainer has a second row for the incline. Tab and Return go from the load down to
    // the incline and on to the load of the next minute; Backtab goes the same way back, so that
    // Down lowers the incline of minute 0.
    press(0, Qt::Key_Tab);
    EXPECT_EQ(table.currentItem(), table.item(1, 0));
    QTest::keyClick(&table, Qt::Key_Return);
    EXPECT_EQ(table.currentItem(), table.item(0, 1));
    QTest::keyClick(&table, Qt::Key_Backtab, Qt::ShiftModifier);
    QTest::keyClick(&table, Qt::Key_Down);
    EXPECT_EQ(editor.course()->getPoint(0)->getInclination(), -1);
}

TEST_F(WinEditCurveTest, shiftCountsAsItWasWhenTheKeyWentDown)
{
    addMinutes(4, &SLPathPoint::setWatt, 100);
    open();
    table.setCurrentCell(0, 2);
    // Shift is let go before the key, so the release arrives as a plain Tab. The step must still
    // go back, from column 2 to 1, and in the opposite case below forward again.
    QTest::keyPress(&table, Qt::Key_Backtab, Qt::ShiftModifier);
    QTest::keyRelease(&table, Qt::Key_Tab);
    EXPECT_EQ(table.currentColumn(), 1);
    QTest::keyPress(&table, Qt::Key_Tab);
    QTest::keyRelease(&table, Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(table.currentColumn(), 2);

    // Messages count columns from 1, so index 2 is column 3. With Shift held at the press, Delete
    // asks about all minutes from there on; without it, it removes one minute and does not ask.
    Dialogs::expectMessage("ab Spalte 3 löschen", QMessageBox::No);
    QTest::keyPress(&table, Qt::Key_Delete, Qt::ShiftModifier);
    QTest::keyRelease(&table, Qt::Key_Delete);
    EXPECT_EQ(shown(), (Values{100, 100, 100, 100, 0}));
    QTest::keyPress(&table, Qt::Key_Delete);
    QTest::keyRelease(&table, Qt::Key_Delete, Qt::ShiftModifier);
    EXPECT_EQ(shown(), (Values{100, 100, 100, 0}));
}

TEST_F(WinEditCurveTest, tabAfterATypedValueGoesFromTheLoadToItsInclineAndOnToTheNextMinute)
{
    addMinutes(3, &SLPathPoint::setWatt, 100);
    open(DeviceKind::CrossTrainer);
    // Types into the open cell editor as a user does. The key press goes to that editor and closes
    // it, so the release has to go to the table. The result is the row and the column reached.
    const auto typeAndLeave = [&](const QString &text, Qt::Key key, Qt::KeyboardModifiers shift) {
        table.editItem(table.currentItem());
        QWidget *cell = table.indexWidget(table.currentIndex());
        QTest::keyClicks(cell, text);
        QTest::keyPress(cell, key, shift);
        QTest::keyRelease(&table, key, shift);
        return std::pair(table.currentRow(), table.currentColumn());
    };
    table.setCurrentCell(0, 0);
    EXPECT_EQ(typeAndLeave("120", Qt::Key_Tab, {}), std::pair(1, 0));
    EXPECT_EQ(typeAndLeave("3", Qt::Key_Tab, {}), std::pair(0, 1));
    EXPECT_EQ(typeAndLeave("150", Qt::Key_Backtab, Qt::ShiftModifier), std::pair(1, 0));
    EXPECT_EQ(shown(), (Values{120, 150, 100, 0}));
    EXPECT_EQ(editor.course()->getPoint(0)->getInclination(), 3);
}

// The limits are 50 and 10 minutes, and the table grows by blocks of 10. For 30 minutes it shows
// 40 columns, the last block being empty.
TEST_F(WinEditCurveTest, aDeviceProgramGrowsAndShrinksInBlocks)
{
    addMinutes(30, &SLPathPoint::setWatt, 100);
    open(DeviceKind::Ergometer, 50, 10, 10);
    ASSERT_EQ(shown().size(), 40u);
    type(35, "80");
    EXPECT_EQ(shown()[35], 0) << "beyond the first empty minute";
    // Minute 39 fills the fourth block, so 50 columns are there when minute 40 is typed. Filling
    // that block adds no further one, as the longest course is reached.
    for (int minute = 30; minute < 50; ++minute) {
        ASSERT_EQ(table.columnCount(), minute < 40 ? 40 : 50);
        type(minute, "80");
    }
    EXPECT_EQ(shown().size(), 50u);

    press(9, Qt::Key_Delete, Qt::ShiftModifier); // below the least length: not even a question
    Dialogs::expectMessage("ab Spalte 13 löschen", QMessageBox::Yes);
    press(12, Qt::Key_Delete, Qt::ShiftModifier);
    // Twelve minutes are left, and the table fills up the second block with eight empty ones.
    Values expected(12, 100);
    expected.resize(20);
    EXPECT_EQ(shown(), expected);
    // The course itself consists of whole blocks: the eight empty minutes count as points and take
    // over the last load of 100.
    ASSERT_EQ(editor.course()->getPointCount(), 20);
    EXPECT_EQ(course.getPoint(19)->getWatt(), 100);
}

// A value goes to both minutes of its pair: 151 typed in minute 7 also sets minute 6, and 90 typed
// in minute 8 also sets minute 9. The table then grows by two empty minutes.
TEST_F(WinEditCurveTest, pulsesAreSetInPairs)
{
    addMinutes(8, &SLPathPoint::setPulse, 120);
    open();
    type(7, "151");
    type(8, "90");
    EXPECT_EQ(shown(), (Values{120, 120, 120, 120, 120, 120, 151, 151, 90, 90, 0, 0}));
}

TEST_F(WinEditCurveTest, speedsGoInTenthsOfTheUsersLocale)
{
    // As a double, 8.2f is slightly less than 8.2. One step of a tenth must nevertheless show 8.3
    // and not a value cut off below it.
    addMinutes(1, &SLPathPoint::setSpeed, 8.2f); // as a file gives it
    course.getPoint(0)->setInclination(0);
    course.setCourseType(CourseType::Running);
    open(DeviceKind::Treadmill);
    press(0, Qt::Key_Tab);
    editor.slotIncCurve();
    EXPECT_EQ(table.item(0, 0)->text(), QLocale().toString(8.3));
    EXPECT_EQ(editor.course()->getPoint(0)->getInclination(), 1) << "the least incline";
}

TEST_F(WinEditCurveTest, draggingSetsABarAndTheEmptyOneAddsAMinute)
{
    addMinutes(2, &SLPathPoint::setWatt, 100);
    open();
    // Dragging changes a bar by the distance moved: 38 up from 100 gives 138, which is snapped to
    // 135. The empty minute 2 goes up from 0 past the limit and stops at 400.
    drag(1, 50, 88);
    drag(2, 10, 500);
    drag(9, 50, 200); // where there is no bar
    EXPECT_EQ(shown(), (Values{100, 135, 400, 0}));
    EXPECT_EQ(table.currentColumn(), 2);
}

TEST_F(WinEditCurveTest, theEditPlotFollowsTheTableAndTheOverview)
{
    addMinutes(40, &SLPathPoint::setWatt, 100);
    open();
    table.setCurrentCell(0, 20);
    // The plot shows 15 minutes and has moved just far enough for minute 20, which ends at second
    // 1260.
    EXPECT_EQ(plot.axisInterval(QwtPlot::xBottom), QwtInterval(360, 1260));
    // The drag ends far outside the overview, and the view stops at the end of the data: 40
    // minutes and the empty one.
    Input::drag(overview.canvas(), {50, 20}, {5000, 20});
    EXPECT_EQ(plot.axisInterval(QwtPlot::xBottom).maxValue(), 41 * 60);
}

TEST_F(WinEditCurveTest, aMapCourseStaysAsItIs)
{
    addMinutes(3, &SLPathPoint::setWatt, 100);
    open();
    // The editor still holds the bars of the first open(). They must not be written into the
    // course now that it is a map course, nor may an empty minute be added to it.
    course.setCourseType(CourseType::Animation);
    course.getPoint(0)->setHeight(300);
    open();
    editor.slotIncCurve();
    ASSERT_EQ(editor.course()->getPointCount(), 3);
    EXPECT_EQ(course.getPoint(0)->getHeight(), 300);
}

} // namespace
