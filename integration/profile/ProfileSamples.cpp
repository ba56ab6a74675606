/*
 * Cuts a path into samples and works out the heights, gradients, speeds and times it lacks from
 * what it has. The constructor runs the steps in a fixed order: note what the path carries,
 * resample its legs with the height map, or again without it if a height can't be told, then
 * smooth, derive and count seconds. points, distances and seconds run parallel by sample index.
 * The mask curves and the flags hasPositions and hasTimes tell each step what it can build on, so
 * a derivation that finds values sets its own bit or flag for the next.
 */
#include "integration/profile/ProfileSamples.h"

#include "geoobjects/model/Path.h"
#include "integration/LegSteps.h"
#include "integration/profile/SpeedProfile.h"
#include "views/Globals.h"
#include "views/JpegHeightMap.h"

#include <algorithm>
#include <cmath>

using namespace ProfileCurve;

namespace {

// Looked up by a curve's index, so the rows must keep the order of the curve bits. The gradient is
// stored as a fraction, 0.05 for 5 %, and the speed in metres per second.
constexpr struct
{
    bool (PathPoint::*has)() const;
    double (PathPoint::*get)() const;
    void (PathPoint::*set)(double);
} values[ProfileCurve::count] = {
    {&PathPoint::hasHeight, &PathPoint::getHeight, &PathPoint::setHeight},
    {&PathPoint::hasInclination, &PathPoint::getInclination, &PathPoint::setInclination},
    {&PathPoint::hasSpeed, &PathPoint::getSpeed, &PathPoint::setSpeed},
    {&PathPoint::hasPulse, &PathPoint::getPulse, &PathPoint::setPulse},
    {&PathPoint::hasWatt, &PathPoint::getWatt, &PathPoint::setWatt},
    {&PathPoint::hasRpm, &PathPoint::getRpm, &PathPoint::setRpm},
};

double distanceBetween(const PathPoint &a, const PathPoint &b)
{
    const double distance = (b.getPosition() - a.getPosition()).length();
    // A length that is not finite counts as 0; otherwise one bad position would spoil every later
    // entry of the running distances.
    return std::isfinite(distance) ? distance : 0;
}

/// The program's height map, up to the first height that it can't tell.
struct MapHeights
{
    /// True when \a point got its missing height.
    bool complete(PathPoint &point)
    {
        // After the first failure isKnown stays false and the map is not asked again. A point
        // outside the map is no failure, it just keeps its gap.
        if (point.hasHeight() || !isKnown || !g_heightMap->containsPoint(point.getPosition()))
            return false;
        const auto height = g_heightMap->getInterpolatedHeight(point.getPosition());
        isKnown = height.has_value();
        if (isKnown)
            point.setHeight(*height);
        return isKnown;
    }

    bool isKnown;
};

/// Every sum and difference of local times would ask the system for the time zone.
std::vector<PathPoint> pointsInUtc(const Path &path)
{
    std::vector<PathPoint> points;
    for (const auto &point : path.getPoints()) {
        points.push_back(*point);
        if (point->hasDateTime())
            points.back().setDateTime(point->getDateTime().toUTC());
    }
    return points;
}

/// A point without a height gets that of the nearest before it, or else after it.
void bridgeHeights(std::vector<PathPoint> &points)
{
    const auto take = [](PathPoint &point, const PathPoint &neighbour) {
        if (!point.hasHeight() && neighbour.hasHeight())
            point.setHeight(neighbour.getHeight());
    };
    // Forwards first, then backwards for a gap at the start: -, 5, -, 9 becomes -, 5, 5, 9 and
    // then 5, 5, 5, 9. The vector must not be empty, as size() - 1 would wrap around; resample
    // returns before that.
    for (size_t i = 1; i < points.size(); ++i)
        take(points[i], points[i - 1]);
    for (size_t i = points.size() - 1; i > 0; --i)
        take(points[i - 1], points[i]);
}

/// Beside a point with a height, a missing one would count as sea level.
PathPoint completed(PathPoint point, const PathPoint &neighbour, MapHeights &map)
{
    // The map comes first, the neighbour's height is the fallback. With no height on either side
    // the point keeps its gap, and resample asks the map for each sample instead.
    if (!point.hasHeight() && neighbour.hasHeight() && !map.complete(point))
        point.setHeight(neighbour.getHeight());
    return point;
}

/// exp(-8 t²) from a table, 0 from the end of the window on.
double gaussWeight(double t)
{
    // Entry i is the weight for t = i / 100: entry 25 is exp(-0.5), about 0.607. The window thus
    // reaches four standard deviations to each side.
    static const auto table = [] {
        std::array<double, 101> weights{};
        for (size_t i = 0; i < weights.size(); ++i)
            weights[i] = std::exp(-std::pow(double(i) / 25, 2) / 2);
        return weights;
    }();
    const double x = 100 * std::abs(t);
    if (x >= 100)
        return 0;
    // x is below 100 here, so k + 1 is at most 100, the last entry of the table.
    const int k = int(x);
    return (1 - (x - k)) * table[k] + (x - k) * table[k + 1];
}

} // namespace

