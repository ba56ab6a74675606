#include "geoobjects/draping/Simplify.h"

#include <algorithm>
#include <utility>

namespace {

/// Down to here a stretch is split where it bends most. A zigzag that dies away loses only one
/// point with each of these splits; halves keep it from taking the square of its length.
constexpr int deepestBend = 64;

/// A stretch of the line and the point in it that lies farthest from its chord.
struct DeviationRange
{
    size_t first, last;
    int depth = 0; ///< splits that led to it
    size_t farthest = 0;
    double squaredDistance = 0;
};

void findFarthestPoint(const std::vector<P2D> &line, DeviationRange &range)
{
    for (size_t i = range.first + 1; i < range.last; ++i) {
        const double squared = squaredDistanceToChord(line[i], line[range.first], line[range.last]);
        if (squared > range.squaredDistance) {
            range.squaredDistance = squared;
            range.farthest = i;
        }
    }
}

} // namespace

double squaredDistanceToChord(const P2D &point, const P2D &a, const P2D &b)
{
    const V2D chord = b - a, way = point - a;
    const double squaredLength = dot(chord, chord);
    const double along = squaredLength < baseEpsilon * baseEpsilon
                             ? 0
                             : std::clamp(dot(way, chord) / squaredLength, 0., 1.);
    const V2D aside = way - chord * along;
    return dot(aside, aside);
}

std::vector<P2D> simplifyLine(const std::vector<P2D> &line, double tolerance,
                              const std::vector<size_t> &kept)
{
    if (line.size() < 3)
        return line;

    // A stack with the leftmost stretch on top, so that the result grows in order.
    std::vector<DeviationRange> open;
    size_t end = line.size() - 1;
    for (auto index = kept.rbegin(); index != kept.rend(); ++index) {
        if (*index > 0 && *index < end)
            open.push_back({*index, std::exchange(end, *index)});
    }
    open.push_back({0, end});

    std::vector<P2D> result = {line.front()};
    while (!open.empty()) {
        DeviationRange range = open.back();
        open.pop_back();
        findFarthestPoint(line, range);
        if (range.farthest == 0 || range.squaredDistance < tolerance * tolerance) {
            result.push_back(line[range.last]);
        } else {
            const size_t split =
                range.depth < deepestBend ? range.farthest : (range.first + range.last) / 2;
            open.push_back({split, range.last, range.depth + 1});
            open.push_back({range.first, split, range.depth + 1});
        }
    }
    return result;
}
