#pragma once

#include <cstddef>

/// Has the processor start to load so many bytes. A wrong address does no harm.
inline void prefetch(const void *start, std::size_t size = 1)
{
    const std::size_t cacheLine = 64;
    const char *bytes = static_cast<const char *>(start);
    for (std::size_t offset = 0; offset < size; offset += cacheLine)
        __builtin_prefetch(bytes + offset);
    __builtin_prefetch(bytes + size - 1);
}
