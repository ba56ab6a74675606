#pragma once

#include "base/algebra/Vector.h"

/// The grid position that is (0, 0) for OpenGL in the 2D view. Everything drawn there subtracts it
/// first: single precision is several pixels off for whole grid coordinates. Set when a map is
/// opened; GUI thread only.
inline P2D g_mapOrigin;
