#pragma once

#include <cstdint>

/// The random numbers from 0 to 32767 that stored data and tests count on: the same seed gives
/// the same sequence everywhere. Whoever relies on its sequence keeps an instance of its own.
class Random
{
public:
    static constexpr int max = 32767;

    explicit Random(std::uint32_t seed = 1) : m_state(seed) {}

    void seed(std::uint32_t seed) { m_state = seed; }

    int next()
    {
        m_state = m_state * 214013u + 2531011u;
        return int((m_state >> 16) & max);
    }

private:
    std::uint32_t m_state;
};
