#pragma once

#include <QString>

class Viewer2D;

/// The bubble that tells what lies under the pointer on the 2D map. It takes no input: where it
/// covers the map, clicks go to the map.
namespace BubbleHelp {

/// Shows the plain \a text, or the beginning of a long one, until the pointer leaves its place; an
/// empty one takes the bubble away.
void show(Viewer2D &view, const QString &text);

} // namespace BubbleHelp
