/*
 * Exercises blobVolumeList, which finds entries by key or by global number across the containers
 * named in a list file, and blobVolume reading a blobObject with an XML directory as a container.
 * Each entry written by writeContainer holds its container's name and key, so the text read back
 * tells which container answered.
 */
#include "mapdata/blobVolumeList.h"

#include "base/blobObject.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct BlobVolumeListTest : testing::Test
{
    QTemporaryDir dir;
    blobVolumeList list;

    std::string path(const char *name) { return dir.filePath(name).toStdString(); }
    void write(const char *name, const QByteArray &bytes)
    {
        QFile file(dir.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
    }
    /// A container with one entry for each key, which holds the container's name and the key.
    void writeContainer(const char *name, std::initializer_list<const char *> keys)
    {
        // Isn't closed by hand: the container is completed when the volume leaves the scope,
        // before a list loads it.
        blobVolume volume(path(name), blobVolume::Create, blobVolume::NeverCompress);
        for (const char *key : keys) {
            const std::string text = std::string(name) + " " + key;
            ASSERT_TRUE(volume.writeEntry(key, text.data(), int(text.size()), false, false));
        }
    }
    std::string selected()
    {
        // A negative size counts as empty. A short read would leave zero bytes in the text and
        // fail the comparison.
        std::string text(std::size_t(std::max(list.entrySize(), 0)), '\0');
        list.read(text.data(), int(text.size()));
        return text;
    }
};

TEST_F(BlobVolumeListTest, findsEntriesInAllContainersOfAListFile)
{
    QDir(dir.path()).mkdir("Tiles");
    writeContainer("Tiles/a.blob", {"1", "both"});
    writeContainer("c.blob", {"3", "both"});
    // As written on another system: separators, line ends, letter case, a missing file.
    write("list.txt", "tiles\\A.BLOB\r\nmissing.blob\r\n" + dir.filePath("c.blob").toLatin1());

    EXPECT_FALSE(list.load(path("nothing.txt").c_str()));
    EXPECT_FALSE(list.load(nullptr));
    ASSERT_TRUE(list.load(path("list.txt").c_str()));
    EXPECT_FALSE(list.load(path("list.txt").c_str())) << "it is filled";
    EXPECT_EQ(list.entrySize(), 0);

    EXPECT_EQ(list.globalNumber("1"), 1);
    // Each line of the list takes a range of ten million numbers, also when its file is missing.
    // "3" is entry 1 of the third line, hence 2 * 10'000'000 + 1.
    EXPECT_EQ(list.globalNumber("3"), 20'000'001);
    EXPECT_EQ(list.globalNumber("2"), 0);

    ASSERT_TRUE(list.openEntry("both"));
    EXPECT_EQ(selected(), "c.blob both") << "the last line's container comes first";
    ASSERT_TRUE(list.openEntry("1"));
    ASSERT_TRUE(list.openEntry("both"));
    EXPECT_EQ(selected(), "Tiles/a.blob both") << "then the one that served last";

    EXPECT_FALSE(list.openEntry("2"));
    // The first number falls into the missing file's range, the second asks for a third entry
    // where the container has two.
    EXPECT_FALSE(list.openEntryByNumber(10'000'001));
    EXPECT_FALSE(list.openEntryByNumber(20'000'003));
    EXPECT_FALSE(list.openEntryByNumber(-1));
    list.addVolume(path("later.blob").c_str());
    EXPECT_EQ(list.entrySize(), int(std::string("Tiles/a.blob both").size()))
        << "the selection stays";

    ASSERT_TRUE(list.openEntryByNumber(20'000'001));
    EXPECT_EQ(selected(), "c.blob 3");
    EXPECT_TRUE(list.volumeFor("1")->openEntry("both"));
    list.clear();
    EXPECT_EQ(list.entrySize(), 0);
}

TEST_F(BlobVolumeListTest, aBlobPairServesAsContainer)
{
    {
        blobObject data(path("pair"));
        data.append("zero", 4, false);
        data.append("first", 5, false);
        data.append("last", 4, false);
    }
    // MD5 of "abc" as four signed numbers.
    write("pair.xml", "<directory elements=\"1\"><file name=\"pair\"/>"
                      "<hash tableIndex=\"1377338117\" blobIndex=\"1\" "
                      "value=\"-1739587184#-1336946116#2101319382#1920983336\"/></directory>");
    blobVolume volume;
    EXPECT_FALSE(volume.open(path("pair.xml"), blobVolume::Read));
    EXPECT_FALSE(volume.open(path("pair"), blobVolume::Update));
    ASSERT_TRUE(volume.open(path("pair"), blobVolume::Read));
    EXPECT_TRUE(volume.contains("abc"));
    EXPECT_FALSE(volume.openEntry("abd"));
    ASSERT_TRUE(volume.openEntry("abc"));
    EXPECT_EQ(volume.entrySize(), -1);
    char text[3] = "";
    EXPECT_TRUE(volume.seek(2));
    EXPECT_EQ(volume.read(text, 2), 2);
    EXPECT_STREQ(text, "rs");
    // After seek(2) and two bytes the position is 4 of 5. A read that asks for more than is left
    // fails as a whole and doesn't move it.
    EXPECT_EQ(volume.read(text, 2), -1) << "only one byte is left";
    EXPECT_EQ(volume.tell(), 4);
    EXPECT_FALSE(volume.writeEntry("new", "x", 1, false, false));
    EXPECT_TRUE(volume.close());
}
