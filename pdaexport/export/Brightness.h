#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

/// Lightens or darkens pixels in the HLS model: all of them along a power curve, and the green
/// ones by a factor besides.
class Brightness
{
public:
    Brightness(double all, double green); ///< -0.5 to 0.5 each, 0 is neutral

    bool isNeutral() const { return m_isNeutral; }
    /// Red, green and blue come first in each pixel; a fourth byte stays as it is.
    void apply(uint8_t *pixels, size_t count, int channels) const;

private:
    using Rgb = std::array<uint8_t, 3>;
    Rgb adjusted(const Rgb &colour) const;

    static constexpr int curveSteps = 1000;
    std::array<float, curveSteps + 1> m_curve;
    double m_green;
    bool m_isNeutral;
};
