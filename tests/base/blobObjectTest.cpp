/*
 * Exercises an archive made of two files: the data, with its entries one after the other, and a
 * ".blobDir" directory holding offset, size and cipher flag of the entries. The fixture gives
 * every test a fresh temporary folder, and its helpers read and write raw bytes, so that tests can
 * compare the exact layout or plant a stale, swapped or damaged directory. Many tests let the
 * writing object go out of scope and then look at the files or open them with a new object.
 */
#include "base/blobObject.h"

#include "Reported.h"
#include "tests/support/FullDisk.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

struct blobObjectTest : testing::Test
{
    QTemporaryDir dir;
    // Built from dir, so it has to be declared after it.
    const std::string name = dir.filePath("tiles.blob").toStdString();

    // An empty extension means the data file, ".blobDir" its directory. A file that cannot be
    // opened gives "missing", which keeps it apart from an empty one.
    QByteArray read(const char *extension = "") const
    {
        QFile file(QString::fromStdString(name + extension));
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("missing");
    }

    // Replaces the former content, and the file is closed on return. The return type must stay
    // void because ASSERT_TRUE leaves the function with a plain return.
    void write(const QByteArray &bytes, const char *extension = "") const
    {
        QFile file(QString::fromStdString(name + extension));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }

    /// A plain entry "plain" and an enciphered one "ciphers".
    void writeTwoEntries() const
    {
        blobObject blob(name);
        EXPECT_EQ(blob.append("plain", 5, false), 0);
        EXPECT_EQ(blob.append("ciphers", 7, true), 1);
    }
};

using Bytes = std::optional<std::string>;

// Little-endian 32-bit numbers: the magic number 0x00033C01, the count 2, then offset, size and
// cipher flag per entry: 0, 5, 0 and 5, 7, 1. That makes 8 + 2 * 12 = 32 bytes; fromHex() skips
// the blanks.
const QByteArray twoEntries = QByteArray::fromHex("013C0300 02000000"
                                                  "00000000 05000000 00000000"
                                                  "05000000 07000000 01000000");

} // namespace

TEST_F(blobObjectTest, keepsEntriesAndDirectoryInTheirLayout)
{
    {
        // Opening and closing is enough to create both files.
        blobObject empty(name);
    }
    EXPECT_EQ(read(), "");
    EXPECT_EQ(read(".blobDir"), QByteArray::fromHex("013C030000000000"));

    writeTwoEntries();
    EXPECT_EQ(read(".blobDir"), twoEntries);
    EXPECT_EQ(read().left(5), "plain");
    // Enciphering keeps the length: 5 + 7 = 12.
    EXPECT_EQ(read().size(), 12);

    blobObject blob(name);
    EXPECT_EQ(blob.blobread(0), Bytes("plain"));
    EXPECT_EQ(blob.blobread(1), Bytes("ciphers"));
    // An empty entry is refused and uses up no index, so the next one gets 2.
    EXPECT_EQ(blob.append("", 0, false), -1);
    EXPECT_EQ(blob.append("more", 4, false), 2);
    EXPECT_EQ(blob.blobread(2), Bytes("more"));
}

TEST_F(blobObjectTest, readsPartsButNothingBeyondAnEntry)
{
    writeTwoEntries();
    blobObject blob(name);
    // Zeroed and one longer than needed, so that the three bytes read end in a terminator for
    // EXPECT_STREQ.
    char buffer[6] = {};
    blobObject::Range where;
    EXPECT_TRUE(blob.blobread(0, where, 2, 3, buffer));
    EXPECT_STREQ(buffer, "ain");
    EXPECT_EQ(where.offset, 2);
    EXPECT_EQ(where.length, 3);

    const std::string text = reported([&] {
        EXPECT_FALSE(blob.blobread(0, where, 3, 3, buffer));
        // Cut to 32 bits, 4 + 0xFFFFFFFE would be 2 and pass for a range inside the five bytes of
        // the entry.
        EXPECT_FALSE(blob.blobread(0, where, 4, 0xFFFFFFFE, buffer)); // their sum has 33 bits
        EXPECT_FALSE(blob.blobread(2, where, 0, 0, buffer));
    });
    EXPECT_EQ(text, "\nError in blobObject::blobread: offset read out of range\n"
                    "\nError in blobObject::blobread: offset read out of range\n"
                    "\nError in blobObject::blobread: Read index out of range\n");
    // Refused reads leave the object usable.
    EXPECT_EQ(blob.blobread(0), Bytes("plain"));
}

TEST_F(blobObjectTest, readingLeavesBothFilesAlone)
{
    writeTwoEntries();
    // The directory counts two entries, so the extra bytes are ignored when reading. Writing the
    // directory anew could drop them, which makes them a sign that reading wrote nothing.
    const QByteArray stale = twoEntries + "old rest";
    write(stale, ".blobDir");
    blobObject(name).blobread(0);
    EXPECT_EQ(read(".blobDir"), stale);
}

/// After a crash the data file is longer than its directory tells.
TEST_F(blobObjectTest, aNewEntryStandsWhereTheDirectorySays)
{
    writeTwoEntries();
    // The data now has 22 bytes, but the directory ends at 12. Writing at the end of the file
    // while noting offset 12 would make entry 2 read "los" instead of "new".
    write(read() + "lost bytes");
    {
        blobObject blob(name);
        EXPECT_EQ(blob.append("new", 3, false), 2);
    }
    EXPECT_EQ(blobObject(name).blobread(2), Bytes("new"));
}

