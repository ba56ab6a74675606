#pragma once

#include "HalcyonGui/MapMeasuring.h"

#include <QRect>

/// What the left mouse button does on the 2D map. One tool is chosen at a time; the view itself
/// moves the map and navigates with the other buttons.
class MapMouseTools
{
public:
    enum Mode {
        Select = -1,
        Move = 0,
        ZoomIn = 1,
        Distance = 2,
        Area = 3,
        ZoomOut = 4,
        PickPoint = 9
    };
    enum Event { Press, Release, Motion, DoubleClick }; ///< as the view reports them

    explicit MapMouseTools(Viewer2D *view) : m_view(view), m_measuring(view) {}

    void setMode(Mode mode);
    Mode getMode() const { return m_mode; }

    void handle(Event event);
    void clearPolygon() { m_measuring.clearPolygon(); }
    /// What the status bar shows: what is being measured, else \a position itself, the read-out of
    /// the place under the pointer.
    QString getReadOut(const QString &position);

private:
    void press();
    void drag();
    void release();
    void zoom();
    void endDrag();

    Viewer2D *m_view;
    MapMeasuring m_measuring;
    Mode m_mode = Select;
    bool m_isDragging = false;
    QPoint m_press;     ///< pixels
    QString m_position; ///< the last read-out
};
