/*
 * Keeps key digests in hash buckets and moves the whole table to and from a binary file. A record
 * goes to the bucket given by its tableIndex modulo the bucket count, and a lookup takes lookup2()
 * of the key modulo the same count, so tableIndex must be that hash value or the record is not
 * found. The file holds three header words and then ten words per record, little-endian when
 * written here. Reading checks the header against the file size and fills a second table, which
 * replaces the current one after the last record has passed.
 */
#include "mapdata/blobHashTable.h"

#include "base/LittleEndian.h"
#include "base/LumError.h"
#include "geometry/containers/HashTable.h"
#include "platform/QtPaths.h"
#include "platform/SafeFile.h"

#include <QFileInfo>
#include <QtEndian>
#include <algorithm>
#include <array>

namespace {

constexpr std::uint32_t magicNumber = 0x00033C01;
// Three words of 4 bytes make the header, and FieldCount is 6 + 4 = 10 words, so 40 bytes a
// record. A new field in the enum has to change recordSize too, as the check of the record count
// divides by it.
constexpr std::int64_t headerSize = 12, recordSize = 40;

/// A record on file: these fields and the four words of the digest, 32 bits each. The three keys
/// are those of the general hash table, which has no key functions here: always 0.
enum Field {
    BucketIndex,
    Key1,
    Key2,
    Key3,
    IndexInBlob,
    IndexInTable,
    Md5Key,
    FieldCount = Md5Key + 4
};
using FileRecord = std::array<std::uint32_t, FieldCount>;

const char *fieldName(std::size_t field)
{
    static const char *const names[] = {"index",       "key1",         "key2",  "key3",
                                        "indexInBlob", "indexInTable", "md5Key"};
    // The four digest words share the last name: field 8 is clamped to 6 and gives "md5Key".
    return names[std::min<std::size_t>(field, Md5Key)];
}

bool writeWord(SafeFile &file, std::uint32_t word)
{
    word = qToLittleEndian(word);
    return file.write(reinterpret_cast<const char *>(&word), sizeof word);
}

struct WordReader
{
    QFile file;
    bool isSwapped = false;

    bool read(std::uint32_t &word)
    {
        char bytes[sizeof word];
        if (file.read(bytes, sizeof bytes) != sizeof bytes)
            return false;
        word = loadLittleEndian<std::uint32_t>(bytes);
        // The word is already in host order as if the file were little-endian, so a file of the
        // other order needs one more swap on any host.
        if (isSwapped)
            word = qbswap(word);
        return true;
    }
};

} // namespace

void blobHashTable::setSize(int expectedCount)
{
    setBucketCount(std::size_t(hashBucketCount(expectedCount)));
}

void blobHashTable::setBucketCount(std::size_t count)
{
    // Clearing first drops the old records. They could not stay where they are, because their
    // bucket depends on the count.
    m_buckets.clear();
    m_buckets.resize(count);
    m_count = 0;
}

void blobHashTable::insert(const Record &record)
{
    // The cast keeps the arithmetic in 32 bits, as in the check in readBinary(). A tableIndex of
    // -1 counts as 4294967295 and goes to bucket 295 of 1000. There must be at least one bucket.
    // No search for an equal digest is made: of two such records, find() meets the one inserted
    // last.
    m_buckets[std::uint32_t(record.tableIndex) % m_buckets.size()].push_front(record);
    ++m_count;
}

int blobHashTable::find(std::string_view key) const
{
    const Md5Words digest = md5Words(key);
    for (const Record &record : m_buckets[lookup2(key) % m_buckets.size()]) {
        // Different keys can share a bucket or even the whole hash value, so the digest decides.
        if (record.md5Key == digest)
            return record.blobIndex;
    }
    return -1;
}

