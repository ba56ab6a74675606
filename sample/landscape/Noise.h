#pragma once

#include "base/algebra/Vector.h"

#include <cstdint>

/// Random values that belong to a place: the same place gives the same value everywhere.

inline std::uint32_t hashAt(int x, int y, std::uint32_t seed = 0)
{
    std::uint32_t h =
        std::uint32_t(x) * 0x8DA6B343u ^ std::uint32_t(y) * 0xD8163841u ^ (seed + 1) * 0xCB1AB31Fu;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    return h ^ (h >> 15);
}

inline double randomAt(int x, int y, std::uint32_t seed = 0) ///< in [0, 1)
{
    return hashAt(x, y, seed) * (1.0 / 4294967296.0);
}

/// Smooth, in [-1, 1], with features one unit apart.
inline double noise(double x, double y, std::uint32_t seed = 0)
{
    const double fx = std::floor(x), fy = std::floor(y);
    const int ix = int(fx), iy = int(fy);
    double u = x - fx, v = y - fy;
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    const double south = randomAt(ix, iy, seed) * (1 - u) + randomAt(ix + 1, iy, seed) * u;
    const double north = randomAt(ix, iy + 1, seed) * (1 - u) + randomAt(ix + 1, iy + 1, seed) * u;
    return 2 * (south * (1 - v) + north * v) - 1;
}

/// Noise at \a p with features \a size metres apart and finer ones on top.
inline double layeredNoise(const P2D &p, double size, int layers, std::uint32_t seed = 0)
{
    double sum = 0, strength = 1, total = 0;
    for (int i = 0; i < layers; ++i) {
        sum += strength * noise(p.x / size, p.y / size, seed + std::uint32_t(i));
        total += strength;
        strength /= 2;
        size /= 2;
    }
    return sum / total;
}

inline double smoothstep(double from, double to, double x)
{
    const double t = x <= from ? 0 : x >= to ? 1 : (x - from) / (to - from);
    return t * t * (3 - 2 * t);
}
