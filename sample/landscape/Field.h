#pragma once

#include "base/algebra/Vector.h"

#include <vector>

/// Values at the nodes of a square grid, row 0 in the south, and the smooth surface through their
/// neighbourhood. Beyond its border it goes on as it ends.
class Field
{
public:
    Field() = default;
    /// \a size nodes a side, the first at \a origin.
    Field(int size, double spacing, const P2D &origin, float value = 0);

    int size() const { return m_size; }
    double spacing() const { return m_spacing; }
    int count() const { return m_size * m_size; }
    P2D position(int node) const
    {
        return {m_origin.x + node % m_size * m_spacing, m_origin.y + node / m_size * m_spacing};
    }
    int nearestNode(const P2D &p) const;

    float &operator[](int node) { return m_values[std::size_t(node)]; }
    float operator[](int node) const { return m_values[std::size_t(node)]; }

    double at(const P2D &p) const;
    V2D gradient(const P2D &p) const;
    /// The surface at \a columns x \a rows places \a step apart, the first at \a northWest, row
    /// after row to the south.
    std::vector<float> sample(const P2D &northWest, double step, int columns, int rows) const;

    void smooth(int passes); ///< each node towards its neighbours
    Field refined() const;   ///< with nodes at half the spacing
    Field coarsened() const; ///< with every second node

private:
    float clamped(int column, int row) const;

    int m_size = 0;
    double m_spacing = 1;
    P2D m_origin;
    std::vector<float> m_values;
};
