#pragma once

#include "base/ColorRGBA.h"

#include <vector>

/// How streets of one class are drawn.
struct StreetDesign
{
    ColorRGBA lineColor;
    ColorRGBA borderColor{0, 0, 0};
    std::vector<double> widths; ///< pixels, by the depth of the tile; at least 1 is drawn

    /// Sets the OpenGL state for streets in a tile of that depth.
    void beginDraw(int level) const;
    float getWidth(int level) const;
};
