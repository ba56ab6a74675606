#pragma once

#include <QIcon>

class GvGeoObject;

/// The kinds of map object as the user knows them: those of a point's 2D sign and those of a path.
namespace ObjectKind {

enum { Picture, Text, Marker, Annotation, NoSign, Line, Area };

int of(const GvGeoObject &object);
QIcon icon(int kind); ///< null for NoSign and for what is no kind
/// A point into another point, a line into an area or back. Name, text and points stay.
void convert(GvGeoObject &object, int kind);

} // namespace ObjectKind
