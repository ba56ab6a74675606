#pragma once

#include <QRect>

/// Where a window goes whose inside was at \a place when it was stored. Its screen may be gone or
/// smaller by now: then it is moved and shrunk until it lies, with its title bar, beside the
/// desktop's panels.
QRect fitToScreen(QRect place);
