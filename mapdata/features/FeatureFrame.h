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
    double viewHeight = 1; ///< of the 2D view in pixels
    BBox2D viewBox;        ///< where labels are wanted
    std::uint32_t displayFlags = ~0u;

    std::vector<PoiHit> poiHits; ///< in the order of drawing
    StreetNameLabels streetNames;
    CityLabels cityNames;

    // Sizes on the map that look the same on every scale:
    double getStreetNameSize() const { return getLetterSize(56); }
    double getCityNameSize() const { return getLetterSize(55); }
    double getSymbolHalfSize(double size) const { return eyeHeight / 24 * size / viewHeight * 25; }

private:
    double getLetterSize(double divisor) const { return eyeHeight / divisor * 1000 / viewHeight; }
};
