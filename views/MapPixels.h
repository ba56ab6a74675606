#pragma once

#include "base/shapes/BBox2D.h"
#include "engine/DispOpenGL.h"

/// Where the 2D view shows a grid position: pixels from the lower left corner of the picture.
struct MapPixels
{
    int width, height;
    double metresPerPixel;
    BBox2D area; ///< what is shown

    explicit MapPixels(DispOpenGL *display)
        : width(display->getWidth()), height(display->getHeight()),
          metresPerPixel(1 / display->getCamera()->getPixelsPerMetre(1))
    {
        const V3D eye = display->getCamera()->getEye();
        const V2D half = V2D(width, height) * (metresPerPixel / 2);
        area = BBox2D(P2D(eye.x, eye.y) - half, P2D(eye.x, eye.y) + half);
    }

    P2D operator()(const P2D &grid) const
    {
        return {(grid.x - area.min.x) / metresPerPixel, (grid.y - area.min.y) / metresPerPixel};
    }
};
