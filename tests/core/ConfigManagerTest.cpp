/*
 * Tests how the settings are saved to an XML file and loaded again, including missing keys, files
 * that can't be opened and the flags that changes raise. The fixture works on the one
 * ConfigManager of the process, so it resets the settings before each test. It also plays the part
 * of the window settings and catches messages instead of showing them.
 */
#include "core/ConfigManager.h"

#include "core/Messages.h"
#include "core/WindowSettings.h"
#include "core/XML_File.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct ConfigManagerTest : testing::Test, WindowSettings
{
    QTemporaryDir dir;
    QString file = dir.filePath("settings.xml");
    ConfigManager &config = *ConfigManager::instance();
    MessageHook before;
    QString message;
    int windowValue = 0;

    void SetUp() override
    {
        // The instance outlives each test. Only its Settings part is replaced by a fresh one, so
        // isModified must be cleared separately.
        static_cast<Settings &>(config) = Settings();
        config.isModified = false;
        config.setWindowSettings(this);
        MessageHook hook;
        hook.tell = [this](const QString &caption, const QString &text) {
            message = caption + ": " + text;
        };
        // The hook refers to this fixture, so TearDown() puts the former one back before the
        // fixture goes. The same holds for the window settings.
        before = setMessageHook(hook);
    }
    void TearDown() override
    {
        config.setWindowSettings(nullptr);
        setMessageHook(before);
    }

    void writeWindowSettings(XML_File &section) override { section.writeInt("GPS", windowValue); }
    bool readWindowSettings(XML_File &section) override
    {
        // -1 stands for a missing key and differs from both values that the test uses, 7 and 0.
        windowValue = section.readInt("GPS", -1);
        return section.isValid();
    }
};

TEST_F(ConfigManagerTest, keepsEverySettingAcrossARestart)
{
    config.startEye = {3454096.5, 1, 2};
    config.startUp = {0, 0, 1};
    config.map2DGrid = true;
    config.vectorSettings = -2;
    // The colour is stored in whole numbers: 254.9 comes back as 254, cut and not rounded.
    config.gridColor = {254.9, 0, 12};
    config.projectDir = "/home/jörg/Touren";
    config.setPlainSpeed(18.5);
    windowValue = 7;
    ASSERT_TRUE(config.isModified);
    ASSERT_TRUE(config.save(file, true));
    EXPECT_FALSE(config.isModified);

    // Back to the defaults, so that the values below can only come from the file.
    static_cast<Settings &>(config) = Settings();
    windowValue = 0;
    ASSERT_TRUE(config.load(file, true));
    EXPECT_EQ(config.startEye.x, 3454096.5);
    EXPECT_EQ(config.startUp.z, 1);
    EXPECT_TRUE(config.map2DGrid);
    // Not touched before saving: this and the 45 of fieldOfView show that defaults survive the
    // file too.
    EXPECT_FALSE(config.map2DScaleBar);
    EXPECT_EQ(config.vectorSettings, -2);
    EXPECT_EQ(config.gridColor.r, 254);
    EXPECT_EQ(config.projectDir, "/home/jörg/Touren");
    EXPECT_EQ(config.plainSpeed, 18.5f);
    EXPECT_EQ(config.fieldOfView, 45);
    EXPECT_EQ(windowValue, 7);
}

TEST_F(ConfigManagerTest, missingKeysTakeTheValuesThatOldFilesMean)
{
    QFile out(file);
    ASSERT_TRUE(out.open(QIODevice::WriteOnly));
    // The section is there but empty, so each key is missing.
    out.write("<Root><GLOBAL_SETTINGS/></Root>");
    out.close();

    config.descentSpeed = 25;
    ASSERT_TRUE(config.load(file, false));
    // A missing key doesn't mean the default, which is 45 here. Some settings get a fixed value, 0
    // or -1, while descentSpeed keeps the 25 that it had in memory.
    EXPECT_EQ(config.fieldOfView, 0);
    EXPECT_EQ(config.vectorSettings, 0);
    EXPECT_EQ(config.textureCache, -1);
    EXPECT_EQ(config.descentSpeed, 25);
    EXPECT_EQ(config.gridColor.r, 0);
}

TEST_F(ConfigManagerTest, saysWhenAFileCantBeReadOrWritten)
{
    EXPECT_FALSE(config.load(dir.filePath("missing.xml"), false));
    EXPECT_EQ(message, "Fehler: Aerolux.xml konnte nicht geöffnet werden.");
    // A file that can't be opened leaves the settings alone, unlike the empty section in the test
    // above, which gives 0.
    EXPECT_EQ(config.fieldOfView, 45);

    config.setMap2DGrid(true);
    // The folder doesn't exist, so the file can't be created whatever rights the user has.
    const QString unwritable = dir.filePath("missing/settings.xml");
    EXPECT_FALSE(config.save(unwritable, false));
    EXPECT_EQ(message, "Fehler: " + unwritable + " konnte nicht geöffnet werden.");
    EXPECT_TRUE(config.isModified) << "the changes are still to be saved";
}

TEST_F(ConfigManagerTest, onlyAnotherFilterMakesTheMapReloadItsTextures)
{
    config.textureFilterChanged = false;
    config.setTrilinear(false);
    EXPECT_FALSE(config.textureFilterChanged);
    config.setTrilinear(true);
    // The second call changes nothing, but it must not take back the flag that the first one
    // raised.
    config.setTrilinear(true);
    EXPECT_TRUE(config.textureFilterChanged);
}
