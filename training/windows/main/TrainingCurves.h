#pragma once

#include <QPolygonF>
#include <memory>

class SLPath;
class SLTraining;

/// A stored training as the host's profile view wants it: a point for each sample, with the values
/// that its device measures. Its name begins with its date, so that equal courses differ.
std::unique_ptr<SLPath> profileOf(const SLTraining &training);

/// Its pulse over the seconds.
QPolygonF pulseCurveOf(const SLTraining &training);
