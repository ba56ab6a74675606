#pragma once

#include "mapdata/EntryKey.h"

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

class PositionedFile;

/// The directory of a container file: where each entry lies, and which key belongs to it.
class ContainerIndex
{
public:
    struct Entry
    {
        std::int32_t offset = 0;
        std::int32_t size = 0; ///< before compression
        bool isEnciphered = false;
        bool isCompressed = false;
    };

    static constexpr std::uint32_t maxBuckets = 100'000'000;

    /// Reads the index block at \a offset. False for one that does not fit the file.
    bool read(const PositionedFile &file, std::int64_t offset);
    /// The same for containers of the old format.
    bool readOldFormat(const PositionedFile &file, std::int64_t offset);
    std::vector<std::uint8_t> toBytes(bool compressKeys) const;

    const std::vector<Entry> &entries() const { return m_entries; }
    int count() const { return int(m_entries.size()); }
    std::uint32_t bucketCount() const { return m_bucketCount; }
    void setBucketCount(std::uint32_t count) { m_bucketCount = count; }

    /// The number of the entry with this key, counted from 1; 0 when there is none.
    int find(std::string_view key) const;
    void add(const Entry &entry) { m_entries.push_back(entry); }
    /// Names the last entry. The bucket count is settled before the first key.
    void addKey(std::string_view key);

private:
    struct Key
    {
        std::uint32_t bucket;
        std::int32_t number;
    };
    class KeyReader;

    std::vector<std::uint8_t> keyTable() const;

    std::vector<Entry> m_entries;
    std::uint32_t m_bucketCount = 0;
    std::map<Md5Words, Key> m_keys; ///< sorted: a file may hold digests that fall into one bucket
};