bool blobHashTable::dumpBinary(const std::string &path) const
{
    constexpr char where[] = "blobHashTable::dumpBinary()";
    SafeFile file(resolvePath(QFile::decodeName(path.c_str())));
    // Whoever made the directory may have put a link here that leads to a file of the user's.
    if (QFileInfo(file.fileName()).isSymLink() || !file.open()) {
        LumError(4, where, "File %s not created", path.c_str());
        return false;
    }

    const auto write = [&](std::uint32_t word, const char *name) {
        const bool isWritten = writeWord(file, word);
        if (!isWritten)
            LumError(4, where, "writing of %s failed !", name);
        return isWritten;
    };
    if (!write(magicNumber, "magic number") || !write(std::uint32_t(m_count), "length")
        || !write(std::uint32_t(m_buckets.size()), "l_size"))
        return false;

    for (std::size_t bucket = 0; bucket < m_buckets.size(); ++bucket) {
        for (const Record &record : m_buckets[bucket]) {
            // The braces zero the array, which supplies the three unused keys.
            FileRecord fields{};
            fields[BucketIndex] = std::uint32_t(bucket);
            fields[IndexInBlob] = std::uint32_t(record.blobIndex);
            fields[IndexInTable] = std::uint32_t(record.tableIndex);
            std::copy(record.md5Key.begin(), record.md5Key.end(), &fields[Md5Key]);
            // The order of the enum is the order on file, and readBinary() takes the words back in
            // the same order.
            for (std::size_t i = 0; i < fields.size(); ++i) {
                if (!write(fields[i], fieldName(i)))
                    return false;
            }
        }
    }
    // The returns above leave without a commit, so a half-written dump does not take the place of
    // an existing file.
    if (!file.commit()) {
        LumError(4, where, "File %s not created", path.c_str());
        return false;
    }
    return true;
}

bool blobHashTable::readBinary(const std::string &path)
{
    const auto fail = [](const char *format, const char *name) {
        LumError(4, "blobHashTable::readBinary()", format, name);
        return false;
    };
    // Emptying comes before the first step that can fail, so that each failure below leaves an
    // empty table.
    setSize(0);

    WordReader reader;
    reader.file.setFileName(resolvePath(QFile::decodeName(path.c_str())));
    if (!isPlainFile(path) || !reader.file.open(QIODevice::ReadOnly))
        return fail("File %s not found", path.c_str());

    std::uint32_t magic, count, bucketCount;
    // The magic number is read while isSwapped is still false. It shows the byte order: 0x013C0300
    // is the same number written the other way round, and the words after it are then swapped.
    if (!reader.read(magic) || (magic != magicNumber && magic != qbswap(magicNumber)))
        return fail("Read error: bad %s", "magic number");
    reader.isSwapped = magic != magicNumber;
    // The count is held against the room in the file before the loop relies on it: 92 bytes leave
    // 80 behind the header, enough for 2 records.
    if (!reader.read(count) || count > (reader.file.size() - headerSize) / recordSize)
        return fail("Read error: bad %s", "length");
    // A table is made for its records: far more buckets than those are a damaged count.
    if (!reader.read(bucketCount) || bucketCount == 0
        || bucketCount > std::max<std::uint64_t>(hashBucketCount(100'000), 2ull * count))
        return fail("Read error: bad %s", "l_size");

    blobHashTable table;
    table.setBucketCount(bucketCount);
    for (std::uint32_t i = 0; i < count; ++i) {
        FileRecord fields;
        for (std::size_t field = 0; field < fields.size(); ++field) {
            if (!reader.read(fields[field]))
                return fail("reading of %s failed !", fieldName(field));
        }
        Record record{std::int32_t(fields[IndexInTable]), std::int32_t(fields[IndexInBlob]), {}};
        std::copy_n(&fields[Md5Key], record.md5Key.size(), record.md5Key.begin());
        // The stored bucket must be the one that insert() will choose. This catches damage to
        // either word, and a table index that does not belong to this bucket count.
        if (fields[BucketIndex] != fields[IndexInTable] % bucketCount)
            return fail("reading of %s failed !", fieldName(BucketIndex));
        table.insert(record);
    }
    *this = std::move(table);
    return true;
}
