/*
 * Checks that Camera::ray and Camera::project undo each other and that the two opening angles
 * follow the aspect ratio. A point is taken along the ray of a pixel and projected back, for
 * perspective views and a parallel one.
 */
#include "engine/Camera.h"

#include <gtest/gtest.h>

namespace {

Camera camera(const P3D &eye, const P3D &center)
{
    Camera camera;
    camera.setResolution(800, 600);
    camera.setLookAt(eye, center, {0, 0, 1});
    return camera;
}

} // namespace

TEST(CameraTest, aRayMeetsThePointThatProjectsToItsPixel)
{
    Camera parallel = camera({500, 700, 100}, {0, 0, 0});
    parallel.setParallel(true);
    const Camera cameras[] = {
        camera({0, 0, 500}, {100, 300, 0}),
        camera({0, 0, 500}, {0, 0.2, 500}), // the centre may lie close before the eye
        camera({0, 0, 500}, {0, 0, 0}),     // along the up vector
        parallel,
    };
    for (const Camera &camera : cameras) {
        for (const P2D pixel : {P2D(0, 0), P2D(123, 456), P2D(800, 600)}) {
            P3D from;
            V3D direction;
            camera.ray(pixel, from, direction);
            P2D projected;
            ASSERT_TRUE(camera.project(from + direction * 250, projected));
            EXPECT_LT(distance(projected, pixel), 1e-6);
            // A point behind the eye has no projection in perspective, but a parallel view has no
            // eye to be behind.
            EXPECT_EQ(camera.project(from - direction * 250, projected), camera.isParallel());
        }
    }
}

TEST(CameraTest, theHorizontalAngleFollowsFromTheResolution)
{
    Camera camera;
    camera.setFovY(0); // the setting of a fresh installation
    EXPECT_EQ(camera.getFovY(), 1);
    camera.setFovY(45);
    camera.setResolution(600, 600);
    EXPECT_FLOAT_EQ(camera.getFovX(), 45);
    camera.setResolution(1200, 600);
    // 2 atan(1200 / 600 x tan 22.5°) = 79.28°; the other way round, 2 atan(tan 45° / 2) = 53.13°.
    EXPECT_NEAR(camera.getFovX(), 79.28, 0.01);
    camera.setFovX(90);
    EXPECT_NEAR(camera.getFovY(), 53.13, 0.01);
}
