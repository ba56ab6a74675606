/*
 * Draws generated hills and simple signs to check what a click hits, whether a picture put
 * together from pieces equals one drawn at once, and in which order the render queue keeps and
 * draws its objects. The scene tests share a view of 800 x 600 whose camera looks north and
 * slightly down. Picking counts y from the top and Camera::project from the bottom, hence the 600
 * - y wherever one result is compared with the other.
 */
#include "engine/Gl.h"
#include "engine/OffscreenAction2D.h"
#include "engine/RenderTexture.h"
#include "engine/Simple2D.h"
#include "engine/Simple2DDraw.h"
#include "tests/engine/TestRegion.h"
#include "tests/engine/TestView.h"

#include <QPainter>
#include <gtest/gtest.h>

namespace {

/// An upright square that faces south.
class Sign : public DrawableObject
{
public:
    Sign(const P3D &place, double radius) : m_place(place), m_radius(radius)
    {
        pickable = true;
        box =
            BoundingBox3D(place - V3D(radius, radius, radius), place + V3D(radius, radius, radius));
    }

    // Changes the matrix and the states without restoring them, so whatever is drawn afterwards
    // depends on the display setting its own.
    void draw() override
    {
        glDisable(GL_TEXTURE_2D); // and leaves it so
        glDisable(GL_LIGHTING);
        glTranslated(m_place.x, m_place.y, m_place.z);
        glColor3f(1, 1, 1);
        // This square lies flat; the same one, after a quarter turn about the x axis, stands
        // upright in the x-z plane.
        glRectd(-m_radius, -m_radius, m_radius, m_radius);
        glRotated(90, 1, 0, 0);
        glRectd(-m_radius, -m_radius, m_radius, m_radius);
    }

private:
    P3D m_place;
    double m_radius;
};

struct SceneTest : DrawingTest
{
    TestView view{800, 600};

    SceneTest()
    {
        view.terrain.open(std::make_unique<TestRegion::Heights>(TestRegion::hillsAt, 6),
                          TestRegion::picture(5));
        view.display.getCamera()->setLookAt({4000, 1000, 900}, {4000, 2000, 600}, {0, 0, 1});
        view.display.getCamera()->setDepthRange(10, 20000);
    }
};

} // namespace

TEST_F(SceneTest, aPickedPointOfTheGroundProjectsBackToItsPixel)
{
    view.drawComplete();
    int hits = 0;
    for (int i = 0; i < 20; ++i) {
        // Walks from (37, 599) at the lower left to (797, 219) at the upper right. Single misses
        // are allowed, but 15 of the 20 pixels must hit.
        const P2D pixel(37 + 40 * i, 599 - 20 * i);
        DrawableObject *hit = view.display.pick(pixel);
        if (!hit)
            continue;
        ++hits;
        EXPECT_EQ(hit, &view.terrain);
        const P3D point = hit->getPickPoint();
        double height = 0;
        ASSERT_TRUE(view.terrain.getHeightAt(point.x, point.y, height));
        // The pick has to agree with the height of the terrain, not only with the camera: a point
        // anywhere on the right ray would pass the projection below.
        EXPECT_NEAR(point.z, height, 0.1);
        P2D projected;
        ASSERT_TRUE(view.display.getCamera()->project(point, projected));
        EXPECT_LT(distance(projected, P2D(pixel.x, 600 - pixel.y)), 1);
    }
    EXPECT_GE(hits, 15);
    EXPECT_EQ(view.display.pick({400, 5}), nullptr); // the sky
}

TEST_F(SceneTest, aClickOnASignGivesTheSignAndBesideItTheGround)
{
    // The signs are destroyed before the view of the fixture, so they have to leave its queue by
    // themselves.
    Sign sign({4000, 2000, 620}, 20), hidden({4100, 7000, 100}, 60);
    view.display.getRenderQueue()->add(&sign);
    view.display.getRenderQueue()->add(&hidden);
    keepPicture(view.drawComplete(), "sign");

    P2D pixel;
    ASSERT_TRUE(view.display.getCamera()->project({4000, 2000, 620}, pixel));
    const P2D onSign(pixel.x, 600 - pixel.y);
    EXPECT_EQ(view.display.pick(onSign), &sign);
    EXPECT_LT(distance(sign.getPickPoint(), P3D(4000, 2000, 620)), 21);
    EXPECT_EQ(view.display.pick({onSign.x + 40, onSign.y}), &view.terrain);

    ASSERT_TRUE(view.display.getCamera()->project({4100, 7000, 100}, pixel));
    EXPECT_EQ(view.display.pick({pixel.x, 600 - pixel.y}), &view.terrain); // hills are in front
    // A sign that is not pickable lets the click through to the ground behind it.
    sign.pickable = false;
    EXPECT_EQ(view.display.pick(onSign), &view.terrain);
}

