#pragma once

#include <cstdint>
#include <string>
#include <vector>

class blobVolumeList;

/// The whole entry of that key; empty when it is missing, has no bytes or can't be read.
std::vector<uint8_t> readContainerEntry(blobVolumeList &containers, const std::string &key);
/// The same for the entry that is selected.
std::vector<uint8_t> readSelectedEntry(blobVolumeList &containers);
