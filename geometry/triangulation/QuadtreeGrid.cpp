/*
 * Lays a grid of quadtrees over a box and lets it grow. The layout finds the cell of a point, and
 * the tree in that cell finds the leaf. Layout and cell list have to match in size and order, so
 * each change of the layout is followed by createMissingCells().
 */
#include "geometry/triangulation/QuadtreeGrid.h"

#include "base/LumError.h"
#include "geometry/Counting.h"

#include <algorithm>

void QuadtreeGrid::createQuadtreeGrid(const BBox2D &box, int cellsPerSide)
{
    const int longestShape = 1000; // a box that is next to a line gets oblong cells
    // The square root keeps a grid of equal sides within maxGridCells. A request that is too large
    // is reported and then met as far as possible.
    const int shortSide = std::clamp(cellsPerSide, 1, int(std::sqrt(maxGridCells)));
    if (shortSide < cellsPerSide)
        LumError(4, "QuadtreeGrid::createQuadtreeGrid", "Out of memory");

    const double width = box.width(), height = box.height();
    const bool hasArea = width > baseEpsilon && height > baseEpsilon;
    const double shape = hasArea ? std::max(width, height) / std::min(width, height) : 1;
    // A box of 40 by 10 with 8 cells on the short side gets 32 on the long one, each 1.25 wide and
    // high, if the limits allow it.
    const int longSide = truncateWithin(
        shape * shortSide, 1, std::min(longestShape * shortSide, maxGridCells / shortSide));
    m_layout = width < height ? CellLayout(box, shortSide, longSide)
                              : CellLayout(box, longSide, shortSide);
    // Without this, trees of an earlier layout would stay, since only empty places are filled.
    m_cells.clear();
    createMissingCells();
}

void QuadtreeGrid::createMissingCells()
{
    m_cells.resize(m_layout.count());
    for (int i = 0; i < m_layout.count(); ++i) {
        // Trees that are already there keep their contents; after growth just the new places are
        // null.
        if (!m_cells[i])
            m_cells[i] = createCell(m_layout.boxOf(m_layout.cellAt(i)), 0, nullptr);
    }
}

std::unique_ptr<Quadtree> QuadtreeGrid::createCell(const BBox2D &region, int level,
                                                   Quadtree *parent) const
{
    return std::make_unique<Quadtree>(region, level, parent);
}

Quadtree *QuadtreeGrid::findLeaf(const P2D &p) const
{
    return m_layout.box().contains(p) ? cellOf(p).nearestLeaf(p) : nullptr;
}

bool QuadtreeGrid::expand(const P2D &p)
{
    if (m_layout.box().contains(p))
        return true;
    if (!m_layout.expand(p, m_cells)) {
        LumError(4, "QuadtreeGrid::expand", "Out of memory");
        return false;
    }
    createMissingCells();
    return true;
}
