#pragma once

#include <QRect>

/// \a place, moved and, when it is too large, shrunk until it lies in \a room.
QRect fitInto(const QRect &room, QRect place);

/// Where a window goes whose inside was at \a place when it was stored. Its screen may be gone or
/// smaller by now: then it is moved and shrunk until it lies, with its title bar, beside the
/// desktop's panels.
QRect fitToScreen(QRect place);
