#pragma once

#include <cstdint>
#include <string>
#include <vector>

using Bytes = std::vector<uint8_t>;

/// A file that something has gone wrong with.
struct Damaged
{
    std::string what; ///< was done to it
    Bytes bytes;
};

/// The damage of that number, from 1 on: always the same one for the same file. The first ones of
/// an XML file declare entities.
Damaged damage(const Bytes &sound, int number);
