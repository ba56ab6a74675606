#pragma once

#include "base/algebra/Vector.h"

#include <QString>

/// A folder that stands for a navigation device: a storage card with the navigator's folders and a
/// recorded track. What the user has put there stays.
///
/// \a corner is the landscape's place in the grid that the coordinate service is set to.
bool writeSampleDevice(const QString &folder, const P2D &corner);
