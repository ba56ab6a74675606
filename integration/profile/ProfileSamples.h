#pragma once

#include "geoobjects/model/PathPoint.h"
#include "integration/profile/ProfileCurve.h"

#include <optional>
#include <vector>

class Path;
struct AssumedSpeeds;

/// A path cut into steps of at most 40 m, with what it does not carry derived from what it does.
struct ProfileSamples
{
    /// Of the samples that lie on a point of the path.
    static constexpr unsigned ControlPointFlag = 1;

    ProfileSamples() = default;
    /// Missing heights come from the program's height map: all of them, or none while it can't
    /// tell one. \a smoothingWindow is the reach of a Gaussian in metres; below 40 nothing is
    /// smoothed.
    ProfileSamples(const Path &path, double smoothingWindow, const AssumedSpeeds &speeds);

    /// The stored number of a curve, by the curve's index.
    static double valueOf(const PathPoint &point, int curveIndex);
    static bool hasValue(const PathPoint &point, int curveIndex);

    bool has(ProfileCurve::Bit curve) const { return curves & curve; }
    double stepTo(size_t i) const { return i == 0 ? 0 : distances[i] - distances[i - 1]; }

    std::vector<PathPoint> points;
    std::vector<double> distances; ///< metres from the first sample, on the map
    std::vector<double> seconds;   ///< since the first time; a sample without one has the last
    int curves = 0;
    bool hasPositions = false; ///< a ride on a program has distances only
    bool hasTimes = false;
    bool isMapReadable = true; ///< false: it could not tell a height that was missing

private:
    void findAvailable(const Path &path);
    bool resample(const Path &path, bool usesMap);
    void append(PathPoint point, bool isControlPoint);
    void smooth(double window);
    std::optional<double> gradientAt(size_t i) const;
    void deriveHeights();
    void deriveGradients();
    void deriveSpeedsFromTimes();
    void assumeSpeeds(const AssumedSpeeds &speeds);
    void deriveTimes(double firstSpeed);
    void countSeconds();
};
