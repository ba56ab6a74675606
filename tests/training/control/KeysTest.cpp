/*
 * Turns key presses on a simulated device into buttons and checks what these do to the ride, the
 * windows and the course. A press travels from the device through a cycle of the poll thread and a
 * posted event to the control, and the key position stored for the device decides which button it
 * becomes. The range test calls the adjusting functions directly, without a ride, and the last
 * test emits the signals of KeyMapper itself, so neither depends on a panel.
 */
#include "tests/training/control/Ride.h"
#include "training/control/ProgramAdjustments.h"
#include "training/plugin/KeyMapper.h"

namespace {

struct KeysTest : Ride
{
    // Leaves the ride in its second minute, so that the first point of the course is past and the
    // third still to come. The position is stored under the handle of the device, which therefore
    // has to be connected first.
    void startOnPanel(int position)
    {
        addRider(DeviceKind::Ergometer);
        setProgram(CourseType::Fitness, &SLPathPoint::watt, {100, 100, 100});
        SLConfig::instance()->setKeyPosition(devices[0]->getHandle(), position);
        control.setActive(true);
        ASSERT_TRUE(start());
        rideUntil(70);
    }

    // The key is held for that time, and as much passes after its release.
    void tap(int key, int milliseconds = 100)
    {
        for (const bool isDown : {true, false}) {
            setKey(*devices[0], key, isDown);
            factory().pollThread()->runCycle();
            // What the poll cycle has read waits as a posted event, so it is delivered here before
            // the clock moves on.
            QCoreApplication::sendPostedEvents(&control);
            clock.advance(milliseconds);
        }
    }
};

TEST_F(KeysTest, aPanelsKeysAreTheButtonsThatItsPositionMakesThem)
{
    startOnPanel(0);
    KeyMapperExecuter dialog;
    dialog.activate();
    std::string buttons;
    for (const auto signal : {&KeyMapperExecuter::onButton1, &KeyMapperExecuter::onButton2,
                              &KeyMapperExecuter::onButton3, &KeyMapperExecuter::onButton4}) {
        // The dashes only count: with none the first signal is named 1, with one the next is named
        // 2. They are cleared before the first tap.
        QObject::connect(&dialog, signal,
                         [&buttons, name = char('1' + buttons.size())](bool press) {
                             if (press)
                                 buttons += name;
                         });
        buttons += '-';
    }
    for (int position = 0; position <= 3; ++position) {
        SLConfig::instance()->setKeyPosition(devices[0]->getHandle(), position);
        buttons.clear();
        for (int key = 1; key <= 4; ++key)
            tap(key);
        // The character at a key's place is its button. In position 1 the keys 1 to 4 are the
        // buttons 2, 4, 3 and 1; in position 0 they are none.
        EXPECT_EQ(buttons, (std::array{"", "2431", "1324", "4213"}[position]));
    }
}

TEST_F(KeysTest, theButtonsSteerTheTrainingUnlessTheDeviceStands)
{
    // Keys of the panel in position 2, where they are the buttons 1, 2 and 4.
    constexpr int left = 1, up = 3, down = 4;
    startOnPanel(2);
    tap(up);
    ride(1);
    EXPECT_EQ(power(), 105);
    EXPECT_EQ(course.getPoint(0)->watt, 100);
    // Held for exactly a second it does nothing yet; one millisecond more switches to full screen.
    tap(left, 1000);
    EXPECT_FALSE(windows.isFullscreen());
    tap(left, 1001);
    EXPECT_TRUE(windows.isFullscreen());

    setInfo(*devices[0], InfoId::Running, 0);
    ride(1);
    tap(down);
    // The third point still has the 105 from the key pressed before: on a standing device the same
    // button opens the menu instead of lowering the course.
    EXPECT_EQ(course.getPoint(2)->watt, 105);
    EXPECT_EQ(windows.menus, 1);

    setInfo(*devices[0], InfoId::Running, 1);
    rideUntil(190);
    EXPECT_TRUE(isOver() && windows.isFullscreen());
    ride(10);
    EXPECT_FALSE(windows.isFullscreen());
}

TEST_F(KeysTest, aProgramIsAdjustedOnlyWithinTheRangeOfItsDevice)
{
    const auto bike = connect(DeviceKind::Ergometer), belt = connect(DeviceKind::Treadmill);
    // Point 1 is adjusted and checked. A step stops at the end of the range, as 196 + 5 becomes
    // 200, but a value already beyond it is not pulled back: 500 stays on the way up and becomes
    // 495 on the way down.
    const struct
    {
        const char *name;
        decltype(&adjustPowers) adjust;
        std::optional<double> SLPathPoint::*field;
        DeviceBase &device;
        bool up;
        std::vector<double> before;
        double last;
    } cases[] = {
        {"power up to the top", adjustPowers, &SLPathPoint::watt, *bike, true, {50, 395}, 400},
        {"others at the top", adjustPowers, &SLPathPoint::watt, *bike, true, {400, 50, 400}, 55},
        {"others at the bottom", adjustPowers, &SLPathPoint::watt, *bike, false, {25, 50, 25}, 45},
        {"above the top", adjustPowers, &SLPathPoint::watt, *bike, true, {50, 500}, 500},
        {"down from above the top", adjustPowers, &SLPathPoint::watt, *bike, false, {50, 500}, 495},
        {"power at the bottom", adjustPowers, &SLPathPoint::watt, *bike, false, {50, 25}, 25},
        {"pulse up to the top", adjustPulses, &SLPathPoint::pulse, *bike, true, {90, 196}, 200},
        {"pulse down", adjustPulses, &SLPathPoint::pulse, *bike, false, {90, 71}, 66},
        {"speed up to the top", adjustSpeeds, &SLPathPoint::speed, *belt, true, {5, 19.9}, 20},
        {"a file's tenths", adjustSpeeds, &SLPathPoint::speed, *belt, true, {19.900001, 5}, 5.1},
        {"incline up", adjustInclines, &SLPathPoint::inclination, *belt, true, {12, 3}, 4},
        {"incline at the bottom",
         adjustInclines,
         &SLPathPoint::inclination,
         *belt,
         false,
         {3, 0},
         0},
    };
    for (const auto &c : cases) {
        setProgram(CourseType::Fitness, c.field, c.before);
        EXPECT_EQ(c.adjust(course, 1, c.device, c.up), c.last != c.before[1]) << c.name;
        EXPECT_DOUBLE_EQ(*(course.getPoint(1)->*c.field), c.last) << c.name;
    }
}

TEST_F(KeysTest, theOnlyRidersMinusStartsFromWhereHeIsAndInAStudioTheCourseStaysForTheOthers)
{
    // Alone, he starts from what he really rides: the limit of 10 gives 9.9, the belt's 12 % gives
    // 11. With a second rider the course's own 14 and 25 are lowered to 13.9 and 24.
    const struct
    {
        int riders;
        double speed, incline; ///< of the course afterwards
    } cases[] = {{1, 9.9, 11}, {2, 13.9, 24}};
    for (const auto &c : cases) {
        while (int(users.size()) < c.riders)
            addRider(DeviceKind::Treadmill);
        users[0].setLimitSpeed(10);
        setProgram(CourseType::Running, &SLPathPoint::speed, {14});
        course.getPoint(0)->inclination = 25; // the belt can do 12
        ASSERT_TRUE(start());
        ride(15);
        for (const auto button : {&KeyMapper::button4Pressed, &KeyMapper::button1Pressed})
            (KeyMapper::instance()->*button)(true, devices[0]->getHandle());
        EXPECT_DOUBLE_EQ(course.getPoint(0)->getSpeed(), c.speed);
        EXPECT_DOUBLE_EQ(course.getPoint(0)->getInclination(), c.incline);
    }
}

} // namespace
