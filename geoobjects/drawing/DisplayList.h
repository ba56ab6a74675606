#pragma once

/// An OpenGL display list that is recorded when it is first drawn. It may be cleared or deleted at
/// any time: its name is given back later, when a context is current. GUI thread only.
class DisplayList
{
public:
    DisplayList() = default;
    DisplayList(const DisplayList &) = delete;
    DisplayList &operator=(const DisplayList &) = delete;
    ~DisplayList() { clear(); }

    /// \a paint is called while there is no list, and for picks.
    template <class Paint>
    void draw(Paint paint)
    {
        if (isPicking())
            return paint();
        if (m_name == 0) {
            begin();
            paint();
            end();
        }
        call();
    }
    void clear();

    /// Gives back the names of all cleared lists now; no context needs to be current.
    static void freeCleared();

private:
    /// Mesa's software renderer crashes on a list that is called for a pick.
    static bool isPicking();
    void begin();
    void end();
    void call() const;

    unsigned m_name = 0;
};
