#pragma once

#include "geoobjects/model/PathPoint.h"

#include <vector>

class PathSegment;

/// A point as a line keeps it: it knows the piece of the line that holds it on each level of the
/// line's quadtree.
class LinkedPathPoint : public PathPoint
{
public:
    /// With the flag word, and in no segment yet.
    explicit LinkedPathPoint(const PathPoint &point) { PathPoint::operator=(point); }

    PathSegment *getSegment(int level) const; ///< null without one
    void setSegment(PathSegment *segment, int level);
    void clearSegments() { m_segments.clear(); }

private:
    std::vector<PathSegment *> m_segments; ///< by level
};
