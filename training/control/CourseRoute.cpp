/*
 * Turns the points of a course into a polyline with running kilometres and searches it for the
 * place, gradient and direction at a distance.
 */
#include "training/control/CourseRoute.h"

#include "training/courses/SLPath.h"

#include <algorithm>

namespace {

constexpr int pointsAhead = 6;

} // namespace

CourseRoute::CourseRoute(const SLPath &course)
{
    for (int i = 0; i < course.getPointCount(); ++i) {
        const SLPathPoint &point = *course.getPoint(i);
        const double km =
            m_points.empty() ? 0 : m_points.back().km + (point.mapPosition - end()).length() / 1000;
        // One coordinate that isn't finite spoils the sum, so the point is left out and the next
        // is measured from the last good one.
        if (std::isfinite(km + point.mapPosition.x + point.mapPosition.y))
            m_points.push_back({point.mapPosition, point.getHeight(), km});
    }
}

std::optional<CourseRoute::Place> CourseRoute::locate(double km) const
{
    const auto to = std::partition_point(m_points.begin(), m_points.end(), [=](const Point &point) {
        // Skipping the points at 0 keeps to[-1] valid and length above zero, even when the course
        // starts with equal points.
        return point.km < km || point.km == 0;
    });
    if (to == m_points.end())
        return std::nullopt;

    const Point &from = to[-1];
    const double length = to->km - from.km;
    Place place;
    place.position =
        from.position + (to->position - from.position) * (std::max(0.0, km - from.km) / length);
    if (const double gradient = (to->height - from.height) / (length * 1000);
        std::isfinite(gradient))
        place.gradient = gradient;
    for (auto ahead = to; ahead != m_points.end() && ahead - to < pointsAhead; ++ahead)
        place.direction += ahead->position - place.position;
    if (place.direction.length() > baseEpsilon)
        place.direction.normalize();
    return place;
}
