#include "platform/WriteFile.h"

#include "platform/SafeFile.h"
#include "tests/support/Folder.h"
#include "tests/support/FullDisk.h"

#include <sys/stat.h>

TEST(WriteFileTest, aFullDiskIsToldAndLeavesTheOldFile)
{
    struct Case
    {
        const char *name;
        int size;
        rlim_t room;
    };
    const Case cases[] = {
        {"no room at all", 10, 0},
        {"all of it waits in the buffer", 16384, 4096},
        {"more than the buffer", 100000, 50000},
        {"the last byte", 100000, 99999},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.name);
        const Folder folder;
        const QString file = folder.write("a", "old");
        EXPECT_FALSE((FullDisk(c.room), writeFile(file, QByteArray(c.size, 'x'))));
        EXPECT_FALSE((FullDisk(c.room), writeFile(folder / "b", QByteArray(c.size, 'x'))));
        EXPECT_EQ(folder.read("a"), "old");
        EXPECT_EQ(folder.list(), "a");
    }
}

TEST(WriteFileTest, aPieceThatWasLostSpoilsTheFileThoughThereIsRoomAgain)
{
    const Folder folder;
    SafeFile file(folder.write("a", "old"));
    ASSERT_TRUE(file.open());
    EXPECT_FALSE((FullDisk(0), file.write(QByteArray(100000, 'x'))));
    file.write("the rest");
    EXPECT_FALSE(file.commit());
    EXPECT_EQ(folder.read("a"), "old");
}

TEST(WriteFileTest, onlyARegularFileIsReplaced)
{
    const Folder folder;
    ASSERT_EQ(mkfifo(QFile::encodeName(folder / "fifo"), 0600), 0);
    ASSERT_TRUE(QFile::link(folder / "fifo", folder / "link"));
    for (const char *name : {"fifo", "link", "."}) {
        EXPECT_FALSE(writeFile(folder / name, "new")) << name;
        EXPECT_FALSE(QFileInfo(folder / name).isFile()) << name;
    }
}

TEST(WriteFileTest, linksAndPermissionsStay)
{
    const Folder folder;
    const QString file = folder.write("a", "old");
    ASSERT_EQ(chmod(QFile::encodeName(file), 0640), 0);
    const auto permissions = QFile::permissions(file);
    ASSERT_TRUE(QFile::link(file, folder / "link"));
    ASSERT_TRUE(writeFile(folder / "link", "new"));
    EXPECT_EQ(folder.read("a"), "new");
    EXPECT_TRUE(QFileInfo(folder / "link").isSymLink());
    EXPECT_EQ(QFile::permissions(file), permissions);
}
