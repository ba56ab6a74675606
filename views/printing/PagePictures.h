#pragma once

#include "engine/OffscreenAction2D.h"

#include <QImage>

class Camera;
class Viewer2D;
class WAerolux;
struct MapSheet;

// What the views show, drawn anew for paper with all their data loaded. A null picture means that
// the graphics memory does not allow it.

/// Draws any part of the 2D map, with streets, names and map objects in sizes that suit paper.
/// While it exists the view keeps its last frame and the idle tick rests; then all is as before.
class MapPictures
{
public:
    explicit MapPictures(Viewer2D &view);
    ~MapPictures();

    /// \a part: pixels of the sheet from its upper left corner. The parts of a sheet fit together.
    QImage draw(const MapSheet &sheet, const QRect &part);

private:
    Q_DISABLE_COPY(MapPictures)

    Viewer2D &m_view;
    OffscreenAction2D m_action;
};

QImage drawTerrainPicture(WAerolux &view, const Camera &camera, const QSize &size);
