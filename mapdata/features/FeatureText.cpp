/*
 * Measures and draws single labels: a background, the letters and up to two underlines.
 * LabelFont's units fit a text size of 100, so measures are divided by 100 and multiplied by the
 * wanted size. drawLabel() lays the text out at size 100 and leaves place, angle and scale to the
 * matrix. Afterwards lighting, culling and texturing are off, blending and the depth test on.
 */
#include "mapdata/features/FeatureText.h"

#include "mapdata/features/LabelFont.h"
#include "resources/files/MapOrigin.h"
#include "resources/textures/PixelRatio.h"

#include <GL/gl.h>

namespace {

void setColor(const ColorRGBA &color, double alpha)
{
    glColor4f(color.r, color.g, color.b, float(alpha));
}

void drawUnderlines(int underline, double width, double height)
{
    glDisable(GL_TEXTURE_2D);
    setLineWidth(underline == SingleUnderline ? 2 : 1);
    glBegin(GL_LINES);
    const auto drawLine = [&](double share) {
        // The baseline is y = 0 with y pointing up, so lines under the letters need negative
        // values.
        glVertex2d(0, -share * height);
        glVertex2d(width, -share * height);
    };
    if (underline == SingleUnderline) {
        drawLine(0.16);
    } else if (underline == DoubleUnderline) {
        drawLine(0.1);
        drawLine(0.2);
    }
    glEnd();
}

} // namespace

TextStyle &getTextStyle()
{
    static TextStyle style;
    return style;
}

void measureText(int underline, const TextStyle &style, const std::string &text, double &width,
                 double &height)
{
    LabelFont *const font = LabelFont::instance();
    if (!font)
        return;
    // Only the height grows: a font height of 120 at size 50 gives 60, or 66 with two lines.
    const double room = underline == DoubleUnderline   ? 1.1
                        : underline == SingleUnderline ? 1.05
                                                       : 1;
    height = font->getHeight() / 100 * style.size * room;
    width = font->getWidth(text) / 100 * style.size;
}

void drawLabel(const std::string &text, const P2D &start, const V2D &direction, double size,
               const TextStyle &style, int underline)
{
    LabelFont *const font = LabelFont::instance();
    if (!font || direction.length() < 0.0001 || size < 0.001)
        return;

    TextStyle unitStyle = style;
    // At size 100 the measures come out in the units in which the font draws.
    unitStyle.size = 100;
    double width = 0, height = 0;
    measureText(underline, unitStyle, text, width, height);

    for (const GLenum off : {GL_LIGHTING, GL_TEXTURE_2D, GL_DEPTH_TEST, GL_CULL_FACE})
        glDisable(off);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glPushMatrix();
    glTranslated(start.x - g_mapOrigin.x, start.y - g_mapOrigin.y, 0);
    glRotated(std::atan2(direction.y, direction.x) * 180 / M_PI, 0, 0, 1);
    glScaled(size / 100, size / 100, size / 100);
    // Turning about the start alone would move the text away. The shift by width and height brings
    // it back, with its far upper corner now at the start.
    if (direction.x < 0) {
        glRotated(180, 0, 0, 1);
        glTranslated(-width, -height, 0);
    }

    setColor(style.backgroundColor, style.backgroundAlpha);
    // At height 100 the box reaches from -35 to 95 around the baseline. Texturing must still be
    // off here; font->draw() turns it on.
    glRectd(-20, -15 - 0.2 * height, width + 20, 0.8 * height + 15);
    setColor(style.textColor, 1);
    font->draw(text);
    drawUnderlines(underline, width, height);

    glPopMatrix();
    glEnable(GL_DEPTH_TEST);
}
