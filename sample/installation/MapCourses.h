#pragma once

#include "base/algebra/Vector.h"

#include <QString>

/// Standard courses of the training module that lead along the landscape's roads, from its first
/// town to places near and far. \a corner is the landscape's place in the grid that the coordinate
/// service is set to.
bool writeMapCourses(const QString &installDir, const P2D &corner);
