#pragma once

#include "base/algebra/Vector.h"
#include "base/shapes/BBox2D.h"

#include <QString>
#include <optional>
#include <vector>

class WinCoordWidget;

/// What both search windows do with the map views. Places are longitude and latitude, WGS84.

struct FoundPlace
{
    P2D position;
    QString name;
};

/// Shows places, the last one in the end, in \a views (see MapView), and adds a text point for each
/// to the project if asked. The user is told of those outside the map: nothing is done with them.
/// Returns the last place on the map.
std::optional<P2D> showPlaces(const std::vector<FoundPlace> &places, int views, bool addsPoints);

/// The position typed into \a widget; none, and the user is told, when it can't be read.
std::optional<FoundPlace> readPlace(const WinCoordWidget &widget);

P2D getStartPlace();   ///< of the start camera
P2D get3DEyeInGrid();  ///< grid metres
BBox2D get2DViewBox(); ///< geographic
/// The geographic box of the square that reaches so far to each side of a grid position.
BBox2D getBoxAround(const P2D &grid, double metres);
