/*
 * Divides a box into equal cells, finds the cells along a segment and extends the layout by whole
 * cells.
 */
#include "geometry/triangulation/CellLayout.h"

#include "geometry/Counting.h"

#include <algorithm>

namespace {

BBox2D withExtent(const BBox2D &box)
{
    if (!isFinitePoint(box.min) || !isFinitePoint(box.max))
        return {{0, 0}, {1, 1}};
    // Grows with the coordinates, so that adding it is not lost in rounding. A box from (100, 3)
    // to (100, 8) has no width and gets 100, reaching x = 200, while its height stays 5.
    const double substitute =
        std::max({box.width(), box.height(), std::abs(box.min.x), std::abs(box.min.y), 1.0});
    return {box.min,
            {box.width() > baseEpsilon ? box.max.x : box.min.x + substitute,
             box.height() > baseEpsilon ? box.max.y : box.min.y + substitute}};
}

double cellsToCover(double distance, double cellSize)
{
    // One more than the whole cells, so the point ends up inside and not on the new edge:
    // distances 4 and 5 with cells of 2 both need 3.
    return distance > baseEpsilon ? std::floor(distance / cellSize) + 1 : 0;
}

} // namespace

// The rows get what the columns leave of maxGridCells, so m_columns must be initialized before
// m_rows.
CellLayout::CellLayout(const BBox2D &box, int columns, int rows)
    : m_box(withExtent(box)), m_columns(std::clamp(columns, 1, maxGridCells)),
      m_rows(std::clamp(rows, 1, maxGridCells / m_columns))
{
}

CellLayout::Cell CellLayout::cellOf(const P2D &p) const
{
    return {cellIndex(p.x - m_box.min.x, m_box.width(), m_columns),
            cellIndex(p.y - m_box.min.y, m_box.height(), m_rows)};
}

P2D CellLayout::cornerOf(const Cell &cell) const
{
    return m_box.min
           + V2D(cell.column * m_box.width() / m_columns, cell.row * m_box.height() / m_rows);
}

BBox2D CellLayout::boxOf(const Cell &cell) const
{
    return {cornerOf(cell), cornerOf({cell.column + 1, cell.row + 1})};
}

std::vector<CellLayout::Cell> CellLayout::cellsAlong(const P2D &from, const P2D &to,
                                                     bool withCorners) const
{
    const Cell last = cellOf(to);
    std::vector<Cell> cells = {cellOf(from)};
    const int columnStep = last.column > cells[0].column ? 1 : -1;
    const int rowStep = last.row > cells[0].row ? 1 : -1;
    const double slope = std::abs((to.y - from.y) / (to.x - from.x));

    while (!(cells.back() == last)) {
        // Copies, because adding cells may move the vector's storage.
        const auto [column, row] = cells.back();
        const V2D toCorner = cornerOf({column + (columnStep > 0), row + (rowStep > 0)}) - from;
        // Along y: how much later the segment leaves the row than the column.
        const double lead = std::abs(toCorner.y) - std::abs(toCorner.x) * slope;
        // Once the last row or column is reached, only the other index moves, so the walk cannot
        // overshoot. In unit cells, (0.5, 0.5) to (2.5, 1.5) has leads 0.25 and -0.25 and visits
        // (0, 0), (1, 0), (1, 1) and (2, 1).
        if (row == last.row || (column != last.column && lead > baseEpsilon)) {
            cells.push_back({column + columnStep, row});
        } else if (column == last.column || lead < -baseEpsilon) {
            cells.push_back({column, row + rowStep});
        } else {
            if (withCorners)
                cells.insert(cells.end(), {{column + columnStep, row}, {column, row + rowStep}});
            cells.push_back({column + columnStep, row + rowStep});
        }
    }
    return cells;
}

std::optional<CellLayout::Cell> CellLayout::grow(const P2D &p)
{
    const V2D size(m_box.width() / m_columns, m_box.height() / m_rows);
    const V2D before(cellsToCover(m_box.min.x - p.x, size.x),
                     cellsToCover(m_box.min.y - p.y, size.y));
    const V2D behind(cellsToCover(p.x - m_box.max.x, size.x),
                     cellsToCover(p.y - m_box.max.y, size.y));
    const V2D cells = before + V2D(m_columns, m_rows) + behind;
    // Checked while the counts are still doubles, as a far point could overflow an int. On refusal
    // the layout is unchanged.
    if (!isFinitePoint(p) || !(cells.x * cells.y <= maxGridCells))
        return std::nullopt;

    m_box = {m_box.min - before * size, m_box.max + behind * size};
    m_columns = int(cells.x);
    m_rows = int(cells.y);
    // Where the old cell (0, 0) now lies. With 4 columns over 0 to 4, x = -1.5 adds 2 in front, so
    // old column 0 becomes 2.
    return Cell{int(before.x), int(before.y)};
}
