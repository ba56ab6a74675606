#pragma once

#include "base/algebra/Vector.h"

#include <vector>

/// The polygon that the user clicks together to measure an area. Grid positions.
class PolygonDraft
{
public:
    void clear() { m_points.clear(); }
    void append(const P2D &position) { m_points.push_back(position); }
    const std::vector<P2D> &points() const { return m_points; }

    /// Square kilometres, closed from the last point back to the first.
    double getArea() const;

private:
    std::vector<P2D> m_points;
};
