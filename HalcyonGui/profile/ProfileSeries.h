#pragma once

#include "base/algebra/Vector.h"

#include <vector>

/// Map positions with their heights.
using SourcePointArray = std::vector<P3D>;

/// Heights over the horizontal distance along a line, both in metres, and what follows from them.
/// Gradients are percent, negative downhill; speeds are km/h. What names a value or a distance
/// needs at least one point.
class ProfileSeries
{
public:
    void setSourcePoints(SourcePointArray source) { m_source = std::move(source); }
    const SourcePointArray &getSourcePoints() const { return m_source; }
    void buildFromSource();

    int getNumPoints() const { return int(m_points.size()); }
    P2D getPoint(int index) const { return m_points.at(index); } ///< (distance, height)
    double getMinValue() const;
    double getMaxValue() const;

    /// Of the heights as far smoothed as the settings say.
    double getSumAscent() const { return sumOfChanges(1); }
    double getSumDescent() const { return sumOfChanges(-1); }

    /// A line that never goes that way gives 0.
    double getMinAscentGradient() const { return extremeGradient(1, false); }
    double getMaxAscentGradient() const { return extremeGradient(1, true); }
    double getMinDescentGradient() const { return extremeGradient(-1, false); }
    double getMaxDescentGradient() const { return extremeGradient(-1, true); }

    /// The points around a distance. Beyond the ends the first or last segment goes on.
    int getLowerIndex(double distance) const;
    int getUpperIndex(double distance) const;
    double getValueAt(double distance) const;
    double getGradientBetween(double from, double to) const;

    /// Minutes for the whole line; the speeds must be positive.
    double computeDuration(double ascentSpeed, double descentSpeed, double plainSpeed);
    /// One for each point, as of the last computeDuration().
    const std::vector<double> &getCumulativeMinutes() const { return m_cumulativeMinutes; }
    const std::vector<double> &getSegmentSpeeds() const { return m_segmentSpeeds; }

private:
    double sumOfChanges(int direction) const;
    double extremeGradient(int direction, bool steepest) const;

    std::vector<P2D> m_points;
    SourcePointArray m_source;
    std::vector<double> m_cumulativeMinutes;
    std::vector<double> m_segmentSpeeds;
};

/// From the plain speed on level ground evenly to the other two at ten percent and beyond.
double speedForGradient(double ascentSpeed, double plainSpeed, double descentSpeed,
                        double gradientPercent);
double roundTo2Decimals(double value);
