#pragma once

#include "HalcyonGui/map/MapMeasuring.h"

/// What the left mouse button does on the 2D map. One tool is chosen at a time; moving the map is
/// the view's own.
class MapMouseTools
{
public:
    enum ToolMode {
        ToolSelect = -1,
        ToolMove = 0,
        ToolZoomIn = 1,
        ToolDistance = 2,
        ToolArea = 3,
        ToolZoomOut = 4,
        ToolPickPoint = 9
    };
    enum Event { Press, Release, Motion, DoubleClick, SecondPress }; ///< as the view reports them

    explicit MapMouseTools(Viewer2D *view) : m_view(view), m_measuring(view) {}

    void setMode(ToolMode mode); ///< ends what the tool before was doing
    ToolMode getMode() const { return m_mode; }
    bool isDragging() const { return m_isDragging; }

    /// Whether the pointer is so near to the place of the press that the hand has only slipped.
    static bool isClick(const QPoint &press, const QPoint &pointer);

    /// \a position is the read-out of the place under the pointer.
    void handle(Event event, const QString &position);
    void endDrag(); ///< without a result
    void clearArea();
    /// What the status bar shows: the measurement, else \a position.
    QString getReadOut(const QString &position) const;

private:
    void press(const QString &position);
    void drag();
    void release(const QString &position);
    void zoom();

    Viewer2D *m_view;
    MapMeasuring m_measuring;
    ToolMode m_mode = ToolSelect;
    bool m_isDragging = false;
    QPoint m_press, m_release; ///< pixels
    QString m_result;          ///< of the last line, until the pointer moves on
};
