#pragma once

#include "base/ColorRGBA.h"

class DispOpenGL;

/// The lines of the display coordinate system over the 2D map, with their values at the border.
class CoordGrid
{
public:
    /// In the colour of the settings.
    void draw(DispOpenGL *display);
};
