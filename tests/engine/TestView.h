#pragma once

#include "engine/DispOpenGL.h"
#include "engine/QuadTreeMediator.h"

#include <QImage>
#include <gtest/gtest.h>

/// A view on the test region without a window.
struct TestView
{
    QuadTreeMediator terrain;
    DispOpenGL display;

    TestView(int width, int height);

    /// The map from straight above at a grid position.
    void lookDown(double x, double y, double height);

    QImage draw();         ///< one frame
    QImage drawComplete(); ///< frames until nothing is missing, or for ten seconds
    QColor middle(const QImage &image) const { return image.pixelColor(image.rect().center()); }
};

/// Base of the tests that draw: passed over where there is no OpenGL, as without a display.
struct DrawingTest : testing::Test
{
    void SetUp() override;
};

/// For a look at what a test draws: written to the folder ENGINE_PICTURES, if that is set.
void keepPicture(const QImage &image, const QString &name);
