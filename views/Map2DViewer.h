#pragma once

class Viewer2D;

/// The navigator of the 2D view that the keyboard and "Gesamtansicht" use.
class Map2DViewer
{
public:
    explicit Map2DViewer(Viewer2D *view) : m_view(view) {}

    void viewAll();                              ///< centres the whole map
    void setDirection(bool end) { m_end = end; } ///< Home false, End true; a height step follows
    bool getDirection() const { return m_end; }

private:
    Viewer2D *m_view;
    bool m_end = false;
};
