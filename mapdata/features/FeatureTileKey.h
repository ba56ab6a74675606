#pragma once

#include "base/BBox2D.h"

#include <cstdint>
#include <string>

/// Keys of the vector tiles: a leading 1 bit and two bits for each level of the quadtree, level 1
/// in the lowest ones; the root is 1. Digits: 0 north-west, 1 north-east, 2 south-west, 3
/// south-east. The names are those of the map's tiles ("3" is the root, then "23", "023").
namespace FeatureTileKey {

constexpr std::uint32_t root = 1;
constexpr int maxDepth = 15;

int depth(std::uint32_t key);
bool isValid(std::uint32_t key);
std::uint32_t fromName(const std::string &name); ///< 0 for a text that is no name
std::string toName(std::uint32_t key);           ///< empty for an invalid key
BBox2D box(std::uint32_t key, const BBox2D &root);

} // namespace FeatureTileKey
