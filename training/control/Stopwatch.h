#pragma once

#include "platform/Clock.h"

#include <optional>

/// Counts milliseconds from its first use, by the replaceable clock.
class Stopwatch
{
public:
    void restart() { m_start = clockMilliseconds(); }

    std::uint32_t elapsed()
    {
        if (!m_start)
            restart();
        return clockMilliseconds() - *m_start;
    }

    /// True, and counting anew, once that much time has passed.
    bool lap(std::uint32_t milliseconds)
    {
        if (elapsed() < milliseconds)
            return false;
        restart();
        return true;
    }

private:
    std::optional<std::uint32_t> m_start;
};
