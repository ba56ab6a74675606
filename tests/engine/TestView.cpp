/*
 * Renders a terrain into a QImage without a window, for tests that look at pixels. The constructor
 * joins display and terrain, draw() captures one frame through an off-screen texture, and
 * drawComplete() repeats it until the terrain asks for no more.
 */
#include "tests/engine/TestView.h"

#include "engine/GlScope.h"
#include "engine/OffscreenAction2D.h"
#include "engine/RenderTexture.h"

#include <QElapsedTimer>
#include <QPainter>
#include <QThread>

TestView::TestView(int width, int height)
{
    display.setSize(width, height);
    display.getBackground()->setColor({1, 0, 1});
    // TestView declares terrain before display, so terrain is destroyed last and this pointer
    // stays valid for the display's whole life.
    display.setTerrain(&terrain);
}

void TestView::lookDown(double x, double y, double height)
{
    display.getCamera()->setParallel(true);
    display.getCamera()->setEye({x, y, height});
}

QImage TestView::draw()
{
    QImage image(display.getWidth(), display.getHeight(), QImage::Format_RGB32);
    RenderTexture texture(image.width(), image.height());
    if (!texture.Initialize())
        return {};
    QPainter painter(&image);
    OffscreenAction2D action;
    action.init(&display, &painter, image.width(), image.height(), 0, 0, nullptr);
    texture.BeginCapture();
    display.addRenderTarget(&action);
    display.render();
    // The action lives only in this call, so the display must let go of it before the return.
    display.removeRenderTarget(&action);
    texture.EndCapture();
    return image;
}

QImage TestView::drawComplete()
{
    QElapsedTimer time;
    time.start();
    QImage image = draw();
    // The limit keeps a tile that never arrives from hanging the test.
    while (terrain.needsRedraw() && time.elapsed() < 10000) {
        QThread::msleep(5);
        image = draw();
    }
    return image;
}

void DrawingTest::SetUp()
{
    if (!GlScope().isCurrent())
        GTEST_SKIP() << "no OpenGL here";
}

void keepPicture(const QImage &image, const QString &name)
{
    const QString folder = qEnvironmentVariable("ENGINE_PICTURES");
    if (!folder.isEmpty())
        image.save(folder + '/' + name + ".png");
}
