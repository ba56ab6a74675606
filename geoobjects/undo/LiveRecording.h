#pragma once

#include "core/GvGUID.h"

#include <cstddef>

class Path;
class PathPoint;

/// Points that reach a line from a receiver while the user works. They are no undo steps, and no
/// undo takes them away: a line that returns to an earlier state gets those that came since.
/// GUI thread only.
namespace LiveRecording {

void append(Path &line, const PathPoint &point);
std::size_t getCount(const Path &line); ///< so far, whatever has become of them
void appendAgain(Path &line, std::size_t first);

std::size_t now(); ///< the count of all lines' points
bool hasGrownSince(std::size_t time, GvGUID line);

} // namespace LiveRecording
