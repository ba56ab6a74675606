#pragma once

#include "integration/profile/ProfileSamples.h"
#include "integration/profile/SpeedProfile.h"

#include <QVector>

/// The profile of one path: its samples, their statistics, the series for the diagrams and the
/// values at a place. All that is read is that of the last recompute(). Lengths are metres, speeds
/// metres a second and gradients fractions where nothing else is said.
class ProfileData
{
public:
    explicit ProfileData(Path *path) : m_path(path) {} ///< it has to outlive this object

    void setSmoothingWindow(double metres);
    void setAssumedSpeeds(const AssumedSpeeds &speeds);
    /// False when there is nothing new: neither the path nor a setting has changed, nor are heights
    /// there now that the map could not tell before.
    bool recompute();

    Path *getPath() const { return m_path; }
    QString getPathName() const;
    int getNumPathPoints() const;
    int getNumSamples() const { return int(m_samples.points.size()); }
    const PathPoint *getSample(int index) const; ///< null outside

    bool hasPositions() const { return m_samples.hasPositions; }
    bool hasTimes() const { return m_samples.hasTimes; }
    bool hasHeights() const { return m_samples.has(ProfileCurve::CurveHeight); }
    bool hasGradients() const { return m_samples.has(ProfileCurve::CurveGradient); }
    bool hasSpeeds() const { return m_samples.has(ProfileCurve::CurveSpeed); }
    bool hasPulse() const { return m_samples.has(ProfileCurve::CurvePulse); }
    bool hasPower() const { return m_samples.has(ProfileCurve::CurvePower); }
    bool hasCadence() const { return m_samples.has(ProfileCurve::CurveCadence); }
    int getCurveMask() const { return m_samples.curves; }

    double getDuration() const { return m_statistics.duration; } ///< seconds
    double getLength2D() const { return m_statistics.length2D; }
    double getLength3D() const { return m_statistics.length3D; }
    double getAscent() const { return m_statistics.ascent; }
    double getDescent() const { return m_statistics.descent; }
    double getMaxClimb() const;
    double getMaxFall() const; ///< positive
    double getMinHeight() const { return range(ProfileCurve::CurveHeight).min; }
    double getMaxHeight() const { return range(ProfileCurve::CurveHeight).max; }
    double getMeanHeight() const { return range(ProfileCurve::CurveHeight).mean(); }
    double getMinSpeed() const { return range(ProfileCurve::CurveSpeed).min; }
    double getMaxSpeed() const { return range(ProfileCurve::CurveSpeed).max; }
    double getMeanSpeed() const { return range(ProfileCurve::CurveSpeed).mean(); }
    double getMinPulse() const { return range(ProfileCurve::CurvePulse).min; }
    double getMaxPulse() const { return range(ProfileCurve::CurvePulse).max; }
    double getMeanPulse() const { return range(ProfileCurve::CurvePulse).mean(); }
    double getMinPower() const { return range(ProfileCurve::CurvePower).min; }
    double getMaxPower() const { return range(ProfileCurve::CurvePower).max; }
    double getMeanPower() const { return range(ProfileCurve::CurvePower).mean(); }
    double getMinCadence() const { return range(ProfileCurve::CurveCadence).min; }
    double getMaxCadence() const { return range(ProfileCurve::CurveCadence).max; }
    double getMeanCadence() const { return range(ProfileCurve::CurveCadence).mean(); }

    /// Minutes or kilometres of each sample, or of those on the path's own points. Empty with
    /// fewer than two samples, and in \a timeMode without times.
    QVector<double> getAxis(bool timeMode, bool controlPointsOnly) const;
    /// In the units of the diagrams: percent, and km/h or minutes a kilometre. Empty when \a curve
    /// is not one ProfileCurve bit.
    QVector<double> getSeries(int curve, bool pace, bool controlPointsOnly) const;

    /// Before the start and past the end they give the first and the last sample.
    PathPoint pointAtDistance(double metres) const;
    PathPoint pointAtTime(double minutes) const; ///< it also follows a rider who stands still
    P2D positionAtDistance(double metres) const { return pointAtDistance(metres).getPosition(); }
    double distanceAtTime(double minutes) const;
    double timeAtDistance(double kilometres) const; ///< minutes
    /// The stored value, or the pace, at \a x metres or seconds; 0 outside the path.
    double valueAt(double x, bool timeMode, int curve, bool pace) const;

private:
    struct Range
    {
        void add(double value);
        double mean() const { return count > 0 ? sum / count : 0; }

        double min = 0, max = 0, sum = 0;
        int count = 0;
    };

    struct Statistics
    {
        double duration = 0, length2D = 0, length3D = 0, ascent = 0, descent = 0;
        std::array<Range, ProfileCurve::count> ranges;
    };

    /// A sample, and how far towards the next one.
    struct Place
    {
        size_t sample = 0;
        double fraction = 0;
    };

    void computeStatistics();
    const Range &range(int curve) const
    {
        return m_statistics.ranges[ProfileCurve::indexOf(curve)];
    }
    template <class Value>
    QVector<double> collect(bool controlPointsOnly, Value valueOfSample) const;
    Place placeAtDistance(double metres, double shortestStep) const;
    Place placeAtTime(double minutes) const;
    PathPoint pointAt(Place place) const;
    static double numberAt(const std::vector<double> &numbers, Place place);

    Path *m_path;
    double m_smoothingWindow = 0;
    AssumedSpeeds m_speeds = AssumedSpeeds::standard();
    bool m_isDirty = true;
    std::uint64_t m_fingerprint = 0;

    ProfileSamples m_samples;
    Statistics m_statistics;
};
