#pragma once

#include "HalcyonGui/profile/ProfileSeries.h"

#include <functional>
#include <optional>

/// The terrain along a line, in metres. The samples are the line's own points and places at even
/// steps between them.
struct HeightProfile
{
    /// What the position mark tells.
    struct Place
    {
        int sample = 0; ///< the one that ends the segment
        double distance = 0, height = 0;
        double minutes = 0;  ///< since the start, as of the series' last computeDuration()
        double gradient = 0; ///< percent, over the last 50 m up to that sample
        P2D position;
    };

    std::vector<double> distances; ///< along the slope, unlike those of the series
    std::vector<double> heights;
    std::vector<int> markIndices; ///< the sample of each point of the line
    ProfileSeries series;

    /// Empty for a line without a length, for one that is longer than the equator, and when a
    /// height is unknown.
    static HeightProfile along(const std::vector<P2D> &line, double step,
                               const std::function<std::optional<double>(const P2D &)> &heightAt);

    bool isEmpty() const { return distances.empty(); }
    int sampleCount() const { return int(distances.size()); }
    double totalLength() const { return isEmpty() ? 0 : distances.back(); }
    bool isAlong(const std::vector<P2D> &line) const;

    /// Not for an empty profile. Beyond an end it is that end.
    Place placeAt(double distance) const;
};
