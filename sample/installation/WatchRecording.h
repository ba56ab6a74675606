#pragma once

#include "sample/landscape/Landscape.h"

/// Writes a walk as the GPX file of a watch: a track with heights and times, and a waypoint at each
/// end. \a corner is the landscape's place in the grid that the coordinate service is set to.
bool writeWatchRecording(const QString &fileName, const Polyline &walk, const V2D &corner);
