#pragma once

#include "HalcyonGui/MapMeasuring.h"

/// What the left mouse button does on the 2D map. One tool is chosen at a time; moving the map is
/// the view's own.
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

    void setMode(Mode mode); ///< ends what the tool before was doing
    Mode getMode() const { return m_mode; }

    /// \a position is the read-out of the place under the pointer.
    void handle(Event event, const QString &position);
    void clearPolygon();
    /// What the status bar shows: the measurement, else \a position.
    QString getReadOut(const QString &position) const;

private:
    void press(const QString &position);
    void drag();
    void release(const QString &position);
    void zoom();
    void endDrag();

    Viewer2D *m_view;
    MapMeasuring m_measuring;
    Mode m_mode = Select;
    bool m_isDragging = false;
    QPoint m_press, m_release; ///< pixels
    QString m_result;          ///< of the last line, until the pointer moves on
};
