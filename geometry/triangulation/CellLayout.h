#pragma once

#include "base/shapes/BBox2D.h"

#include <optional>
#include <vector>

/// Equal cells over a box, in columns along x and rows along y. There is always a cell, and it has
/// a size: a box without width or height is given one, and an empty box becomes the unit square.
class CellLayout
{
public:
    struct Cell
    {
        int column = 0, row = 0;

        bool operator==(const Cell &other) const
        {
            return column == other.column && row == other.row;
        }
    };

    CellLayout(const BBox2D &box, int columns, int rows);

    const BBox2D &box() const { return m_box; }
    int columns() const { return m_columns; }
    int rows() const { return m_rows; }
    int count() const { return m_columns * m_rows; }
    int indexOf(const Cell &cell) const { return cell.row * m_columns + cell.column; }
    Cell cellAt(int index) const { return {index % m_columns, index / m_columns}; }

    Cell cellOf(const P2D &p) const;      ///< the nearest one for a point outside
    P2D cornerOf(const Cell &cell) const; ///< the lower left; also of cells beyond the box
    BBox2D boxOf(const Cell &cell) const;

    /// The cells through which a segment passes. Where it passes through a corner, the two cells
    /// beside that are left out, unless \a withCorners.
    std::vector<Cell> cellsAlong(const P2D &from, const P2D &to, bool withCorners = false) const;

    /// Adds rows and columns until \a p is covered, and moves the \a contents of the cells to their
    /// new places. False, with nothing changed, when that would make too many cells.
    template <class Content>
    bool expand(const P2D &p, std::vector<Content> &contents)
    {
        const CellLayout old = *this;
        const std::optional<Cell> shift = grow(p);
        if (shift && count() > old.count()) {
            std::vector<Content> moved(count());
            for (int i = 0; i < old.count(); ++i) {
                const auto [column, row] = old.cellAt(i);
                moved[indexOf({column + shift->column, row + shift->row})] = std::move(contents[i]);
            }
            contents = std::move(moved);
        }
        return shift.has_value();
    }

private:
    std::optional<Cell> grow(const P2D &p); ///< returns where the first cell has gone

    BBox2D m_box;
    int m_columns, m_rows;
};
