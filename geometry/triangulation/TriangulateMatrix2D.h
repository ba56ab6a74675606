#pragma once

#include "geometry/triangulation/TriangulateStructure2D.h"

/// For vertices on a lattice: a column for each x among the nodes, a row for each y. Columns and
/// rows that become empty keep their numbers.
class TriangulateMatrix2D : public TriangulateStructure2D
{
public:
    TriangulateMatrix2D(const Mesh2D &domain, Kind kind);

    /// Only a crossing with the front counts.
    bool isEdgeFree(const FrontNode &p, const FrontNode &q) const override;
    void removeNode(FrontNode &node) override;

    int columnEnd() const override { return int(m_columns.size()); }
    int rowEnd() const override { return int(m_rows.size()); }
    SearchWindow windowOfRange(int colMin, int colMax, int rowMin, int rowMax) const override;
    FrontNodes growAndCollectAll(SearchWindow &window, const Growth &growth) const override;
    int sizeHint(Direction direction) const override;

    /// Append the nodes of a column within some rows, or of a row within some columns.
    void collectColumn(int column, FrontNodes &found, int firstRow, int lastRow) const;
    void collectRow(int row, FrontNodes &found, int firstColumn, int lastColumn) const;

protected:
    void addToIndex(FrontNode &node) override;
    FrontNodes nodesIn(const SearchWindow &window) const override;
    Half makeHalf(int columnStart, int columnEnd, int rowStart, int rowEnd) const override;
    bool mayMeet(const FrontNode &a, const FrontNode &b, const FrontNode &c,
                 const FrontNode &d) const override;

private:
    struct Line
    {
        double coordinate;
        FrontNodes nodes;
    };
    using Lines = std::vector<Line>;

    static Lines sortIntoLines(FrontNodes nodes, double P2D::*coordinate, int FrontNode::*number);
    static int nextUsed(const Lines &lines, int line, int step);
    void buildIndex(const FrontNodes &nodes);

    Lines m_columns, m_rows;
};
