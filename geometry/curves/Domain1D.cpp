/*
 * Builds, tests and reads the interval of a curve, whose ends may come in either order.
 */
#include "geometry/curves/Domain1D.h"

#include "base/LumError.h"
#include "base/algebra/Vector.h"
#include "geometry/TextRecords.h"

#include <algorithm>
#include <istream>

Domain1D::Domain1D(double first, double last)
{
    if (std::abs(first - last) < baseEpsilon) {
        LumError(4, "Domain1D::Domain1D()", "Start and end point are identical");
        return;
    }
    start = first;
    end = last;
}

bool Domain1D::contains(double t) const
{
    // The ends are sorted first, so that an interval from 1 down to 0 also contains 0.5.
    return std::min(start, end) - baseEpsilon < t && t < std::max(start, end) + baseEpsilon;
}

void Domain1D::read(std::istream &in)
{
    if (readRecordWord(in) == "Domain1D") {
        in >> start >> end;
        return;
    }
    LumError(4, "Domain1D::read", "no Domain1D-Info found in file");
    start = end = 0;
}
