#pragma once

#include <deque>

/// A work list of pointers to objects that others own: first in, first out.
template <class T>
class PtrQueue
{
public:
    int count() const { return int(m_items.size()); }
    bool isEmpty() const { return m_items.empty(); }
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }

    void append(T *item) { m_items.push_back(item); }

    T *takeFirst() ///< null when empty
    {
        if (isEmpty())
            return nullptr;
        T *item = m_items.front();
        m_items.pop_front();
        return item;
    }

    void clear() { m_items.clear(); }

private:
    std::deque<T *> m_items;
};
