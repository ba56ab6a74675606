/*
 * Pins down the blobVolume container: its exact bytes, compression, ciphers, continued writing,
 * the old format, and its behaviour on damaged files and at size limits. A container is a header,
 * then the entries, then an index with a record for each entry and a table of hashed keys. The
 * header stores where the index starts, so many tests patch bytes at offsets counted from there.
 * The index is written by writeIndex, by close or when the volume is destroyed, and tests must
 * reach one of these before they reopen the file.
 */
#include "mapdata/blobVolume.h"

#include "mapdata/EntryKey.h"
#include "tests/support/FullDisk.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

// Adds 1 to each block of 256 bytes, so the text doesn't simply repeat: byte 0 is 0 and byte 256
// is 1. Zero bytes occur, so the length must travel with the text.
std::string pattern(int length)
{
    std::string text;
    for (int i = 0; i < length; ++i)
        text += char(i * 7 + i / 256);
    return text;
}

/// Bytes that gzip can't make smaller.
std::string noise(int length)
{
    std::string text;
    std::uint32_t state = 1;
    for (int i = 0; i < length; ++i) {
        // A linear congruential generator that wraps at 32 bits. The fixed start makes each run
        // use the same bytes; the top byte is taken because the low bits repeat after short
        // periods. The first state is 1015568748, which gives byte 60.
        state = state * 1664525 + 1013904223;
        text += char(state >> 24);
    }
    return text;
}

} // namespace

struct BlobVolumeTest : testing::Test
{
    QTemporaryDir dir;
    std::string path = dir.filePath("test.blob").toStdString();

