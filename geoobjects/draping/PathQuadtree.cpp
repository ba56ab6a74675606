/*
 * Keeps a line as runs of points inside the box and hands them to the root of a tile tree.
 * addLine() cuts edges at the box and ends a run wherever the line leaves it; findTile() then has
 * the root cut the runs further down. The tiles point at the runs, so both are dropped together.
 */
#include "geoobjects/draping/PathQuadtree.h"

#include "engine/TileKey.h"
#include "geoobjects/model/PathPoint.h"

#include <algorithm>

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
    // Clipping may round an end to just outside the box, which liesIn() would refuse.
    for (P2D *p : {&from, &to})
        *p = {std::clamp(p->x, box.min.x, box.max.x), std::clamp(p->y, box.min.y, box.max.y)};
    return liesIn(box, from) && liesIn(box, to);
}

} // namespace

void PathQuadtree::reset()
{
    m_root = std::make_unique<PathQuadTile>(TileKey::root, m_box);
    m_runs.clear();
}

void PathQuadtree::setBox(const BBox2D &box)
{
    m_box = box;
    reset();
}

void PathQuadtree::addLine(const std::vector<const PathPoint *> &points)
{
    if (!(m_box.width() > 0 && m_box.height() > 0))
        return;

    PathRun run;
    const auto add = [&](const P2D &position, bool isKept) {
        run.points.push_back(position);
        run.isKept.push_back(isKept);
    };
    const auto endRun = [&] {
        if (run.points.empty())
            return;
        // The run moves into the deque before its address is taken; a deque that grows at its end
        // leaves its elements in place.
        m_runs.push_back(std::exchange(run, {}));
        m_root->addStretch({&m_runs.back(), 0, int(m_runs.back().points.size())});
    };
    for (size_t i = 0; i < points.size(); ++i) {
        P2D from = points[i == 0 ? 0 : i - 1]->getPosition(), to = points[i]->getPosition();
        const bool wasInside = liesIn(m_box, from), isInside = liesIn(m_box, to);
        // An edge between two outside points can still cross the box: both cut points are added
        // and form a run of their own, as endRun() follows.
        if (!(wasInside && isInside) && cutToBox(m_box, from, to)) {
            if (!wasInside)
                add(from, false);
            if (!isInside)
                add(to, false);
        }
        if (isInside)
            add(points[i]->getPosition(), points[i]->hasFlag(PathPoint::keptFlag));
        else
            endRun();
    }
    endRun();
}

PathQuadTile *PathQuadtree::findTile(unsigned key) const
{
    return key >= TileKey::root && TileKey::level(key) <= m_levels ? m_root->find(key) : nullptr;
}
