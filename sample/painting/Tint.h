/*
 * Mixes colours in floating point, so that several steps of covering and lighting round only once,
 * when colour() makes the final value.
 */
#pragma once

#include <QRgb>
#include <algorithm>

/// A colour that is mixed from others.
struct Tint
{
    float red, green, blue;

    explicit Tint(QRgb colour)
        : red(float(qRed(colour))), green(float(qGreen(colour))), blue(float(qBlue(colour)))
    {
    }
    // A share of 0 changes nothing and 1 replaces the colour; values outside that range overshoot.
    void cover(const Tint &other, float share)
    {
        red += share * (other.red - red);
        green += share * (other.green - green);
        blue += share * (other.blue - blue);
    }
    void light(float factor)
    {
        red *= factor;
        green *= factor;
        blue *= factor;
    }
    QRgb colour() const
    {
        // Clamping comes before rounding, so the largest value, 255.5, is cut to 255.
        const auto byte = [](float x) { return int(std::clamp(x, 0.0f, 255.0f) + 0.5f); };
        return qRgb(byte(red), byte(green), byte(blue));
    }
};

/// \a x as a part of the whole.
inline float share(float x)
{
    return std::clamp(x, 0.0f, 1.0f);
}