    QByteArray bytes()
    {
        QFile file(QString::fromStdString(path));
        file.open(QIODevice::ReadOnly);
        return file.readAll();
    }
    void setBytes(const QByteArray &bytes)
    {
        QFile file(QString::fromStdString(path));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    static std::string readAll(blobVolume &volume)
    {
        std::string text(std::size_t(std::max(volume.entrySize(), 0)), '\0');
        // A short or failed read gives "?", which equals none of the texts compared here.
        return volume.read(text.data(), int(text.size())) == int(text.size()) ? text : "?";
    }
    static bool write(blobVolume &volume, const char *key, const std::string &text,
                      bool encipher = false)
    {
        // Passes true for compression, so the volume's policy has the final say.
        return volume.writeEntry(key, text.data(), int(text.size()), encipher, true);
    }
};

TEST(EntryKeyTest, hashesAsStoredContainersDo)
{
    // Stored key tables hold these values, so a change to either hash would make the keys of
    // existing containers impossible to find.
    EXPECT_EQ(md5Words("abc"), (Md5Words{0x98500190, 0xB04FD23C, 0x7D3F96D6, 0x727FE128}));
    EXPECT_EQ(lookup2("abc"), 1377338117u);
}

TEST_F(BlobVolumeTest, aContainerHasTheDocumentedBytes)
{
    {
        blobVolume volume(path, blobVolume::Create, blobVolume::NeverCompress);
        EXPECT_TRUE(volume.reserveEntries(1));
        EXPECT_FALSE(volume.reserveEntries(1)) << "the table has its buckets";
        EXPECT_TRUE(write(volume, nullptr, "0123456789"));
        EXPECT_TRUE(volume.close());
    }
    // After four identifying bytes comes the index offset: 0x19 is 25, the 15 header bytes plus 10
    // bytes of text. Numbers are little-endian.
    const QByteArray header = QByteArray::fromHex("78aba007"
                                                  "19000000"
                                                  "050003000300"
                                                  "00");
    // One entry, 3 more bytes of index header and 9 bytes for each record. The record itself holds
    // offset 15, length 10 and a final byte.
    const QByteArray records = QByteArray::fromHex("01000000"
                                                   "0300"
                                                   "0900"
                                                   "00"
                                                   "0f000000"
                                                   "0a000000"
                                                   "00");
    // The key table has two words: one bucket, and the zero that ends it. In all, 15 header bytes,
    // 10 of text, 18 of index and 13 of key table make 56.
    EXPECT_EQ(bytes(), header + "0123456789" + records
                           + QByteArray::fromHex("00"
                                                 "02000000"
                                                 "01000000"
                                                 "00000000"));
    EXPECT_EQ(bytes().size(), 56);

    QFile::remove(QString::fromStdString(path));
    {
        blobVolume volume(path, blobVolume::Create, blobVolume::NeverCompress);
        volume.reserveEntries(1);
        EXPECT_TRUE(write(volume, "abc", "0123456789"));
    }
    // The key adds five words to the table, the entry number 1 and the four MD5 words, so the
    // count rises from 2 to 7. The closing zero of the bucket stays.
    EXPECT_EQ(bytes(), header + "0123456789" + records
                           + QByteArray::fromHex("00"
                                                 "07000000"
                                                 "01000000"
                                                 "01000000"
                                                 "900150983cd24fb0d6963f7d28e17f72"
                                                 "00000000"));
}

TEST_F(BlobVolumeTest, entriesComeBackWhateverTheirForm)
{
    for (const int policy : {0, 1, 2, 3}) {
        for (const bool usesStreamCipher : {false, true}) {
            SCOPED_TRACE(testing::Message() << "policy " << policy << ", " << usesStreamCipher);
            QFile::remove(QString::fromStdString(path));
            blobVolume volume(path, blobVolume::Create, policy);
            volume.useStreamCipher = usesStreamCipher;
            const std::string texts[] = {pattern(10'000), std::string(5'000, 'x'), noise(3'000),
                                         ""};
            // Each text is written twice, plain under the even key and enciphered under the odd
            // one: key 5 is texts[2], the noise, enciphered.
            for (int i = 0; i < 8; ++i)
                EXPECT_TRUE(write(volume, std::to_string(i).c_str(), texts[i / 2], i % 2));
            EXPECT_FALSE(write(volume, "3", "a second entry of this key"));
            EXPECT_FALSE(volume.openEntry("0")) << "not while creating";
            ASSERT_TRUE(volume.close());

            ASSERT_TRUE(volume.open(path, blobVolume::Read));
            EXPECT_FALSE(write(volume, "new", "text"));
            for (int i = 0; i < 8; ++i) {
                ASSERT_TRUE(volume.openEntry(std::to_string(i).c_str()));
                EXPECT_EQ(volume.currentEntry, i + 1);
                EXPECT_EQ(volume.entrySize(), int(texts[i / 2].size()));
                EXPECT_TRUE(texts[i / 2].empty() || readAll(volume) == texts[i / 2]);
                char rest;
                // At the end of an entry read gives 0, which differs from the -1 for no selection
                // below.
                EXPECT_EQ(volume.read(&rest, 1), 0);
            }
            EXPECT_EQ(volume.lookup("8"), 0);
            // A failed openEntry also drops the earlier selection, so the next read has no entry
            // to serve.
            EXPECT_FALSE(volume.openEntry("8"));
            EXPECT_EQ(volume.read(&volume, 1), -1) << "nothing is selected";
            // Still 8, so the refused second "3" has taken no entry number.
            EXPECT_EQ(volume.lookup(nullptr), 8);
        }
    }
}

TEST_F(BlobVolumeTest, compressesOnlyWhatPays)
{
    struct Case
    {
        const char *name;
        int policy;
        std::string text;
        bool isCompressed;
    };
    const Case cases[] = {
        {"too short", 2, std::string(49, 'x'), false},
        {"just long enough", 2, std::string(50, 'x'), true},
        {"no gain", 2, noise(1000), false},
        {"never", 0, std::string(1000, 'x'), false},
        {"as asked", 1, std::string(1000, 'x'), true},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        QFile::remove(QString::fromStdString(path));
        blobVolume volume(path, blobVolume::Create, c.policy);
        volume.reserveEntries(1);
        ASSERT_TRUE(write(volume, nullptr, c.text));
        ASSERT_TRUE(volume.close());
        // The first entry starts right after the 15 header bytes. A compressed one begins with its
        // stored length in 4 bytes, followed by the gzip mark 1f 8b; an uncompressed one is the
        // bare text.
        const QByteArray entry = bytes().mid(15);
        // c_str() compares only up to the first zero byte. The noise starts with byte 60, so its
        // prefix isn't empty.
        EXPECT_EQ(entry.startsWith(c.text.c_str()), !c.isCompressed);
        EXPECT_EQ(entry.mid(4, 2) == QByteArray::fromHex("1f8b"), c.isCompressed);
    }
}

TEST_F(BlobVolumeTest, streamCipheredEntriesAreReadableFromAnywhere)
{
    const std::string text = noise(20'000);
    // Update creates the missing file and, unlike Create, lets entries be read while the volume is
    // still open for writing.
    blobVolume volume(path, blobVolume::Update, blobVolume::NeverCompress);
    volume.useStreamCipher = true;
    // Keeps "map" from starting right after the header, so positions within the entry and within
    // the file differ.
    ASSERT_TRUE(write(volume, "first", "other bytes", true));
    ASSERT_TRUE(write(volume, "map", text, true));
    EXPECT_FALSE(bytes().contains(QByteArray(text.data() + 100, 20)));

    ASSERT_TRUE(volume.openEntry("map"));
    std::string part(100, '\0');
    EXPECT_TRUE(volume.seek(4321));
    EXPECT_EQ(volume.read(part.data(), 100), 100);
    EXPECT_EQ(part, text.substr(4321, 100));
    EXPECT_EQ(volume.tell(), 4421);
    EXPECT_EQ(volume.read(part.data(), 100), 100);
    EXPECT_EQ(part, text.substr(4421, 100));
    // The entry's size is already out of range as a position.
    EXPECT_FALSE(volume.seek(20'000));
    EXPECT_FALSE(volume.seek(-1));

    // The flag also governs reading, so a reader must set it as the writer did. Without it, a
    // request for 100 of the 20,000 bytes fails and the position stays at 0.
    volume.useStreamCipher = false;
    volume.seek(0);
    EXPECT_EQ(volume.read(part.data(), 100), -1) << "AES comes whole or not at all";
    EXPECT_EQ(volume.tell(), 0);
}

TEST_F(BlobVolumeTest, anExistingContainerIsContinued)
{
    for (const int mode : {1, 2}) {
        QFile::remove(QString::fromStdString(path));
        {
            blobVolume volume(path, mode, blobVolume::CompressAlways);
            ASSERT_TRUE(write(volume, "one", std::string(500, '1')));
            // An index written midway must not prevent further entries; "two" has to appear in the
            // one written at the end.
            ASSERT_TRUE(volume.writeIndex());
            ASSERT_TRUE(write(volume, "two", "2"));
        }
        {
            blobVolume volume(path, mode, blobVolume::NeverCompress);
            EXPECT_FALSE(write(volume, "one", "again"));
            ASSERT_TRUE(write(volume, "three", std::string(500, '3')));
        }
        EXPECT_LT(bytes().size(), 3000) << "it keeps its policy";
        blobVolume volume(path, blobVolume::Read, 0);
        ASSERT_TRUE(volume.openEntry("one"));
        EXPECT_EQ(readAll(volume), std::string(500, '1'));
        // Numbers run on across sessions in writing order: "one" is 1, "two" is 2 and "three" is
        // 3. The refused second "one" takes none, so 4 doesn't exist.
        ASSERT_TRUE(volume.openEntryByNumber(2));
        EXPECT_EQ(readAll(volume), "2");
        ASSERT_TRUE(volume.openEntry("three"));
        EXPECT_EQ(readAll(volume), std::string(500, '3'));
        EXPECT_FALSE(volume.openEntryByNumber(4));
    }
}

TEST_F(BlobVolumeTest, aContainerWithoutEntriesIsClosedButNotReadable)
{
    blobVolume volume(path, blobVolume::Create, blobVolume::NeverCompress);
    EXPECT_FALSE(volume.writeIndex());
    EXPECT_TRUE(volume.close());
    EXPECT_FALSE(volume.close());
    // Only the header remains, as no index is written without entries, and opening for reading
    // needs one.
    EXPECT_EQ(bytes().size(), 15);
    EXPECT_FALSE(volume.open(path, blobVolume::Read));
}

TEST_F(BlobVolumeTest, readsTheOldFormatAndWiderIndexes)
{
    // A key as the table stores it: entry number 1, then the 16 bytes of the MD5 of "abc".
    const QByteArray keyOfAbc = QByteArray::fromHex("01000000900150983cd24fb0d6963f7d28e17f72");
    const QByteArray zero(4, '\0');
    // The old header has 8 bytes, so "hello" starts at 8 and the index at 13. Its records are just
    // offset and length, followed directly by the bucket count and the keys.
    setBytes(QByteArray::fromHex("73aba007"
                                 "0d000000")
             + "hello"
             + QByteArray::fromHex("01000000"
                                   "08000000"
                                   "05000000"
                                   "01000000")
             + keyOfAbc + zero);
    blobVolume volume;
    EXPECT_FALSE(volume.open(path, blobVolume::Update));
    EXPECT_FALSE(volume.open(path, blobVolume::Create));
    ASSERT_TRUE(volume.open(path, blobVolume::Read));
    ASSERT_TRUE(volume.openEntry("abc"));
    EXPECT_EQ(readAll(volume), "hello");
    volume.close();

    // Builds a current container whose index header and records may be longer than usual. The
    // index starts at 20, 15 header bytes plus 5 of text.
    const auto container = [&](const char *headerLength, const char *recordSize,
                               const QByteArray &extraHeader, const QByteArray &extraRecord) {
        return QByteArray::fromHex("78aba007"
                                   "14000000"
                                   "050003000300"
                                   "00")
               + "hello" + QByteArray::fromHex("01000000") + QByteArray::fromHex(headerLength)
               + QByteArray::fromHex(recordSize) + '\0' + extraHeader
               + QByteArray::fromHex("0f00000005000000"
                                     "00")
               + extraRecord
               + QByteArray::fromHex("00"
                                     "07000000"
                                     "01000000")
               + keyOfAbc + zero;
    };
    // Two extra header bytes make 5 and three extra record bytes make 12. A reader must step by
    // the stored sizes and pass over what it doesn't know.
    setBytes(container("0500", "0c00", "??", "???"));
    ASSERT_TRUE(volume.open(path, blobVolume::Read));
    ASSERT_TRUE(volume.openEntry("abc"));
    EXPECT_EQ(readAll(volume), "hello");
    volume.close();

    // 8 bytes can't hold the 9 that a record needs, so opening already fails.
    setBytes(container("0300", "0800", "", ""));
    EXPECT_FALSE(volume.open(path, blobVolume::Read));
}

TEST_F(BlobVolumeTest, damagedContainersGiveNoEntry)
{
    {
        blobVolume volume(path, blobVolume::Create, blobVolume::CompressAlways);
        volume.reserveEntries(10);
        write(volume, "abc", std::string(1000, 'x'));
    }
    const QByteArray sound = bytes();
    // Takes only the low byte of the index offset, which is enough while the offset stays below
    // 128. The 1000 equal bytes compress far enough for that.
    const int index = sound.mid(4, 1)[0];

    struct Case
    {
        const char *fault;
        int offset;
        const char *bytes;
        bool opens;
    };
    // From the start of the index, the record's offset lies at 9, its length at 13, the number of
    // key words at 19 and the key table at 23. Length e7030000 is 999, one less than was stored.
    const Case cases[] = {
        {"index beyond the end", 4, "ffffff7f", false},
        {"index in the header", 4, "07000000", false},
        {"later version", 12, "0400", false},
        {"two billion entries", index, "ffffff7f", false},
        {"no entries", index, "00000000", false},
        {"negative entry offset", index + 9, "00000080", true},
        {"entry of 2 GiB", index + 13, "ffffff7f", true},
        {"entry shorter than stored", index + 13, "e7030000", true},
        {"stored length of 2 GiB", 15, "ffffff7f", true},
        {"negative stored length", 15, "ffffffff", true},
        {"damaged gzip data", 30, "ffffffff", true},
        {"four billion key words", index + 19, "ffffffff", false},
        {"key table longer than the file", index + 23, "ffffffff", false},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        QByteArray damaged = sound;
        const QByteArray patch = QByteArray::fromHex(c.bytes);
        // Patches a fresh copy of equal length, so faults don't add up and the other offsets stay
        // valid.
        setBytes(damaged.replace(c.offset, patch.size(), patch));
        blobVolume volume;
        EXPECT_EQ(volume.open(path, blobVolume::Read), c.opens);
        std::string buffer(2000, '\0');
        // Where the container opens, either openEntry or read may refuse the entry. The buffer has
        // room for twice its size.
        EXPECT_FALSE(volume.openEntry("abc") && volume.read(buffer.data(), 2000) != -1);
    }

    // The index comes last, so a file that lacks even one byte must not open.
    for (int length = 0; length < sound.size(); ++length) {
        setBytes(sound.left(length));
        EXPECT_FALSE(blobVolume().open(path, blobVolume::Read)) << "cut after " << length;
    }
}

TEST_F(BlobVolumeTest, anEndlessKeyTableIsNoTable)
{
    // A few kilobytes that unpack to four megabytes, announced as few.
    blobVolume source(path, blobVolume::Create, blobVolume::CompressAlways);
    source.reserveEntries(1'000'000);
    write(source, "abc", "text");
    source.close();
    QByteArray file = bytes();
    const int words = file.mid(4, 1)[0] + 19;
    // Announces 64 words for a table that unpacks to about a million. Unpacking must stop at the
    // announced size and reject the container.
    setBytes(file.replace(words, 4, QByteArray::fromHex("40000000")));
    EXPECT_FALSE(source.open(path, blobVolume::Read));
}

TEST_F(BlobVolumeTest, noEntryEndsBeyondTwoGibibytes)
{
    blobVolume volume(path, blobVolume::Create, blobVolume::NeverCompress);
    volume.reserveEntries(1);
    write(volume, nullptr, "text");
    volume.close();
    // The same container with its index close to the limit; the gap takes no room on disk.
    const QByteArray index = bytes().mid(19);
    // 15 below the largest int, 0x7FFFFFFF. A new entry starts where the index was, so 15 bytes
    // end exactly at the limit and 16 would pass it. Writing the int's own bytes relies on a
    // little-endian machine.
    const int offset = 0x7FFFFFF0;
    QFile file(QString::fromStdString(path));
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    file.seek(4);
    file.write(reinterpret_cast<const char *>(&offset), 4);
    file.seek(offset);
    file.write(index);
    file.close();

    ASSERT_TRUE(volume.open(path, blobVolume::Update));
    EXPECT_FALSE(write(volume, nullptr, std::string(16, 'x')));
    EXPECT_TRUE(write(volume, nullptr, std::string(15, 'x')));
    EXPECT_TRUE(volume.openEntryByNumber(1));
    EXPECT_EQ(readAll(volume), "text");
}

TEST_F(BlobVolumeTest, anIndexThatCannotBeWrittenIsNoSuccess)
{
    blobVolume volume(path, blobVolume::Create, blobVolume::NeverCompress);
    ASSERT_TRUE(write(volume, "abc", "text"));

    // The optional limits the FullDisk to the write and the close. Both results are kept and
    // checked only after it has ended.
    std::optional<FullDisk> full(bytes().size());
    const bool isWritten = write(volume, "def", "more");
    const bool isClosed = volume.close();
    full.reset();

    EXPECT_FALSE(isWritten);
    EXPECT_FALSE(isClosed);
}
