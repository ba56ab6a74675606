/*
 * Tests the running program by grabbing its 2D and 3D views, moving their cameras with calls and
 * mouse events, and measuring colours, brightness and camera positions. The tests share one main
 * window, and finalPicture() waits until a view has nothing left to draw before its picture is
 * used. The overlay and the camera of the wide picture are put back, while zoom, flight and aerial
 * picture stay for the tests that follow. The end of the program is tried in a second process.
 */
#include "HalcyonGui/main/WinHalcyon.h"
#include "HalcyonGui/map/PictureExport.h"
#include "HalcyonGui/map/Win2D.h"
#include "HalcyonGui/map/Win3D.h"
#include "engine/DispOpenGL.h"
#include "engine/OffscreenAction2D.h"
#include "engine/OffscreenAction3D.h"
#include "engine/RenderTexture.h"
#include "sample/landscape/Landscape.h"
#include "tests/support/map/MapObjects.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/WMinCamera.h"

#include <QPainter>
#include <QProcess>
#include <QProgressDialog>
#include <QSet>
#include <QSlider>
#include <QTest>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

/// How many different colours a picture has, counted in steps of 8 and on every fourth pixel.
int countColors(const QImage &picture)
{
    // The mask drops the alpha and the lowest three bits of each channel: 0x12 and 0x17 both
    // become 0x10 and count once.
    QSet<QRgb> colors;
    for (int y = 0; y < picture.height(); y += 4) {
        for (int x = 0; x < picture.width(); x += 4)
            colors.insert(picture.pixel(x, y) & 0xf8f8f8);
    }
    return colors.size();
}

/// The view's picture when everything it needs has come.
template <typename View>
QImage finalPicture(View *view)
{
    // After 20 seconds the failure is noted but a picture is still returned, since ASSERT_TRUE
    // can't be used in a function with a result.
    EXPECT_TRUE(QTest::qWaitFor([view] { return !view->needsRedraw(); }, 20000));
    QTest::qWait(200);
    return view->grabFramebuffer();
}

/// A view that shows only its background has a few dozen colours at most.
constexpr int leastColors = 200;

double greenness(const QImage &picture)
{
    // Smooth scaling to one pixel averages the picture. An average of (100, 140, 80) gives 140 -
    // 90 = 50; grey gives 0.
    const QImage pixel = picture.scaled(1, 1, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return qGreen(pixel.pixel(0, 0)) - (qRed(pixel.pixel(0, 0)) + qBlue(pixel.pixel(0, 0))) / 2.0;
}

/// Of the brightness, in 1 / 255.
double meanDifference(const QImage &a, const QImage &b)
{
    // Goes by the size of a, so b must not be smaller and a must not be empty.
    double sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (int x = 0; x < a.width(); ++x)
            sum += std::abs(qGray(a.pixel(x, y)) - qGray(b.pixel(x, y)));
    }
    return sum / (a.width() * a.height());
}

// Starts in the middle of the view. The move event is made by hand so that it carries the button
// as held down; the wait keeps it down before the release.
void drag(QWidget *view, Qt::MouseButton button, const QPoint &way, int holdMilliseconds = 0)
{
    const QPoint start = view->rect().center();
    QTest::mousePress(view, button, {}, start);
    QMouseEvent move(QEvent::MouseMove, start + way, view->mapToGlobal(start + way), Qt::NoButton,
                     button, {});
    QApplication::sendEvent(view, &move);
    QTest::qWait(holdMilliseconds);
    QTest::mouseRelease(view, button, {}, start + way);
}

} // namespace

TEST(ProgramTest, showsTheRegionInBothViews)
{
    EXPECT_TRUE(g_mainWindow->isVisible());
    EXPECT_GT(countColors(finalPicture(g_view2D)), leastColors);
    EXPECT_GT(countColors(finalPicture(g_view3D)), leastColors);
}

TEST(ProgramTest, picturesToSaveAreThoseOnTheScreen)
{
    g_view2D->setTextOverlayVisible(false);
    OffscreenAction2D action2D;
    OffscreenAction3D action3D;
    const QImage shown[] = {finalPicture(g_view2D), finalPicture(g_view3D)};
    const QImage saved[] = {
        PictureExport::renderOffscreen(nullptr, g_view2D->getDisplay(), action2D),
        PictureExport::renderOffscreen(nullptr, g_view3D->getDisplay(), action3D)};
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(saved[i].size(), shown[i].size());
        EXPECT_LT(meanDifference(saved[i], shown[i]), 1) << "view " << i + 2 << "D";
    }
    g_view2D->setTextOverlayVisible(true);
}

