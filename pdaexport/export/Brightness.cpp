/*
 * Changes the lightness of RGB pixels by way of the HLS model. The constructor tabulates a power
 * curve once; apply sends each new colour through adjusted, which goes to HLS, mixes the curve
 * value with a factor for greens, and goes back to RGB. Nothing changes after construction, so one
 * object can serve tile after tile.
 */
#include "pdaexport/export/Brightness.h"

#include <algorithm>
#include <cmath>

namespace {

struct Hls
{
    double hue; ///< degrees; -1 for grey
    double lightness, saturation;
};

Hls toHls(double r, double g, double b)
{
    const auto [min, max] = std::minmax({r, g, b});
    const double lightness = (max + min) / 2, span = max - min;
    if (span == 0)
        return {-1, lightness, 0};
    // Red with some blue comes out negative and is turned round: (1, 0, 0.5) gives -0.5, then 5.5,
    // which is 330 degrees.
    const double sixths = r == max   ? (g - b) / span
                          : g == max ? 2 + (b - r) / span
                                     : 4 + (r - g) / span;
    return {60 * (sixths < 0 ? sixths + 6 : sixths), lightness,
            span / (lightness <= 0.5 ? max + min : 2 - max - min)};
}

/// One of red, green and blue, whose hues lie 120 degrees apart.
uint8_t channelOf(const Hls &colour, double hueOffset)
{
    const double l = colour.lightness, s = std::min(colour.saturation, 1.0);
    const double high = l <= 0.5 ? l * (1 + s) : l + s - l * s, low = 2 * l - high;
    double hue = colour.hue + hueOffset;
    hue += hue < 0 ? 360 : hue >= 360 ? -360 : 0;
    // Rises over 60 degrees, stays full up to 180 and falls to 0 at 240. Pure red, hue 0, is read
    // at 120, 0 and 240, which gives 1, 0 and 0.
    const double share = hue < 60 ? hue / 60 : hue < 180 ? 1 : hue < 240 ? (240 - hue) / 60 : 0;
    return uint8_t(std::clamp(255 * (low + (high - low) * share), 0.0, 255.0));
}

/// 0 for what is not green, rising to 1 for strong greens.
double greenWeight(const Hls &colour)
{
    const double s = colour.saturation, l = colour.lightness;
    if (colour.hue <= 110 || colour.hue >= 130 || s <= 0.3 || l <= 0.1)
        return 0;
    if (s > 0.6 && l > 0.3)
        return 1;
    return std::sqrt(((s - 0.3) * (s - 0.3) + (l - 0.1) * (l - 0.1)) / 0.13);
}

} // namespace

Brightness::Brightness(double all, double green)
    : m_green(green), m_isNeutral(all == 0 && green == 0)
{
    // A value of 0.5 gives the exponent 0.5 and lifts 0.25 to 0.5; -0.5 gives 2 and lowers it to
    // 0.0625.
    const double exponent = 1 / ((all > 0 ? 2 * all : all) + 1);
    for (int i = 0; i <= curveSteps; ++i)
        m_curve[i] = float(std::pow(double(i) / curveSteps, exponent));
}

Brightness::Rgb Brightness::adjusted(const Rgb &rgb) const
{
    Hls colour = toHls(rgb[0] / 255.0, rgb[1] / 255.0, rgb[2] / 255.0);
    const double weight = greenWeight(colour), before = colour.lightness;
    const double curved = m_curve[int(curveSteps * before)];
    // Weight 0 leaves the curve alone, weight 1 takes the mean: with a neutral curve, lightness
    // 0.4 and m_green 0.5 it is (0.4 + 0.6) / 2 = 0.5.
    colour.lightness = std::min((curved + before * (m_green + 1) * weight) / (weight + 1), 1.0);
    return {channelOf(colour, 120), channelOf(colour, 0), channelOf(colour, -120)};
}

void Brightness::apply(uint8_t *pixels, size_t count, int channels) const
{
    Rgb last = {}, result = adjusted(last); // maps have long runs of one colour
    for (size_t i = 0; i < count; ++i, pixels += channels) {
        const Rgb colour = {pixels[0], pixels[1], pixels[2]};
        if (colour != last)
            result = adjusted(last = colour);
        std::copy(result.begin(), result.end(), pixels);
    }
}
