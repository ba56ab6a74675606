#pragma once

#include "base/ColorRGBA.h"

class DispOpenGL;

/// What is seen where the scene ends: a gradient from the lower to the upper border.
class BackgroundGouraud
{
public:
    void setColorPair1(const ColorRGBA &lower) { m_lower = lower; }
    void setColorPair2(const ColorRGBA &upper) { m_upper = upper; }
    void setColor(const ColorRGBA &color) { m_lower = m_upper = color; }
    const ColorRGBA &getColor() const { return m_lower; } ///< at the lower border
    void setBlend(float blend) { m_blend = blend; }       ///< 0 the plain gradient, 1 all in pair 1

    void draw(DispOpenGL *display) const;

private:
    ColorRGBA m_lower, m_upper;
    float m_blend = 0;
};
