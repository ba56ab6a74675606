#pragma once

#include "geometry/mesh/Polygons.h"

enum ProfileReduction {
    ReduceToCount = 1,     ///< to as many points as \a targetCount allows, at least the two ends
    ReduceToTolerance = 2, ///< to the points without which it would stray beyond \a tolerance
};

/// Thins out a height profile, whose points are (distance along the path, height). Never null: a
/// profile of fewer than two points comes back as it is. The result's points lie on the profile,
/// but between its vertices.
///
/// With \a smoothWindow above 0 and below the number of points, each height of \a profile itself is
/// first replaced by the mean of so many around it. \a maxSlope gets the steepest rise of the
/// result in per cent, 0 when it only falls. Its progress goes to the trace.
///
///     Polygon2D profile(points);
///     float maxSlope = 0;
///     const auto reduced = reduceProfile(profile, maxSlope, ReduceToCount, 250, 0, 5);
///     for (int i = 0; i < reduced->getNumVertices(); ++i)
///         use(reduced->getPoint2D(i));
Ref<Polygon2D> reduceProfile(Polygon2D &profile, float &maxSlope, ProfileReduction mode,
                             int targetCount, float tolerance, int smoothWindow);
