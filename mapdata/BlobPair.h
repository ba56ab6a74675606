#pragma once

#include "base/blobObject.h"
#include "mapdata/xmlDirectory.h"

#include <memory>
#include <string>

/// A blob data file with its XML directory, as blobVolume serves it in a container's place.
class BlobPair
{
public:
    /// Null when \a path has no directory file or the pair can't be read.
    static std::unique_ptr<BlobPair> open(const std::string &path);

    int count() const { return m_data.count(); }
    int lookup(const char *key) const { return m_directory->lookup(key); }
    bool read(int index, int position, int length, void *buffer);

private:
    explicit BlobPair(const std::string &path);

    blobObject m_data;
    std::unique_ptr<directoryInterface> m_directory;
};
