/*
 * Stores entries one behind another in a single file, with the index behind the last of them and
 * the index position in the header. m_indexOffset is both the end of the entries and the start of
 * the index, so a new entry goes over an index written earlier, and writeIndex() or close() has to
 * write it again. Writing compresses first, then enciphers, then puts a plain length word in front
 * of compressed data; reading undoes this in reverse. To read, an entry is selected first, and
 * currentEntry and m_position then carry the state from one call to the next.
 */
#include "mapdata/blobVolume.h"

#include "base/CipherKeys.h"
#include "base/LittleEndian.h"
#include "mapdata/BlobPair.h"
#include "mapdata/Gzip.h"
#include "mapdata/StreamCipher.h"

#include <cryptopp/aes.h>
#include <cryptopp/modes.h>

#include <algorithm>
#include <limits>

namespace {

constexpr std::uint32_t magicNumber = 0x07A0AB78, oldMagicNumber = 0x07A0AB73;
constexpr int indexOffsetPosition = 4;
// 15 bytes are the magic number (4), the index offset (4), three version words (6) and the policy
// (1). The old header ends after the offset.
constexpr int headerSize = 15, oldHeaderSize = 8;
constexpr std::int16_t version[] = {5, 3, 3};

constexpr std::uint32_t defaultBucketCount = 100'000;
constexpr int minCompressedLength = 50;
constexpr int lengthWordSize = 4;
// The packed form must be at least two bytes shorter even with its length word: 100 bytes are
// stored compressed if they pack into 94 or fewer.
constexpr int minSaving = lengthWordSize + 2;
// The highest expansion that deflate can reach, used to bound the size an entry may claim.
constexpr std::int64_t maxDeflateRatio = 1032;

// Keying takes longer than a small entry does, so each thread keeps its ciphers.

void transformWithStreamCipher(std::uint8_t *data, int length, int position)
{
    thread_local StreamCipher cipher(CipherKeys::get().container);
    // The position counts from the start of the entry's data, not of the file. A part read from
    // the middle thus meets the same key stream as when the entry was written from 0.
    cipher.seek(std::uint64_t(position));
    cipher.transform(data, std::size_t(length));
}

using AesEncryption = CryptoPP::CFB_Mode<CryptoPP::AES>::Encryption;
using AesDecryption = CryptoPP::CFB_Mode<CryptoPP::AES>::Decryption;

// CFB carries feedback from one call into the next. Resynchronize() sets the kept cipher back to
// its start, so an entry does not depend on what this thread processed before it. Each direction
// has its own cipher object, as each is its own instance of the template.
template <class Aes>
void transformWithAes(std::uint8_t *data, int length)
{
    constexpr int keySize = 16;
    thread_local Aes cipher(CipherKeys::get().container, keySize, CipherKeys::get().container);
    cipher.Resynchronize(CipherKeys::get().container, keySize);
    cipher.ProcessData(data, data, std::size_t(length));
}

} // namespace

bool blobVolume::isContainer(const std::string &path)
{
    PositionedFile file;
    std::uint8_t start[4];
    if (!file.openForReading(path) || !file.read(0, start, sizeof start))
        return false;
    const auto magic = loadLittleEndian<std::uint32_t>(start);
    return magic == magicNumber || magic == oldMagicNumber;
}

blobVolume::blobVolume() = default;

blobVolume::blobVolume(const std::string &path, int mode, int policy)
{
    open(path, mode, policy);
}

blobVolume::~blobVolume()
{
    close();
}

bool blobVolume::open(const std::string &path, int mode, int policy)
{
    if (isOpen())
        return false;

    m_mode = mode;
    // An old header holds no policy, so this value stays in force for such a file.
    m_policy = NeverCompress;
    // This is asked before the file is opened for writing, as the answer decides between
    // continuing a container and writing a new header.
    const bool exists = m_file.openForReading(path);
    if (mode != Read)
        m_file.openForWriting(path);
    if (!m_file.isOpen())
        return false;
    if (exists ? readHeader() : createFile(policy))
        return true;

    // The index may be partly filled by now, so it is dropped with the file. A blob pair is tried
    // just for reading, and not for a file that has a container's magic number but is damaged.
    m_file.close();
    m_index = {};
    if (mode == Read && !isContainer(path))
        m_blobPair = BlobPair::open(path);
    return isOpen();
}

