/*
 * Samples a path and answers questions about the samples: totals, ranges, series to draw and
 * interpolated values at a distance or a time. The setters only note a change; recompute()
 * rebuilds samples and statistics together, and until then the readers give the former results. A
 * lookup has two steps: placeAtDistance() or placeAtTime() finds a sample and a fraction, then
 * pointAt() or numberAt() blends that sample with the next one. The points, distances and seconds
 * share one index.
 */
#include "integration/profile/ProfileData.h"

#include "geoobjects/model/Path.h"

#include <algorithm>
#include <cmath>

using namespace ProfileCurve;

namespace {

constexpr double levelGradient = 0.001; ///< up to here neither a climb nor a fall

/// Of everything that the profile is computed from.
std::uint64_t fingerprintOf(const Path &path)
{
    std::uint64_t hash = std::uint64_t(path.getNumPoints());
    const auto add = [&hash](double value) {
        // Multiplying before adding makes the order count, so swapped points change the hash. The
        // unsigned product may overflow; it just wraps.
        hash = hash * 0x100000001B3 + std::hash<double>()(value);
    };
    for (const auto &point : path.getPoints()) {
        add(point->getGeoPosition().x);
        add(point->getGeoPosition().y);
        // Infinity stands for a missing time or value, so that losing a value differs from having
        // the value 0.
        add(point->hasDateTime() ? double(point->getDateTime().toSecsSinceEpoch()) : HUGE_VAL);
        for (int curve = 0; curve < ProfileCurve::count; ++curve) {
            add(ProfileSamples::hasValue(*point, curve) ? ProfileSamples::valueOf(*point, curve)
                                                        : HUGE_VAL);
        }
    }
    return hash;
}

bool isOneCurve(int curve)
{
    // Zero has 32 trailing zero bits and fails the first test, which also keeps the shift in
    // bitOf() in range. A mix such as 6 has index 1, but bitOf(1) is 2, so it is refused.
    return indexOf(curve) < ProfileCurve::count && curve == bitOf(indexOf(curve));
}

/// Minutes a kilometre; 10000 for standing still.
double paceOf(double speed)
{
    // The small summand keeps the divisor from being 0 at a standstill. At 5 m/s the divisor is
    // 0.3001, which gives about 3.33 minutes.
    return 1 / (speed * 60 / 1000 + 0.0001);
}

} // namespace

void ProfileData::setSmoothingWindow(double metres)
{
    // Or-ing keeps an earlier change pending until recompute(), even if the old value is set again
    // in between.
    m_isDirty |= metres != m_smoothingWindow;
    m_smoothingWindow = metres;
}

void ProfileData::setAssumedSpeeds(const AssumedSpeeds &speeds)
{
    m_isDirty |= !(speeds == m_speeds);
    m_speeds = speeds;
}

bool ProfileData::recompute()
{
    const std::uint64_t fingerprint = fingerprintOf(*m_path);
    const bool isChanged = m_isDirty || fingerprint != m_fingerprint;
    // Unchanged input is still sampled again as long as the map was not readable, since its
    // heights may be there by now.
    if (!isChanged && m_samples.isMapReadable)
        return false;
    m_samples = ProfileSamples(*m_path, m_smoothingWindow, m_speeds);
    computeStatistics();
    m_fingerprint = fingerprint;
    m_isDirty = false;
    // After such a retry only a map that has become readable counts as news; changed input counts
    // either way.
    return isChanged || m_samples.isMapReadable;
}

QString ProfileData::getPathName() const
{
    return m_path->getName();
}

int ProfileData::getNumPathPoints() const
{
    return m_path->getNumPoints();
}

// The pointer leads into the sample vector, so it must not be kept across a recompute().
const PathPoint *ProfileData::getSample(int index) const
{
    return index >= 0 && index < getNumSamples() ? &m_samples.points[index] : nullptr;
}

void ProfileData::Range::add(double value)
{
    // The first value sets both bounds. Starting from the initial zeros would give heights between
    // 300 and 500 a minimum of 0.
    min = count == 0 ? value : std::min(min, value);
    max = count == 0 ? value : std::max(max, value);
    sum += value;
    ++count;
}

void ProfileData::computeStatistics()
{
    constexpr double noise = 0.01;
    const std::vector<PathPoint> &points = m_samples.points;
    m_statistics = {};
    if (points.empty())
        return;
    m_statistics.duration = double(points[0].getDateTime().secsTo(points.back().getDateTime()));
    m_statistics.length2D = m_samples.distances.back();

    double height = points[0].getHeight(); // the first sample always has one
    for (size_t i = 0; i < points.size(); ++i) {
        for (int curve = 0; curve < ProfileCurve::count; ++curve) {
            if (ProfileSamples::hasValue(points[i], curve))
                m_statistics.ranges[curve].add(ProfileSamples::valueOf(points[i], curve));
        }
        // A sample without a height leaves the former height in place, so the whole difference
        // across a gap falls to the next sample that has one.
        double rise = 0;
        if (points[i].hasHeight()) {
            rise = points[i].getHeight() - height;
            height = points[i].getHeight();
        }
        // Heights of 100, 105 and 102 give 5 m of ascent and 3 m of descent; a step of a
        // centimetre or less counts for neither.
        if (std::abs(rise) > noise)
            (rise > 0 ? m_statistics.ascent : m_statistics.descent) += std::abs(rise);
        // The third term makes each sample add at least a millimetre, even where neither place nor
        // height changes.
        m_statistics.length3D += std::hypot(m_samples.stepTo(i), rise, 0.001);
    }
}

