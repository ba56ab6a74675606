#pragma once

#include "base/RefCounter.h"

#include <vector>

/// The knots of a B-spline, which expects them in ascending order. A knot that is not there is
/// reported and reads as 0.
class Knots1D : public virtual RefCounter
{
public:
    explicit Knots1D(int count); ///< all 0

    int getNumKnots() const { return int(m_knots.size()); }
    void setKnot(int i, double value);
    double getKnot(int i) const { return knot(i, "Knots1D::getKnot"); }
    double getStartPoint() const { return knot(0, "Knots1D::getStartPoint"); }
    double getEndPoint() const { return knot(getNumKnots() - 1, "Knots1D::getEndPoint()"); }

private:
    bool checkRange(int i, const char *where) const;
    double knot(int i, const char *where) const { return checkRange(i, where) ? m_knots[i] : 0; }

    std::vector<double> m_knots;
};