bool blobVolume::createFile(int policy)
{
    std::vector<std::uint8_t> header;
    appendLittleEndian(header, magicNumber);
    // The offset of a new container points right behind the header: there are no entries yet.
    appendLittleEndian(header, std::int32_t(headerSize));
    for (std::int16_t word : version)
        appendLittleEndian(header, word);
    header.push_back(std::uint8_t(policy));

    m_policy = policy;
    m_indexOffset = headerSize;
    return m_file.write(0, header.data(), header.size());
}

bool blobVolume::readHeader()
{
    std::uint8_t header[headerSize];
    // The short header is read first, because an old container may be smaller than the 15 bytes of
    // the present one.
    if (!m_file.read(0, header, oldHeaderSize))
        return false;
    m_indexOffset = loadLittleEndian<std::int32_t>(header + indexOffsetPosition);
    // A smaller offset would put the index, and later new entries, into the header.
    if (m_indexOffset < oldHeaderSize)
        return false;

    const auto magic = loadLittleEndian<std::uint32_t>(header);
    // The old format can be read but not continued.
    if (magic == oldMagicNumber)
        return m_mode == Read && m_index.readOldFormat(m_file, m_indexOffset);
    if (magic != magicNumber || !m_file.read(0, header, headerSize))
        return false;

    const auto versionWord = [&](int i) {
        return loadLittleEndian<std::int16_t>(header + oldHeaderSize + 2 * i);
    };
    // The first two words are lower bounds and the third is an upper one: 5, 4, 2 passes, while 5,
    // 2, 3 and 5, 3, 4 do not.
    if (versionWord(0) < version[0] || versionWord(1) < version[1] || versionWord(2) > version[2])
        return false;
    // Two bits can also give 3, which writeEntry() treats like CompressAlways.
    m_policy = header[headerSize - 1] & 3;
    return m_index.read(m_file, m_indexOffset);
}

bool blobVolume::close()
{
    if (!isOpen())
        return false;
    // The index needs the open file and so comes first. The file is closed even if that write
    // fails. useStreamCipher keeps its value for the next open().
    const bool isComplete = !canWrite() || writeIndexBlock();
    m_file.close();
    m_index = {};
    m_blobPair.reset();
    currentEntry = 0;
    m_position = 0;
    return isComplete;
}

bool blobVolume::reserveEntries(int count)
{
    // The bucket count is fixed once it is set, whether by an earlier call, by the first entry or
    // by the index of an existing container.
    if (!canWrite() || count < 1 || std::uint32_t(count) > ContainerIndex::maxBuckets
        || m_index.bucketCount() > 0)
        return false;
    m_index.setBucketCount(std::uint32_t(count));
    return true;
}

