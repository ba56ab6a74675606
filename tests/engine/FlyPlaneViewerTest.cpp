/*
 * Drives the viewer with simulated drags and compares the eye and the direction of the camera with
 * the expected ones. The first process call after a button goes down only records the start; each
 * later one applies the movement since then.
 */
#include "engine/FlyPlaneViewer.h"

#include "engine/Camera.h"

#include <gtest/gtest.h>

TEST(FlyPlaneViewerTest, aDragMovesTheCameraAsItsButtonAndModifiersSay)
{
    struct Case
    {
        const char *input;
        int button, tilts;
        double dx, dy; ///< of the pointer; dy grows downwards
        V3D move, view;
    };
    // Steps grow with the longest side of the model, here 14000. One pixel is 1 unit forward and
    // about 1.87 units sideways or upwards.
    const double forward = 0.001 / 14 * 14000, shift = 0.002 / 15 * 14000;
    // Turning takes 0.1 degrees per pixel: 900 pixels give 90 degrees, and 300 give 30, with the
    // view at (0, cos 30°, sin 30°). A single pixel is ignored.
    const Case cases[] = {
        {"a tremble", 1, 0, 1, -1, {0, 0, 0}, {0, 1, 0}},
        {"up goes forward", 1, 0, 0, -10, {0, 10 * forward, 0}, {0, 1, 0}},
        {"right turns right", 1, 0, 900, 0, {0, 0, 0}, {1, 0, 0}},
        {"up looks up with the modifier", 1, 1, 0, -300, {0, 0, 0}, {0, std::sqrt(0.75), 0.5}},
        {"right slides right", 2, 0, 10, 0, {10 * shift, 0, 0}, {0, 1, 0}},
        {"up rises", 2, 0, 0, -10, {0, 0, 10 * shift}, {0, 1, 0}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.input);
        Camera camera;
        camera.setLookAt({100, 200, 300}, {100, 201, 300}, {0, 0, 1});
        FlyPlaneViewer viewer(&camera);
        viewer.setModelBox(BoundingBox3D({0, 0, 0}, {14000, 7000, 500}));
        viewer.setStepFactors(0.001, 0.002);
        viewer.setModifier(0, c.tilts);
        viewer.setViewOrigin(50, 50);
        viewer.setButtonState(c.button);
        viewer.process(); // only remembers where the drag begins
        EXPECT_EQ(P3D(camera.getEye()), P3D(100, 200, 300));

        viewer.moveViewOrigin(c.dx, c.dy);
        viewer.process();
        EXPECT_LT((camera.getEye() - V3D(100, 200, 300) - c.move).length(), 1e-6);
        EXPECT_LT((camera.getAxes().forward - c.view).length(), 1e-6);
    }
}

TEST(FlyPlaneViewerTest, theViewNeverTipsOver)
{
    Camera camera;
    camera.setLookAt({0, 0, 300}, {0, 1, 300}, {0, 0, 1});
    FlyPlaneViewer viewer(&camera);
    viewer.setModifier(0, 1);
    viewer.setButtonState(1);
    viewer.process();
    // 3700 pixels would be 370 degrees without a limit. The view must stop short of straight down,
    // yet get steeper than 64 degrees.
    for (int i = 0; i < 100; ++i) {
        viewer.moveViewOrigin(0, 37);
        viewer.process();
        ASSERT_GT(camera.getAxes().forward.y, 0);
        ASSERT_GT(camera.getAxes().up.z, 0);
    }
    EXPECT_LT(camera.getAxes().forward.z, -0.9);
}
