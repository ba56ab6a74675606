#pragma once

#include <algorithm>
#include <cmath>

/// The number without its decimals, whatever a device or a file has made of it.
inline int whole(double value)
{
    return std::isnan(value) ? 0 : int(std::clamp(value, -1e9, 1e9));
}
