/*
 * Finds the third corner for a base edge by offering nodes from a window that grows in steps. An
 * accepted node sets a circle, and later nodes have to lie inside it to replace that node, until
 * no side of the window needs to grow. The search leaves its marks in the nodes themselves, so two
 * searches over the same nodes must not overlap in time. getThird() repeats the search with a
 * stricter test if the first result crosses the front.
 */
#include "geometry/triangulation/TriangulateStructure2D.h"

#include "base/LumError.h"

/// Grows a window around the base edge until it holds a candidate, then until it covers the circle
/// of the best one.
class TriangulateStructure2D::ThirdSearch
{
public:
    ThirdSearch(TriangulateStructure2D &structure, FrontNode &a, FrontNode &b, bool mindsFront)
        : m_structure(structure), m_mindsFront(mindsFront), m_a(a), m_b(b),
          m_window(structure.windowOfNodes(a, b)), m_stamp(++structure.m_searchCount)
    {
        // Marks the ring of the base edge with a new number, which outdates earlier marks without
        // clearing them. The walk ends when it meets its own mark.
        for (FrontNode *node = &a; structure.ringMode == OneRing && node->ringStamp != m_stamp;
             node = node->next)
            node->ringStamp = m_stamp;
    }

    FrontNode *run()
    {
        offer(m_structure.collectInWindow(m_window, m_a, m_b));
        for (;;) {
            // Ends because a side at the end of the index is not selected, so the window can grow
            // only a limited number of times.
            const Growth growth = m_third ? growthForCircle() : growthForEdge();
            if (!growth.any())
                return m_third;
            offer(m_structure.growAndCollect(m_window, growth, m_a, m_b));
        }
    }

    bool crossesFront(const FrontNode &p) const
    {
        return m_structure.isBlockedByFront(p, m_a, false)
               || m_structure.isBlockedByFront(p, m_b, false);
    }

private:
    /// The cheap tests come first.
    void offer(const FrontNodes &candidates)
    {
        for (FrontNode *node : candidates) {
            // Nodes of other rings share the index but can't form a triangle with this one.
            if (m_structure.ringMode == OneRing && node->ringStamp != m_stamp)
                continue;
            // The square is a quick rejection before the circle test.
            if (m_third && !(m_square.contains(node->point) && m_triangle.inCircle(node->point)))
                continue;
            if (!isAdmissible(*node))
                continue;
            // The mark is cleared whenever nodes are collected, so it catches a node that would be
            // accepted twice from the same batch.
            if (std::exchange(node->chosen, true)) {
                LumError(4, "TriangulateMatrix2D::getThird()", "Cocircular vertices detected");
                continue;
            }
            m_third = node;
            m_triangle.set(m_a.point, m_b.point, node->point);
            // For centre (2,3) and radius 5 the square runs from (-3,-2) to (7,8). It must follow
            // each change of the triangle, as growthForCircle() reads both.
            const V2D reach(m_triangle.circumradius(), m_triangle.circumradius());
            m_square = {m_triangle.circumcentre() - reach, m_triangle.circumcentre() + reach};
        }
    }

    bool isAdmissible(const FrontNode &p) const
    {
        if (m_structure.ringMode != NoRings)
            return opensTowards(p, m_a.point) && m_structure.isEdgeFree(p, m_a)
                   && m_structure.isEdgeFree(p, m_b) && !(m_mindsFront && crossesFront(p));
        // Without rings, only constrained edges can forbid a side; a plain point set has none.
        // Running along an edge is allowed, so the flag is not read.
        bool isAlongEdge = false;
        return !m_structure.checkConstrained(m_a, p, isAlongEdge)
               && !m_structure.checkConstrained(m_b, p, isAlongEdge);
    }

