/*
 * Stores knots behind one range check that reading and writing share.
 */
#include "geometry/curves/Knots1D.h"

#include "base/LumError.h"

#include <algorithm>

// A negative count gives no knots, so that even getStartPoint() is reported and reads as 0.
Knots1D::Knots1D(int count) : m_knots(std::max(count, 0)) {}

void Knots1D::setKnot(int i, double value)
{
    if (checkRange(i, "Knots1D::setKnot"))
        m_knots[i] = value;
}

bool Knots1D::checkRange(int i, const char *where) const
{
    const bool isInRange = i >= 0 && i < getNumKnots();
    if (!isInRange)
        LumError(7, where, "Range Check Error");
    return isInRange;
}
