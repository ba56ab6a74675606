#pragma once

#include "geometry/triangulation/CellLayout.h"
#include "geometry/triangulation/TriangulateStructure2D.h"

/// For vertices anywhere: equal cells with about five nodes each, which also know the boundary
/// edges that pass through them.
class TriangulateGrid2D : public TriangulateStructure2D
{
public:
    TriangulateGrid2D(const Mesh2D &domain, Kind kind);

    /// A boundary edge counts when it crosses or touches; the rest of the front is not looked at.
    bool isEdgeFree(const FrontNode &p, const FrontNode &q) const override;
    void removeNode(FrontNode &node) override;

    int columnStart() const override { return m_first.column; }
    int rowStart() const override { return m_first.row; }
    int columnEnd() const override { return m_end.column; }
    int rowEnd() const override { return m_end.row; }
    SearchWindow windowOfRange(int colMin, int colMax, int rowMin, int rowMax) const override;
    FrontNodes growAndCollectAll(SearchWindow &window, const Growth &growth) const override;
    int sizeHint(Direction direction) const override;
    int minSplitSize() const override { return 2; }

protected:
    void addToIndex(FrontNode &node) override;
    FrontNodes nodesIn(const SearchWindow &window) const override;
    Half makeHalf(int columnStart, int columnEnd, int rowStart, int rowEnd) const override;

private:
    struct GridCell
    {
        FrontNodes nodes;
        std::vector<ConstrainedEdge> edges;
    };

    GridCell &cell(int column, int row) const
    {
        return (*m_cells)[m_layout.indexOf({column, row})];
    }
    void collectCell(int column, int row, FrontNodes &found) const;
    void rasterizeEdge(const ConstrainedEdge &edge);
    bool checkCellEdges(int column, int row, const Segment2D &segment) const;

    CellLayout m_layout;
    std::shared_ptr<std::vector<GridCell>> m_cells; ///< with the halves
    CellLayout::Cell m_first, m_end;
};