    /// Whether \a target lies in the angle that the region still to do has at the node.
    static bool opensTowards(const FrontNode &node, const P2D &target)
    {
        // A convex corner needs the target on the right of both edges, a reflex one on the right
        // of either; lying on a line counts. Arriving at (1,0) from (0,0) and leaving to (1,-1),
        // the target (2,-1) passes one test of two and fails. Leaving to (1,1) is reflex, and
        // (0,-1) passes with one.
        const Line2D arriving(node.prev->point, node.point), leaving(node.point, node.next->point);
        const int openSides = (arriving.side(target) >= 0) + (leaving.side(target) >= 0);
        const bool isReflex = leaving.side(node.prev->point) < 0;
        return openSides >= (isReflex ? 1 : 2);
    }

    /// The \a sides that are not at the end of the index and have a corner that \a matters, or are
    /// \a wanted anyway.
    template <class Test>
    Growth select(const Growth &sides, const Growth &wanted, Test matters) const
    {
        const SearchWindow &w = m_window;
        // A corner that matters opens both sides that meet there.
        const bool lowerLeft = matters({w.xMin, w.yMin}), lowerRight = matters({w.xMax, w.yMin});
        const bool upperLeft = matters({w.xMin, w.yMax}), upperRight = matters({w.xMax, w.yMax});
        return {sides.left && w.colMin > m_structure.columnStart()
                    && (wanted.left || lowerLeft || upperLeft),
                sides.right && w.colMax + 1 < m_structure.columnEnd()
                    && (wanted.right || lowerRight || upperRight),
                sides.down && w.rowMin > m_structure.rowStart()
                    && (wanted.down || lowerLeft || lowerRight),
                sides.up && w.rowMax + 1 < m_structure.rowEnd()
                    && (wanted.up || upperLeft || upperRight)};
    }

    Growth growthForEdge() const
    {
        const Line2D base(m_a.point, m_b.point);
        // A corner on the line counts, so a flat window can start growing. For a base from (0,0)
        // to (4,0) and a window of no height all sides grow; once it reaches above and below, the
        // upper side stops.
        return select({true, true, true, true}, {},
                      [&](const P2D &corner) { return base.side(corner) >= 0; });
    }

    Growth growthForCircle() const
    {
        const SearchWindow &w = m_window;
        const Circ2D &circle = m_triangle.getCircumcircle();
        const P2D &c = circle.centre;
        // A circle can bulge through a side without holding a corner, which happens where its
        // centre lies between the ends of that side. For a window 0..4 by 0..4, centre (5,2) and
        // radius 2 grow the right side only; centre (5,5) and radius 2 hold the corner (4,4) and
        // grow right and up.
        const bool spansX = w.xMin < c.x && c.x < w.xMax, spansY = w.yMin < c.y && c.y < w.yMax;
        const double rounding = 1e-12; // of a large circle
        // Widened a little, so that a corner on the circle counts and no node near it is missed.
        const double limit = circle.radius * circle.radius * (1 + rounding) + baseEpsilon;
        return select({w.xMin > m_square.min.x, w.xMax<m_square.max.x, w.yMin> m_square.min.y,
                       w.yMax < m_square.max.y},
                      {spansY, spansY, spansX, spansX},
                      [&](const P2D &corner) { return squaredDistance(corner, c) < limit; });
    }

    TriangulateStructure2D &m_structure;
    const bool m_mindsFront;
    const FrontNode &m_a, &m_b;
    SearchWindow m_window;
    const int m_stamp;
    // While this is null, triangle and square hold no result and must not be read.
    FrontNode *m_third = nullptr;
    Tr2D m_triangle;
    BBox2D m_square; ///< around its circumcircle
};

FrontNode *TriangulateStructure2D::getThird(FrontNode &a, FrontNode &b)
{
    // The first pass leaves out the costlier front test for each candidate; only a winner that
    // fails it calls for a second pass.
    ThirdSearch search(*this, a, b, false);
    FrontNode *third = search.run();
    // An edge test that knows the boundary alone lets cocircular nodes behind the front through.
    if (third && search.crossesFront(*third))
        return ThirdSearch(*this, a, b, true).run();
    return third;
}
