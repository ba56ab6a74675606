#pragma once

#include "base/algebra/Vector.h"
#include "base/shapes/BBox2D.h"

#include <QPixmap>
#include <QString>

/// What the windows of the map program share. GUI thread only. The functions for a view need
/// its map window.

/// The wait cursor of the whole application. There is one, however often it is asked for: the
/// first endWaitCursor() takes it away.
void beginWaitCursor();
void endWaitCursor();

/// For commands that store or change the objects: an edit page takes a typed name, link or position
/// over only when its field loses the focus, and a key or a tool button leaves it there.
void finishTyping();

/// Shows a window that may be open already, behind others or minimised.
void bringToFront(QWidget &window);

enum class ImageCaption { Product, DataSet2D, DataSet3D };
/// The picture with the name of what it shows in its lower left corner.
QPixmap drawImageCaption(QPixmap picture, ImageCaption caption);

// Positions in 2D are grid coordinates, in 3D points of the scene.
bool showPointIn2D(const P2D &position); ///< 1000 metres to each side of it
/// For what the map follows: in whole metres, the scale stays. It does not follow beyond its edge.
void center2DOnPoint(const P2D &position);
BBox2D &get2DViewArea(BBox2D &area);   ///< what the 2D view shows
bool focusPointIn3D(const P3D &point); ///< seen from above and south of it
P2D get3DEyePosition();
