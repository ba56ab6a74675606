#include "platform/device/RapiLoader.h"

#include "platform/DataMedia.h"
#include "tests/support/TestDevice.h"

#include <gtest/gtest.h>

struct RapiLoaderTest : testing::Test, TestDevice
{
    RapiLoaderTest()
    {
        rapiSearch();
        rapiUninit();
    }

    const RapiLoader &device = *RapiLoader::instance();
};

TEST_F(RapiLoaderTest, everythingFailsWithoutAConnection)
{
    put("device/a", "a");
    EXPECT_FALSE(rapiInit(false));
    EXPECT_EQ(device.CeGetFileAttributes("\\a"), RapiLoader::Unknown);
    ASSERT_TRUE(rapiInit(true));
    EXPECT_TRUE(RapiDeviceInfo().fileExists("\\A"));
    EXPECT_FALSE(rapiInit(false));

    rapiInit(true);
    pullOut();
    EXPECT_FALSE(device.CeFindAllFiles("\\", false) || device.CeOpenFile("\\a")
                 || device.CeCreateFile("\\b") || device.CeCreateDirectory("\\c"));
    EXPECT_FALSE(rapiInit(true));
    makeFolder("device"); // the bare mount point
    rapiUninit();
    EXPECT_FALSE(rapiInit(true));
}

TEST_F(RapiLoaderTest, whatWasBegunForOneDeviceReachesNoOther)
{
    ASSERT_TRUE(rapiInit(true));
    const int number = device.deviceNumber();
    pullOutAndPlugIn("stick");
    EXPECT_FALSE(rapiInit(true));
    rapiUninit();
    EXPECT_FALSE(rapiInit(true) || ensureDeviceFolder("\\x"));
    makeFolder("device"); // a mount point without its disk
    EXPECT_FALSE(rapiInit(true));
    {
        const DeviceHold hold;
        EXPECT_FALSE(rapiSearch());
        makeFolder("device/Storage Card");
        EXPECT_TRUE(rapiInit(true));
        EXPECT_TRUE(device.localPath("\\x").startsWith(path("device/")));
        QDir(path("device")).removeRecursively();
    }
    EXPECT_EQ(device.deviceNumber(), number);
    EXPECT_TRUE(rapiSearch());
    EXPECT_TRUE(device.localPath("\\x").startsWith(path("stick/")));
    EXPECT_NE(device.deviceNumber(), number);
}

TEST_F(RapiLoaderTest, noPathLeadsOutOfTheDevice)
{
    QFile::link(path("pc"), path("device/link"));
    ASSERT_TRUE(rapiInit(true));
    for (const QString &name : QStringList{"\\..\\pc\\x", "/Storage Card/../../x", "\\link\\x",
                                           "\\a:b", "\\Storage Card\\" + QString(246, 'x')})
        EXPECT_FALSE(device.CeCreateFile(name)) << qPrintable(name);
    EXPECT_TRUE(device.CeCreateFile("\\storage card\\Straße")->commit());
    EXPECT_EQ(files(), "device/Storage Card/Straße");
}

TEST_F(RapiLoaderTest, aVolumeWithTheNavigatorOnItIsTheStorageCard)
{
    makeFolder("card/App/RangerPND");
    qputenv("AEROLUX_DEVICE", path("card").toUtf8());
    ASSERT_TRUE(rapiSearch());
    const RapiDeviceInfo info;
    EXPECT_EQ(info.storageCards, QStringList("\\Storage Card\\"));
    qint64 available = 0, total = 0, free = 0;
    EXPECT_TRUE(info.queryFreeSpace(info.storageCards.value(0), available, total, free));
    EXPECT_GT(total, free);
    EXPECT_TRUE(ensureDeviceFolder(info.navigatorFolder("Maps")));
    EXPECT_TRUE(QFile::exists(path("card/App/RangerPND/Maps")));
    EXPECT_FALSE(ensureDeviceFolder("\\Storage Card\\two\\levels"));
}

TEST_F(RapiLoaderTest, aCardOnWhichTheNavigatorHasBeenPutIsTheStorageCardFromTheNextSearchOn)
{
    makeFolder("card/Fotos");
    qputenv("AEROLUX_DEVICE", path("card").toUtf8());
    ASSERT_TRUE(rapiSearch());
    makeFolder("card/RangerPND/Tracks");
    ASSERT_TRUE(rapiSearch());
    EXPECT_EQ(RapiDeviceInfo().navigatorFolder("Tracks"), "\\Storage Card\\RangerPND\\Tracks");
}

TEST_F(RapiLoaderTest, aNamedFolderIsTheDeviceWhateverItsFileSystemKnowsOfIt)
{
    const QTemporaryDir emptyOnAnotherDisk("/dev/shm/XXXXXX");
    QFile::link(emptyOnAnotherDisk.path(), path("device/link"));
    EXPECT_TRUE(rapiSearch());
    qputenv("AEROLUX_DEVICE", "/proc/self"); // no disk, no mark, no age
    EXPECT_TRUE(rapiSearch());
}

TEST_F(RapiLoaderTest, removableVolumesAreThoseOfTheDesktopWithoutDiscs)
{
    put("mounts", "1 0 8:1 / / rw - ext4 /dev/sda1 rw\n"
                  "2 1 8:17 / /media/me/MY\\040PND rw - vfat /dev/sdb1 rw\n"
                  "3 1 11:0 / /media/me/disc ro - udf /dev/sr0 ro\n");
    qputenv("AEROLUX_MOUNTS", path("mounts").toUtf8());
    EXPECT_EQ(mountedRemovableVolumes(), QStringList("/media/me/MY PND"));
    qunsetenv("AEROLUX_MOUNTS");
}

TEST(StorageSizeTest, readsRightBeyondFourGiB)
{
    const std::pair<quint64, const char *> cases[] = {{0, "0 B"},
                                                      {1023, " 1023 B"},
                                                      {1024, " 1.00 KB"},
                                                      {1 << 20, " 1.00 MB"},
                                                      {33ULL << 29, "16.50 GB"}};
    for (const auto &[bytes, text] : cases)
        EXPECT_EQ(formatStorageSize(bytes).toStdString(), text);
}
