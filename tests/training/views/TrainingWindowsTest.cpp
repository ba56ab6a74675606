/*
 * Feeds readings into the training views, partly through their own setters and slots and partly as
 * signals of the control, and reads back what they show: axis intervals, curve samples, marker
 * colours and label texts. The fixture takes the views from the main window, and where a test
 * needs a rider, it logs one in and prepares the views for his device first. The last test does
 * without the window and checks a pair of labels on a panel of its own.
 */
#include "tests/support/Input.h"
#include "tests/support/training/TrainingModule.h"
#include "training/evaluation/WinVelmontRecovery.h"
#include "training/plots/BarIndicator.h"
#include "training/plots/PlotXMarker.h"
#include "training/views/ValuePairs.h"
#include "training/views/WinVelmontTextMode.h"
#include "training/views/WinVelmontTraining.h"
#include "training/views/WinVelmontTrainingOverview.h"
#include "training/views/WinVelmontTrainingStatus.h"
#include "training/views/WinVelmontUserStatus.h"

#include <QDrag>
#include <QLabel>
#include <QPointer>
#include <QTest>
#include <QTimer>
#include <qwt_plot.h>
#include <qwt_scale_draw.h>

namespace {

struct TrainingWindowsTest : TrainingModule
{
    WinVelmontTraining &training = *window().getTraining();
    WinVelmontTrainingOverview &overview = *window().getTrainingOverview();
    WinVelmontTrainingStatus &bars = *window().getTrainingStatus();
    WinVelmontUserStatus &status = *window().getUserStatus();

    // Saves a rider with a pulse limit of 120 and logs him in. The views are prepared last because
    // they take the device that is current by then. A route unit of 1 makes distances appear in
    // miles.
    void prepare(int deviceKind, int routeUnit = 0)
    {
        SLUser user = addUser("Meier");
        user.setRouteUnit(routeUnit);
        user.setLimitPulse(120);
        user.save();
        logIn(user, deviceKind);
        training.prepareTraining(window().currentDevice());
        bars.prepareStatus(window().currentDevice());
    }

    // The index counts curves alone, in the order of their z values, by which Qwt sorts its items.
    // A curve added in between therefore shifts the numbers used below.
    static QwtPlotCurve &curveOf(QwtPlot &plot, int index)
    {
        return *static_cast<QwtPlotCurve *>(plot.itemList(QwtPlotItem::Rtti_PlotCurve).at(index));
    }

    static void expectSpan(const QwtPlot &plot, double lower, double upper)
    {
        EXPECT_NEAR(plot.axisInterval(QwtPlot::xBottom).minValue(), lower, 1e-6);
        EXPECT_NEAR(plot.axisInterval(QwtPlot::xBottom).maxValue(), upper, 1e-6);
    }

