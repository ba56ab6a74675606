#pragma once

#include "base/algebra/Vector.h"
#include "core/GvGUID.h"

#include <QCoreApplication>
#include <QPoint>
#include <vector>

class DrawableObject;
class GvGeoObject;
class Path;
class QMimeData;
class Viewer2D;
class Win2D;

/// What the mouse does to the map objects on the 2D map: it names, selects, drags, joins and drops
/// them. Positions are grid coordinates. Between events it knows objects only by their identifiers,
/// since they may be deleted at any time.
class MapObjectTool
{
    Q_DECLARE_TR_FUNCTIONS(Win2D)

public:
    MapObjectTool(Win2D *window, Viewer2D *view) : m_window(window), m_view(view) {}

    /// Shows the bubble of the object there; false when there is none.
    bool hover(const P2D &position);
    /// Selects the object there, or a point of the selected line, or takes hold of what is
    /// selected.
    void press(const P2D &position, bool addsToSelection);
    void drag(const P2D &position);
    void release(const P2D &position);
    void endDrag(); ///< the object stays where it has got to
    bool isDragging() const { return m_dragged != 0; }

    /// Of the object that the last two presses have met.
    void openLink();
    /// With a tool that leaves objects alone: of the selected one there.
    void chooseLink(const P2D &position);
    /// A file becomes a picture point, a text a text point. False for anything else.
    static bool drop(const QMimeData &data, const P2D &position);

    /// The main window's answer to the hit test.
    void setDrawablesHit(const std::vector<DrawableObject *> &drawables);

private:
    std::vector<GvGeoObject *> findObjectsAt(const P2D &position); ///< topmost first
    void select(GvGeoObject *object, bool addsToSelection);
    void pressOnLine(Path &line, const P2D &position);
    void startDrag(const GvGeoObject &object, const P2D &position, const V2D &grabOffset);
    void checkJoinAfterDrag(const P2D &position);
    void joinLines(const P2D &position, Path &first, Path &second);
    void redraw();

    Win2D *m_window;
    Viewer2D *m_view;
    std::vector<GvGeoObject *> m_hits; ///< filled only during a hit test
    GvGUID m_dragged = 0;
    GvGUID m_linked = 0; ///< whose link a double click opens
    QPoint m_press;      ///< pixels
    P2D m_lastPosition;
    V2D m_grabOffset; ///< from the pointer to what it drags
    bool m_hasMoved = false;
};
