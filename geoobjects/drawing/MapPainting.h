#pragma once

#include "base/shapes/BBox2D.h"

#include <array>
#include <vector>

class DrawableObject;

// Drawing on the 2D map. Positions are absolute grid coordinates; all is in the current colour.

/// Every 30 degrees, the first again at the end.
constexpr std::array<V2D, 13> unitCircle12 = {{{1, 0},
                                               {0.866025, 0.5},
                                               {0.5, 0.866025},
                                               {0, 1},
                                               {-0.5, 0.866025},
                                               {-0.866025, 0.5},
                                               {-1, 0},
                                               {-0.866025, -0.5},
                                               {-0.5, -0.866025},
                                               {0, -1},
                                               {0.5, -0.866025},
                                               {0.866025, -0.5},
                                               {1, 0}}};

/// Of the camera that shows the drawable; 0 without one. Sizes that are shares of it stay the same
/// on the screen at every zoom.
double getEyeHeight(const DrawableObject &drawable);
/// These two need a drawable that stands in a display.
double getMetresPerPixel(const DrawableObject &drawable);
BBox2D getVisibleArea(const DrawableObject &drawable, double margin);

using Outline = std::vector<P2D>;
Outline circleAround(const P2D &centre, double radius);
Outline cornersOf(const BBox2D &box);
BBox2D boxAround(const P2D &centre, double halfWidth, double halfHeight);

void mapVertex(const P2D &position);
void drawVertices(unsigned mode, const Outline &positions);
/// An outline whose every corner can be seen from its first.
void fillFan(const Outline &outline);
/// Any outline; what it covers twice stays empty. Needs a stencil buffer.
void fillPolygon(const Outline &outline);
/// A smooth line of \a pixels width; \a mode is one of OpenGL's for lines.
void strokeSmooth(unsigned mode, const Outline &positions, float pixels);
void strokeOutline(const Outline &outline, float pixels);
