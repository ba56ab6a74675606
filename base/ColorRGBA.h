#pragma once

/// A colour of four floats from 0 to 1. White and opaque when new.
struct ColorRGBA
{
    float r = 1, g = 1, b = 1, a = 1;

    ColorRGBA() = default;
    ColorRGBA(double red, double green, double blue, double alpha = 1.0)
        : r(float(red)), g(float(green)), b(float(blue)), a(float(alpha))
    {
    }

    bool operator==(const ColorRGBA &c) const
    {
        return r == c.r && g == c.g && b == c.b && a == c.a;
    }

    float getRed() const { return r; }
    float getGreen() const { return g; }
    float getBlue() const { return b; }
    float getAlpha() const { return a; }

    /// 0 to 255, rounded to the nearest.
    int getRed255() const { return int(r * 255 + 0.5f); }
    int getGreen255() const { return int(g * 255 + 0.5f); }
    int getBlue255() const { return int(b * 255 + 0.5f); }
};