TEST(ProgramTest, aWidePictureIsWholeThoughItsProgressDialogLetsTheViewsDraw)
{
    const V3D before = g_view2D->getCameraPosition();
    const QSize view = g_view2D->size();
    const auto drawPicture = [&](int width) {
        QImage picture(width, view.height(), QImage::Format_RGB32);
        QPainter painter(&picture);
        QProgressDialog progress(g_mainWindow);
        progress.setModal(true);
        progress.setMinimumDuration(0);
        progress.show();
        QTimer redraws;
        // Fires whenever events are processed, so both views draw in between while the picture is
        // being made.
        QObject::connect(&redraws, &QTimer::timeout,
                         [] { g_view2D->repaint(), g_view3D->repaint(); });
        redraws.start(0);

        RenderTexture buffer(300, 300);
        EXPECT_TRUE(buffer.Initialize());
        OffscreenAction2D action;
        DispOpenGL &display = *g_view2D->getDisplay();
        action.init(&display, &painter, width, view.height(), 0, 0, &progress);
        g_view2D->setAsyncLoading(false);
        buffer.BeginCapture();
        // The action lives only in this function, so it has to be removed again before the display
        // draws for the view.
        display.addRenderTarget(&action);
        display.render();
        display.removeRenderTarget(&action);
        buffer.EndCapture();
        g_view2D->setAsyncLoading(true);
        return picture;
    };

    // The town lies in the left fifth of the picture, far outside the view.
    const P2D town(g_view2D->getMapBox().min + V2D(Landscape::instance().settlements[0].centre));
    // The view is taken to cover twice the eye height from top to bottom: with 800 pixels that
    // makes 800 / 800 = 1 metre per pixel.
    const double eyeHeight = 400, metresPerPixel = 2 * eyeHeight / view.height();
    // The picture is five views wide and its centre lies two views right of the town, which is
    // thus 2.5 - 2 = 0.5 views from the left edge. So the first fifth must match the view centred
    // on the town.
    g_view2D->moveCamera({town.x + 2 * view.width() * metresPerPixel, town.y, eyeHeight});
    finalPicture(g_view2D);
    const QImage wide = drawPicture(5 * view.width());
    g_view2D->moveCamera({town.x, town.y, eyeHeight});
    const QRect middle = g_view2D->rect().adjusted(0, 0, 0, -60); // above the scale bar
    EXPECT_LT(meanDifference(wide.copy(middle), finalPicture(g_view2D).copy(middle)), 1.5);
    g_view2D->moveCamera(before);
}

TEST(ProgramTest, theCameraPanelKnowsTheStartView)
{
    const auto sliders = g_mainWindow->findChild<WMinCamera *>()->findChildren<QSlider *>();
    ASSERT_EQ(sliders.size(), 2);
    EXPECT_LT(sliders[1]->value(), 0) << "it looks down";
}

TEST(ProgramTest, theMapPansAndZooms)
{
    const BBox2D before = g_view2D->getClippingArea();
    const double metresPerPixel = before.width() / g_view2D->width();
    // Cuts 0.4 off each side, which leaves a fifth: of 1000 metres the middle 200. Asking for less
    // than half below leaves room for the shape of the view.
    g_view2D->zoomToArea(V2D(before.min) + V2D(before.width(), before.height()) * 0.4,
                         V2D(before.max) - V2D(before.width(), before.height()) * 0.4);
    const BBox2D closer = g_view2D->getClippingArea();
    EXPECT_LT(closer.width(), before.width() / 2);

    drag(g_view2D, Qt::MiddleButton, {-50, 0});
    // Pulling the map 50 pixels left moves the area right. The tolerance is one pixel of the old,
    // wider area.
    EXPECT_NEAR(g_view2D->getClippingArea().min.x,
                closer.min.x + 50 * closer.width() / g_view2D->width(), metresPerPixel);
    EXPECT_GT(countColors(finalPicture(g_view2D)), leastColors);
}

TEST(ProgramTest, theUserFliesOverTheTerrain)
{
    const V3D start = g_display3D->getCamera()->getEye();
    drag(g_view3D, Qt::LeftButton, {0, -60}, 1500);
    // Read right after the release; finalPicture() and the further wait give a flight that went on
    // time to show.
    const V3D end = g_display3D->getCamera()->getEye();
    EXPECT_GT((end - start).length(), 50);
    EXPECT_GT(countColors(finalPicture(g_view3D)), leastColors);

    QTest::qWait(200);
    EXPECT_EQ(g_display3D->getCamera()->getEye(), end) << "the flight ends with the button";
}

TEST(ProgramTest, bothViewsSwitchToTheAerialPicture)
{
    const double map2D = greenness(finalPicture(g_view2D));
    const double map3D = greenness(finalPicture(g_view3D));
    g_mainWindow->getWin2D()->slotSelectDatabasis(1);
    g_mainWindow->getWin3D()->slotSelectDatabasis(1);
    const QImage aerial2D = finalPicture(g_view2D), aerial3D = finalPicture(g_view3D);
    EXPECT_GT(countColors(aerial2D), leastColors);
    EXPECT_GT(countColors(aerial3D), leastColors);
    EXPECT_GT(std::abs(greenness(aerial2D) - map2D), 3);
    EXPECT_GT(std::abs(greenness(aerial3D) - map3D), 3);
}

TEST(ProgramTest, theDesktopEndsItWithoutClosingWindowsThatAskAgain)
{
    // The quit event would end this test program too, so it is sent in a child process. A child
    // that fails, crashes or can't start gives a result other than 0.
    EXPECT_EQ(QProcess::execute(QCoreApplication::applicationFilePath(),
                                {"--gtest_also_run_disabled_tests", "--gtest_filter=*LoggedOut*"}),
              0);
}

/// What the test before does in a program of its own.
TEST(DISABLED_LoggedOut, endsTheEventLoop)
{
    MapObjects().addPoint("Nicht gespeichert");
    const QProgressDialog longWork;
    QEvent end(QEvent::Quit);
    // Sent and not posted: it has been handled when the checks begin.
    QCoreApplication::sendEvent(qApp, &end);
    EXPECT_TRUE(g_mainWindow->isVisible());
    EXPECT_TRUE(longWork.wasCanceled());
    EXPECT_EQ(QEventLoop().exec(), -1) << "no other one begins";
}
