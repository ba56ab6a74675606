#pragma once

#include "mapdata/features/CityLabels.h"
#include "mapdata/features/StreetNameLabels.h"

#include <cstdint>
#include <vector>

/// One frame of the vector layer: what it is drawn with, and what the features hand in for later.
struct FeatureFrame
{
    /// Where a symbol lies, a square in whole map units.
    struct PoiHit
    {
        int x, y, halfSize;
        int poiId;
    };

    double eyeHeight = 0;  ///< of the 2D view's camera
    double viewHeight = 0; ///< of the 2D view in pixels
    BBox2D viewBox;        ///< where labels are wanted
    std::uint32_t displayFlags = ~0u;

    std::vector<PoiHit> poiHits; ///< in the order of drawing
    StreetNameLabels streetNames;
    CityLabels cityNames;

    /// Map units of a text whose size is the \a divisor th part of the eye's height in a view of
    /// 1000 pixels, so that it is as large on every scale.
    double getTextSize(double divisor) const { return eyeHeight / divisor * 1000 / viewHeight; }
    double getStreetNameSize() const { return getTextSize(56); }
};
