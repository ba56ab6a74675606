/*
 * Files segments in a grid of cells and uses it to tell whether a point lies in a polygon.
 * addSegment() enters a segment's number in each cell on its way, and isInside() sends a ray to
 * the right through the cells of the point's row and counts the edges it meets. An odd count means
 * inside. Cells refer to segments by their position in m_segments, so that list may only grow at
 * its end.
 */
#include "geometry/triangulation/InPolygonGrid2D.h"

#include "base/LumError.h"

#include <algorithm>

VisibilityGrid2D::VisibilityGrid2D(const BBox2D &box, int columns, int rows)
    : m_layout(box, columns, rows), m_cells(m_layout.count())
{
}

void VisibilityGrid2D::addSegment(const P2D &p, const P2D &q)
{
    // Both ends have to be covered before the cells are worked out, because growing can change the
    // layout.
    if (!expand(q) || !expand(p))
        return;
    for (const auto &[column, row] : m_layout.cellsAlong(p, q))
        addToCell(column, row, int(m_segments.size()));
    m_segments.emplace_back(p, q);
}

bool VisibilityGrid2D::expand(const P2D &p)
{
    const bool isCovered = m_layout.expand(p, m_cells);
    if (!isCovered)
        LumError(4, "VisibilityGrid2D::expand()", "Out of memory");
    return isCovered;
}

bool VisibilityGrid2D::isCell(int column, int row) const
{
    return column >= 0 && column < m_layout.columns() && row >= 0 && row < m_layout.rows();
}

void VisibilityGrid2D::addToCell(int column, int row, int segment)
{
    if (isCell(column, row))
        m_cells[m_layout.indexOf({column, row})].push_back(segment);
}

bool VisibilityGrid2D::getCell(const P2D &p, int &column, int &row) const
{
    if (!m_layout.box().contains(p))
        return false;
    const CellLayout::Cell cell = m_layout.cellOf(p);
    column = cell.column;
    row = cell.row;
    return true;
}

BBox2D VisibilityGrid2D::getCellBox(int column, int row) const
{
    return isCell(column, row) ? m_layout.boxOf({column, row}) : BBox2D();
}

const std::vector<int> &VisibilityGrid2D::getCellSegments(int column, int row) const
{
    // Lets the function return a reference for cells outside the grid too.
    static const std::vector<int> none;
    return isCell(column, row) ? m_cells[m_layout.indexOf({column, row})] : none;
}

bool InPolygonGrid2D::isInside(const P2D &p) const
{
    int column = 0, row = 0;
    // The grid covers all its segments, so a point off the grid can't be inside.
    if (!getCell(p, column, row))
        return false;

    enum { Crossing = 1, Touching = 2 };
    // The ray ends one column beyond the grid, past all edges.
    const Segment2D ray(p, {m_layout.cornerOf({m_layout.columns() + 1, 0}).x, p.y});
    // An edge that ends on the line between two rows is filed in one of them only.
    const V2D margin(0, baseEpsilon);
    const int lowRow = m_layout.cellOf(p - margin).row, highRow = m_layout.cellOf(p + margin).row;
    // An edge that passes through several cells must be counted once, or it would cancel itself.
    // The marks are shared by all calls, so calls on one grid must not overlap in time.
    m_visited.assign(m_segments.size(), false);
    bool isInside = false;
    for (; column < m_layout.columns(); ++column) {
        for (row = lowRow; row <= highRow; ++row) {
            for (int number : getCellSegments(column, row)) {
                if (m_visited[number])
                    continue;
                m_visited[number] = true;
                const Segment2D &edge = m_segments[number];
                const int contact = ray.intersects(edge);
                if (contact > Crossing && edge.contains(p))
                    return true;
                // Where the ray meets a corner, an edge counts only if its upper end is there. At
                // height 2, edges over 0-2 and 2-4 count once together, which is a crossing; two
                // edges over 0-2 count twice and cancel out, as at a peak.
                const double top = std::max(edge.getStart().y, edge.getEnd().y);
                isInside ^= contact == Crossing
                            || (contact == Touching && std::abs(p.y - top) < baseEpsilon);
            }
        }
    }
    return isInside;
}