    /// "caption=value" for all columns from the left.
    std::string columns() const
    {
        QStringList texts;
        const int first = status.nextColumnId(0);
        // The ids form a ring: after the rightmost column the first one comes again and ends the
        // loop. The test for an empty list lets the first round through, where id still equals
        // first.
        for (int id = first; texts.isEmpty() || id != first; id = status.nextColumnId(id)) {
            QString caption, value;
            status.columnTexts(id, &caption, &value);
            texts << caption + '=' + value.replace(QLocale().decimalPoint(), ',');
        }
        return texts.join(' ').toStdString();
    }
};

TEST_F(TrainingWindowsTest, fourUnitsShareTheAxisOfThePlot)
{
    prepare(DeviceKind::CrossTrainer);
    QwtPlot &plot = *training.findChild<QWidget *>("frametraining")->findChild<QwtPlot *>();
    for (int i = 0; i < 3; ++i)
        training.slotChangeScale(true);
    training.setDataPoint(100, 150, 80, 130, 0);
    expectSpan(plot, 0, 320);
    // At 100 the axis could still begin at 0. At 300 it has moved on by 60 with the same width,
    // which leaves 80 of the 320 ahead of the newest point.
    training.setDataPoint(300, 150, 80, 130, 5);
    expectSpan(plot, 60, 380);
    // Sample 1 is the second point. On the common axis 150 stays as it is, 130 is drawn doubled at
    // 260, and 5 out of 10 lands at 200.
    EXPECT_EQ(curveOf(plot, 5).sample(1), QPointF(300, 150));
    EXPECT_EQ(curveOf(plot, 7).sample(1), QPointF(300, 260));
    EXPECT_EQ(curveOf(plot, 8).sample(1), QPointF(300, 200)) << "this device rises from 0 to 10";

    EXPECT_EQ(plot.axisScaleDraw(QwtPlot::yLeft)->label(300).text(), "300");
    // The height of the click follows the font, so that it meets the same row of text on each
    // machine. A font height of 16 gives 5 + 16 * 5 / 2 = 45. The labels then show half the value,
    // which undoes the doubling of the curve at 260.
    Input::click(plot.canvas(), {15, 5 + plot.canvas()->fontMetrics().height() * 5 / 2});
    EXPECT_EQ(plot.axisScaleDraw(QwtPlot::yLeft)->label(300).text(), "150");

    SLPath course;
    course.getPoint(course.addPoint({}))->setPulse(160);
    training.addCoolDownMarker(200, "CD");
    training.setTargetPulseCourse(&course, 5);
    training.setCoolDownMarkerEnd(260);
    EXPECT_EQ(curveOf(plot, 0).sample(0).y(), 2 * 120) << "no higher than the rider's limit";
    EXPECT_EQ(static_cast<PlotXMarker &>(curveOf(plot, 9)).end(), 260);
}

TEST_F(TrainingWindowsTest, theOverviewKeepsAllRidersInSight)
{
    QwtPlot &plot = *overview.findChild<QwtPlot *>();
    SLPath course;
    course.setCourseType(CourseType::Fitness);
    SLPathPoint point;
    point.setWatt(250);
    course.addPoint(point);
    overview.prepareCourse(&course, CourseType::Fitness, DeviceKind::Ergometer, 1, 400, 25, 0, 0);
    overview.setPosition(1000, 0);
    overview.setPosition(5, 10); // there is no such slot
    overview.updateScales();
    // A single rider at 1000 has 300 of the axis behind him and 600 ahead. If slot 10 counted, its
    // 5 would pull the lower end down.
    expectSpan(plot, 700, 1600);
    EXPECT_EQ(plot.axisInterval(QwtPlot::yLeft).maxValue(), 400);
    overview.setGhost(true);
    overview.setPosition(100, 1);
    overview.updateScales();
    expectSpan(plot, 40, 1030);

    // The maximum passed is 16 and the point still holds 250, yet the axis has to end at 25
    // without a call of updateScales().
    overview.prepareCourse(&course, CourseType::Fitness, DeviceKind::Rower, 1, 16, 1, 0, 0);
    EXPECT_EQ(plot.axisInterval(QwtPlot::yLeft).maxValue(), 25) << "levels, before the start too";

    course.setCourseType(CourseType::Animation); // a recorded track: it has a power as well
    course.getPoint(0)->setHeight(300);
    overview.prepareCourse(&course, CourseType::Animation, DeviceKind::Ergometer, 2, 400, 25, 0, 0);
    overview.setPosition(2.0, 0);
    overview.setPosition(2.4, 1);
    overview.updateScales();
    expectSpan(plot, 1.7, 3.2);
    EXPECT_EQ(plot.axisInterval(QwtPlot::yLeft), QwtInterval(200, 400));

    overview.setBigDeviceStatus(QString(500, 'W')); // fits in no size
    // grab() paints at once, so painting has to come to an end even with this text.
    EXPECT_FALSE(overview.grab().isNull());
}

TEST_F(TrainingWindowsTest, theLowerMarkWarnsOnlyAfterTheWarmUp)
{
    prepare(DeviceKind::Ergometer);
    const BarIndicator &pulse = *bars.findChildren<BarIndicator *>().at(2);
    bars.setPulseBandLower(120);
    bars.setPulseBandUpper(140);
    const auto colourAt = [&](int reading, int markId) {
        bars.showPulseBand(true); // as a pulse course does with every sample
        bars.slotDataStatus(0, 0, reading, 0);
        return pulse.markerColor(pulse.markerIndex(markId));
    };
    // Mark 3 is the lower one. 120 merely touches the band and 100 lies below it, but both leave
    // the mark red. 141 goes beyond the upper bound, and after that a fall to 110 turns the lower
    // mark yellow.
    EXPECT_EQ(colourAt(120, 3), Qt::red);
    EXPECT_EQ(colourAt(100, 3), Qt::red);
    EXPECT_EQ(colourAt(141, 2), Qt::yellow);
    EXPECT_EQ(colourAt(110, 3), Qt::yellow);
    // Hiding the band starts the warm-up afresh: the same 110 that has just been yellow is red
    // again.
    bars.showPulseBand(false);
    EXPECT_EQ(pulse.markerCount(), 0);
    EXPECT_EQ(colourAt(110, 3), Qt::red);
}

TEST_F(TrainingWindowsTest, valuesKeepTheirUnitsAfterTheRiderHasLoggedOut)
{
    prepare(DeviceKind::Treadmill, 1);
    status.setupColumns(DeviceKind::Treadmill, CourseType::Running, 1);
    // From here on there is no rider to ask for the route unit, so the views have to keep the one
    // they were set up with.
    window().slotLogout();
    // Each pair is a column id and a value. 90000 seconds are 25 hours and show as 01:00:00, 10 km
    // become 6,21 miles, 4.7 is cut to 4, and id 99, which has no column, is passed over.
    emit control().onUserStatus({{2, 90000}, {3, 10}, {5, 10}, {9, 4.7}, {99, 1}}, 0);
    emit control().onDataStatus(10, 0, 0, 0);
    emit control().onDataPoint(1, 10, 0, 0, 0);
    EXPECT_EQ(columns(), "Zeit=01:00:00 Meilen=6,21 Meilen/h=6,2 kJ=0 Steigung=4 % Puls=0");
    // The tolerance fixes the factor at 0.621: with 0.6214 the bar would hold 6.214 and fail.
    EXPECT_NEAR(bars.findChild<BarIndicator *>()->value(), 6.21, 1e-6);
}

TEST_F(TrainingWindowsTest, theOrderOfTheColumnsOutlastsANewSetUp)
{
    status.setupColumns(DeviceKind::Ergometer, CourseType::Animation, 2);
    status.setUserText(1, "<Kim>", 0);
    status.showAverageCaptions();
    EXPECT_EQ(columns(), "Name=<Kim> Zeit=00:00:00 km=0,0 Ø Watt=0 Ø km/h=0,0 kJ=0 Ø RPM=0 "
                         "Ø Steigung=0 % Gang=1 Ø Puls=0");
    // Puls (8) and Zeit (2) change places. The reset further down makes sure that the order seen
    // after the new set-up comes from the stored list and not from what the view still remembered.
    status.swapColumns(8, 2);
    const auto stored = status.renumberViews();
    status.resetColumnOrder();
    status.setColumnOrder(stored);
    status.setupColumns(DeviceKind::Ergometer, CourseType::Fitness, 1);
    EXPECT_EQ(columns(), "Puls=0 km=0,0 Watt=0 km/h=0,0 kJ=0 RPM=0 Zeit=00:00:00");

    WinVelmontTextMode &text = *window().getTextMode();
    text.nextValue();
    status.setValue(8, 133, 0);
    text.refreshValue();
    EXPECT_EQ(text.findChild<QLabel *>("lbCaption")->text(), "Puls");
    EXPECT_EQ(text.findChild<QLabel *>("lbValue")->text(), "133");

    // Ten entries are too few for an order. The columns do not begin with the pulse (8), as this
    // list does, but with the time (2) again.
    status.setColumnOrder({stored.begin(), stored.begin() + 10});
    EXPECT_EQ(status.nextColumnId(0), 2);
}

TEST_F(TrainingWindowsTest, theColumnsMayBeSetUpAnewWhileTheRightButtonIsHeldOnOne)
{
    status.setupColumns(DeviceKind::Ergometer, CourseType::Fitness, 1);
    status.show();
    // Started before the press, because a drag runs its own event loop and mousePress() does not
    // return until that ends. The timer fires inside the loop, sets the columns up anew and
    // cancels the drag.
    QTimer::singleShot(0, [this] { // during a drag, if there is one
        status.setupColumns(DeviceKind::Ergometer, CourseType::Fitness, 1);
        QDrag::cancel();
    });
    QWidget *column = status.findChild<QLabel *>()->parentWidget();
    // Becomes null when the widget is deleted, so it tells whether the column has survived its own
    // mouse handler.
    const QPointer<QWidget> pressed = column;
    QTest::mousePress(column, Qt::RightButton);
    EXPECT_TRUE(pressed);
    // If no drag ran, the timer is still waiting. It has to fire now, while the fixture its lambda
    // points to exists.
    QCoreApplication::processEvents();
}

TEST_F(TrainingWindowsTest, theRecoveryWindowCountsDownAndShowsTheMark)
{
    auto &recovery = *training.findChild<WinVelmontRecovery *>();
    const auto texts = [&] {
        return recovery.findChild<QLabel *>("lblText1")->text() + '|'
               + recovery.findChild<QLabel *>("lblText2")->text();
    };
    emit control().onRecovery(true);
    EXPECT_TRUE(recovery.isVisible());
    emit control().onRecoveryStatus(true, 120.7, 53, 0, 0, 0);
    EXPECT_EQ(texts(), "00:53|Puls: 120 1/min");
    // With false the window turns to the result. The difference of 120.7 and 95.2 is 25.5 and
    // shows as 25, in line with the two cut numbers beside it.
    emit control().onRecoveryStatus(false, 95, 0, 2.3, 120.7, 95.2);
    EXPECT_EQ(texts(), "Fitnessnote: 2.3|( Startpuls 120, Endpuls 95, Differenz 25 )");
    emit control().onRecovery(false);
    EXPECT_FALSE(recovery.isVisible());
}

} // namespace

TEST(ValuePairsTest, textsCanBeReadUnderADarkStyle)
{
    QWidget panel;
    panel.setPalette(QPalette(QColor(50, 50, 50)));
    ValuePairs column(&panel, 1, WinVelmontUserStatus::Percent, 1);
    // An invalid colour stands for the default. It comes again after white to show that a colour
    // can be taken back.
    for (const QColor &color : {QColor(), QColor(Qt::white), QColor()}) {
        column.setHeaderColor(color);
        column.setCellColor(color, 0);
        for (const QLabel *label : panel.findChildren<QLabel *>()) {
            const QPalette &colors = label->palette();
            // Lightness runs from 0 to 255, so on a white cell the text has to stay below 105.
            EXPECT_GT(std::abs(colors.windowText().color().lightness()
                               - colors.window().color().lightness()),
                      150);
        }
    }
}
