#pragma once

#include "base/ColorRGBA.h"

#include <vector>

/// How streets of one class are drawn.
class StreetDesign
{
public:
    ColorRGBA lineColor;
    ColorRGBA borderColor{0, 0, 0};

    void setWidth(int level, double width); ///< levels beyond 0 to 30 are passed over
    /// Pixels in a tile of that depth, at least 1.
    float getWidth(int level) const;

    void beginDraw(int level) const;

private:
    std::vector<double> m_widths; ///< by level
};
