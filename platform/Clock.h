#pragma once

#include <atomic>
#include <cstdint>

/// Milliseconds since some moment in the past. Never goes back but starts again at 0 after 49 days:
/// compare differences, not times. Any thread.
std::uint32_t clockMilliseconds();

/// Waits; with a ManualClock in place the time passes at once.
void sleepMilliseconds(std::uint32_t duration);

/// Takes the place of the clock as long as it lives, for tests. One at a time.
class ManualClock
{
public:
    explicit ManualClock(std::uint32_t start = 0);
    ~ManualClock();
    ManualClock(const ManualClock &) = delete;
    ManualClock &operator=(const ManualClock &) = delete;

    void advance(std::uint32_t milliseconds) { m_now += milliseconds; }
    std::uint32_t now() const { return m_now; }

private:
    std::atomic<std::uint32_t> m_now;
};
