#pragma once

#include <functional>
#include <set>

/// A balanced search tree of pointers to objects that others own. \a Compare answers below, equal
/// to or above 0; of equal items only the first one stays.
template <class T>
class AVLTree
{
public:
    using Compare = std::function<int(const T &, const T &)>;

    explicit AVLTree(Compare compare) : m_items(Less{std::move(compare)}) {}

    int count() const { return int(m_items.size()); }
    T *first() const { return m_items.empty() ? nullptr : *m_items.begin(); }

    T *find(const T &key) const ///< the item equal to \a key, or null
    {
        const auto found = m_items.find(&key);
        return found == m_items.end() ? nullptr : *found;
    }

    void insert(T *item) { m_items.insert(item); }
    void remove(const T &key)
    {
        const auto found = m_items.find(&key);
        if (found != m_items.end())
            m_items.erase(found);
    }

private:
    struct Less
    {
        using is_transparent = void; // find() takes a const item

        Compare compare;
        bool operator()(const T *a, const T *b) const { return compare(*a, *b) < 0; }
    };

    std::set<T *, Less> m_items;
};
