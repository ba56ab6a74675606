/*
 * Checks in the real window that the boxes and buttons for the map layers and the bits of
 * vectorSettings follow each other both ways.
 */
#include "tests/support/Panel.h"
#include "tests/support/map/MainWindow.h"

#include <QCheckBox>
#include <gtest/gtest.h>

TEST(WinVectorTest, showsTheStoredFlagsAndStoresEveryChange)
{
    MainWindow program(6);
    const Panel panel{program.window};
    ConfigManager &settings = *ConfigManager::instance();
    settings.vectorSettings = 1 << 20 | 1 << 18;
    program.window.slotApplyOptions();
    EXPECT_TRUE(panel.get<QCheckBox>("checkAutobahn").isChecked());
    EXPECT_FALSE(panel.get<QCheckBox>("checkLand").isChecked());
    EXPECT_EQ(settings.vectorSettings, 1 << 20 | 1 << 18);

    // Bit 18, the simple streets, has no box and goes with the buttons for all streets.
    const std::pair<const char *, int> steps[] = {
        {"checkLand", 0x03B40000},       {"buttonAll", 0x4FF6FFFE}, {"buttonNoPOI", 0x0FF60000},
        {"buttonNoStreet", 0x0C000000},  {"buttonNoBorders", 0},    {"checkCitys", 1 << 30},
        {"buttonAllStreet", 0x43F60000},
    };
    // The clicks build on one another, so their order counts: checkLand adds 0x03A00000 to the
    // stored 0x00140000, which gives 0x03B40000, and checkCitys can give bit 30 alone because
    // buttonNoBorders has left 0.
    for (const auto &[button, flags] : steps) {
        panel.click(button);
        EXPECT_EQ(settings.vectorSettings, flags) << button;
    }
}
