#include "platform/ScreenPlace.h"

#include <QGuiApplication>
#include <QScreen>
#include <gtest/gtest.h>

TEST(ScreenPlaceTest, aStoredWindowComesBackWhereItWasUnlessItsFrameWouldBeOffTheScreen)
{
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    const QRect inside(screen.topLeft() + QPoint(0, 20), screen.size() - QSize(0, 20));
    EXPECT_EQ(fitToScreen(inside), inside);

    const QSize size(400, 300);
    for (const QRect &place : {QRect(screen.topLeft(), size), QRect(screen.bottomRight(), size),
                               QRect({9000, -9000}, size), screen, screen + QMargins(9, 9, 9, 9)}) {
        const QRect fitted = fitToScreen(place);
        EXPECT_TRUE(screen.contains(fitted + QMargins(0, 20, 0, 0))) << place.x();
        EXPECT_TRUE(fitted.size() == size || place.size() != size);
    }
}
