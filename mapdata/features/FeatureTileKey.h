#pragma once

#include "base/shapes/BBox2D.h"

#include <cstdint>
#include <string>

/// Keys of the vector tiles: a leading 1 bit and two bits for each level of the quadtree, level 1
/// in the lowest ones; the root is 1. Digits: 0 north-west, 1 north-east, 2 south-west, 3
/// south-east. The names are those of the map's tiles: "3" is the root, "23" a tile of level 1,
/// "023" one in its north-west.

constexpr int maxFeatureTileDepth = 15;

std::uint32_t keyFromName(const std::string &tileName); ///< 0 for a text that is no name
bool isValidTileKey(std::uint32_t key);

/// The others expect a valid key.
int getTileDepth(std::uint32_t key);
std::string getTileName(std::uint32_t key);
BBox2D getTileBox(std::uint32_t key, const BBox2D &root);
