#pragma once

#include "base/algebra/Vector.h"

#include <QStringList>

class Path;

/// How each command begins that leads to a place on the maps. Places are grid coordinates, \a views
/// one MapView or both.

enum MapView { View2D = 1, View3D = 2 };

/// Those of \a views whose map has the place.
int findMapsWith(const P2D &place, int views);
/// Brings these maps into sight, closed, minimised or covered as they may be. Of both, the one that
/// is in front stays there. The focus stays in its panel.
void openMaps(int views);
/// That the places of these names lie outside the map; nothing when there are none.
void tellOutsideMap(const QStringList &names, int views);

/// All in one: opens the map, or tells the user that it does not have the place.
bool openMapAt(const P2D &place, MapView view, const QString &name = {});
/// The same for a line or an area, which may leave the map: \a place is its first point there or,
/// without one, where it crosses or covers the map.
bool openMapAt(const Path &line, MapView view, P2D &place);
