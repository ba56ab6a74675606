/*
 * Checks a control that couples a slider and a spin box to one value, on an even or a parabolic
 * scale. A change may come from the spin box, the slider or the program, and the other parts have
 * to follow without sending it round again. Since a slider has few positions for many values, the
 * tests also look at rounding, at the limits and at the width of the control.
 */
#include "HalcyonGui/widgets/WinSliderEx.h"

#include <gtest/gtest.h>

TEST(WinSliderExTest, sliderAndValueFollowEachOtherWithoutAnEcho)
{
    struct Case
    {
        const char *scale;
        bool isParabola;
        int maximum;
        int positionOf100, position, valueThere;
    };
    // In the last case the range of 172 - 1 = 171 steps equals the width of 171 pixels set below.
    const Case cases[] = {
        {"even", false, 200, 49, 50, 101},
        {"parabola", true, 5000, 12, 50, 1318},
        {"as many steps as pixels", true, 172, 57, 33, 58},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.scale);
        WinSliderEx control;
        control.resize(171, 22);
        control.setProperty("logScale", c.isParabola);
        control.setProperty("max", c.maximum);
        control.setProperty("min", 1);
        QString heard;
        QObject::connect(&control, &WinSliderEx::sliderPressed, [&] { heard += "pressed "; });
        QObject::connect(&control, &WinSliderEx::sliderMoved,
                         [&](int value) { heard += QString("moved %1 ").arg(value); });
        QObject::connect(&control, &WinSliderEx::valueChanged,
                         [&](int value) { heard += QString("changed %1 ").arg(value); });
        QObject::connect(&control, &WinSliderEx::sliderReleased, [&] { heard += "released"; });

        control.spinBox->setValue(100);
        control.setValue(100);
        // Checked after both calls: setValue repeats the value that the spin box already brought,
        // so a second round of signals would show up here.
        EXPECT_EQ(heard, "pressed moved 100 changed 100 released");
        EXPECT_EQ(control.slider->value(), c.positionOf100);

        control.slider->setValue(c.position);
        EXPECT_EQ(control.value(), c.valueThere);
        EXPECT_EQ(control.spinBox->value(), c.valueThere);
    }
}

TEST(WinSliderExTest, theValueStaysInTheRangeEvenAnEmptyOne)
{
    WinSliderEx control;
    control.setLogScale(true);
    EXPECT_TRUE(control.setProperty("ival", 500));
    EXPECT_EQ(control.value(), 99);
    // QObject::setProperty answers false when no declared property took the value.
    EXPECT_FALSE(control.setProperty("enabled", false));

    control.setRange(5, 2);
    control.slider->setValue(40);
    // With the limits crossed, the lower one wins wherever the slider stands.
    EXPECT_EQ(control.value(), 5);
}

TEST(WinSliderExTest, everyStepOfTheSliderChangesTheValueInItsDirection)
{
    const std::tuple<bool, int, int> cases[] = {{false, 200, 171},
                                                {true, 200, 171},
                                                {true, 200, 600},
                                                {true, 5000, 171},
                                                {true, 10000, 171}};
    for (const auto &[isParabola, maximum, width] : cases) {
        SCOPED_TRACE(testing::Message() << maximum << ", " << width);
        WinSliderEx control;
        control.resize(width, 22);
        control.setProperty("logScale", isParabola);
        control.setProperty("max", maximum);
        control.setProperty("min", 10);
        const auto step = [&](QAbstractSlider::SliderAction direction) {
            const int before = control.value();
            control.slider->triggerAction(direction);
            return control.value() - before;
        };
        for (int position = 1; position < 99; ++position) {
            ASSERT_GT(step(QSlider::SliderSingleStepAdd), 0) << position;
            // The slider has to stay where the step put it. If the rounded value moved it again,
            // it could stick or skip a position.
            ASSERT_EQ(control.slider->value(), position);
        }
        // Steps of 7 also give values that lie between those of two slider positions; from there
        // too, one step up must not round back to the same value.
        for (int value = 10; value < maximum; value += 7) { // as an object brings it
            control.setValue(value);
            ASSERT_GT(step(QSlider::SliderSingleStepAdd), 0) << value;
        }
        control.setValue(40);
        // Qt holds back the resize event of a hidden widget, so the control is shown before its
        // width changes.
        control.show();
        control.resize(500, 22);
        EXPECT_LT(step(QSlider::SliderSingleStepSub), 0);
    }
}
