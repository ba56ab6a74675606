/*
 * Keeps the front nodes in two sets of lines, sorted by x and by y, and writes into each node the
 * positions of its two lines. The constructor and makeHalf() both go through buildIndex(), which
 * has to run before a window can be asked for. Window queries then pick lines by number and filter
 * their nodes by the number on the other axis, so they compare integers, not coordinates.
 */
#include "geometry/triangulation/TriangulateMatrix2D.h"

#include "geometry/Counting.h"

namespace {

void collect(const FrontNodes &line, int FrontNode::*number, int first, int last, FrontNodes &found)
{
    // Both ends count, and a range whose last number lies before its first finds nothing.
    std::copy_if(line.begin(), line.end(), std::back_inserter(found), [&](const FrontNode *node) {
        return node->*number >= first && node->*number <= last;
    });
}

bool overlap(int a, int b, int c, int d)
{
    // The ends may come in either order, and a shared one counts: 3, 1 against 3, 5 tests 3 >= 3,
    // while 3, 1 against 4, 6 tests 3 >= 4.
    return std::min(std::max(a, b), std::max(c, d)) >= std::max(std::min(a, b), std::min(c, d));
}

} // namespace

TriangulateMatrix2D::TriangulateMatrix2D(const Mesh2D &domain, Kind kind)
    : TriangulateStructure2D(domain, kind)
{
    FrontNodes nodes;
    // With rings, a vertex on no loop leaves a null slot. A coordinate that is not a number would
    // break the ordering that the sort relies on.
    std::copy_if(m_nodes.begin(), m_nodes.end(), std::back_inserter(nodes),
                 [](const FrontNode *node) { return node && isFinitePoint(node->point); });
    buildIndex(nodes);
}

void TriangulateMatrix2D::buildIndex(const FrontNodes &nodes)
{
    m_columns = sortIntoLines(nodes, &P2D::x, &FrontNode::column);
    m_rows = sortIntoLines(nodes, &P2D::y, &FrontNode::row);
}

TriangulateMatrix2D::Lines TriangulateMatrix2D::sortIntoLines(FrontNodes nodes,
                                                              double P2D::*coordinate,
                                                              int FrontNode::*number)
{
    std::stable_sort(nodes.begin(), nodes.end(), [&](const FrontNode *a, const FrontNode *b) {
        return a->point.*coordinate < b->point.*coordinate;
    });
    // Without nodes there is still one line, at 0, so line number 0 always exists.
    Lines lines = {{nodes.empty() ? 0 : nodes[0]->point.*coordinate, {}}};
    for (FrontNode *node : nodes) {
        // Measured from the first node of the line, not from the previous node, so close nodes
        // can't chain into one wide line: at 0, 0.6 and 1.2 times baseEpsilon, the first two share
        // a line and the third starts another.
        if (node->point.*coordinate - lines.back().coordinate >= baseEpsilon)
            lines.push_back({node->point.*coordinate, {}});
        lines.back().nodes.push_back(node);
        node->*number = int(lines.size()) - 1;
    }
    return lines;
}

void TriangulateMatrix2D::addToIndex(FrontNode &node)
{
    // A duplicate carries the line numbers of its original, so it can be appended without sorting;
    // the nodes within a line need no order.
    m_columns[node.column].nodes.push_back(&node);
    m_rows[node.row].nodes.push_back(&node);
}

void TriangulateMatrix2D::removeNode(FrontNode &node)
{
    for (FrontNodes *line : {&m_columns[node.column].nodes, &m_rows[node.row].nodes})
        line->erase(std::remove(line->begin(), line->end(), &node), line->end());
}

bool TriangulateMatrix2D::mayMeet(const FrontNode &a, const FrontNode &b, const FrontNode &c,
                                  const FrontNode &d) const
{
    return overlap(a.column, b.column, c.column, d.column) && overlap(a.row, b.row, c.row, d.row);
}

bool TriangulateMatrix2D::isEdgeFree(const FrontNode &p, const FrontNode &q) const
{
    return !isBlockedByFront(p, q, false);
}

