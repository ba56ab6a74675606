/*
 * Checks what stands at the edge of a profile plot: the texts at the ticks, and the scroll bars
 * that come with a zoom. The second test takes one plot through zooming, scrolling and back to the
 * whole, so each step builds on the state that the step before has left.
 */
#include "integration/profile/NTimeScaleDraw.h"
#include "integration/profile/ScrollZoomer.h"

#include <gtest/gtest.h>
#include <qwt_plot.h>
#include <qwt_plot_layout.h>

TEST(NTimeScaleDrawTest, labelsTimesAndNumbers)
{
    NTimeScaleDraw labels(true, 2, " Km");
    // Values are minutes: 0.99 is 59.4 s and loses its fraction, 1500 is 25 hours and wraps to
    // 01:00:00, and -1 counts back from midnight.
    const std::pair<double, const char *> times[] = {
        {90.5, "01:30:30"}, {0.99, "00:00:59"}, {1500, "01:00:00"}, {-1, "23:59:00"}};
    for (const auto &[minutes, text] : times)
        EXPECT_EQ(labels.label(minutes).text().toStdString(), text);

    labels.setTimeMode(false);
    const std::pair<double, const char *> ranges[] = {
        {7.01, "2 Km"}, {7, "2.0 Km"}, {0.7, "2.0 Km"}, {0.07, "2.000 Km"}, {0.007, "2.0000 Km"}};
    for (const auto &[range, text] : ranges) {
        labels.setPrecisionForRange(range);
        EXPECT_EQ(labels.label(2).text().toStdString(), text);
    }
}

TEST(ScrollZoomerTest, theBarsMoveTheZoomAndGoWithIt)
{
    QwtPlot plot;
    plot.setAxisScale(QwtPlot::xBottom, 0, 100);
    plot.setAxisScale(QwtPlot::yLeft, 0, 100);
    ScrollZoomer zoomer(plot.canvas());
    const auto margin = [&] { return plot.plotLayout()->canvasMargin(QwtPlot::yRight); };
    const int marginBefore = margin();

    zoomer.zoom(QRectF(25, 25, 25, 25));
    ScrollBar &bar = *zoomer.horizontalScrollBar();
    // A bar counts the whole axis as 1000000. A width of 25 out of 100 is a page of 250000, and
    // the value is the middle of the view, 37.5.
    EXPECT_EQ(bar.pageStep(), 250000);
    EXPECT_EQ(bar.singleStep(), 1250);
    EXPECT_EQ(bar.value(), 375000);
    bar.setValue(500000);
    // The minimum of the vertical bar is the top of the axis, so a view 25 high starts at 75.
    zoomer.verticalScrollBar()->triggerAction(QScrollBar::SliderToMinimum);
    EXPECT_EQ(zoomer.zoomRect(), QRectF(37.5, 75, 25, 25));
    EXPECT_EQ(margin(), marginBefore + bar.extent());
    EXPECT_FALSE(zoomer.cornerWidget()->isHidden());

    zoomer.zoom(0);
    EXPECT_TRUE(bar.isHidden() && zoomer.cornerWidget()->isHidden());
    EXPECT_EQ(margin(), marginBefore);
    zoomer.setHorizontalBarMode(Qt::ScrollBarAlwaysOn);
    EXPECT_FALSE(bar.isHidden());
}
