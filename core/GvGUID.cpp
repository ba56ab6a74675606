/*
 * Makes 64-bit numbers from the clock, a shared random sequence and the caller's salt.
 */
#include "core/GvGUID.h"

#include <chrono>

namespace {

std::uint64_t millisecondsSince1970()
{
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

} // namespace

GvGUIDGenerator &GvGUIDGenerator::instance()
{
    static GvGUIDGenerator generator;
    return generator;
}

GvGUIDGenerator::GvGUIDGenerator() : m_random(std::uint32_t(millisecondsSince1970() / 1000)) {}

GvGUID GvGUIDGenerator::create(int salt)
{
    const std::uint64_t now = millisecondsSince1970();
    const std::uint64_t seconds = now / 1000;
    // The milliseconds, at most 999, fit in 10 bits; the lower 22 bits of the seconds stand above
    // them.
    const std::uint32_t low = std::uint32_t(seconds << 10) | std::uint32_t(now % 1000);
    // The upper bits of the seconds take the 12 bits below the random ones.
    const std::uint32_t high =
        (std::uint32_t(seconds >> 22) | std::uint32_t(m_random.next()) << 12) ^ std::uint32_t(salt);
    return GvGUID(high) << 32 | low;
}
