#pragma once

#include "base/RefCounter.h"

#include <iosfwd>

/// The interval over which the parameter of a curve runs, upwards or downwards.
class Domain1D : public RefCounter
{
public:
    double start = 0, end = 1;

    Domain1D() = default;
    Domain1D(double start, double end); ///< ends less than 1e-6 apart are reported and give [0, 1]

    bool contains(double t) const; ///< within 1e-6

    /// "Domain1D start end". Another word is reported and gives [0, 0].
    void read(std::istream &in);
};
