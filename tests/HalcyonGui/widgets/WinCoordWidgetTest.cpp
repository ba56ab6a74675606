/*
 * Drives the coordinate widget as a user and a program would, and reads the result back through
 * getPosition and the two texts. Units and captions come from the CoordManager singleton, which
 * the tests switch before or after the widget is built. The position in degrees has to survive
 * such a switch, while the texts are rewritten for the new system.
 */
#include "HalcyonGui/widgets/WinCoordWidget.h"

#include "core/CoordManager.h"

#include <QKeyEvent>
#include <gtest/gtest.h>

struct WinCoordWidgetTest : testing::Test
{
    CoordManager &coords = *CoordManager::instance();

    // The display system is shared by the whole process; without this a test would begin with the
    // system that the one before it chose.
    void TearDown() override { CoordManager::destroyInstance(); }

    static void pressReturn(QWidget *widget)
    {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(widget, &press);
    }
    static void expectPosition(const WinCoordWidget &widget, double longitude, double latitude)
    {
        P2D position;
        EXPECT_TRUE(widget.getPosition(&position));
        EXPECT_NEAR(position.x, longitude, 1e-5);
        EXPECT_NEAR(position.y, latitude, 1e-5);
    }
};

TEST_F(WinCoordWidgetTest, startsEmptyWithTheCaptionsOfTheDisplaySystem)
{
    coords.setDisplaySystem(CoordSystem::Ch1903, 0);
    WinCoordWidget widget;
    EXPECT_EQ(widget.getXText() + widget.getYText(), "");
    // In the Swiss system y is the easting, so the first field carries that letter.
    EXPECT_EQ(widget.findChild<QLabel *>("lblX")->text(), "y: ");
    expectPosition(widget, 0, 0);
}

TEST_F(WinCoordWidgetTest, holdsWhatItsTextsSayInEverySystem)
{
    WinCoordWidget widget;
    widget.setPosition(9, 48.5);
    for (const int system : {0, 1, 2, 5}) {
        coords.setDisplaySystem(system, 0);
        expectPosition(widget, 9, 48.5);
    }
    coords.setDisplaySystem(CoordSystem::Utm, 0);
    // 9° is the central meridian of zone 32, where the easting is 500000 by definition.
    EXPECT_EQ(widget.getXText(), "32 500000");
    EXPECT_EQ(widget.findChild<QLabel *>("lblX")->text(), "Rechts: ");

    widget.setXText("Nord");
    P2D position;
    EXPECT_FALSE(widget.getPosition(&position));
    coords.setDisplaySystem(CoordSystem::Geographic, 0);
    widget.setXText("10° 30'");
    widget.setYText("50");
    expectPosition(widget, 10.5, 50);
}

TEST_F(WinCoordWidgetTest, onlyItsFieldsAreDisabled)
{
    WinCoordWidget widget;
    widget.setEnabled(false);
    // The widget itself stays enabled and passes the state on to its fields.
    EXPECT_TRUE(widget.isEnabled());
    EXPECT_FALSE(widget.findChild<QLineEdit *>("txtX")->isEnabled());
    widget.setEnabled(true);
    EXPECT_TRUE(widget.findChild<QLineEdit *>("txtX")->isEnabled());
}

TEST_F(WinCoordWidgetTest, returnConfirmsAndGoesOnToTheSecondField)
{
    WinCoordWidget widget;
    int confirmations = 0;
    QObject::connect(&widget, &WinCoordWidget::sigReturnPressed, [&] { ++confirmations; });
    auto *x = widget.findChild<QLineEdit *>("txtX"), *y = widget.findChild<QLineEdit *>("txtY");
    x->setFocus();
    pressReturn(x);
    EXPECT_EQ(widget.focusWidget(), y);
    EXPECT_EQ(confirmations, 1);
    pressReturn(y);
    EXPECT_EQ(widget.focusWidget(), y);
    EXPECT_EQ(confirmations, 2);
}
