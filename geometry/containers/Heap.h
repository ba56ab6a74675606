#pragma once

#include <functional>
#include <vector>

/// Pointers to objects that others own, of which the largest can be taken. \a Compare answers
/// below, equal to or above 0. The order among equal items follows from the insertions alone, so
/// that two runs give the same meshes.
template <class T>
class Heap
{
public:
    using Compare = std::function<int(const T &, const T &)>;

    explicit Heap(Compare compare) : m_compare(std::move(compare)) {}

    int count() const { return int(m_items.size()); }
    bool isEmpty() const { return m_items.empty(); }
    T *top() const { return at(0); }
    /// Any entry, the largest first and the others in no order; null out of range.
    T *at(int index) const { return index >= 0 && index < count() ? m_items[index] : nullptr; }

    void push(T *item)
    {
        int i = count();
        m_items.push_back(item);
        for (; i > 0 && m_compare(*m_items[(i - 1) / 2], *item) <= 0; i = (i - 1) / 2)
            m_items[i] = m_items[(i - 1) / 2];
        m_items[i] = item;
    }

    T *pop() ///< null when empty
    {
        if (isEmpty())
            return nullptr;
        T *largest = m_items.front();
        T *last = m_items.back();
        m_items.pop_back();
        if (!isEmpty())
            sink(last);
        return largest;
    }

    void clear() { m_items.clear(); }

private:
    /// Puts \a item in the place of the root.
    void sink(T *item)
    {
        int i = 0;
        while (i < count() / 2) {
            int child = 2 * i + 1;
            if (child + 1 < count() && m_compare(*m_items[child], *m_items[child + 1]) < 0)
                ++child;
            if (m_compare(*item, *m_items[child]) >= 0)
                break;
            m_items[i] = m_items[child];
            i = child;
        }
        m_items[i] = item;
    }

    Compare m_compare;
    std::vector<T *> m_items;
};
