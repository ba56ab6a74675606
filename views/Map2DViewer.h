#pragma once

class Viewer2D;

/// The navigator of the 2D view.
class Map2DViewer
{
public:
    explicit Map2DViewer(Viewer2D *view) : m_view(view) {}

    void viewAll(); ///< centres the whole map

private:
    Viewer2D *m_view;
};
