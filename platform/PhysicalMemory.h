#pragma once

#include <cstdint>

/// The machine's memory in bytes.
std::uint64_t physicalMemory();

/// The same for callers that count in 32 bits: at most 4294967295.
std::uint32_t getPhysicalMemorySize(std::uint64_t bytes = physicalMemory());