bool blobVolume::writeEntry(const char *key, const void *data, int length, bool encipher,
                            bool compress)
{
    if (!canWrite() || !data || length < 0)
        return false;
    if (m_index.bucketCount() == 0)
        m_index.setBucketCount(defaultBucketCount);
    if (key && m_index.find(key) != 0)
        return false;

    // The entry records the length before compression, which is what entrySize() reports and what
    // a reader must have room for.
    Entry entry{m_indexOffset, length, encipher, false};
    std::vector<std::uint8_t> stored;
    const bool isWorthTrying =
        m_policy >= CompressAlways || (m_policy == CompressOnRequest && compress);
    if (isWorthTrying && length >= minCompressedLength) {
        stored = gzip(data, std::size_t(length));
        // An empty result from gzip() falls back to the plain bytes, as does one that saves too
        // little.
        entry.isCompressed = !stored.empty() && int(stored.size()) + minSaving <= length;
    }
    if (!entry.isCompressed) {
        const auto *bytes = static_cast<const std::uint8_t *>(data);
        stored.assign(bytes, bytes + length);
    }
    if (encipher)
        this->encipher(stored.data(), int(stored.size()));
    // The length word is added after enciphering and stays readable, since readUnpacked() needs it
    // to know how many bytes to decipher.
    if (entry.isCompressed) {
        std::vector<std::uint8_t> lengthWord;
        appendLittleEndian(lengthWord, std::int32_t(stored.size()));
        stored.insert(stored.begin(), lengthWord.begin(), lengthWord.end());
    }

    // The sum is formed in 64 bits, as it may exceed the 32-bit offset that the header and
    // m_indexOffset can hold.
    if (std::int64_t(m_indexOffset) + std::int64_t(stored.size())
            > std::numeric_limits<std::int32_t>::max()
        || !m_file.write(m_indexOffset, stored.data(), stored.size()))
        return false;
    // Offset and index change after the write has succeeded. After a failed one, the next entry
    // starts at the same place.
    m_indexOffset += std::int32_t(stored.size());
    m_index.add(entry);
    if (key)
        m_index.addKey(key);
    return true;
}

bool blobVolume::writeIndex()
{
    // Without entries the header is still brought up to date, but the result is false.
    return canWrite() && writeIndexBlock() && m_index.count() > 0;
}

/// A container without entries has no index block.
bool blobVolume::writeIndexBlock()
{
    std::vector<std::uint8_t> offset;
    appendLittleEndian(offset, m_indexOffset);
    if (!m_file.write(indexOffsetPosition, offset.data(), offset.size()))
        return false;
    if (m_index.count() == 0)
        return true;
    const std::vector<std::uint8_t> index = m_index.toBytes(m_policy != NeverCompress);
    return m_file.write(m_indexOffset, index.data(), index.size());
}

int blobVolume::lookup(const char *key) const
{
    if (m_blobPair)
        return key ? m_blobPair->lookup(key) : 0;
    if (key)
        return m_index.find(key);
    return m_index.count() > 0 ? m_index.count() : -1;
}

bool blobVolume::contains(const char *key) const
{
    // The test for null matters: lookup() would answer it with the number of the last entry.
    return key && lookup(key) > 0;
}

bool blobVolume::isValidEntry(int number) const
{
    return number >= 1 && number <= (m_blobPair ? m_blobPair->count() : m_index.count());
}

bool blobVolume::openEntry(const char *key)
{
    // A missing key gives 0 or -1, and select() takes both as no entry and clears the previous
    // selection.
    return select(lookup(key));
}

bool blobVolume::openEntryByNumber(int number)
{
    return select(isValidEntry(number) ? number : 0);
}

bool blobVolume::select(int number)
{
    // Numbers count from 1 and the vector from 0. There is no upper bound here, so callers pass a
    // number that lookup() or isValidEntry() has vouched for.
    const bool exists = canRead() && number > 0
                        && (m_blobPair || fitsFile(m_index.entries()[std::size_t(number - 1)]));
    currentEntry = exists ? number : 0;
    m_position = 0;
    return exists;
}

/// Callers allocate what entrySize() says, so a damaged size must not get that far.
bool blobVolume::fitsFile(const Entry &entry) const
{
    // With an entry at 1000 and the index at 1100 there is room for 100 bytes: a plain entry may
    // claim up to 100, a compressed one up to 103,200. An entry that starts behind the index has
    // negative room and fails for any size.
    const std::int64_t room = std::int64_t(m_indexOffset) - entry.offset;
    return entry.offset >= 0 && entry.size >= 0
           && entry.size <= (entry.isCompressed ? room * maxDeflateRatio : room);
}

int blobVolume::entrySize() const
{
    // currentEntry is a public field that callers can set, so its range is checked before it
    // serves as an index.
    if (!canRead() || m_blobPair || !isValidEntry(currentEntry))
        return -1;
    return m_index.entries()[std::size_t(currentEntry - 1)].size;
}