TEST_F(SceneTest, aLargePictureInPiecesEqualsTheSameInOne)
{
    Simple2DDraw overlays;
    auto *overlay = new Simple2D;
    const unsigned char white[] = {255, 255, 255};
    overlay->setImage(white, 1, 1, 3);
    overlay->setPosition(400, 300);
    // The overlay spreads to both sides of its position, from x = 300 to 500, and so crosses the
    // seam of the pieces at x = 333.
    overlay->setSize(200, 50);
    overlays.add(overlay);
    view.display.getRenderQueue()->getGroup(RenderQueue::ScreenOverlays)->add(&overlays);
    // Set before either picture is drawn, so that both come about under the same conditions.
    view.terrain.setSynchronous(true);
    const QImage whole = view.draw();

    QImage pieces(800, 600, QImage::Format_RGB32);
    // 800 = 2 x 333 + 134 and 600 = 2 x 217 + 166, so the last column and the last row are cut
    // off.
    RenderTexture texture(333, 217); // no whole number of pieces
    ASSERT_TRUE(texture.Initialize());
    QPainter painter(&pieces);
    OffscreenAction2D action;
    action.init(&view.display, &painter, 800, 600, 0, 0, nullptr);
    texture.BeginCapture();
    EXPECT_TRUE(action.render());
    // Asked while the texture is still the target, so that an error counts for the pieces and not
    // for ending the capture.
    EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    texture.EndCapture();
    painter.end();
    keepPicture(whole, "whole");
    keepPicture(pieces, "pieces");

    // Just inside and just outside the left edge at x = 300. An overlay scaled to a single piece
    // instead of the whole picture would fail here.
    EXPECT_EQ(pieces.pixelColor(310, 300), QColor(Qt::white));
    EXPECT_NE(pieces.pixelColor(290, 300), QColor(Qt::white));
    double difference = 0;
    for (int y = 0; y < 600; ++y) {
        for (int x = 0; x < 800; ++x)
            difference += std::abs(qGray(whole.pixel(x, y)) - qGray(pieces.pixel(x, y)));
    }
    // The mean difference in grey per pixel. A few deviating pixels pass, a shifted or missing
    // piece does not.
    EXPECT_LT(difference / (800 * 600), 0.5);
}

TEST(DispOpenGLTest, theQueueForgetsADeletedDrawable)
{
    DispOpenGL display;
    auto first = std::make_unique<Sign>(P3D(), 1);
    Sign second({}, 1), third({}, 1);
    first->priority = 5;
    for (Sign *sign : {first.get(), &second, &third})
        display.getRenderQueue()->add(sign);
    EXPECT_EQ(first->display, &display);
    // The higher priority comes first; among equals, the one added last lies on top.
    const std::vector<DrawableObject *> topmostFirst = {first.get(), &third, &second};
    EXPECT_EQ(display.getDrawablesNear({0, 0}, 3), topmostFirst);
    // Deleting a drawable takes it out of the queue, which would otherwise keep a dangling
    // pointer.
    first.reset();
    EXPECT_EQ(display.getDrawablesNear({0, 0}, 3).size(), 2u);
    display.getRenderQueue()->remove(&second);
    EXPECT_EQ(second.queue, nullptr);
}

TEST(DispOpenGLTest, farDrawablesAreDrawnBeforeNearOnesAndAfterTheOthers)
{
    DispOpenGL display;
    display.getCamera()->setLookAt({0, 0, 0}, {0, 1, 0}, {0, 0, 1});
    Sign near({0, 10, 0}, 1), far({0, 90, 0}, 1), plain({0, 5, 0}, 1), overlay({}, 1);
    near.depthSorted = far.depthSorted = true;
    display.getRenderQueue()->getGroup(120)->add(&overlay);
    for (Sign *sign : {&near, &far, &plain})
        display.getRenderQueue()->add(sign);
    // The plain sign is the nearest, yet it comes first because it is not depth sorted. Then
    // follow the distances 90 and 10, and the group 120 comes last although it was filled first.
    const std::vector<DrawableObject *> order = {&plain, &far, &near, &overlay};
    EXPECT_EQ(display.getRenderQueue()->getDrawOrder(*display.getCamera()), order);
}

using RenderTextureTest = DrawingTest;

TEST_F(RenderTextureTest, refusesWhatTheGraphicsMemoryCannotHold)
{
    // A size that is too large and an empty one are both reported by the return value, so a caller
    // has to check it before capturing.
    EXPECT_FALSE(RenderTexture(1000000, 10).Initialize());
    EXPECT_FALSE(RenderTexture(0, 10).Initialize());
}
