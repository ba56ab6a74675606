#pragma once

#include "base/algebra/Vector.h"

#include <optional>
#include <vector>

class SLPath;

/// The way of a map course, ready to be asked where so many kilometres lead.
class CourseRoute
{
public:
    struct Place
    {
        P2D position;
        V2D direction;       ///< towards the next few points; of length 1, or null
        double gradient = 0; ///< a fraction
    };

    CourseRoute() = default;
    explicit CourseRoute(const SLPath &course);

    /// None beyond the end. Points that coincide are passed over.
    std::optional<Place> locate(double km) const;
    P2D end() const { return m_points.empty() ? P2D() : m_points.back().position; }

private:
    struct Point
    {
        P2D position;
        double height;
        double km; ///< from the start
    };

    std::vector<Point> m_points;
};
