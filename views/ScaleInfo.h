#pragma once

class DispOpenGL;

/// The scale bar in the lower left of the 2D view: 1, 2 or 5 times a power of ten metres.
class ScaleInfo
{
public:
    void draw(DispOpenGL *display);

    /// The length in metres whose bar is 80 to 200 pixels long.
    static double barLength(double metresPerPixel);
};
