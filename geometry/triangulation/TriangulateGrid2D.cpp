/*
 * Sorts front nodes and constrained edges into a grid of cells, so that a search for nodes or a
 * test for crossed edges looks at a few cells only. The constructor files everything; addToIndex()
 * and removeNode() then keep the nodes up to date. Searches go through windows of cells, which may
 * reach past the grid, as collectCell() passes over cells outside the range from m_first up to
 * m_end. Halves differ from the whole by that range.
 */
#include "geometry/triangulation/TriangulateGrid2D.h"

namespace {

constexpr int nodesPerCell = 5;

CellLayout layOut(const BBox2D &bounds, int nodeCount)
{
    // Rounded to the nearest whole number: 500 nodes give the root of 100, so 10 by 10 cells, and
    // 45 give 3 by 3.
    const int side = int(std::sqrt(double(nodeCount) / nodesPerCell) + 0.5);
    return {bounds, side, side};
}

} // namespace

TriangulateGrid2D::TriangulateGrid2D(const Mesh2D &domain, Kind kind)
    : TriangulateStructure2D(domain, kind), m_layout(layOut(m_bounds, m_nodes.count())),
      m_cells(std::make_shared<std::vector<GridCell>>(m_layout.count())), m_end{m_layout.columns(),
                                                                                m_layout.rows()}
{
    // Entries of the node list can be null. m_layout must be declared before m_cells and m_end,
    // which are initialised from it.
    for (FrontNode *node : m_nodes) {
        if (node)
            TriangulateGrid2D::addToIndex(*node);
    }
    for (const ConstrainedEdge &edge : m_edges)
        rasterizeEdge(edge);
}

void TriangulateGrid2D::addToIndex(FrontNode &node)
{
    const auto [column, row] = m_layout.cellOf(node.point);
    // The node remembers its cell so that removeNode() can go straight to it.
    node.column = column;
    node.row = row;
    cell(column, row).nodes.push_back(&node);
}

void TriangulateGrid2D::removeNode(FrontNode &node)
{
    FrontNodes &nodes = cell(node.column, node.row).nodes;
    // Keeps the order of the other nodes, on which the newest-first order of collectCell()
    // depends.
    nodes.erase(std::remove(nodes.begin(), nodes.end(), &node), nodes.end());
}

void TriangulateGrid2D::rasterizeEdge(const ConstrainedEdge &edge)
{
    for (const auto &[column, row] :
         m_layout.cellsAlong(m_nodes[edge.from]->point, m_nodes[edge.to]->point))
        cell(column, row).edges.push_back(edge);
}

bool TriangulateGrid2D::checkCellEdges(int column, int row, const Segment2D &segment) const
{
    const auto isEnd = [&](const P2D &p) {
        return p == segment.getStart() || p == segment.getEnd();
    };
    for (const ConstrainedEdge &edge : cell(column, row).edges) {
        const P2D &from = m_nodes[edge.from]->point, &to = m_nodes[edge.to]->point;
        // Edges that share an end with the segment merely touch it there and do not block it.
        const int contact = isEnd(from) || isEnd(to) ? 0 : segment.intersects({from, to});
        if (contact == 1 || contact == 2)
            return false;
    }
    return true;
}

bool TriangulateGrid2D::isEdgeFree(const FrontNode &p, const FrontNode &q) const
{
    const Segment2D segment(q.point, p.point);
    const auto cells = m_layout.cellsAlong(q.point, p.point, true);
    return std::all_of(cells.begin(), cells.end(), [&](const CellLayout::Cell &passed) {
        return checkCellEdges(passed.column, passed.row, segment);
    });
}

SearchWindow TriangulateGrid2D::windowOfRange(int colMin, int colMax, int rowMin, int rowMax) const
{
    // Ranges include their last cell, hence the 1: columns 2 to 4 reach from corner 2 to corner 5.
    const P2D low = m_layout.cornerOf({colMin, rowMin}),
              high = m_layout.cornerOf({colMax + 1, rowMax + 1});
    return {colMin, colMax, rowMin, rowMax, low.x, high.x, low.y, high.y};
}

/// The newest first.
void TriangulateGrid2D::collectCell(int column, int row, FrontNodes &found) const
{
    if (column >= m_first.column && column < m_end.column && row >= m_first.row && row < m_end.row)
        found.insert(found.end(), cell(column, row).nodes.rbegin(), cell(column, row).nodes.rend());
}

FrontNodes TriangulateGrid2D::nodesIn(const SearchWindow &window) const
{
    FrontNodes found;
    for (int column = window.colMin; column <= window.colMax; ++column) {
        for (int row = window.rowMin; row <= window.rowMax; ++row)
            collectCell(column, row, found);
    }
    return found;
}

FrontNodes TriangulateGrid2D::growAndCollectAll(SearchWindow &w, const Growth &growth) const
{
    // Collects only the cells that the growth adds, each once. Every side leaves one of its
    // corners to its neighbour: a single cell grown by 1 all round gets 2 cells from each of the
    // four loops, 8 in all. Growth must be 0 or 1 per side, since just the outermost row or column
    // is read.
    w = windowOfRange(w.colMin - growth.left, w.colMax + growth.right, w.rowMin - growth.down,
                      w.rowMax + growth.up);
    FrontNodes found;
    for (int column = w.colMin; growth.up && column <= w.colMax - growth.right; ++column)
        collectCell(column, w.rowMax, found);
    for (int column = w.colMax; growth.down && column >= w.colMin + growth.left; --column)
        collectCell(column, w.rowMin, found);
    for (int row = w.rowMax; growth.right && row >= w.rowMin + growth.down; --row)
        collectCell(w.colMax, row, found);
    for (int row = w.rowMin; growth.left && row <= w.rowMax - growth.up; ++row)
        collectCell(w.colMin, row, found);
    return found;
}

int TriangulateGrid2D::sizeHint(Direction direction) const
{
    const int edgesPerNode = 3;
    // With 10 columns and 4 rows this gives 15 * 4 = 60 for Vertical, 15 * 10 = 150 for Horizontal
    // and 600 otherwise.
    return edgesPerNode * nodesPerCell * (direction == Vertical ? 1 : columnEnd() - columnStart())
           * (direction == Horizontal ? 1 : rowEnd() - rowStart());
}

TriangulateGrid2D::Half TriangulateGrid2D::makeHalf(int firstColumn, int endColumn, int firstRow,
                                                    int endRow) const
{
    auto half = std::make_unique<TriangulateGrid2D>(*this);
    // The end is exclusive, so the column or row of a cut can end one half and begin the other
    // without a cell in both.
    half->m_first = {firstColumn, firstRow};
    half->m_end = {endColumn, endRow};
    return half;
}