SearchWindow TriangulateMatrix2D::windowOfRange(int colMin, int colMax, int rowMin,
                                                int rowMax) const
{
    return {colMin,
            colMax,
            rowMin,
            rowMax,
            m_columns[colMin].coordinate,
            m_columns[colMax].coordinate,
            m_rows[rowMin].coordinate,
            m_rows[rowMax].coordinate};
}

void TriangulateMatrix2D::collectColumn(int column, FrontNodes &found, int firstRow,
                                        int lastRow) const
{
    if (column >= 0 && column < columnEnd())
        collect(m_columns[column].nodes, &FrontNode::row, firstRow, lastRow, found);
}

void TriangulateMatrix2D::collectRow(int row, FrontNodes &found, int firstColumn,
                                     int lastColumn) const
{
    if (row >= 0 && row < rowEnd())
        collect(m_rows[row].nodes, &FrontNode::column, firstColumn, lastColumn, found);
}

FrontNodes TriangulateMatrix2D::nodesIn(const SearchWindow &window) const
{
    FrontNodes found;
    for (int column = window.colMin; column <= window.colMax; ++column)
        collectColumn(column, found, window.rowMin, window.rowMax);
    return found;
}

/// The next line in that direction that has nodes, else the outermost; this one for a step of 0.
int TriangulateMatrix2D::nextUsed(const Lines &lines, int line, int step)
{
    while (step != 0 && line + step >= 0 && line + step < int(lines.size())) {
        line += step;
        if (!lines[line].nodes.empty())
            break;
    }
    return line;
}

FrontNodes TriangulateMatrix2D::growAndCollectAll(SearchWindow &w, const Growth &growth) const
{
    // The flags turn into steps of 0 or 1, negated for the lower sides. Lines passed over on the
    // way are empty, so collecting the new outer lines is enough.
    w = windowOfRange(
        nextUsed(m_columns, w.colMin, -growth.left), nextUsed(m_columns, w.colMax, growth.right),
        nextUsed(m_rows, w.rowMin, -growth.down), nextUsed(m_rows, w.rowMax, growth.up));
    // Each new corner goes to one strip alone, or its node would be offered twice. Growing 4..6 by
    // 4..6 to 3..7 on all sides takes column 7 with rows 4..7, column 3 with rows 3..6, row 3 with
    // columns 4..7 and row 7 with columns 3..6.
    FrontNodes found;
    if (growth.right)
        collectColumn(w.colMax, found, w.rowMin + growth.down, w.rowMax);
    if (growth.left)
        collectColumn(w.colMin, found, w.rowMin, w.rowMax - growth.up);
    if (growth.down)
        collectRow(w.rowMin, found, w.colMin + growth.left, w.colMax);
    if (growth.up)
        collectRow(w.rowMax, found, w.colMin, w.colMax - growth.right);
    return found;
}

int TriangulateMatrix2D::sizeHint(Direction direction) const
{
    return direction == Whole ? columnEnd() : int(std::sqrt(columnEnd()) + 1);
}

/// The half numbers its nodes anew, from 0 and without gaps, so this index is asked by position
/// alone.
TriangulateMatrix2D::Half TriangulateMatrix2D::makeHalf(int firstColumn, int endColumn,
                                                        int firstRow, int endRow) const
{
    // One axis is cut and the other is taken whole, as split() asks for it. When the rows are cut,
    // the column range is not looked at.
    const bool takesColumns = firstRow == 0 && endRow == rowEnd();
    const Lines &lines = takesColumns ? m_columns : m_rows;
    FrontNodes nodes;
    for (int i = takesColumns ? firstColumn : firstRow; i < (takesColumns ? endColumn : endRow);
         ++i)
        nodes.insert(nodes.end(), lines[i].nodes.begin(), lines[i].nodes.end());
    auto half = std::make_unique<TriangulateMatrix2D>(*this);
    half->buildIndex(nodes);
    return half;
}
