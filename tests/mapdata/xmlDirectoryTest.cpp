/*
 * Looks up blob indexes by key, through an XML directory and through the binary hash dump that a
 * lookup leaves beside it. Tests write the files by hand and ask find(), which builds a new
 * xmlDirectory per call, so the files can change between two lookups. The tests of the dump format
 * drive blobHashTable directly and compare or damage single bytes of its file.
 */
#include "mapdata/xmlDirectory.h"

#include "tests/support/XmlAttacks.h"

#include <QFile>
#include <QTemporaryDir>
#include <QtEndian>
#include <gtest/gtest.h>
#include <sys/stat.h>

struct XmlDirectoryTest : testing::Test
{
    QTemporaryDir dir;
    std::string xml = dir.filePath("pair.xml").toStdString();
    std::string dump = xml + ".hashDump";

    // WriteOnly empties an existing file, and QFile's destructor flushes and closes it, so the
    // bytes are there for the next lookup.
    static void write(const std::string &path, const QByteArray &bytes)
    {
        QFile file(QString::fromStdString(path));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    static QByteArray read(const std::string &path)
    {
        QFile file(QString::fromStdString(path));
        file.open(QIODevice::ReadOnly);
        return file.readAll();
    }
    static blobHashTable::Record record(const char *key, int blobIndex)
    {
        return {std::int32_t(lookup2(key)), blobIndex, md5Words(key)};
    }
    // The MD5 words are written as signed decimals joined by '#': 0xFFFFFFFF becomes -1.
    static QByteArray element(const char *key, int blobIndex)
    {
        const blobHashTable::Record r = record(key, blobIndex);
        QByteArrayList words;
        for (std::uint32_t word : r.md5Key)
            words << QByteArray::number(std::int32_t(word));
        return "<hash tableIndex=\"" + QByteArray::number(r.tableIndex) + "\" blobIndex=\""
               + QByteArray::number(r.blobIndex) + "\" value=\"" + words.join('#') + "\"/>";
    }
    int find(const char *key) { return xmlDirectory(xml).getInterface()->lookup(key); }
};

TEST_F(XmlDirectoryTest, theHashDumpReplacesTheXmlUntilItIsGone)
{
    write(xml,
          "<directory elements=\"2\">" + element("one", 1) + element("two", 2) + "</directory>");
    EXPECT_EQ(find("two"), 2);
    EXPECT_EQ(find("three"), -1);

    // The dump left by the lookups above still answers, so the new XML does not count until the
    // dump is removed.
    write(xml, "<directory elements=\"1\">" + element("three", 3) + "</directory>");
    EXPECT_EQ(find("one"), 1);
    EXPECT_EQ(find("three"), -1);

    QFile::remove(QString::fromStdString(dump));
    EXPECT_EQ(find("three"), 3);

    // A dump of one record has 13 words of 4 bytes, 52 in all. Cut to 30 bytes it ends inside the
    // record, and the lookup has to write it in full again.
    write(dump, read(dump).left(30));
    EXPECT_EQ(find("three"), 3) << "a short dump is read anew from the XML";
    EXPECT_EQ(read(dump).size(), 52);
}

TEST_F(XmlDirectoryTest, theHashDumpLeavesWhatALinkLeadsTo)
{
    write(xml, "<directory elements=\"1\">" + element("one", 1) + "</directory>");
    const QString link = QString::fromStdString(dump), file = dir.filePath("mine");
    // First the link dangles, then it leads to a file with content: the lookup must neither create
    // the target nor change it.
    for (const bool isThere : {false, true}) {
        if (isThere)
            write(file.toStdString(), "precious");
        for (const QString &name : {link, QString(link).replace("hashDump", "HASHDUMP")}) {
            ASSERT_TRUE(QFile::link(file, name));
            EXPECT_EQ(find("one"), 1);
            EXPECT_EQ(read(file.toStdString()), isThere ? "precious" : "");
            EXPECT_EQ(QFile::exists(file), isThere);
            EXPECT_TRUE(QFile::remove(name));
        }
    }
}

TEST_F(XmlDirectoryTest, aPipeInAFilesPlaceKeepsNobodyWaiting)
{
    // Opening a pipe for reading normally blocks until somebody opens it for writing, which nobody
    // does here, so a plain open would hang the test.
    ASSERT_EQ(mkfifo(xml.c_str(), 0600), 0);
    EXPECT_EQ(find("one"), -1);
    ASSERT_EQ(mkfifo(dump.c_str(), 0600), 0);
    EXPECT_EQ(find("one"), -1);
}

TEST_F(XmlDirectoryTest, oneThatDeclaresEntitiesIsEmpty)
{
    write(xml, xmlAttacks().front().appliedTo("<directory elements='1'>" + element("one", 1)
                                              + "</directory>"));
    EXPECT_EQ(find("one"), -1);
}

TEST_F(XmlDirectoryTest, aDumpHasTheDocumentedBytesInEitherOrder)
{
    blobHashTable table;
    EXPECT_EQ(table.bucketCount(), 151813u);
    table.setSize(0);
    table.insert({5, 7, {1, 2, 3, 4}});
    ASSERT_TRUE(table.dumpBinary(dump));
    // After the first word come the number of records, 1, and of buckets, 3, which is what
    // setSize(0) leads to. Table index 5 belongs in bucket 5 % 3 = 2. In the record the blob index
    // 7 stands before the table index 5 and the MD5 words.
    const quint32 words[] = {0x00033C01, 1, 3, 2, 0, 0, 0, 7, 5, 1, 2, 3, 4};
    QByteArray little, big;
    for (quint32 word : words) {
        const quint32 littleWord = qToLittleEndian(word), bigWord = qToBigEndian(word);
        little.append(reinterpret_cast<const char *>(&littleWord), 4);
        big.append(reinterpret_cast<const char *>(&bigWord), 4);
    }
    EXPECT_EQ(read(dump), little);

    write(dump, big);
    blobHashTable swapped;
    ASSERT_TRUE(swapped.readBinary(dump));
    ASSERT_TRUE(swapped.dumpBinary(dump));
    EXPECT_EQ(read(dump), little);
}

TEST_F(XmlDirectoryTest, aDamagedDumpIsRefused)
{
    blobHashTable table;
    table.setSize(3);
    table.insert(record("abc", 1));
    ASSERT_TRUE(table.dumpBinary(dump));
    const QByteArray sound = read(dump);

    struct Case
    {
        const char *fault;
        int offset;
        const char *bytes;
    };
    // The bytes are little-endian as in the file: 02000000 at offset 4 claims two records where
    // one follows, and 03000000 at offset 12 names a bucket past the last one.
    const Case cases[] = {
        {"no dump", 0, "00000000"},
        {"more records than the file holds", 4, "02000000"},
        {"no buckets", 8, "00000000"},
        {"four billion buckets", 8, "ffffffff"},
        {"a record in no bucket", 12, "03000000"},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        write(dump, QByteArray(sound).replace(c.offset, 4, QByteArray::fromHex(c.bytes)));
        EXPECT_FALSE(table.readBinary(dump));
        // Before the first case the table held abc, so a refused dump must also empty the table.
        EXPECT_EQ(table.find("abc"), -1);
    }
}

TEST_F(XmlDirectoryTest, aDamagedDirectoryGivesWhatItHolds)
{
    struct Case
    {
        const char *fault;
        QByteArray text;
        // Tells whether the lookup leaves a dump. XML that ends early yields the keys read so far
        // but no dump, so the next lookup goes to the XML again.
        bool isCached;
    };
    const Case cases[] = {
        {"ends early", "<directory elements=\"2\">" + element("abc", 1) + "<hash", false},
        {"keys before the directory",
         "<x>" + element("early", 2) + "<directory>" + element("abc", 1) + "</directory></x>",
         true},
        {"absurd count", "<directory elements=\"2000000000\">" + element("abc", 1) + "</directory>",
         true},
        {"a value without separators",
         "<directory><hash tableIndex=\"1\" blobIndex=\"9\" value=\"7\"/>" + element("abc", 1)
             + "</directory>",
         true},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.fault);
        // Otherwise the dump of the case before would answer in place of the new XML.
        QFile::remove(QString::fromStdString(dump));
        write(xml, c.text);
        EXPECT_EQ(find("abc"), 1);
        EXPECT_EQ(find("early"), -1);
        EXPECT_EQ(QFile::exists(QString::fromStdString(dump)), c.isCached);
    }
    QFile::remove(QString::fromStdString(dump));
    write(xml, "no XML");
    EXPECT_EQ(find("abc"), -1);
}
