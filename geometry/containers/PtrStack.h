#pragma once

#include <vector>

/// A work list of pointers to objects that others own: last in, first out.
template <class T>
class PtrStack
{
public:
    int count() const { return int(m_items.size()); }
    bool isEmpty() const { return m_items.empty(); }

    void push(T *item) { m_items.push_back(item); }

    T *pop() ///< null when empty
    {
        if (isEmpty())
            return nullptr;
        T *item = m_items.back();
        m_items.pop_back();
        return item;
    }

    void clear() { m_items.clear(); }

private:
    std::vector<T *> m_items;
};
