/*
 * Fills an outlined hole in two steps. plan() splits the outline at a tip for each base and only
 * collects corner numbers, so a failure leaves the mesh as it was. fill() then replays the same
 * splits, makes the triangles and links them. Both work through a first-in, first-out queue of
 * bases and have to visit them in the same order, because the tips are matched to bases by
 * position alone. findTip() chooses by the empty circle and isVisible() rejects tips that the
 * outline hides.
 */
#include "geometry/triangulation/HoleFiller.h"

#include <deque>

void HoleFiller::addEdge(const NeighbourInfo &outside, const P2D &start)
{
    // Corner i holds the edge from i to i + 1, so the edges have to be added in outline order
    // without gaps.
    m_corners.push_back({outside.startVertex(), start, outside});
}

void HoleFiller::addEdge(const NeighbourInfo &outside)
{
    addEdge(outside, m_mesh.getPoint2D(outside.startVertex()));
}

/// Positive when two corners and \a p make a triangle of the mesh's orientation. The outline runs
/// the other way round.
double HoleFiller::turn(int from, int to, const P2D &p) const
{
    const double area = cross(m_corners[from].point - p, m_corners[to].point - p);
    return m_mesh.orientation == Tr2D::Clockwise ? -area : area;
}

/// A constrained edge of the outline can hide a corner, and one that reaches into the hole has its
/// foot twice among the corners, once for each side.
bool HoleFiller::isVisible(int tip, int from, int to) const
{
    const P2D middle = interpolate(m_corners[from].point, 0.5, m_corners[to].point);
    // The hole is where turn() is negative or 0 for an outline edge. At a convex corner the middle
    // of the base must be inside both edges, at a reflex one inside either. This also picks the
    // right one of two corners that share a point.
    const bool isInsideBefore = turn(before(tip), tip, middle) <= 0;
    const bool isInsideAfter = turn(tip, after(tip), middle) <= 0;
    const bool isConvex = turn(before(tip), tip, m_corners[after(tip)].point) < 0;
    if (isConvex ? !(isInsideBefore && isInsideAfter) : !(isInsideBefore || isInsideAfter))
        return false;

    const auto separates = [&](int a, int b, int c, int d) {
        return turn(a, b, m_corners[c].point) * turn(a, b, m_corners[d].point) < 0;
    };
    // A corner on the sides towards the tip blocks too, but one on the base line doesn't. The
    // distance test lets through other corners at the tip's own point.
    const auto isWithin = [&](const P2D &p) {
        return turn(from, to, p) > 0 && turn(to, tip, p) >= 0 && turn(tip, from, p) >= 0
               && squaredDistance(p, m_corners[tip].point) > 0;
    };
    // Only the outline from one foot to the other is checked; the rest lies beyond the base. An
    // edge that merely touches a sight line makes a product of 0 and doesn't count as crossing.
    for (int edge = from; edge != to; edge = after(edge)) {
        if (isWithin(m_corners[edge].point))
            return false;
        for (int foot : {from, to}) {
            if (separates(foot, tip, edge, after(edge)) && separates(edge, after(edge), foot, tip))
                return false;
        }
    }
    return true;
}

int HoleFiller::findTip(int from, int to) const
{
    const auto height = [&](int corner) { return turn(from, to, m_corners[corner].point); };
    std::vector<int> candidates;
    for (int corner = after(from); corner != to; corner = after(corner)) {
        if (height(corner) > 0)
            candidates.push_back(corner);
    }
    if (m_order == NearestFirst)
        std::stable_sort(candidates.begin(), candidates.end(),
                         [&](int a, int b) { return height(a) < height(b); });

    // All candidates lie on one side of the base, where the circles through its ends are nested.
    // One pass therefore finds the tip whose circle holds no other candidate. If it is hidden, it
    // is dropped and the next best is sought.
    while (!candidates.empty()) {
        auto best = candidates.begin();
        for (auto other = best + 1; other != candidates.end(); ++other) {
            const Tr2D triangle(m_corners[from].point, m_corners[to].point, m_corners[*best].point);
            if (triangle.inCircle(m_corners[*other].point) == 1)
                best = other;
        }
        if (isVisible(*best, from, to))
            return *best;
        candidates.erase(best);
    }
    return -1;
}

std::optional<HoleFiller::Plan> HoleFiller::plan(int from, int to) const
{
    Plan plan{from, to, {}};
    for (std::deque<std::pair<int, int>> bases = {{from, to}}; !bases.empty(); bases.pop_front()) {
        const auto [start, end] = bases.front();
        // Neighbouring corners are joined by the outline itself, so this base needs no triangle.
        if (after(start) == end)
            continue;
        const int tip = plan.tips.emplace_back(findTip(start, end));
        if (tip < 0)
            return std::nullopt;
        // With corners 0 to 3 and the base 1-0, tip 3 leaves the bases 1-3 and 3-0. The second is
        // an outline edge, the first gets tip 2, and the tips are {3, 2}.
        bases.insert(bases.end(), {{start, tip}, {tip, end}});
    }
    return plan;
}

// The part needs at least one corner between its ends, since its first triangle is returned.
MeshEl *HoleFiller::fill(const Plan &part, const NeighbourInfo &across)
{
    struct Base
    {
        int from, to;
        NeighbourInfo across;
    };
    const int first = m_triangles.count();
    for (std::deque<Base> bases = {{part.from, part.to, across}}; !bases.empty();
         bases.pop_front()) {
        const Base base = bases.front();
        // The base has come down to an outline edge, so the triangle made before is linked to the
        // element outside.
        if (after(base.from) == base.to) {
            base.across.element->setNeighbourInfoLinked(base.across.edge,
                                                        m_corners[base.from].outside);
            continue;
        }
        // One triangle is appended per tip, so the count since the start is the position of the
        // next tip.
        const int tip = part.tips[m_triangles.count() - first];
        MeshEl *triangle = m_mesh.newMeshEl3(m_corners[base.from].vertex, m_corners[base.to].vertex,
                                             m_corners[tip].vertex);
        triangle->orientation = m_mesh.orientation;
        triangle->setNeighbourInfoLinked(0, base.across);
        m_triangles.append(triangle);
        // The triangle's edges run from-to, to-tip and tip-from, hence edge 2 for the first base
        // and 1 for the second. This order has to match plan().
        bases.push_back({base.from, tip, {triangle, 2}});
        bases.push_back({tip, base.to, {triangle, 1}});
    }
    return m_triangles.at(first);
}
