/*
 * Turns vertices on the ground into a raised band and arrows, and sends them to OpenGL at once.
 * drawBand() sets no colour: useBandColor() has to come before it, and again after drawArrows(),
 * which sets its own.
 */
#include "geoobjects/drawing/Ribbon.h"

#include "geoobjects/drawing/Painting.h"

namespace {

// A vector without length is returned as it is instead of being divided by zero.
V3D unit(const V3D &v)
{
    return v.length() > 0 ? v / v.length() : v;
}

void vertex(const P3D &p)
{
    glVertex3d(p.x, p.y, p.z);
}

} // namespace

std::vector<P3D> Ribbon::makeBand(const std::vector<P3D> &vertices) const
{
    std::vector<P3D> strip;
    const auto addPair = [&](const P3D &ground, const V3D &direction) {
        const P3D centre = ground + V3D(0, 0, m_halfWidth);
        // The side is level, so the band does not tilt on a slope. A vertical edge has no side,
        // and both corners fall together.
        const V3D side = unit({-direction.y, direction.x, 0}) * m_halfWidth;
        strip.insert(strip.end(), {centre - side, centre + side});
    };

    V3D in = unit(vertices[1] - vertices[0]);
    addPair(vertices.front(), in);
    for (size_t i = 1; i + 1 < vertices.size(); ++i) {
        const V3D out = unit(vertices[i + 1] - vertices[i]);
        // 1 for straight on, 0 for a right angle. From east to north both pairs stand at the
        // vertex itself, one across each direction; in a gentle bend they stand almost one unit
        // before and behind it. Below a sine of 0.01 one pair is enough.
        const double straightness = dot(in, out);
        addPair(vertices[i] - in * straightness, in);
        if (std::abs(in.y * out.x - in.x * out.y) > 0.01)
            addPair(vertices[i] + out * straightness, out);
        in = out;
    }
    addPair(vertices.back(), in);
    return strip;
}

void Ribbon::useBandColor() const
{
    setColor(m_style.pathColor, m_style.alpha);
}

void Ribbon::drawBand(const std::vector<P3D> &vertices, double pixel) const
{
    glBegin(GL_TRIANGLE_STRIP);
    for (const P3D &corner : makeBand(vertices))
        vertex(corner);
    glEnd();
    // With a half width of 17 the line is added from 8.5 metres per pixel on.
    if (m_halfWidth > 2 * pixel)
        return;
    glBegin(GL_LINE_STRIP);
    for (const P3D &ground : vertices)
        vertex(ground + V3D(0, 0, m_halfWidth));
    glEnd();
}

void Ribbon::drawArrows(const std::vector<Arrow> &arrows) const
{
    // They lie on the band, also where that may paint each pixel only once.
    const bool isTranslucent = m_style.alpha < 1;
    if (isTranslucent)
        glDisable(GL_STENCIL_TEST);
    setColor(m_style.pointColor, m_style.alpha);
    glBegin(GL_TRIANGLES);
    for (const Arrow &arrow : arrows) {
        const P3D centre = arrow.at + V3D(0, 0, 1.1 * m_halfWidth);
        const V3D ahead = unit(arrow.direction) * m_halfWidth, side(-ahead.y, ahead.x, 0);
        for (const V3D &corner : {ahead, side, -side})
            vertex(centre + corner);
    }
    glEnd();
    if (isTranslucent)
        glEnable(GL_STENCIL_TEST);
}