bool blobVolume::seek(int position)
{
    // The end itself is no valid target, so an empty entry refuses even 0. A blob pair knows no
    // sizes and accepts any position from 0 on.
    if (!canRead() || currentEntry == 0 || position < 0 || (!m_blobPair && position >= entrySize()))
        return false;
    m_position = position;
    return true;
}

int blobVolume::tell() const
{
    return canRead() && currentEntry != 0 ? m_position : -1;
}

int blobVolume::read(void *buffer, int length)
{
    if (!canRead() || !isValidEntry(currentEntry) || length < 1)
        return -1;
    // Without a known size there is no shortening at the end: the full length is delivered or the
    // call fails.
    if (m_blobPair) {
        if (!buffer || !m_blobPair->read(currentEntry, m_position, length, buffer))
            return -1;
        m_position += length;
        return length;
    }

    const Entry &entry = m_index.entries()[std::size_t(currentEntry - 1)];
    // At position 90 of 100 bytes, a request for 30 delivers 10 and the next one returns 0.
    const int count = std::min(length, entry.size - m_position);
    if (count == 0)
        return 0;
    const bool comesInParts = !entry.isCompressed && (!entry.isEnciphered || useStreamCipher);
    // An entry that must come whole needs position 0 and a buffer for its full size: with 80
    // bytes, a request for 50 fails and one for 200 delivers 80.
    if (!buffer || (count < entry.size && !comesInParts))
        return -1;

    if (entry.isCompressed) {
        if (!readUnpacked(entry, buffer))
            return -1;
    } else {
        if (!m_file.read(std::int64_t(entry.offset) + m_position, buffer, std::size_t(count)))
            return -1;
        if (entry.isEnciphered)
            decipher(static_cast<std::uint8_t *>(buffer), count, m_position);
    }
    m_position += count;
    return count;
}

/// Reads the length word and the packed bytes behind it at once: they end where the next entry
/// begins.
bool blobVolume::readUnpacked(const Entry &entry, void *buffer)
{
    // As a vector index, the number of this entry is already that of the next one, since numbers
    // count from 1.
    const auto next = std::size_t(currentEntry);
    std::int64_t end = m_indexOffset;
    // A following entry that does not lie behind this one cannot mark its end, so the start of the
    // index serves instead.
    if (next < m_index.entries().size() && m_index.entries()[next].offset > entry.offset)
        end = std::min<std::int64_t>(end, m_index.entries()[next].offset);
    if (end - entry.offset <= lengthWordSize)
        return false;
    m_packed.resize(std::size_t(end - entry.offset));
    if (!m_file.read(entry.offset, m_packed.data(), m_packed.size()))
        return false;

    const auto length = loadLittleEndian<std::int32_t>(m_packed.data());
    // If this entry starts at 200 and the next at 260, the length word may say 56 at most.
    if (length < 1 || length > end - entry.offset - lengthWordSize)
        return false;
    std::uint8_t *packed = m_packed.data() + lengthWordSize;
    if (entry.isEnciphered)
        decipher(packed, length, 0);
    // The buffer has room for entry.size bytes, because read() refuses a shorter request for a
    // compressed entry.
    return gunzip(packed, std::size_t(length), buffer, std::size_t(entry.size));
}

// The index is told that an entry is enciphered, not by which cipher. useStreamCipher must
// therefore have the same value when the entry is read as when it was written.
void blobVolume::encipher(std::uint8_t *data, int length) const
{
    if (useStreamCipher)
        transformWithStreamCipher(data, length, 0);
    else
        transformWithAes<AesEncryption>(data, length);
}

void blobVolume::decipher(std::uint8_t *data, int length, int position) const
{
    if (useStreamCipher)
        transformWithStreamCipher(data, length, position);
    else
        transformWithAes<AesDecryption>(data, length);
}
