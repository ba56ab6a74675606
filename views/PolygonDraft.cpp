#include "views/PolygonDraft.h"

double PolygonDraft::getArea() const
{
    if (m_points.size() < 2)
        return 0;
    // Measured from the first point: whole grid coordinates would cost digits.
    double twice = 0;
    for (size_t i = 1; i + 1 < m_points.size(); ++i)
        twice += cross(m_points[i] - m_points[0], m_points[i + 1] - m_points[0]);
    return std::abs(twice) / 2 / 1e6;
}
