/*
 * Reduces a line in space to points of horizontal distance (x) and height (y) and computes
 * extremes, sums, gradients and walking times from them. buildFromSource() has to run after the
 * source points are set, since the other methods read only its result. Values between points are
 * interpolated by way of getLowerIndex() and getUpperIndex(), on which the gradients build in
 * turn. computeDuration() fills the minutes and speeds, one entry for each point.
 */
#include "HalcyonGui/profile/ProfileSeries.h"

#include "base/NumberText.h"
#include "core/ConfigManager.h"

#include <algorithm>

namespace {

bool isLower(const P2D &a, const P2D &b)
{
    return a.y < b.y;
}

/// Of the seven points around \a index; the ends of the line are repeated.
double movingAverage(const std::vector<P2D> &points, int index)
{
    // For index 0 the first point counts four times and the next three once, so the divisor stays
    // 7.
    double sum = 0;
    for (int i = index - 3; i <= index + 3; ++i)
        sum += points[std::clamp(i, 0, int(points.size()) - 1)].y;
    return sum / 7;
}

} // namespace

void ProfileSeries::buildFromSource()
{
    m_points.clear();
    m_points.reserve(m_source.size());
    double way = 0;
    for (size_t i = 0; i < m_source.size(); ++i) {
        if (i > 0)
            way += std::hypot(m_source[i].x - m_source[i - 1].x, m_source[i].y - m_source[i - 1].y);
        m_points.emplace_back(way, m_source[i].z);
    }
}

double ProfileSeries::getMinValue() const
{
    return getPoint(std::min_element(m_points.begin(), m_points.end(), isLower) - m_points.begin())
        .y;
}

double ProfileSeries::getMaxValue() const
{
    return getPoint(std::max_element(m_points.begin(), m_points.end(), isLower) - m_points.begin())
        .y;
}

double ProfileSeries::sumOfChanges(int direction) const
{
    // The setting is a percentage: 0 takes the heights as they are, 100 only their moving average.
    const double weight = ConfigManager::instance()->smoothing / 100.0;
    double sum = 0, before = 0;
    for (int i = 0; i < getNumPoints(); ++i) {
        const double smoothed = (1 - weight) * m_points[i].y + weight * movingAverage(m_points, i);
        // Direction 1 adds up the rises and -1 the falls, both as positive sums: unsmoothed
        // heights of 100, 110 and 105 give 10 and 5. The first point has nothing before it, and
        // its whole height would count as a rise.
        if (i > 0)
            sum += std::max(0.0, direction * (smoothed - before));
        before = smoothed;
    }
    return sum;
}

double ProfileSeries::extremeGradient(int direction, bool steepest) const
{
    std::vector<double> slopes; // positive in the direction that is asked for
    for (size_t i = 1; i < m_points.size(); ++i) {
        const V2D step = m_points[i] - m_points[i - 1];
        // Samples at the same place have no gradient and would divide by zero.
        if (step.x != 0)
            slopes.push_back(direction * step.y / step.x);
    }
    const auto first = std::find_if(slopes.begin(), slopes.end(), [](double s) { return s > 0; });
    if (first == slopes.end())
        return 0;

    double extreme = *first;
    for (const double slope : slopes) {
        // A slope that rounds to zero can't replace the one found first, which keeps nearly level
        // stretches from becoming the minimum.
        if (slope > 0 && (steepest ? slope > extreme : slope < extreme)
            && roundTo2Decimals(slope) > 0)
            extreme = slope;
    }
    // The direction restores the sign: a fall of 8 m over 100 m is returned as -8.
    return direction * extreme * 100;
}

int ProfileSeries::getLowerIndex(double distance) const
{
    // Halves the range until low and high are neighbours. For points at 0, 10, 20 and 30, a
    // distance of 25 gives 2; one below the start gives 0, and one beyond the end gives 2, the
    // start of the last segment.
    int low = 0, high = getNumPoints() - 1;
    while (low < high - 1) {
        const int middle = (low + high) / 2;
        if (m_points[middle].x == distance)
            return middle;
        (distance < m_points[middle].x ? high : low) = middle;
    }
    return low;
}

int ProfileSeries::getUpperIndex(double distance) const
{
    const int lower = getLowerIndex(distance);
    return lower + 1 < getNumPoints() ? lower + 1 : lower;
}

double ProfileSeries::getValueAt(double distance) const
{
    const P2D a = getPoint(getLowerIndex(distance)), b = getPoint(getUpperIndex(distance));
    // Outside the line the first or last segment is continued straight on. Two points at the same
    // distance have no slope, so the lower index decides.
    return a.x == b.x ? a.y : a.y + (distance - a.x) / (b.x - a.x) * (b.y - a.y);
}

double ProfileSeries::getGradientBetween(double from, double to) const
{
    return from == to ? 0 : (getValueAt(to) - getValueAt(from)) / (to - from) * 100;
}

double ProfileSeries::computeDuration(double ascentSpeed, double descentSpeed, double plainSpeed)
{
    m_cumulativeMinutes.assign(m_points.size(), 0);
    m_segmentSpeeds.assign(m_points.size(), 0);
    double minutes = 0;
    for (size_t i = 1; i < m_points.size(); ++i) {
        const V2D step = m_points[i] - m_points[i - 1];
        const double gradient = step.x == 0 ? 0 : step.y / step.x * 100;
        // Each entry belongs to the segment that ends at this point, so entry 0 stays 0.
        m_segmentSpeeds[i] = speedForGradient(ascentSpeed, plainSpeed, descentSpeed, gradient);
        // Metres and kilometres per hour become minutes: 100 m at 4 km/h take 1.5.
        minutes += step.x / (m_segmentSpeeds[i] * 1000) * 60;
        m_cumulativeMinutes[i] = minutes;
    }
    return minutes;
}

double speedForGradient(double ascentSpeed, double plainSpeed, double descentSpeed,
                        double gradientPercent)
{
    // Up to 10 percent the speed changes evenly from the plain one to the steep one. With 4 on the
    // plain and 2 uphill, 5 percent gives 3, and from 10 percent on it stays 2.
    const double steepSpeed = gradientPercent > 0 ? ascentSpeed : descentSpeed;
    const double share = std::abs(gradientPercent / 10);
    return share < 1 ? plainSpeed + share * (steepSpeed - plainSpeed) : steepSpeed;
}

double roundTo2Decimals(double value)
{
    return parseDouble(formatFixed(value, 2));
}
