#pragma once

#include "geometry/curves/ParamCurve2D.h"

/// The circle, B-spline, line or polyline whose record comes next in the stream. For anything else
/// it returns null and leaves the stream where it was.
Ref<ParamCurve2D> readCurve2D(std::istream &in);
