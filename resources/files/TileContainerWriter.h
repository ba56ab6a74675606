#pragma once

#include "mapdata/blobVolume.h"

#include <mutex>
#include <vector>

/// The container of a tiled file that is being written: "NAME.blob" beside the header file, and the
/// list that names it. Entries may come from several threads.
class TileContainerWriter
{
public:
    /// Empties what was there. \a listName stands in the header file; empty: "NAME.list".
    bool open(const std::string &headerFile, std::string &listName);
    /// False when anything failed so far.
    bool write(const std::string &key, const std::vector<uint8_t> &bytes);
    bool close();

private:
    std::mutex m_mutex;
    blobVolume m_volume;
    bool m_isGood = false;
};
