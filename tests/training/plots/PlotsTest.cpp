/*
 * Paints curves into an image in memory and compares single pixels, so that colours, edges and
 * gaps are tested without a plot window around them. Picture maps plot values to pixels, which
 * lets the checks name seconds, watts or metres. The axis labels and the gauge are tested directly
 * on their own objects.
 */
#include "training/plots/BarCurve.h"
#include "training/plots/BarIndicator.h"
#include "training/plots/CurveHeight.h"
#include "training/plots/SLTrainingScaleDraw.h"
#include "training/plots/TimeCurve.h"
#include "training/plots/WideCurve.h"

#include <QPainter>
#include <gtest/gtest.h>
#include <qwt_scale_map.h>

namespace {

/// 600 x 400 pixels of white with the curve on it.
struct Picture
{
    QImage image{600, 400, QImage::Format_RGB32};
    QwtScaleMap xMap, yMap;

    // The top of the rectangle is the lowest y value shown and its bottom the highest, since
    // QRectF counts downwards.
    Picture(const QwtPlotCurve &curve, const QRectF &values)
    {
        image.fill(Qt::white);
        xMap.setPaintInterval(0, image.width());
        xMap.setScaleInterval(values.left(), values.right());
        // The interval is reversed because pixel rows count downwards. With values from 0 to 500,
        // 0 falls on row 400, 200 on row 240 and 500 on row 0; row 400 is already outside the
        // image.
        yMap.setPaintInterval(image.height(), 0);
        yMap.setScaleInterval(values.top(), values.bottom());
        QPainter painter(&image);
        curve.draw(&painter, xMap, yMap, image.rect());
    }

    QColor at(double x, double y) const
    {
        return image.pixelColor(qRound(xMap.transform(x)), qRound(yMap.transform(y)));
    }
};

// All samples have x = 0, so a bar's place follows from its index, 60 units for each. Selecting
// bar 7 in a group of five marks bars 5 to 9. At 300, halfway between yellow at 200 and red at
// 400, the gradient gives (255, 127, 0).
TEST(PlotsTest, barsGoFromGreenOverYellowToRedUnlessTheirGroupIsSelected)
{
    BarCurve bars({});
    bars.setSamples(QVector<QPointF>(12, {0, 400}));
    bars.setGradient(true);
    bars.setSelection(7, 5);
    const Picture picture(bars, {0, 0, 720, 500});

    for (int bar = 0; bar < 12; ++bar)
        EXPECT_EQ(picture.at(60 * bar + 30, 200), bar >= 5 && bar <= 9 ? Qt::red : Qt::yellow)
            << bar;
    EXPECT_EQ(picture.at(30, 1), Qt::green);
    EXPECT_EQ(picture.at(30, 300), QColor(255, 127, 0));
    EXPECT_EQ(picture.at(30, 406), Qt::darkGreen) << "the top face";
}

// The outline runs straight between the samples: it stands at 375 for x = 0.5, at 566 for 1.1, at
// 1030 for 1.5 and at 1615 for 2.5. Points below it are tinted, points above it stay white.
TEST(PlotsTest, heightsAreTintedByLevel)
{
    CurveHeight profile({});
    profile.setSamples({{0, 300}, {1, 450}, {2, 1610}, {3, 1620}});
    const Picture picture(profile, {0, 0, 3, 2000});
    const QColor brown(108, 40, 43);
    EXPECT_EQ(picture.at(0.5, 300), Qt::green);
    EXPECT_EQ(picture.at(0.5, 450), Qt::white);
    EXPECT_EQ(picture.at(1.5, 800), brown);
    EXPECT_EQ(picture.at(1.1, 800), Qt::white);
    EXPECT_EQ(picture.at(2.5, 1520), brown.lighter(200).rgb());
}

TEST(PlotsTest, bandsAndPeaksAreStillDrawnInTheFourthHour)
{
    const QRectF fourthHour(10800, 0, 3600, 200);
    WideCurve band({});
    band.setStyle(WideCurve::Band);
    // The band reaches from 120 to 140, so 138 lies inside and 142 outside.
    band.setValue(130);
    band.setHalfHeight(10);
    band.setColor(Qt::cyan);
    EXPECT_EQ(Picture(band, fourthHour).at(14000, 138), Qt::cyan);
    EXPECT_EQ(Picture(band, fourthHour).at(14000, 142), Qt::white);

    // Six seconds share one pixel column here, so a peak of a single second is lost if samples are
    // merely skipped. The checks at both ends show that the line spans the whole hour.
    TimeCurve pulse{QColor(Qt::red)};
    for (int second = 0; second < 15000; ++second)
        pulse.append({double(second), second == 12001 ? 180.0 : 100.0});
    const Picture picture(pulse, fourthHour);
    EXPECT_EQ(picture.at(12001, 170), Qt::red);
    EXPECT_EQ(picture.at(10800, 100), Qt::red);
    EXPECT_EQ(picture.at(14390, 100), Qt::red);
}

// Scale 2 divides by 2.5, so 12.5 reads 5 and 12.75 reads 5.1. Scale 4 subtracts its offset of 10.
TEST(PlotsTest, theSharedAxisReadsInTheActiveScale)
{
    SLTrainingScaleDraw scale;
    scale.setDivisor2(2.5);
    scale.setOffsets(0, 0, 0, 10);
    scale.setActiveScale(2);
    EXPECT_EQ(scale.label(12.5).text(), "5");
    EXPECT_EQ(scale.label(12.75).text(), "5.1");
    scale.setActiveScale(4);
    EXPECT_EQ(scale.label(0).text(), "-10");
}

TEST(PlotsTest, aGaugeFillsToItsValueAndBearsAnEmptyScale)
{
    BarIndicator gauge(nullptr);
    gauge.resize(100, 200);
    gauge.setValue(50);
    const QImage half = gauge.grab().toImage();
    EXPECT_EQ(half.pixelColor(68, 105), Qt::red);
    EXPECT_NE(half.pixelColor(68, 95), Qt::red);

    // With an empty range and a label step of 0 the painting still has to come to an end, and 150
    // is limited to 0.
    gauge.setMaximum(0);
    gauge.setLabelStep(0);
    gauge.setValue(150);
    EXPECT_EQ(gauge.value(), 0);
    EXPECT_NE(gauge.grab().toImage().pixelColor(68, 105), Qt::red);
}

} // namespace
