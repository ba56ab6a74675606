#pragma once

#include "mapdata/EntryKey.h"

#include <cstddef>
#include <cstdint>
#include <forward_list>
#include <string>
#include <string_view>
#include <vector>

/// The keys of a blob data file: a hash table from MD5 digests to blob indices, with a file form
/// that is quicker to read than the XML directory it comes from. Failures with that file are
/// reported through LumError.
class blobHashTable
{
public:
    struct Record
    {
        std::int32_t tableIndex = 0; ///< hash value of the key; chooses the bucket
        std::int32_t blobIndex = 0;
        Md5Words md5Key{};
    };

    blobHashTable() { setSize(100'000); }

    /// Makes the table anew, with a bucket count that suits \a expectedCount records.
    void setSize(int expectedCount);
    void insert(const Record &record);
    int find(std::string_view key) const; ///< the blob index, -1 for an unknown key

    std::size_t count() const { return m_count; }
    std::size_t bucketCount() const { return m_buckets.size(); }

    /// Writes the ".hashDump" file; an existing one is replaced when the new one is complete.
    /// Nothing is written through a link.
    bool dumpBinary(const std::string &path) const;
    /// Takes the contents of such a file, of either byte order. False leaves the table empty.
    bool readBinary(const std::string &path);

private:
    void setBucketCount(std::size_t count);

    std::vector<std::forward_list<Record>> m_buckets; ///< the newest record of each in front
    std::size_t m_count = 0;
};
