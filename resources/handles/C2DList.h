#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

/// A grid of values, row after row. Empty until it gets a size.
template <class T>
class C2DList
{
public:
    /// Drops all values and holds nx x ny new ones.
    void resize(int nx, int ny)
    {
        m_nx = std::max(nx, 0);
        m_ny = std::max(ny, 0);
        m_elements.assign(size_t(m_nx) * size_t(m_ny), T());
        m_isValid = true;
    }

    /// As resize, each side rounded up to a power of two (0 gives 1).
    void resizeToPowersOfTwo(int nx, int ny) { resize(1 << ceilLog2(nx), 1 << ceilLog2(ny)); }

    void clear() { *this = C2DList(); }

    bool isValid() const { return m_isValid; } ///< it was given a size
    int columns() const { return m_nx; }
    int rows() const { return m_ny; }
    int log2Columns() const { return ceilLog2(m_nx); }
    int log2Rows() const { return ceilLog2(m_ny); }
    int count() const { return int(m_elements.size()); }

    /// With \a clamp a position beyond the last column or row means that one. A position outside
    /// the grid gives an empty value.
    T get(int column, int row, bool clamp = false) const
    {
        if (clamp) {
            column = std::min(column, m_nx - 1);
            row = std::min(row, m_ny - 1);
        }
        return contains(column, row) ? m_elements[at(column, row)] : T();
    }

    /// Returns \a value. A position outside the grid is passed over.
    T set(int column, int row, const T &value)
    {
        if (contains(column, row))
            m_elements[at(column, row)] = value;
        return value;
    }

    /// \a index = column + row x columns, which must lie in the grid.
    void set(int index, const T &value) { m_elements[size_t(index)] = value; }
    const T &operator[](int index) const { return m_elements[size_t(index)]; }

private:
    static int ceilLog2(int n)
    {
        int log = 0;
        while (log < 30 && (1 << log) < n)
            ++log;
        return log;
    }
    bool contains(int column, int row) const
    {
        return column >= 0 && row >= 0 && column < m_nx && row < m_ny;
    }
    size_t at(int column, int row) const { return size_t(row) * size_t(m_nx) + size_t(column); }

    std::vector<T> m_elements;
    int m_nx = 0, m_ny = 0;
    bool m_isValid = false;
};