TEST_F(blobObjectTest, aDirectoryThatCannotGrowKeepsItsEntries)
{
    writeTwoEntries();
    bool isWritten = true;
    {
        blobObject blob(name);
        EXPECT_EQ(blob.append("new", 3, false), 2);

        // The limit equals the 32 bytes of a directory with two entries; a third entry needs 12
        // more.
        const FullDisk full(twoEntries.size());
        isWritten = blob.flush();
        // A second object reads the files while the first still holds the unsaved entry, so the
        // failed flush must not have harmed the old directory.
        EXPECT_EQ(blobObject(name).blobread(0), Bytes("plain"));
    }
    EXPECT_FALSE(isWritten);
    EXPECT_EQ(blobObject(name).blobread(2), Bytes("new")) << "written as soon as there was room";
}

TEST_F(blobObjectTest, readsTheOtherByteOrderAndNeverWritesIt)
{
    // With a directory in the other byte order, the bytes of an entry are stored back to front as
    // well.
    write("nialp");
    const QByteArray swapped = QByteArray::fromHex("00033C01 00000001 00000000 00000005 00000000");
    write(swapped, ".blobDir");
    {
        blobObject blob(name);
        EXPECT_EQ(blob.blobread(0), Bytes("plain"));
        EXPECT_EQ(blob.append("x", 1, false), -1);
        EXPECT_FALSE(blob.setHexDir(""));
    }
    EXPECT_EQ(read(".blobDir"), swapped);
}

TEST_F(blobObjectTest, aDamagedDirectoryGivesNothingOutsideTheData)
{
    struct Case
    {
        const char *fault, *directory;
        // A fault in the header or the count keeps the blob from opening. A fault in a single
        // entry lets it open, but reading that entry gives nothing.
        bool opens;
    };
    const Case cases[] = {
        {"no magic number", "11223344 00000000", false},
        {"cut off", "013C0300", false},
        {"fewer entries than promised", "013C0300 02000000 00000000 05000000 00000000", false},
        {"negative count", "013C0300 FFFFFFFF", false},
        {"negative size", "013C0300 01000000 00000000 FFFFFFFF 00000000", true},
        {"negative offset", "013C0300 01000000 FFFFFFFF 05000000 00000000", true},
        {"beyond the data", "013C0300 01000000 01000000 05000000 00000000", true},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        write("plain");
        write(QByteArray::fromHex(c.directory), ".blobDir");
        // Only the presence of a message is checked, since it may come from opening or from
        // reading.
        EXPECT_NE(reported([&] {
                      blobObject blob(name);
                      EXPECT_EQ(blob.isOpen(), c.opens);
                      EXPECT_EQ(blob.blobread(0), std::nullopt);
                  }),
                  "");
        // Closing must not replace a directory that could not be understood.
        EXPECT_EQ(read(".blobDir"), QByteArray::fromHex(c.directory));
    }
}

TEST_F(blobObjectTest, storesWholeFiles)
{
    const std::string source = name + ".source";
    write(QByteArray(5000, 'x'), ".source");
    blobObject blob(name);
    EXPECT_EQ(blob.blobwrite(source, true), 0);
    EXPECT_EQ(blob.blobread(0), Bytes(std::string(5000, 'x')));

    // An empty source counts as a read error, in line with append() refusing empty entries.
    write("", ".source");
    EXPECT_EQ(reported([&] {
                  EXPECT_EQ(blob.blobwrite(source, false), -1);
                  EXPECT_EQ(blob.blobwrite("/missing", false), -1);
              }),
              "\nError in blobObject::blobwrite: Read error with file " + source
                  + " .\n"
                    "\nError in blobObject::blobwrite(): File /missing not found, not written in "
                    "blob.\n");
}

TEST_F(blobObjectTest, travelsAsHexadecimalText)
{
    writeTwoEntries();
    blobObject blob(name);
    const Bytes directory = blob.getHexDir(), data = blob.getHexBlob();
    ASSERT_TRUE(directory && data);
    // The text holds the entries alone, without the magic number and the count that start the
    // file.
    EXPECT_EQ(*directory, "000000000500000000000000050000000700000001000000");
    EXPECT_EQ(data->substr(0, 10), "706C61696E");

    const std::string copyName = name + "2";
    {
        blobObject copy(copyName);
        EXPECT_TRUE(copy.setHexBlob(*data));
        EXPECT_TRUE(copy.setHexDir(*directory));
        // The refused text must leave the copied data in place, as the read after this block
        // shows.
        EXPECT_NE(reported([&] { EXPECT_FALSE(copy.setHexBlob("no text")); }), "");
    }
    EXPECT_EQ(blobObject(copyName).blobread(1), Bytes("ciphers"));
}

/// Course files and enciphered entries of earlier versions must stay readable.
TEST_F(blobObjectTest, theCipherIsThatOfStoredFiles)
{
    const std::string text = "Eine Strecke von mehr als sechzehn Zeichen";
    const std::string bytes = blobObject::encrypt(text.data(), int(text.size()));
    // Fixed bytes pin the cipher itself; a round trip alone would also succeed with a changed
    // cipher that could no longer read stored files.
    EXPECT_EQ(blobObject::convertInHex(bytes.data(), 16), "5D269F1A8AB8B2D844C944408E5F46AE");
    EXPECT_EQ(blobObject::decrypt(bytes.data(), int(bytes.size())), text);
    // The beginning can be deciphered without the rest, even when the cut is not at a multiple of
    // 16.
    EXPECT_EQ(blobObject::decrypt(bytes.data(), 20), text.substr(0, 20));
}
