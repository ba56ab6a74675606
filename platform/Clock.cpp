/*
 * Gives the time and waits, by the steady clock or by the ManualClock that has registered itself
 * in a shared atomic pointer.
 */
#include "platform/Clock.h"

#include <chrono>
#include <thread>

namespace {

std::atomic<ManualClock *> manualClock{nullptr};

} // namespace

std::uint32_t clockMilliseconds()
{
    using namespace std::chrono;
    if (const ManualClock *clock = manualClock)
        return clock->now();
    // The cast keeps the low 32 bits. Unsigned differences survive the wrap: from 4294967290 to 4
    // is 10.
    return std::uint32_t(
        duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

void sleepMilliseconds(std::uint32_t duration)
{
    if (ManualClock *clock = manualClock)
        clock->advance(duration);
    else
        std::this_thread::sleep_for(std::chrono::milliseconds(duration));
}

ManualClock::ManualClock(std::uint32_t start) : m_now(start)
{
    manualClock = this;
}

ManualClock::~ManualClock()
{
    manualClock = nullptr;
}
