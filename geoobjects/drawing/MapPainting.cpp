/*
 * Draws outlines and filled areas given in grid coordinates, and tells what the camera shows of
 * the map. Vertices go through mapVertex(), which takes off the map origin. A fan suits convex
 * shapes; fillPolygon() also copes with dents, as it first marks the inside in the stencil buffer
 * and then paints a rectangle through the mark.
 */
#include "geoobjects/drawing/MapPainting.h"

#include "engine/DispOpenGL.h"
#include "engine/DrawableObject.h"
#include "engine/Gl.h"
#include "resources/files/MapOrigin.h"
#include "resources/textures/PixelRatio.h"

namespace {

/// Triangles whose edges cancel out but for those of the outline: they cover what is inside an odd
/// number of times. Each round cuts off every second corner, so most are small, unlike a fan's.
void drawCutCorners(const Outline &outline)
{
    const size_t count = outline.size();
    glBegin(GL_TRIANGLES);
    // With six corners the first round gives (0, 1, 2), (2, 3, 4) and (4, 5, 0), the second (0, 2,
    // 4), which fills the middle.
    for (size_t step = 1; 2 * step < count; step *= 2) {
        for (size_t i = 0; i + step < count; i += 2 * step) {
            mapVertex(outline[i]);
            mapVertex(outline[i + step]);
            mapVertex(outline[i + 2 * step < count ? i + 2 * step : 0]);
        }
    }
    glEnd();
}

} // namespace

double getEyeHeight(const DrawableObject &drawable)
{
    return drawable.display ? float(drawable.display->getCamera()->getEye().z) : 0;
}

double getMetresPerPixel(const DrawableObject &drawable)
{
    return 1 / drawable.display->getCamera()->getPixelsPerMetre(1);
}

BBox2D getVisibleArea(const DrawableObject &drawable, double margin)
{
    const auto planes = drawable.display->getFrustum();
    const V2D origin(g_mapOrigin), room(margin, margin);
    // Planes 0 and 2 give the lower limits, 1 and 3 the upper ones with the opposite sign. Adding
    // the origin leads back to grid coordinates.
    return {P2D(planes[0].offset, planes[2].offset) + origin - room,
            P2D(-planes[1].offset, -planes[3].offset) + origin + room};
}

Outline circleAround(const P2D &centre, double radius)
{
    Outline outline;
    for (size_t i = 0; i + 1 < unitCircle12.size(); ++i)
        outline.push_back(centre + unitCircle12[i] * radius);
    return outline;
}

Outline cornersOf(const BBox2D &box)
{
    return {box.min, box.lowerRight, box.max, box.upperLeft};
}

BBox2D boxAround(const P2D &centre, double halfWidth, double halfHeight)
{
    const V2D half(halfWidth, halfHeight);
    return {centre - half, centre + half};
}

void mapVertex(const P2D &position)
{
    glVertex2d(position.x - g_mapOrigin.x, position.y - g_mapOrigin.y);
}

void drawVertices(unsigned mode, const Outline &positions)
{
    glBegin(mode);
    for (const P2D &position : positions)
        mapVertex(position);
    glEnd();
}

void fillFan(const Outline &outline)
{
    drawVertices(GL_TRIANGLE_FAN, outline);
}

void fillPolygon(const Outline &outline)
{
    constexpr GLuint inside = 0x80; // a stencil bit that the lines leave alone; clear between areas
    if (outline.size() < 3)
        return;
    BBox2D box;
    for (const P2D &position : outline)
        box.extend(position);

    glPushAttrib(GL_STENCIL_BUFFER_BIT);
    glEnable(GL_STENCIL_TEST);
    glStencilMask(inside);
    // No fragment passes, so nothing is painted yet. Each one just flips the bit, which ends up
    // set where an odd number of triangles lie.
    glStencilFunc(GL_NEVER, 0, inside);
    glStencilOp(GL_INVERT, GL_KEEP, GL_KEEP);
    drawCutCorners(outline);

    glStencilFunc(GL_EQUAL, inside, inside);
    // Painting clears the bit, even where the depth test fails, so the next area finds it clear.
    glStencilOp(GL_KEEP, GL_ZERO, GL_ZERO);
    const P2D centre = interpolate(box.min, 0.5, box.max);
    // Half sizes of 0.51 turn a box 100 wide into one of 102, so that rounding leaves no marked
    // pixel uncovered at the rim.
    fillFan(cornersOf(boxAround(centre, 0.51 * box.width(), 0.51 * box.height())));
    glPopAttrib();
}

void strokeSmooth(unsigned mode, const Outline &positions, float pixels)
{
    setLineWidth(pixels);
    glEnable(GL_LINE_SMOOTH);
    drawVertices(mode, positions);
    glDisable(GL_LINE_SMOOTH);
}

void strokeOutline(const Outline &outline, float pixels)
{
    strokeSmooth(GL_LINE_LOOP, outline, pixels);
}
