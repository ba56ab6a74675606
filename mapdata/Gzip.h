#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <vector>

/// The bytes as one gzip member; empty on failure.
std::vector<std::uint8_t> gzip(const void *data, std::size_t length);

/// Unpacks a gzip member into a buffer that it must fill exactly. False for a damaged one.
bool gunzip(const std::uint8_t *data, std::size_t length, void *buffer, std::size_t size);

/// Unpacks a gzip member of exactly \a size bytes piece by piece; every piece but the last is a
/// multiple of 4 bytes long. Ends early with false when \a take does not want more.
bool gunzip(const std::uint8_t *data, std::size_t length, std::uint64_t size,
            const std::function<bool(const std::uint8_t *piece, std::size_t length)> &take);