ProfileSamples::ProfileSamples(const Path &path, double smoothingWindow,
                               const AssumedSpeeds &speeds)
{
    findAvailable(path);
    isMapReadable = resample(path, true);
    if (!isMapReadable) // its heights of a part of the way would end in cliffs
        resample(path, false);
    if (smoothingWindow >= longestStep)
        smooth(smoothingWindow);

    // The order counts: gradients may come from heights, assumed speeds need gradients, and times
    // need speeds. A path without positions keeps only the curves it carries.
    if (hasPositions) {
        if (!has(CurveHeight) && has(CurveGradient))
            deriveHeights();
        if (!has(CurveGradient) && has(CurveHeight))
            deriveGradients();
        if (!has(CurveSpeed) && hasTimes)
            deriveSpeedsFromTimes();
        else if (!has(CurveSpeed) && has(CurveGradient))
            assumeSpeeds(speeds);
        if (!hasTimes && has(CurveSpeed))
            deriveTimes(speeds.speed0 > 0.001 ? speeds.speed0 : 5);
    }
    countSeconds();
}

double ProfileSamples::valueOf(const PathPoint &point, int curveIndex)
{
    return (point.*values[curveIndex].get)();
}

bool ProfileSamples::hasValue(const PathPoint &point, int curveIndex)
{
    return (point.*values[curveIndex].has)();
}

void ProfileSamples::findAvailable(const Path &path)
{
    for (const auto &point : path.getPoints()) {
        hasPositions |= point->getGeoPosition().y > 10;
        hasTimes |= point->hasDateTime();
        // One point with a value is enough to set the bit, so a curve in the mask may still have
        // gaps.
        for (int curve = 0; curve < ProfileCurve::count; ++curve)
            curves |= hasValue(*point, curve) ? bitOf(curve) : 0;
    }
}

/// False when the map can't tell a height that is missing.
bool ProfileSamples::resample(const Path &path, bool usesMap)
{
    std::vector<PathPoint> source = pointsInUtc(path);
    if (source.empty())
        return true;
    if (!usesMap)
        bridgeHeights(source);

    points.clear();
    distances.clear();
    MapHeights map{usesMap};
    int heightsFromMap = 0;
    PathPoint first = completed(source[0], source[source.size() > 1 ? 1 : 0], map);
    first.setLinkId(0);
    // A first sample that still lacks a height is counted even when it gets 0 instead of a map
    // height. The test for more than 1 below then asks for at least one further sample from the
    // map, so a path wholly outside the map gets no height curve.
    if (!first.hasHeight()) {
        if (!map.complete(first))
            first.setHeight(0);
        ++heightsFromMap;
    }
    append(first, true);

    const std::vector<int> stepCounts = stepsOfLegs(path);
    for (size_t i = 1; i < source.size(); ++i) {
        const PathPoint from = completed(source[i - 1], source[i], map);
        const PathPoint to = completed(source[i], source[i - 1], map);
        const int steps = stepCounts[i - 1];
        // Starts at 1 because the leg's start is already there as the end of the leg before. With
        // 4 steps the samples lie at 0.25, 0.5, 0.75 and 1.
        for (int step = 1; step <= steps; ++step) {
            PathPoint sample = from;
            sample.interpolate(from, to, double(step) / steps);
            if (step == steps) // also when only one of the two has a time
                sample.setDateTime(to.getDateTime());
            heightsFromMap += map.complete(sample);
            append(sample, step == steps);
        }
    }
    if (heightsFromMap > 1 && map.isKnown)
        curves |= CurveHeight;
    // Without the map isKnown is false from the start, which is no failure.
    return map.isKnown || !usesMap;
}

void ProfileSamples::append(PathPoint point, bool isControlPoint)
{
    if (isControlPoint)
        point.setFlag(ControlPointFlag);
    // Has to come before the push_back, while points.back() is still the previous sample.
    distances.push_back(points.empty() ? 0
                                       : distances.back() + distanceBetween(points.back(), point));
    points.push_back(std::move(point));
}

