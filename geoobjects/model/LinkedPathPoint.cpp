/*
 * Stores a point's segments by quadtree level; the array grows on writing, and levels without one
 * read as null.
 */
#include "geoobjects/model/LinkedPathPoint.h"

PathSegment *LinkedPathPoint::getSegment(int level) const
{
    return level >= 0 && level < int(m_segments.size()) ? m_segments[level] : nullptr;
}

void LinkedPathPoint::setSegment(PathSegment *segment, int level)
{
    if (level >= int(m_segments.size()))
        m_segments.resize(level + 1);
    m_segments[level] = segment;
}
