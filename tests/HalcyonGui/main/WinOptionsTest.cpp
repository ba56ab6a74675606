/*
 * Drives the options dialog through its named widgets and checks what reaches the shared settings,
 * the coordinate manager, the 3D camera and the user's settings file. The fixture resets the
 * settings before it shows the dialog, counts the apply signals in applied and puts the earlier
 * settings back at the end. OK, Cancel and Save are told apart by that count, by the settings and
 * by whether the dialog stays open.
 */
#include "HalcyonGui/main/WinOptions.h"

#include "tests/support/map/TestInstallation.h"

#include "HalcyonGui/map/Win3D.h"
#include "core/ConfigManager.h"
#include "core/CoordManager.h"
#include "engine/DispOpenGL.h"
#include "views/Globals.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFile>
#include <QGroupBox>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QSlider>
#include <algorithm>
#include <gtest/gtest.h>

struct WinOptionsTest : testing::Test
{
    ConfigManager &settings = *ConfigManager::instance();
    // Copied before the members below are built, so that TearDown can undo what a test does to the
    // shared object.
    Settings settingsBefore = settings;
    TestInstallation installation;
    WinOptions dialog;
    int applied = 0;

    void SetUp() override
    {
        static_cast<Settings &>(settings) = Settings();
        QObject::connect(&dialog, &WinOptions::sigApplyOptions, [this] { ++applied; });
        dialog.show();
    }
    void TearDown() override
    {
        static_cast<Settings &>(settings) = settingsBefore;
        CoordManager::destroyInstance();
    }

    template <typename Widget>
    Widget &find(const char *name)
    {
        return *dialog.findChild<Widget *>(name);
    }
    void click(const char *button) { find<QPushButton>(button).click(); }
    // setCurrentIndex() does not emit activated(), which Qt keeps for a choice by the user, so the
    // signal is sent by hand once the index has changed.
    void chooseSystem(int system)
    {
        find<QComboBox>("cbCoordSystem").setCurrentIndex(system);
        emit find<QComboBox>("cbCoordSystem").activated(system);
    }
};

TEST_F(WinOptionsTest, typedNumbersCountWithoutReturnAndWithinTheirLimits)
{
    struct Case
    {
        const char *typed;
        int scale;
    };
    // OK hides the dialog, so each round shows it again. 9999 is cut to 2000, while 0 and an empty
    // field both give 1; the angle of 99 ends at 80.
    for (const Case &c : {Case{"9999", 2000}, Case{"0", 1}, Case{"", 1}, Case{"150", 150}}) {
        SCOPED_TRACE(c.typed);
        dialog.show();
        find<QLineEdit>("txtScale").setText(c.typed);
        find<QLineEdit>("txtCamAngle").setText("99");
        click("btOK");
        EXPECT_EQ(settings.scaleZ, c.scale);
        EXPECT_EQ(settings.fieldOfView, 80);
    }
    EXPECT_EQ(applied, 4);
    EXPECT_FALSE(dialog.isVisible());
    EXPECT_FALSE(QFile::exists("Aerolux_User.xml"));
}

TEST_F(WinOptionsTest, theDetailLevelStaysUntilOneIsChosen)
{
    const auto levels = find<QGroupBox>("buttonGroup1").findChildren<QRadioButton *>();
    const auto isChecked = [](const QRadioButton *level) { return level->isChecked(); };
    // The default quality 0 belongs to no button, so none is checked and OK has to keep the 0. The
    // third button, levels[2], stands for 3.
    EXPECT_TRUE(std::none_of(levels.begin(), levels.end(), isChecked));
    click("btOK");
    EXPECT_EQ(settings.heightfieldQuality, 0);

    dialog.show();
    levels[2]->click();
    click("btOK");
    EXPECT_EQ(settings.heightfieldQuality, 3);
}

TEST_F(WinOptionsTest, cancellingForgetsTheEdits)
{
    find<QCheckBox>("cbLink2D3D").click();
    click("btCancel");
    dialog.show();
    EXPECT_FALSE(find<QCheckBox>("cbLink2D3D").isChecked() || settings.map2DLink3D);
    EXPECT_EQ(applied, 0);
}

TEST_F(WinOptionsTest, eachCoordinateSystemRemembersItsForm)
{
    EXPECT_EQ(find<QComboBox>("cbCoordSystem").count(), CoordSystem::Last + 1);
    QComboBox &form = find<QComboBox>("cbSubSystem");
    EXPECT_FALSE(form.isEnabled());
    chooseSystem(CoordSystem::Geographic);
    EXPECT_TRUE(form.isEnabled());
    form.setCurrentIndex(2);
    emit form.activated(2);

    chooseSystem(CoordSystem::Ch1903);
    EXPECT_FALSE(form.isEnabled());
    chooseSystem(CoordSystem::Geographic);
    EXPECT_EQ(form.currentText(), "Dezimalgrad");

    click("btOK");
    WinOptions::applyCoordSystem();
    QString x, y;
    CoordManager::instance()->formatPosition(9.5, 50, &x, &y);
    EXPECT_EQ(x, "9.500000°");
}

TEST_F(WinOptionsTest, savingAppliesAndWritesTheUsersFile)
{
    settings.gridColor = ColorRGBA(12, 200, 7);
    // The dialog has been open since SetUp, so it is hidden and shown again to take in the new
    // colour before Save.
    dialog.hide();
    dialog.show();
    find<QCheckBox>("cbElevation").click();
    click("btSave");
    EXPECT_EQ(applied, 1);
    EXPECT_TRUE(dialog.isVisible());

    // Back to the defaults first, so that the values checked below can only come from the file.
    static_cast<Settings &>(settings) = Settings();
    ASSERT_TRUE(settings.loadUserSettings(true));
    EXPECT_TRUE(settings.showHeight2D);
    EXPECT_EQ(settings.gridColor.g, 200);
}

TEST_F(WinOptionsTest, theCameraFollowsItsAngleAndBecomesTheStartView)
{
    Win3D view("West.cfg", installation.filePath(""));
    Camera &camera = *g_display3D->getCamera();
    camera.setLookAt({100, 200, 300}, {100, 201, 299}, {0, 0, 1});
    find<QSlider>("slCamAngle").setValue(30);
    EXPECT_EQ(camera.getFovY(), 30);

    click("btStartPos");
    EXPECT_EQ(settings.startEye, P3D(100, 200, 300));
    EXPECT_EQ(settings.startCenter, P3D(100, 201, 299));
    EXPECT_TRUE(QFile::exists("Aerolux_User.xml"));
}