void ProfileSamples::smooth(double window)
{
    using Row = std::array<double, ProfileCurve::count>;
    // A copy, because points is overwritten as the loop goes on and later samples still need the
    // raw values of earlier ones.
    std::vector<Row> unsmoothed(points.size());
    for (size_t i = 0; i < points.size(); ++i) {
        for (int curve = 0; curve < ProfileCurve::count; ++curve)
            unsmoothed[i][curve] = valueOf(points[i], curve);
    }

    size_t first = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        // The distances never decrease, so the start of the window only moves forwards. It stops
        // at i at the latest, where the difference is 0.
        while (distances[i] - distances[first] > window)
            ++first;
        Row sums{};
        double weights = 0;
        for (size_t j = first; j < points.size() && distances[j] - distances[i] <= window; ++j) {
            const double weight = gaussWeight((distances[j] - distances[i]) / window);
            weights += weight;
            for (int curve = 0; curve < ProfileCurve::count; ++curve)
                sums[curve] += weight * unsmoothed[j][curve];
        }
        // The sample itself has weight 1, so the division by weights can't be one by 0. Curves
        // outside the mask are summed too, but not written back.
        for (int curve = 0; curve < ProfileCurve::count; ++curve) {
            if (curves & bitOf(curve))
                (points[i].*values[curve].set)(sums[curve] / weights);
        }
    }
}

/// Nothing when both neighbours lie within a centimetre.
std::optional<double> ProfileSamples::gradientAt(size_t i) const
{
    constexpr double near = 0.01;
    // The first and the last sample stand in for their missing neighbour. That step is 0 and so
    // below near, which leaves the gradient of the other side alone.
    const size_t previous = i == 0 ? 0 : i - 1, next = std::min(i + 1, points.size() - 1);
    const double before = stepTo(i), after = distances[next] - distances[i];
    if (before < near && after < near)
        return std::nullopt;
    const double height = points[i].getHeight();
    // The added centimetre keeps the divisor above 0 and hardly shows otherwise: 3 m of climb in
    // 30 m give 3 / 30.01.
    const double backward = (height - points[previous].getHeight()) / (before + near);
    const double forward = (points[next].getHeight() - height) / (after + near);
    if (before < near)
        return forward;
    return after < near ? backward : (backward + forward) / 2;
}

void ProfileSamples::deriveHeights()
{
    double height = 0, lowest = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        // The mean gradient of both ends times the step: 0.02 and 0.04 over 30 m add 0.9 m.
        if (i > 0)
            height += (points[i - 1].getInclination() + points[i].getInclination()) / 2 * stepTo(i);
        points[i].setHeight(height);
        lowest = std::min(lowest, height);
    }
    // The sum starts at an arbitrary 0, so all heights are shifted until the lowest is 0.
    for (PathPoint &point : points)
        point.setHeight(point.getHeight() - lowest);
    curves |= CurveHeight;
}

void ProfileSamples::deriveGradients()
{
    double current = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        // Samples that lie too close together repeat the last gradient found, or 0 before the
        // first.
        if (const auto gradient = gradientAt(i)) {
            current = *gradient;
            curves |= CurveGradient;
        }
        points[i].setInclination(current);
    }
}

void ProfileSamples::deriveSpeedsFromTimes()
{
    for (size_t i = 0; i < points.size(); ++i) {
        const size_t previous = i == 0 ? 0 : i - 1, next = std::min(i + 1, points.size() - 1);
        // 0 when one of the two has no time
        const qint64 time = points[previous].getDateTime().secsTo(points[next].getDateTime());
        const double way = distances[next] - distances[previous];
        // Measured from the sample before to the one after: 60 m in 12 s give 5 m/s. A sample
        // without a usable time or way is left as it is.
        if (points[i].hasDateTime() && time > 0 && way > 0) {
            points[i].setSpeed(way / double(time));
            curves |= CurveSpeed;
        }
    }
}

void ProfileSamples::assumeSpeeds(const AssumedSpeeds &speeds)
{
    double current = speeds.speed0;
    for (PathPoint &point : points) {
        if (point.hasInclination()) {
            current = speeds.speedFor(point.getInclination());
            curves |= CurveSpeed;
        }
        point.setSpeed(current);
    }
}

void ProfileSamples::deriveTimes(double firstSpeed)
{
    const QDateTime start = QDate(2000, 1, 1).startOfDay().toUTC();
    double speed = firstSpeed, elapsed = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        if (i > 0) {
            // The speed at a step's end counts for the whole step, and a sample without one keeps
            // the last. The floor of 0.01 also replaces NaN and keeps a standstill from making
            // elapsed infinite.
            speed = std::fmax(points[i].hasSpeed() ? points[i].getSpeed() : speed, 0.01);
            elapsed += stepTo(i) / speed;
        }
        // Only the stored time is rounded, not elapsed, so the rounding errors don't add up.
        points[i].setDateTime(start.addSecs(qint64(elapsed + 0.5)));
    }
    hasTimes = true;
}

void ProfileSamples::countSeconds()
{
    QDateTime start;
    double elapsed = 0;
    for (const PathPoint &point : points) {
        // Until the first time is found start stays null and the samples get 0. Times of -,
        // 10:00:00, -, 10:00:08 give 0, 0, 0, 8.
        if (start.isNull())
            start = point.getDateTime();
        else if (point.hasDateTime())
            elapsed = double(start.secsTo(point.getDateTime()));
        seconds.push_back(elapsed);
    }
}
