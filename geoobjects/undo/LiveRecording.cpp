/*
 * Keeps a second copy of received points under their line's identifier, so that a line set back by
 * an undo can get them again. append feeds both the line and its recording, and one clock for all
 * lines tells which have grown since a given moment.
 */
#include "geoobjects/undo/LiveRecording.h"

#include "geoobjects/model/Path.h"

#include <unordered_map>

namespace {

struct Recording
{
    std::vector<PathPoint> points;
    std::size_t lastTime = 0;
};

/// By identifier: an undo may delete a line and make it anew.
std::unordered_map<GvGUID, Recording> recordings;
std::size_t liveClock = 0; ///< the count of all points

} // namespace

void LiveRecording::append(Path &line, const PathPoint &point)
{
    Recording &recording = recordings[line.getId()];
    recording.points.push_back(point);
    recording.lastTime = ++liveClock;
    line.appendPoint(point);
}

std::size_t LiveRecording::getCount(const Path &line)
{
    const auto found = recordings.find(line.getId());
    return found == recordings.end() ? 0 : found->second.points.size();
}

void LiveRecording::appendAgain(Path &line, std::size_t first)
{
    // Uses appendPoint, because append would record each point again and the loop would never
    // reach its end. With first 10 and 14 recorded, points 10 to 13 are added.
    for (std::size_t i = first; i < getCount(line); ++i)
        line.appendPoint(recordings[line.getId()].points[i]);
}

std::size_t LiveRecording::now()
{
    return liveClock;
}

bool LiveRecording::hasGrownSince(std::size_t time, GvGUID line)
{
    const auto found = recordings.find(line);
    return found != recordings.end() && found->second.lastTime > time;
}
