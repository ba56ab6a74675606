#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// The whole file; nothing when it can't be read, is no plain file or is larger than 1 GiB.
std::optional<std::vector<uint8_t>> readFileBytes(const std::string &name);
/// False when anything could not be written; a half-written file is then removed.
bool writeFileBytes(const std::string &name, const void *bytes, size_t size);
