#pragma once

#include "geoobjects/model/Path.h"
#include "training/courses/SLPath.h"

#include <functional>
#include <memory>
#include <optional>

/// The same place with the same values, as the other side keeps it.
SLPathPoint toCoursePoint(const PathPoint &point);
PathPoint toPathPoint(const SLPathPoint &point);

/// A course of the training module as a line of the map: what is drawn of it, and what the profile
/// diagram reads. It is a copy and stands in no project; the identifier is that of its source.
class CourseLine : public Path
{
public:
    /// The height in metres at a grid position; none when it is unknown.
    using Terrain = std::function<std::optional<double>(const P2D &)>;

    explicit CourseLine(const Path &line) : Path(line) {}
    /// With the course's name and remark in the language of the program.
    explicit CourseLine(const SLPath &course);

    bool isGuest() const override { return true; }
    int getCourseType() const { return m_courseType; } ///< a CourseType; Animation for a map line

    /// Prepares the line for a ride: no two points are more than 40 m apart, each has a height, and
    /// the heights are smoothed over 100 m. The former points carry PathPoint::keptFlag. False, and
    /// nothing is done, when a height is missing that the terrain can't tell.
    [[nodiscard]] bool fitToTerrain(const Terrain &terrain);
    [[nodiscard]] bool fitToTerrain(); ///< to the height map of the program

    std::unique_ptr<SLPath> toCourse() const;

private:
    int m_courseType = CourseType::Animation;
};
