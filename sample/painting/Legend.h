#pragma once

#include <QImage>

/// The signs of the topographic map with their meanings; with \a hasPois also the colours of the
/// POI groups of the vector layer.
QImage drawLegend(bool hasPois);
