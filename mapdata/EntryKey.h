#pragma once

#include <array>
#include <cstdint>
#include <string_view>

/// How containers and blob directories know a key text: they store its MD5 digest, in the bucket
/// that lookup2() gives.

/// An MD5 digest as four little-endian words.
using Md5Words = std::array<std::uint32_t, 4>;

Md5Words md5Words(std::string_view key);

/// Bob Jenkins' hash of 1996.
std::uint32_t lookup2(std::string_view key, std::uint32_t initialValue = 1);
