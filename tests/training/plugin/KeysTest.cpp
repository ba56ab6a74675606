/*
 * Feeds made-up key events to the key filter and button presses to the key mapper. The filter has
 * to turn the repeats of a held key into one press and one release, and the mapper has to hand the
 * buttons to the executer activated last among those still there. The mapper is shared by the
 * whole process, so the tests leave it without an executer and with the arrow keys off.
 */
#include "platform/Clock.h"
#include "training/plugin/ApplicationKeyFilter.h"
#include "training/plugin/KeyMapper.h"

#include <QApplication>
#include <QKeyEvent>
#include <QSignalSpy>
#include <QTest>
#include <QWidget>
#include <gtest/gtest.h>

namespace {

TEST(ApplicationKeyFilterTest, aHeldKeyGivesOnePressAndOneRelease)
{
    ApplicationKeyFilter filter(qApp);
    QSignalSpy left(&filter, &ApplicationKeyFilter::leftPressed);
    QWidget window, child(&window);
    // The event goes to a child because a key which that widget ignores is passed on to its
    // parent, and an application-wide filter then sees it twice. It must still count once.
    const auto send = [&](QEvent::Type type, bool isRepeated, ulong time = 0) {
        QKeyEvent event(type, Qt::Key_Left, {}, {}, isRepeated);
        event.setTimestamp(time);
        QApplication::sendEvent(&child, &event);
    };

    send(QEvent::KeyRelease, false); // it was down before there was a filter
    send(QEvent::KeyPress, false);
    send(QEvent::KeyRelease, true);
    send(QEvent::KeyPress, true);
    send(QEvent::KeyRelease, false);

    EXPECT_EQ(left, (QList<QVariantList>{{true, 0}, {false, 0}}));

    // X11 does not mark every repeat.
    send(QEvent::KeyPress, false, 1000);
    // Release and press carry the same time, which tells a repeat from a real release. Just the
    // first press is added to the two signals so far.
    for (const ulong time : {1500, 1540}) {
        send(QEvent::KeyRelease, false, time);
        send(QEvent::KeyPress, false, time);
    }
    QTest::qWait(100);
    EXPECT_EQ(left.size(), 3);
    // Whether a press follows cannot be known yet, so this release may be reported with a delay.
    send(QEvent::KeyRelease, false, 1580);
    EXPECT_TRUE(QTest::qWaitFor([&] { return left.size() == 4; }));

    // A busy program finds all that a quick finger has done at once.
    for (const ulong time : {2000, 2060, 2120}) {
        send(QEvent::KeyPress, false, time);
        send(QEvent::KeyRelease, false, time + 30);
    }
    // Three strokes with gaps of 30 ms add six signals, although all events arrive at once: their
    // own times count, not those of arrival.
    EXPECT_TRUE(QTest::qWaitFor([&] { return left.size() == 10; }));
}

TEST(KeyMapperTest, theButtonsGoBackToWhoeverIsLeftHoweverTheOthersGo)
{
    KeyMapperExecuter window, training;
    auto dialog = std::make_unique<KeyMapperExecuter>();
    window.activate();
    training.activate();
    dialog->activate();
    dialog->activate();

    // Removing one from the middle leaves the dialog in charge. The dialog was activated twice,
    // but destroying it must remove it completely, even without a call of deactivate().
    training.deactivate();
    EXPECT_TRUE(dialog->isActive());
    dialog.reset();
    EXPECT_TRUE(window.isActive());

    training.activate();
    window.activate();
    window.deactivate();
    training.deactivate();
    EXPECT_EQ(KeyMapper::instance()->getCurrent(), nullptr);
}

TEST(KeyMapperTest, arrowKeysCountOnlyWhileTheyAreSwitchedOnAndKnowHowLongTheyWereHeld)
{
    ManualClock clock(0xffffff00); // it runs over meanwhile
    KeyMapper &mapper = *KeyMapper::instance();
    KeyMapperExecuter executer;
    executer.activate();
    QSignalSpy button(&executer, &KeyMapperExecuter::onButton3);

    mapper.setKeyboardActive(false);
    mapper.button3Pressed(true, 0);
    EXPECT_EQ(button.size(), 0);
    // A handle other than 0 passes although the arrow keys are switched off.
    mapper.button3Pressed(true, 5);
    EXPECT_EQ(executer.getButton3Handle(), 5);

    mapper.setKeyboardActive(true);
    mapper.button3Pressed(true, 0);
    // A 32-bit counter starts 256 ms before its end and stands at 745 after this step; the
    // duration must still be 1001.
    clock.advance(1001);
    mapper.button3Pressed(false, 0);
    EXPECT_EQ(button.size(), 3);
    EXPECT_EQ(executer.getButton3Duration(), 1001);
    mapper.setKeyboardActive(false);
}

} // namespace
