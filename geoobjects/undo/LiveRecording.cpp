#include "geoobjects/undo/LiveRecording.h"

#include "geoobjects/model/Path.h"

#include <unordered_map>

namespace {

/// By identifier: an undo may delete a line and make it anew.
std::unordered_map<GvGUID, std::vector<PathPoint>> recordings;

} // namespace

void LiveRecording::append(Path &line, const PathPoint &point)
{
    recordings[line.getId()].push_back(point);
    line.appendPoint(point);
}

std::size_t LiveRecording::getCount(const Path &line)
{
    const auto found = recordings.find(line.getId());
    return found == recordings.end() ? 0 : found->second.size();
}

void LiveRecording::appendAgain(Path &line, std::size_t first)
{
    for (std::size_t i = first; i < getCount(line); ++i)
        line.appendPoint(recordings[line.getId()][i]);
}
