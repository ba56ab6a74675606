#pragma once

#include <algorithm>
#include <cmath>

/// The values that a target of a device, or its bar in the course editor, can take.
struct ValueRange
{
    double minimum = 0;
    double maximum = 0;
    double step = 1; ///< a multiple of 0.1

    /// Course files keep their tenths in single precision.
    static constexpr double rounding = 1e-4;

    bool isExceededBy(double value) const { return value > maximum + rounding; }
    bool contains(double value) const
    {
        return value >= minimum - rounding && !isExceededBy(value);
    }

    /// Where the limits contradict each other the minimum holds.
    double limit(double value) const { return std::max(minimum, std::min(maximum, value)); }

    /// Into the range, and towards zero onto a multiple of the step.
    double snap(double value) const
    {
        const auto tenths = [](double v) { return std::trunc(10 * v + std::copysign(1e-4, v)); };
        const double stepTenths = std::max(1.0, tenths(step));
        return limit(std::trunc(tenths(limit(value)) / stepTenths) * stepTenths / 10 + 0.0);
    }
};
