#include "geoobjects/drawing/MapPainting.h"

#include "engine/DispOpenGL.h"
#include "engine/DrawableObject.h"
#include "engine/Gl.h"
#include "resources/files/MapOrigin.h"
#include "resources/textures/PixelRatio.h"

#include <cstdio>
#include <deque>
#include <memory>

namespace {

using TessVertices = std::deque<std::array<GLdouble, 3>>;

void tessErrorCallback(GLenum error)
{
    std::fprintf(stderr, "Tessellation Error: %s\n", gluErrorString(error));
}

void tessCombineCallback(GLdouble at[3], void *[4], GLfloat[4], void **made, void *vertices)
{
    *made =
        static_cast<TessVertices *>(vertices)->emplace_back(std::array{at[0], at[1], 0.}).data();
}

template <class Function>
void setCallback(GLUtesselator *tessellator, GLenum which, Function *function)
{
    gluTessCallback(tessellator, which, reinterpret_cast<void (*)()>(function));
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
    const std::unique_ptr<GLUtesselator, void (*)(GLUtesselator *)> owner(gluNewTess(),
                                                                          gluDeleteTess);
    GLUtesselator *tessellator = owner.get();
    if (!tessellator)
        return;
    gluTessProperty(tessellator, GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_ODD);
    gluTessNormal(tessellator, 0, 0, 1);
    setCallback(tessellator, GLU_TESS_BEGIN, glBegin);
    setCallback(tessellator, GLU_TESS_VERTEX, glVertex3dv);
    setCallback(tessellator, GLU_TESS_END, glEnd);
    setCallback(tessellator, GLU_TESS_ERROR, tessErrorCallback);
    setCallback(tessellator, GLU_TESS_COMBINE_DATA, tessCombineCallback);

    TessVertices vertices;
    gluTessBeginPolygon(tessellator, &vertices);
    gluTessBeginContour(tessellator);
    for (const P2D &position : outline) {
        const V2D local = position - g_mapOrigin;
        GLdouble *vertex = vertices.emplace_back(std::array{local.x, local.y, 0.}).data();
        gluTessVertex(tessellator, vertex, vertex);
    }
    gluTessEndContour(tessellator);
    gluTessEndPolygon(tessellator);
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
