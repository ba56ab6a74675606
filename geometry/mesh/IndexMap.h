#pragma once

#include <algorithm>
#include <vector>

/// The new number of each vertex of a mesh, -1 for one that is dropped.
class IndexMap
{
public:
    int newCount = 0; ///< how many new numbers there are

    explicit IndexMap(int size = 0) : m_map(std::max(size, 0), -1) {}

    int size() const { return int(m_map.size()); }
    /// A vertex that the map does not know keeps its number.
    int operator[](int vertex) const { return knows(vertex) ? m_map[vertex] : vertex; }
    void set(int vertex, int number)
    {
        if (knows(vertex))
            m_map[vertex] = number;
    }

private:
    bool knows(int vertex) const { return vertex >= 0 && vertex < size(); }

    std::vector<int> m_map;
};
