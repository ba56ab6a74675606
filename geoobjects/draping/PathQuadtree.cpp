#include "geoobjects/draping/PathQuadtree.h"

#include "engine/TileKey.h"
#include "geoobjects/model/LinkedPathPoint.h"

#include <algorithm>
#include <deque>

namespace {

/// Without any tolerance, and false for what is no number.
bool liesIn(const BBox2D &box, const P2D &p)
{
    return p.x >= box.min.x && p.x <= box.max.x && p.y >= box.min.y && p.y <= box.max.y;
}

/// Shortens the edge to what lies in the box; false when nothing does.
bool cutToBox(const BBox2D &box, P2D &from, P2D &to)
{
    if (!std::isfinite(distance(from, to)) || !box.clip(from, to))
        return false;
    for (P2D *p : {&from, &to})
        *p = {std::clamp(p->x, box.min.x, box.max.x), std::clamp(p->y, box.min.y, box.max.y)};
    return liesIn(box, from) && liesIn(box, to);
}

} // namespace

void PathQuadtree::reset()
{
    m_root = std::make_unique<PathQuadTile>(TileKey::root, m_box);
}

void PathQuadtree::setBox(const BBox2D &box)
{
    m_box = box;
    reset();
}

unsigned PathQuadtree::tileKey(const P2D &position, int level) const
{
    if (level < 0 || level > m_levels || !liesIn(m_box, position))
        return 0;
    const int count = 1 << level;
    const auto index = [&](double share) { return std::min(int(share * count), count - 1); };
    return TileKey::at(level, index((position.x - m_box.min.x) / m_box.width()),
                       index((m_box.max.y - position.y) / m_box.height()));
}

void PathQuadtree::addLine(const std::vector<LinkedPathPoint *> &points)
{
    if (!(m_box.width() > 0 && m_box.height() > 0))
        return;

    std::vector<LinkedPathPoint *> run;
    std::deque<LinkedPathPoint> crossings; // of the box's border
    const auto addCrossing = [&](const P2D &position) {
        run.push_back(&crossings.emplace_back(PathPoint()));
        run.back()->setPosition(position);
    };
    for (size_t i = 0; i < points.size(); ++i) {
        P2D from = points[i == 0 ? 0 : i - 1]->getPosition(), to = points[i]->getPosition();
        const bool wasInside = liesIn(m_box, from), isInside = liesIn(m_box, to);
        if (!(wasInside && isInside) && cutToBox(m_box, from, to)) {
            if (!wasInside)
                addCrossing(from);
            if (!isInside)
                addCrossing(to);
        }
        if (isInside)
            run.push_back(points[i]);
        else
            addRun(std::exchange(run, {}));
    }
    addRun(run);
}

/// All points lie in the box.
void PathQuadtree::addRun(const std::vector<LinkedPathPoint *> &points)
{
    if (points.empty())
        return;
    const LinkedPathPoint *previous = nullptr;
    for (LinkedPathPoint *point : points) {
        const P2D position = point->getPosition();
        for (int level = m_levels; level >= 0; --level) {
            PathSegment *segment = previous ? previous->getSegment(level)
                                            : findTile(position, level)->addSegment(nullptr);
            if (previous && !liesIn(segment->getTile()->getBox(), position))
                segment = walk(segment, previous->getPosition(), position, level);
            segment->addPoint(*point);
            point->setSegment(segment, level);
        }
        previous = point;
    }
    for (int level = 0; level <= m_levels; ++level)
        previous->getSegment(level)->refine(std::nullopt);
}

/// Ends \a segment and leaves a piece in every tile on the straight way; gives the last one.
PathSegment *PathQuadtree::walk(PathSegment *segment, const P2D &from, const P2D &to, int level)
{
    const unsigned end = tileKey(to, level);
    for (unsigned key = 0; key != end;) {
        key = segment->getTile()->exitTowards(from, to);
        if (key == 0)
            key = end;
        PathSegment *next = getTile(key)->addSegment(segment);
        segment->refine(to);
        segment = next;
    }
    return segment;
}
