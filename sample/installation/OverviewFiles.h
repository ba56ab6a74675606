#pragma once

#include "sample/installation/SampleRegion.h"

/// The three pictures of the overview map with their descriptions, and the mask that marks the
/// region as the area of \a product.
bool writeOverviewFiles(const SampleRegion &region, const QString &product, const QString &folder);
