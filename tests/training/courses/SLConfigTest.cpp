/*
 * Checks that the settings singleton survives being written to its XML file and read back,
 * including odd values, cut-off files and two copies saving to the same file. A restart is played
 * by destroying the instance and reading the file into a fresh one, so whatever a test sees
 * afterwards came from disk or from the defaults. All helpers work on one file in the fixture's
 * temporary folder. The destructor drops the singleton, so no settings leak into the next test.
 */
#include "training/courses/SLConfig.h"

#include "platform/WriteFile.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

struct SLConfigTest : testing::Test
{
    QTemporaryDir dir;
    QString file = dir.filePath("velmont.xml");

    ~SLConfigTest() override { SLConfig::destroyInstance(); }

    static SLConfig &config() { return *SLConfig::instance(); }

    // Don't hold a reference from config() across this call: the instance behind it is destroyed.
    SLConfig::ReadResult restart()
    {
        SLConfig::destroyInstance();
        return config().read(file);
    }

    // The suffix picks a sibling of the settings file, such as ".damaged". A file that can't be
    // opened gives empty bytes, just like an empty one.
    QByteArray contents(const char *suffix = "") const
    {
        QFile in(file + suffix);
        return in.open(QIODevice::ReadOnly) ? in.readAll() : QByteArray();
    }
};

TEST_F(SLConfigTest, allSettingsOutlastARestart)
{
    // The temporary folder is still empty here, so a missing file counts as Read and not as
    // Damaged.
    ASSERT_EQ(restart(), SLConfig::ReadResult::Read);
    EXPECT_TRUE(config().isAdminPasswordUnset());
    config().setAdminPassword("geheim");
    config().autoLogout = true;
    config().globalDataFolder = "/Übung & Co";
    // Each number is written low byte first: 0x12345678 becomes 78563412, 1 becomes 0100-0000 and
    // 0xAB000000 ends up as 000000AB.
    config().voice = {0x12345678, 1, 2, 0xAB000000};
    config().studioModusFont.setItalic(true);
    config().setKeyPosition(4, 3);
    config().getStudioModusConfig()->addDeviceUser(4, 9);
    config().getCameraPositions()->setSignFactor(1.5);
    ASSERT_TRUE(config().write(file));

    const QByteArray written = contents();
    EXPECT_TRUE(written.startsWith("<?xml version=\"1.0\" encoding=\"utf-8\" ?><!DOCTYPE "
                                   "VelmontConfig>\n<VelmontConfig>\n <AutoLogout>yes<"));
    for (const char *part : {"<Voice>{78563412-0100-0000-02000000000000AB}<", "Factor>1.500000<",
                             "FontStyle>3<", "<KeyPosition>3<", "<UserID>9<"})
        EXPECT_TRUE(written.contains(part)) << part;

    ASSERT_EQ(restart(), SLConfig::ReadResult::Read);
    EXPECT_TRUE(config().checkAdminPassword("geheim"));
    EXPECT_FALSE(config().checkAdminPassword("Geheim"));
    EXPECT_EQ(config().getGlobalDataFolder(true), "/Übung & Co/");
    // Writing what was just read must give the same bytes, so nothing is lost or reformatted on
    // the way.
    ASSERT_TRUE(config().write(file));
    EXPECT_EQ(contents(), written);
}

TEST_F(SLConfigTest, oddValuesAreReadWithCare)
{
    // "Yes" with a capital is not taken as yes, and "10abc" gives its leading 10. An empty
    // password element counts as a password that is set, yet an empty entry doesn't match it. The
    // device without a user and the camera without a name are dropped. The named camera is limited
    // from 50 to 100 in height and from 5000 to 3000 in distance.
    ASSERT_TRUE(writeFile(
        file, "<X><AutoLogout>Yes</AutoLogout><AutoLogoutTime>10abc</AutoLogoutTime>"
              "<AdminPassword/><Voice>{7}</Voice><StudioModus><DeviceToUser><DeviceHandle>1"
              "</DeviceHandle></DeviceToUser></StudioModus><CameraPositions><CameraPosition>"
              "<Name>a</Name><Height>50</Height><Distance>5000</Distance></CameraPosition>"
              "<CameraPosition><Height>200</Height><Distance>400</Distance></CameraPosition>"
              "</CameraPositions></X>"));
    restart();
    EXPECT_FALSE(config().autoLogout);
    EXPECT_EQ(config().autoLogoutTime, 10);
    EXPECT_FALSE(config().isAdminPasswordUnset());
    EXPECT_FALSE(config().checkAdminPassword(""));
    EXPECT_EQ(config().getStudioModusConfig()->count(), 0);
    const auto &cameras = config().getCameraPositions()->positions();
    ASSERT_EQ(cameras.size(), 1u);
    EXPECT_EQ(cameras[0].height, 100);
    EXPECT_EQ(cameras[0].distance, 3000);
}

TEST_F(SLConfigTest, aDamagedFileKeepsThePasswordAndIsNotLost)
{
    config().setAdminPassword("geheim");
    config().exitNeedsAdmin = true;
    config().mainWidth = 1234;
    ASSERT_TRUE(config().write(file));
    // The first 700 bytes still hold the password and exitNeedsAdmin, which the Damaged read below
    // has to save from them.
    const QByteArray cut = contents().left(700);
    ASSERT_TRUE(writeFile(file, cut));

    EXPECT_EQ(restart(), SLConfig::ReadResult::Restored);
    EXPECT_EQ(config().mainWidth, 1234);

    ASSERT_TRUE(QFile::remove(file + ".bak"));
    EXPECT_EQ(restart(), SLConfig::ReadResult::Damaged);
    EXPECT_TRUE(config().checkAdminPassword("geheim"));
    EXPECT_TRUE(config().exitNeedsAdmin);
    ASSERT_TRUE(config().write(file));
    EXPECT_EQ(contents(".damaged"), cut);

    // The write above made a new backup, which would turn the next reads into Restored.
    ASSERT_TRUE(QFile::remove(file + ".bak"));
    // These cuts lose the password, so reading must fail closed: a password counts as set, an
    // empty one is refused and the admin locks are on.
    for (const int size : {0, 20, 66, 150}) {
        SCOPED_TRACE(size);
        ASSERT_TRUE(writeFile(file, cut.left(size)));
        EXPECT_EQ(restart(), SLConfig::ReadResult::Damaged);
        EXPECT_FALSE(config().isAdminPasswordUnset() || config().checkAdminPassword(""));
        EXPECT_TRUE(config().exitNeedsAdmin && config().manageUserNeedsAdmin
                    && config().studioModeNeedsAdmin);
    }
}

TEST_F(SLConfigTest, aSecondCopyWritesOnlyWhatItHasChangedItself)
{
    restart();
    // Copied before the changes below, so second holds outdated values for them. Its write must
    // leave those settings in the file alone.
    SLConfig second = config();
    config().setAdminPassword("geheim");
    config().exitNeedsAdmin = true;
    config().setKeyPosition(4, 3);
    ASSERT_TRUE(config().write(file));
    // Two writes, because the first must not make second treat its outdated values as its own
    // changes.
    for (const int width : {1000, 1234}) {
        second.mainWidth = width;
        ASSERT_TRUE(second.write(file));
    }

    restart();
    EXPECT_TRUE(config().checkAdminPassword("geheim") && config().exitNeedsAdmin);
    EXPECT_EQ(config().getKeyPosition(4), 3);
    EXPECT_EQ(config().mainWidth, 1234);
}

} // namespace
