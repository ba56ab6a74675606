#include "platform/DataMedia.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

struct DataMediaTest : testing::Test
{
    QTemporaryDir dir;
    const QByteArray disk = "22 1 8:1 / / rw shared:1 - ext4 /dev/sda1 rw\n";
    const QByteArray disc =
        "90 22 11:0 / /media/me/R\\040Nav\\0407 ro,nosuid shared:5 - iso9660 /dev/sr0 ro\n";
    const QByteArray image = "91 22 7:0 / /mnt/image ro - udf /dev/loop0 ro\n";

    void SetUp() override { qputenv("AEROLUX_MOUNTS", dir.filePath("mounts").toUtf8()); }
    void TearDown() override { qunsetenv("AEROLUX_MOUNTS"); }

    void mount(const QByteArray &table)
    {
        QFile file(dir.filePath("mounts"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(table);
    }
};

TEST_F(DataMediaTest, discsAndImagesAreFoundDisksAreNot)
{
    mount(disk + disc + image);
    EXPECT_EQ(mountedDataMedia(), QStringList({"/media/me/R Nav 7", "/mnt/image"}));
    QFile::remove(dir.filePath("mounts"));
    EXPECT_TRUE(mountedDataMedia().isEmpty());
}

TEST_F(DataMediaTest, eachChangeIsToldOnceAndAPlaceKeepsItsNumber)
{
    mount(disk + disc);
    DataMediaWatcher watcher;
    QStringList events;
    QObject::connect(&watcher, &DataMediaWatcher::mediumInserted,
                     [&](int number) { events << QString("+%1").arg(number); });
    QObject::connect(&watcher, &DataMediaWatcher::mediumRemoved,
                     [&](int number) { events << QString("-%1").arg(number); });

    for (const QByteArray &table :
         {disk + disc, disk + disc + image, disk + disc + image, disk + image, disk + disc + image})
        mount(table), watcher.update();
    EXPECT_EQ(events, QStringList({"+1", "-0", "+0"}));
}