double ProfileData::getMaxClimb() const
{
    const double climb = range(CurveGradient).max;
    return climb > levelGradient ? climb : 0;
}

double ProfileData::getMaxFall() const
{
    // Falls are negative gradients, hence the sign. On a path that only climbs this is negative,
    // and the result is 0.
    const double fall = -range(CurveGradient).min;
    return fall > levelGradient ? fall : 0;
}

template <class Value>
QVector<double> ProfileData::collect(bool controlPointsOnly, Value valueOfSample) const
{
    QVector<double> values;
    for (size_t i = 0; i < m_samples.points.size(); ++i) {
        if (!controlPointsOnly || m_samples.points[i].hasFlag(ProfileSamples::ControlPointFlag))
            values += valueOfSample(i);
    }
    return values;
}

QVector<double> ProfileData::getAxis(bool timeMode, bool controlPointsOnly) const
{
    if (getNumSamples() < 2 || (timeMode && !hasTimes()))
        return {};
    return collect(controlPointsOnly, [&](size_t i) {
        return timeMode ? m_samples.seconds[i] / 60 : m_samples.distances[i] / 1000;
    });
}

QVector<double> ProfileData::getSeries(int curve, bool pace, bool controlPointsOnly) const
{
    if (!isOneCurve(curve))
        return {};
    return collect(controlPointsOnly, [&](size_t i) {
        const double value = ProfileSamples::valueOf(m_samples.points[i], indexOf(curve));
        // Samples hold metres a second and fractions: 10 becomes 36 km/h and a gradient of 0.05
        // becomes 5 percent. The other curves pass unchanged.
        if (curve == CurveSpeed)
            return pace ? paceOf(value) : value * 3.6;
        return curve == CurveGradient ? value * 100 : value;
    });
}

ProfileData::Place ProfileData::placeAtDistance(double metres, double shortestStep) const
{
    const std::vector<double> &distances = m_samples.distances;
    // The binary search needs distances that never fall. With 0, 100 and 250 and a step of 150 to
    // the last, 130 metres give sample 1 and the fraction 30 / 150 = 0.2.
    const size_t next =
        std::upper_bound(distances.begin(), distances.end(), metres) - distances.begin();
    if (next == 0)
        return {};
    // A fraction is given only where a next sample exists, which is what lets pointAt() and
    // numberAt() read the sample after this one. The shortest step also keeps the division away
    // from 0.
    if (next == distances.size() || m_samples.stepTo(next) < shortestStep)
        return {next - 1};
    return {next - 1, (metres - distances[next - 1]) / m_samples.stepTo(next)};
}

ProfileData::Place ProfileData::placeAtTime(double minutes) const
{
    constexpr double shortestStep = 4;
    const std::vector<double> &seconds = m_samples.seconds;
    const double time = minutes * 60;
    if (time <= 0 || seconds.empty())
        return {};
    // Recorded times need not rise.
    const auto isLater = [time](double other) { return other > time; };
    // Entries before the one found are not later than the time, so the divisor below is positive.
    // The index next - 1 relies on the seconds starting at 0, so that no positive time stops at
    // the first entry.
    const size_t next = std::find_if(seconds.begin(), seconds.end(), isLater) - seconds.begin();
    if (next == seconds.size() || seconds[next] - seconds[next - 1] < shortestStep)
        return {next - 1};
    return {next - 1, (time - seconds[next - 1]) / (seconds[next] - seconds[next - 1])};
}

PathPoint ProfileData::pointAt(Place place) const
{
    const std::vector<PathPoint> &points = m_samples.points;
    if (points.empty())
        return {};
    PathPoint point = points[place.sample];
    if (place.fraction > 0)
        point.interpolate(points[place.sample], points[place.sample + 1], place.fraction);
    return point;
}

double ProfileData::numberAt(const std::vector<double> &numbers, Place place)
{
    if (numbers.empty())
        return 0;
    const double number = numbers[place.sample];
    return place.fraction > 0 ? number + place.fraction * (numbers[place.sample + 1] - number)
                              : number;
}

PathPoint ProfileData::pointAtDistance(double metres) const
{
    return pointAt(placeAtDistance(metres, 0.00001));
}

PathPoint ProfileData::pointAtTime(double minutes) const
{
    return pointAt(placeAtTime(minutes));
}

double ProfileData::distanceAtTime(double minutes) const
{
    return numberAt(m_samples.distances, placeAtTime(minutes));
}

double ProfileData::timeAtDistance(double kilometres) const
{
    if (kilometres <= 0)
        return 0;
    // The table holds metres and seconds, hence the factors 1000 and 60. Steps below a centimetre
    // are not interpolated but give the time of the earlier sample.
    return numberAt(m_samples.seconds, placeAtDistance(kilometres * 1000, 0.01)) / 60;
}

double ProfileData::valueAt(double x, bool timeMode, int curve, bool pace) const
{
    // Here x is in seconds or metres, unlike the minutes and kilometres of getAxis(). A distance
    // between the 2D and the 3D length still passes and gets the last sample.
    if (!isOneCurve(curve) || x < 0 || x > (timeMode ? getDuration() : getLength3D()))
        return 0;
    const PathPoint point = timeMode ? pointAtTime(x / 60) : pointAtDistance(x);
    const double value = ProfileSamples::valueOf(point, indexOf(curve));
    return curve == CurveSpeed && pace ? paceOf(value) : value;
}
