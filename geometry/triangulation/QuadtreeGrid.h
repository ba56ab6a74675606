#pragma once

#include "geometry/triangulation/CellLayout.h"
#include "geometry/triangulation/Quadtree.h"

/// Quadtrees side by side, in cells that are about square. The grid grows by rows and columns.
class QuadtreeGrid
{
public:
    virtual ~QuadtreeGrid() = default;

    /// Lays out new cells, so many along the shorter side. Comes before all else.
    void createQuadtreeGrid(const BBox2D &box, int cellsPerSide);
    const CellLayout &layout() const { return m_layout; }

    Quadtree *findLeaf(const P2D &p) const; ///< null more than 1e-6 outside
    /// Grows until it covers \a p. False, and reported, when that would take too many cells.
    bool expand(const P2D &p);

protected:
    virtual std::unique_ptr<Quadtree> createCell(const BBox2D &region, int level,
                                                 Quadtree *parent) const;
    Quadtree &cellOf(const P2D &p) const { return *m_cells[m_layout.indexOf(m_layout.cellOf(p))]; }

    std::vector<std::unique_ptr<Quadtree>> m_cells;

private:
    void createMissingCells();

    CellLayout m_layout{BBox2D(), 1, 1};
};
