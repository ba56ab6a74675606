#include "mapdata/ContainerIndex.h"

#include "base/LittleEndian.h"
#include "mapdata/Gzip.h"
#include "mapdata/PositionedFile.h"

#include <algorithm>
#include <array>

namespace {

constexpr int recordSize = 9;
constexpr int oldRecordSize = 8;
constexpr int headerLength = 3; // of the index: record size and flags
constexpr std::uint8_t isEncipheredBit = 1, isCompressedBit = 2;
constexpr std::uint32_t oldIsEncipheredBit = 0x80000000;

/// Reads a file from one position on, in large pieces.
class SequentialReader
{
public:
    SequentialReader(const PositionedFile &file, std::int64_t position)
        : m_file(file), m_position(position), m_left(file.size() - position)
    {
    }

    /// Bytes up to the end of the file.
    std::int64_t left() const { return m_left + std::int64_t(m_count - m_next); }

    /// The next \a length bytes, one piece at most; null when the file has fewer.
    const std::uint8_t *take(std::size_t length)
    {
        if (m_count - m_next < length && !refill(length))
            return nullptr;
        m_next += length;
        return m_piece.data() + m_next - length;
    }

    template <class T>
    bool read(T &value)
    {
        const std::uint8_t *bytes = take(sizeof(T));
        if (bytes)
            value = loadLittleEndian<T>(bytes);
        return bytes;
    }

private:
    bool refill(std::size_t length)
    {
        const std::size_t kept = m_count - m_next;
        std::copy_n(m_piece.data() + m_next, kept, m_piece.data());
        const auto fresh =
            std::size_t(std::clamp<std::int64_t>(m_left, 0, std::int64_t(m_piece.size() - kept)));
        if (kept + fresh < length || !m_file.read(m_position, m_piece.data() + kept, fresh))
            return false;
        m_position += std::int64_t(fresh);
        m_left -= std::int64_t(fresh);
        m_next = 0;
        m_count = kept + fresh;
        return true;
    }

    const PositionedFile &m_file;
    std::int64_t m_position;
    std::int64_t m_left; ///< behind the piece
    std::array<std::uint8_t, 1 << 16> m_piece;
    std::size_t m_next = 0, m_count = 0;
};

} // namespace

/// Takes the words of a key table one by one: the bucket count, then for each bucket its keys
/// (entry number and digest) and a closing 0.
class ContainerIndex::KeyReader
{
public:
    explicit KeyReader(ContainerIndex &index) : m_index(index) {}

    bool isComplete() const { return m_hasCount && m_bucket == m_index.m_bucketCount; }

    /// False for a word that cannot stand here.
    bool take(std::uint32_t word)
    {
        if (!m_hasCount) {
            m_hasCount = true;
            m_index.m_bucketCount = word;
            return word >= 1 && word <= maxBuckets;
        }
        if (isComplete())
            return false;
        if (m_digestWords > 0) {
            m_digest[m_digest.size() - std::size_t(m_digestWords)] = word;
            return --m_digestWords > 0 || addKey();
        }
        if (word == 0)
            ++m_bucket;
        else
            m_number = word, m_digestWords = int(m_digest.size());
        return true;
    }

    bool take(const std::uint8_t *words, std::size_t length)
    {
        for (std::size_t i = 0; i + 4 <= length; i += 4) {
            if (!take(loadLittleEndian<std::uint32_t>(words + i)))
                return false;
        }
        return true;
    }

private:
    /// A key of no entry is passed over. More keys than entries are none of ours.
    bool addKey()
    {
        const auto entryCount = std::uint32_t(m_index.count());
        if (m_number <= entryCount)
            m_index.m_keys.insert({m_digest, {m_bucket, std::int32_t(m_number)}});
        return ++m_keyCount <= entryCount;
    }

    ContainerIndex &m_index;
    bool m_hasCount = false;
    std::uint32_t m_bucket = 0;
    std::uint32_t m_number = 0;
    Md5Words m_digest{};
    int m_digestWords = 0; ///< still to come
    std::uint32_t m_keyCount = 0;
};

