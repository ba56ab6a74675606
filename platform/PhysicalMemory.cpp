#include "platform/PhysicalMemory.h"

#include <algorithm>
#include <limits>

#include <unistd.h>

std::uint64_t physicalMemory()
{
    return std::uint64_t(sysconf(_SC_PHYS_PAGES)) * std::uint64_t(sysconf(_SC_PAGE_SIZE));
}

std::uint32_t getPhysicalMemorySize(std::uint64_t bytes)
{
    return std::uint32_t(std::min<std::uint64_t>(bytes, std::numeric_limits<std::uint32_t>::max()));
}
