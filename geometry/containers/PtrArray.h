#pragma once

#include <algorithm>
#include <vector>

/// A list of pointers to objects that others own, with room for null entries.
template <class T>
class PtrArray
{
public:
    PtrArray() = default;
    explicit PtrArray(int count) : m_items(std::max(count, 0)) {} ///< so many null entries

    int count() const { return int(m_items.size()); }
    bool isEmpty() const { return m_items.empty(); }
    T *at(int index) const { return isIndex(index) ? m_items[index] : nullptr; }
    T *operator[](int index) const { return m_items[index]; } ///< not tested
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }

    /// The position of the nth entry that is \a item, -1 when there are fewer.
    int indexOf(const T *item, int occurrence = 1) const
    {
        for (int i = 0; i < count() && occurrence > 0; ++i) {
            if (m_items[i] == item && --occurrence == 0)
                return i;
        }
        return -1;
    }

    void append(T *item) { m_items.push_back(item); }
    void appendAll(const PtrArray &other)
    {
        const auto items = other.m_items; // may be this array
        m_items.insert(m_items.end(), items.begin(), items.end());
    }

    /// Beyond the end it appends; false for a negative index.
    bool insertAt(int index, T *item)
    {
        if (index < 0)
            return false;
        m_items.insert(m_items.begin() + std::min(index, count()), item);
        return true;
    }

    /// Grows the list with null entries as far as needed. The index must not be negative.
    void setAt(int index, T *item)
    {
        if (index >= count())
            m_items.resize(index + 1);
        m_items[index] = item;
    }

    bool removeAt(int index)
    {
        if (!isIndex(index))
            return false;
        m_items.erase(m_items.begin() + index);
        return true;
    }

    void remove(const T *item, int occurrence = 1) { removeAt(indexOf(item, occurrence)); }
    void clear() { m_items.clear(); }
    void reserve(int count) { m_items.reserve(std::max(count, 0)); }
    void shrinkToFit() { m_items.shrink_to_fit(); }

    /// \a compare answers below, equal to or above 0.
    template <class Compare>
    void sort(Compare compare)
    {
        std::stable_sort(m_items.begin(), m_items.end(),
                         [&](const T *a, const T *b) { return compare(a, b) < 0; });
    }

    /// For lists of reference-counted objects: the list then holds a reference to each.
    void appendRef(T *item)
    {
        append(item);
        item->ref();
    }
    void unrefAll()
    {
        for (T *item : m_items) {
            if (item)
                item->unref();
        }
        m_items.clear();
    }

private:
    bool isIndex(int index) const { return index >= 0 && index < count(); }

    std::vector<T *> m_items;
};
