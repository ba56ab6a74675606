/*
 * Samples the terrain along a line and answers what lies at a given distance. along() fills the
 * distances, heights, marks and the series in step, so one index means the same sample in all of
 * them. The distances here follow the slope, while the series measures horizontally, so placeAt()
 * goes from one to the other by way of the sample's index.
 */
#include "HalcyonGui/profile/HeightProfile.h"

#include <algorithm>

namespace {

constexpr double equatorLength = 40'075'000;
constexpr double gradientStretch = 50;

double lengthOf(const std::vector<P2D> &line)
{
    double length = 0;
    for (size_t i = 1; i < line.size(); ++i)
        length += distance(line[i - 1], line[i]);
    return length;
}

} // namespace

HeightProfile
HeightProfile::along(const std::vector<P2D> &line, double step,
                     const std::function<std::optional<double>(const P2D &)> &heightAt)
{
    // Written as a negation so that a length that is not a number is turned away too.
    if (const double length = lengthOf(line); !(length > 0 && length <= equatorLength))
        return {};

    HeightProfile profile;
    SourcePointArray samples;
    bool isKnown = true;
    const auto addSample = [&](const P2D &position) {
        const auto height = heightAt(position);
        isKnown &= height.has_value();
        const P3D sample(position.x, position.y, height.value_or(0));
        const double way = samples.empty() ? 0 : (sample - samples.back()).length();
        profile.distances.push_back(profile.totalLength() + way);
        profile.heights.push_back(sample.z);
        samples.push_back(sample);
    };
    for (size_t i = 0; i < line.size(); ++i) {
        const P2D &from = line[i == 0 ? 0 : i - 1], &to = line[i];
        const double length = distance(from, to);
        // The step must be above zero, or this loop would not end. A segment of 60 m with steps of
        // 25 m gets samples at 25 and 50, then its end point below.
        for (int k = 1; k * step <= length; ++k) {
            // A rest that is only a rounding error would have any gradient.
            const bool isEnd = length - k * step < baseEpsilon;
            addSample(isEnd ? to : from + (to - from) * (k * step / length));
        }
        // Taken before the point is added, so it is that point's own index.
        profile.markIndices.push_back(profile.sampleCount());
        addSample(to);
    }
    if (!isKnown)
        return {};
    profile.series.setSourcePoints(std::move(samples));
    profile.series.buildFromSource();
    return profile;
}

bool HeightProfile::isAlong(const std::vector<P2D> &line) const
{
    return std::equal(line.begin(), line.end(), markIndices.begin(), markIndices.end(),
                      [this](const P2D &point, int index) {
                          const P3D &sample = series.getSourcePoints()[index];
                          return point.x == sample.x && point.y == sample.y;
                      });
}

HeightProfile::Place HeightProfile::placeAt(double distance) const
{
    distance = std::clamp(distance, 0.0, totalLength());
    // The search skips the first sample so that a segment always lies before the result. With
    // samples at 0, 25 and 50 m, 30 m gives end 2 and a share of 0.2, and 0 m gives end 1 and a
    // share of 0.
    const int end =
        std::lower_bound(distances.begin() + 1, distances.end(), distance) - distances.begin();
    const double length = distances[end] - distances[end - 1];
    // A point that falls on an even step is sampled twice, which leaves a segment without length.
    const double share = length > 0 ? (distance - distances[end - 1]) / length : 0;
    const auto between = [&](const auto &values) {
        return values[end - 1] + (values[end] - values[end - 1]) * share;
    };

    const std::vector<double> &minutes = series.getCumulativeMinutes();
    const double levelDistance = series.getPoint(end).x;
    const P3D position = between(series.getSourcePoints());
    return {end,
            distance,
            position.z,
            minutes.empty() ? 0 : between(minutes),
            series.getGradientBetween(levelDistance - gradientStretch, levelDistance),
            {position.x, position.y}};
}
