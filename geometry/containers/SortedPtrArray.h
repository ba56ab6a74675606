#pragma once

#include <algorithm>
#include <vector>

/// Pointers to objects that others own, in ascending order of a number given with each.
template <class T>
class SortedPtrArray
{
public:
    struct Entry
    {
        T *item;
        double key;
    };

    int count() const { return int(m_entries.size()); }
    bool isEmpty() const { return m_entries.empty(); }
    const Entry &operator[](int index) const { return m_entries[index]; }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

    /// At the end, whatever its key: for entries that come in order.
    void append(T *item, double key) { m_entries.push_back({item, key}); }

    /// Before the entries of the same key.
    void insertSorted(T *item, double key)
    {
        const auto isBefore = [](const Entry &entry, double key) { return entry.key < key; };
        m_entries.insert(std::lower_bound(m_entries.begin(), m_entries.end(), key, isBefore),
                         {item, key});
    }

    void removeAt(int index) { m_entries.erase(m_entries.begin() + index); }
    void clear() { m_entries.clear(); }

private:
    std::vector<Entry> m_entries;
};
