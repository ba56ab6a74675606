#pragma once

#include <QImage>
#include <QTest>
#include <gtest/gtest.h>

/// What a map view shows once all its data have arrived.
template <typename View>
QImage finalPicture(View *view)
{
    EXPECT_TRUE(QTest::qWaitFor([view] { return !view->needsRedraw(); }, 30000));
    QTest::qWait(300); // the idle tick lays the lines on the terrain
    return view->grabFramebuffer();
}

inline int countChangedPixels(const QImage &before, const QImage &after)
{
    int count = 0;
    for (int y = 0; y < before.height(); ++y) {
        for (int x = 0; x < before.width(); ++x)
            count += before.pixel(x, y) != after.pixel(x, y);
    }
    return count;
}
