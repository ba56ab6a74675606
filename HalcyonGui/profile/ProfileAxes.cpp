/*
 * Chooses round limits and tick distances for the two axes of a profile. Both work from the number
 * of digits: it gives a power of ten as the unit, and the range is rounded to that unit and then
 * corrected until the values fit.
 */
#include "HalcyonGui/profile/ProfileAxes.h"

#include <algorithm>
#include <cmath>

namespace {

int powerOfTen(int exponent)
{
    return exponent <= 0 ? 1 : 10 * powerOfTen(exponent - 1);
}

/// \a range and \a lower are round in terms of \a unit.
HeightAxis fitAxis(int lower, int range, int unit, double highest)
{
    if (lower + range < int(highest) + 1)
        range += unit;
    const int upper = lower + range, step = range / HeightAxis::tickCount;
    // A tick step that is no multiple of ten is raised by one metre, which moves the lower limit
    // down. Heights from 123 to 187 give lower 120, range 70 and step 7, so the axis runs from 110
    // to 190.
    return {step % 10 == 0 ? lower : upper - HeightAxis::tickCount * (step + 1), upper};
}

} // namespace

DistanceAxis DistanceAxis::forLength(double metres)
{
    // For 3456 m the unit is 100 and a tick 400 m; ten ticks make 4000 m, and the loop drops one
    // to end at 3600 m.
    const int needed = int(metres + 1), unit = powerOfTen(getNumDigits(metres) - 2);
    DistanceAxis axis{10, (needed / unit + 10) / 10 * unit};
    while (axis.tickCount > 5 && needed < axis.length() - axis.metresPerTick)
        --axis.tickCount;
    return axis;
}

HeightAxis HeightAxis::forHeights(double lowest, double highest)
{
    const int digits = getNumDigits(highest - lowest);
    if (digits < 2)
        return {int(lowest) - 10, int(highest) + 10};

    const int unit = powerOfTen(digits - 1), needed = int(highest - lowest + 2);
    const int range = needed / unit * unit + (getValueOf(needed, 2) < 5 ? unit / 2 : unit);
    const int lower = int(lowest) / unit * unit;
    const HeightAxis axis = fitAxis(lower, range, unit, highest);
    // Below sea level the division has rounded upwards.
    return axis.lowerLimit <= lowest ? axis : fitAxis(lower - unit, range, unit, highest);
}

double HeightAxis::heightOfTick(int tick) const
{
    return upperLimit - double(upperLimit - lowerLimit) * tick / tickCount;
}

int getNumDigits(double value)
{
    int count = 1;
    // The bound on the count ends the loop for an infinite value.
    for (value = std::abs(value); value >= 10 && count < 100; value /= 10)
        ++count;
    return count;
}

int getValueOf(int value, int position)
{
    return value / powerOfTen(getNumDigits(value) - position) % 10;
}
