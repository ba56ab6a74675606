#pragma once

#include "base/algebra/Vector.h"
#include "base/shapes/BBox2D.h"

#include <QString>

class WinCoordWidget;

/// What both search windows do with the map views. Places are longitude and latitude, WGS84.

void showPlaceIn2D(const P2D &place);
void showPlaceIn3D(const P2D &place);
/// Adds a text point of that name to the project, as one step of undo.
void addTextPoint(const P2D &place, const QString &name);

P2D getStartPlace();   ///< of the start camera
P2D get3DEyeInGrid();  ///< grid metres
BBox2D get2DViewBox(); ///< geographic
/// The geographic box of the square that reaches so far to each side of a grid position.
BBox2D getBoxAround(const P2D &grid, double metres);

QString coordinateName(const WinCoordWidget &widget); ///< "(X/Y)", as typed
