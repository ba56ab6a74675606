#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

/// Whole numbers as files store them: little-endian, whatever the machine.

template <class T>
T loadLittleEndian(const void *bytes)
{
    using Unsigned = std::make_unsigned_t<T>;
    const auto *byte = static_cast<const std::uint8_t *>(bytes);
    Unsigned value = 0;
    for (std::size_t i = 0; i < sizeof(T); ++i)
        value = Unsigned(value | Unsigned(Unsigned(byte[i]) << 8 * i));
    return T(value);
}

/// Adds the bytes of \a value to a vector or string of bytes.
template <class T, class Bytes>
void appendLittleEndian(Bytes &bytes, T value)
{
    const auto bits = std::make_unsigned_t<T>(value);
    for (std::size_t i = 0; i < sizeof(T); ++i)
        bytes.push_back(typename Bytes::value_type(std::uint8_t(bits >> 8 * i)));
}
