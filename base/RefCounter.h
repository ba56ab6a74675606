#pragma once

/// Base of the geometry objects that several owners share. The creator holds the first reference;
/// whoever lets go calls unref() instead of deleting.
class RefCounter
{
public:
    RefCounter() = default;
    RefCounter(const RefCounter &) {}
    RefCounter &operator=(const RefCounter &) { return *this; }
    virtual ~RefCounter() = default;

    /// Adds a reference and returns how many there are beyond the first.
    int ref() { return ++m_count; }

    /// Takes one reference beyond the first away: 1, or 0 when there was none.
    int decrement()
    {
        if (m_count == 0)
            return 0;
        --m_count;
        return 1;
    }

    /// Lets go: deletes the object with its last reference and then returns 1, else 0.
    int unref()
    {
        if (decrement())
            return 0;
        delete this;
        return 1;
    }

private:
    int m_count = 0;
};
