/*
 * Checks small helpers for windows: the wait cursor, file extensions, picture captions, and moving
 * the 2D and 3D views to a point. The view helpers are given no window and work on shared views,
 * so the test creates Win2D and Win3D before calling them.
 */
#include "HalcyonGui/widgets/GuiFunctions.h"

#include "documents/FileDialogs.h"
#include "tests/support/map/TestInstallation.h"

#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "engine/DispOpenGL.h"
#include "tests/support/Events.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"

#include <QApplication>
#include <QImage>
#include <algorithm>
#include <gtest/gtest.h>

TEST(GuiFunctionsTest, theWaitCursorIsThereOnce)
{
    // Ending without a beginning has no effect, and a second beginning adds no second cursor, so
    // one end is enough.
    endWaitCursor();
    beginWaitCursor();
    beginWaitCursor();
    ASSERT_TRUE(QApplication::overrideCursor());
    EXPECT_EQ(QApplication::overrideCursor()->shape(), Qt::WaitCursor);
    endWaitCursor();
    EXPECT_FALSE(QApplication::overrideCursor());

    // A cursor set by other code stays, as endWaitCursor removes just its own.
    QApplication::setOverrideCursor(Qt::CrossCursor);
    endWaitCursor();
    EXPECT_TRUE(QApplication::overrideCursor());
    QApplication::restoreOverrideCursor();
}

TEST(GuiFunctionsTest, aNameGetsItsExtensionOnce)
{
    // Case doesn't matter in the comparison, so Tour.LFT stays as it is, while .lf is no match and
    // gets .lft after it.
    const char *const cases[][3] = {
        {"Tour", ".lft", "Tour.lft"},
        {"Tour.LFT", ".lft", "Tour.LFT"},
        {"Tour.lf", ".lft", "Tour.lf.lft"},
        {"Tour", "", "Tour"},
    };
    for (const auto &[name, extension, expected] : cases) {
        QString fileName = name;
        addFileExtension(fileName, extension);
        EXPECT_EQ(fileName, expected);
    }
}

TEST(GuiFunctionsTest, aPictureCarriesItsCaptionInTheLowerLeftCorner)
{
    TestInstallation installation;
    QPixmap picture(200, 100);
    picture.fill(Qt::red);
    const QImage image = drawImageCaption(picture, ImageCaption::DataSet2D).toImage();
    const auto count = [&](const QRect &area, QColor color) {
        int pixels = 0;
        for (int y = area.top(); y <= area.bottom(); ++y) {
            for (int x = area.left(); x <= area.right(); ++x)
                pixels += image.pixelColor(x, y) == color;
        }
        return pixels;
    };
    EXPECT_GT(count({10, 70, 100, 21}, Qt::white), 5); // thin letters have few full pixels
    // Reaches one pixel further left, up and down than the white area, to take in the black around
    // the letters.
    EXPECT_GT(count({9, 69, 100, 23}, Qt::black), 20);
    EXPECT_EQ(count({0, 0, 200, 60}, Qt::red), 200 * 60);
    EXPECT_EQ(picture.toImage().pixelColor(15, 85), Qt::red) << "the caller's picture has changed";
}

TEST(GuiFunctionsTest, bothViewsGoToAPoint)
{
    TestInstallation installation;
    Win2D map;
    Win3D terrain("West.cfg", installation.filePath(""));
    map.resize(700, 600);
    map.show();
    deliverEvents();
    const P2D middle = installation.box(0).min + V2D(4096, 4096);

    showPointIn2D(middle);
    BBox2D area;
    get2DViewArea(area);
    EXPECT_NEAR(std::min(area.max.x - area.min.x, area.max.y - area.min.y), 2000, 1);
    EXPECT_NEAR((area.min.x + area.max.x) / 2, middle.x, 1);

    // The second call must change nothing, so the camera stays over the first point, with the
    // fractions cut off.
    center2DOnPoint(middle + V2D(100.9, -50.1));
    center2DOnPoint(middle + V2D(9000, 0)); // not on the map
    const V3D eye = g_view2D->getCameraPosition();
    EXPECT_EQ(P2D(eye.x, eye.y), P2D(int(middle.x + 100.9), int(middle.y - 50.1)));

    // The eye goes 500 south of the point and 750 above it: 2000 - 500 = 1500 and 300 + 750 =
    // 1050.
    focusPointIn3D({1000, 2000, 300});
    EXPECT_EQ(get3DEyePosition(), P2D(1000, 1500));
    const Camera &camera = *g_display3D->getCamera();
    EXPECT_EQ(camera.getEye().z, 1050);
    EXPECT_NEAR((camera.getCenter() - camera.getEye()).length(), 1, 1e-9);
    P2D pixel;
    ASSERT_TRUE(camera.project({1000, 2000, 300}, pixel));
    EXPECT_NEAR(pixel.x, camera.getWidth() / 2., 1);
    EXPECT_NEAR(pixel.y, camera.getHeight() / 2., 1);
}