bool ContainerIndex::read(const PositionedFile &file, std::int64_t offset)
{
    SequentialReader reader(file, offset);
    std::int32_t count;
    std::int16_t headerSize, entrySize;
    std::uint8_t flags;
    if (!reader.read(count) || !reader.read(headerSize) || !reader.read(entrySize)
        || !reader.read(flags) || count < 1 || headerSize < 0 || entrySize < recordSize)
        return false;
    if (headerSize > headerLength && !reader.take(std::size_t(headerSize - headerLength)))
        return false;
    if (std::int64_t(count) * entrySize > reader.left())
        return false;

    m_entries.reserve(std::size_t(count));
    for (std::int32_t i = 0; i < count; ++i) {
        const std::uint8_t *record = reader.take(std::size_t(entrySize));
        if (!record)
            return false;
        add({loadLittleEndian<std::int32_t>(record), loadLittleEndian<std::int32_t>(record + 4),
             (record[8] & isEncipheredBit) != 0, (record[8] & isCompressedBit) != 0});
    }

    std::uint8_t isCompressed;
    std::uint32_t wordCount;
    if (!reader.read(isCompressed) || !reader.read(wordCount))
        return false;

    KeyReader keys(*this);
    if (!(isCompressed & 1)) {
        if (std::int64_t(wordCount) * 4 > reader.left())
            return false;
        for (std::uint32_t word; wordCount > 0; --wordCount) {
            if (!reader.read(word) || !keys.take(word))
                return false;
        }
        return keys.isComplete();
    }

    std::uint32_t packedSize;
    if (!reader.read(packedSize) || packedSize > reader.left())
        return false;
    std::vector<std::uint8_t> packed(packedSize);
    return file.read(file.size() - reader.left(), packed.data(), packed.size())
           && gunzip(packed.data(), packed.size(), std::uint64_t(wordCount) * 4,
                     [&](const std::uint8_t *words, std::size_t length) {
                         return keys.take(words, length);
                     })
           && keys.isComplete();
}

bool ContainerIndex::readOldFormat(const PositionedFile &file, std::int64_t offset)
{
    SequentialReader reader(file, offset);
    std::int32_t count;
    if (!reader.read(count) || count < 1 || std::int64_t(count) * oldRecordSize > reader.left())
        return false;

    m_entries.reserve(std::size_t(count));
    for (std::int32_t i = 0; i < count; ++i) {
        std::int32_t entryOffset;
        std::uint32_t size;
        if (!reader.read(entryOffset) || !reader.read(size))
            return false;
        add({entryOffset, std::int32_t(size & ~oldIsEncipheredBit),
             (size & oldIsEncipheredBit) != 0, false});
    }

    KeyReader keys(*this);
    while (!keys.isComplete()) {
        std::uint32_t word;
        if (!reader.read(word) || !keys.take(word))
            return false;
    }
    return true;
}

std::vector<std::uint8_t> ContainerIndex::toBytes(bool compressKeys) const
{
    std::vector<std::uint8_t> bytes;
    appendLittleEndian(bytes, std::int32_t(count()));
    appendLittleEndian(bytes, std::int16_t(headerLength));
    appendLittleEndian(bytes, std::int16_t(recordSize));
    bytes.push_back(0);
    for (const Entry &entry : m_entries) {
        appendLittleEndian(bytes, entry.offset);
        appendLittleEndian(bytes, entry.size);
        bytes.push_back(std::uint8_t((entry.isEnciphered ? isEncipheredBit : 0)
                                     | (entry.isCompressed ? isCompressedBit : 0)));
    }
    if (m_bucketCount == 0)
        return bytes;

    const std::vector<std::uint8_t> words = keyTable();
    bytes.push_back(compressKeys);
    appendLittleEndian(bytes, std::uint32_t(words.size() / 4));
    if (!compressKeys) {
        bytes.insert(bytes.end(), words.begin(), words.end());
        return bytes;
    }
    const std::vector<std::uint8_t> packed = gzip(words.data(), words.size());
    appendLittleEndian(bytes, std::uint32_t(packed.size()));
    bytes.insert(bytes.end(), packed.begin(), packed.end());
    return bytes;
}

std::vector<std::uint8_t> ContainerIndex::keyTable() const
{
    using KeyedDigest = std::pair<const Md5Words, Key>;
    std::vector<const KeyedDigest *> keys;
    keys.reserve(m_keys.size());
    for (const KeyedDigest &key : m_keys)
        keys.push_back(&key);
    std::sort(keys.begin(), keys.end(), [](const KeyedDigest *a, const KeyedDigest *b) {
        return std::tie(a->second.bucket, a->second.number)
               < std::tie(b->second.bucket, b->second.number);
    });

    std::vector<std::uint8_t> words;
    words.reserve(4 * (1 + std::size_t(m_bucketCount) + 5 * keys.size()));
    appendLittleEndian(words, m_bucketCount);
    std::size_t next = 0;
    for (std::uint32_t bucket = 0; bucket < m_bucketCount; ++bucket) {
        for (; next < keys.size() && keys[next]->second.bucket == bucket; ++next) {
            appendLittleEndian(words, keys[next]->second.number);
            for (std::uint32_t word : keys[next]->first)
                appendLittleEndian(words, word);
        }
        appendLittleEndian(words, std::uint32_t(0));
    }
    return words;
}

int ContainerIndex::find(std::string_view key) const
{
    const auto found = m_keys.find(md5Words(key));
    return found == m_keys.end() ? 0 : found->second.number;
}

void ContainerIndex::addKey(std::string_view key)
{
    m_keys.insert({md5Words(key), {lookup2(key) % m_bucketCount, count()}});
}
