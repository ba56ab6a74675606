#pragma once

#include "base/shapes/Segment2D.h"
#include "geometry/triangulation/CellLayout.h"

/// Segments, filed in the cells through which they pass.
class VisibilityGrid2D
{
public:
    VisibilityGrid2D(const BBox2D &box, int columns, int rows);
    virtual ~VisibilityGrid2D() = default;

    /// The grid grows to the segment. One to which it can't grow is reported and left out.
    void addSegment(const P2D &p, const P2D &q);
    bool expand(const P2D &p);
    void addToCell(int column, int row, int segment);

    bool getCell(const P2D &p, int &column, int &row) const; ///< false more than 1e-6 outside
    BBox2D getCellBox(int column, int row) const;            ///< empty outside
    /// The numbers of a cell's segments, which count in the order of their adding.
    const std::vector<int> &getCellSegments(int column, int row) const;

protected:
    CellLayout m_layout;
    std::vector<Segment2D> m_segments;

private:
    bool isCell(int column, int row) const;

    std::vector<std::vector<int>> m_cells;
};

/// The edges of a polygon with its holes, in any order.
class InPolygonGrid2D : public VisibilityGrid2D
{
public:
    using VisibilityGrid2D::VisibilityGrid2D;

    bool isInside(const P2D &p) const; ///< or on an edge

private:
    mutable std::vector<bool> m_visited;
};
