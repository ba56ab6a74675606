/*
 * Draws a scale bar of a round length with its caption, in pixels from the lower left corner.
 * draw() asks barLength() for a length that suits the current zoom, then paints the bar in layers.
 */
#include "views/ScaleInfo.h"

#include "engine/Gl.h"
#include "views/MapPixels.h"
#include "views/TextPictures.h"

#include <QApplication>

namespace {

constexpr double barLeft = 14, thickness = 6;
constexpr double barBottom = 28; ///< the copyright line may need the whole width below it
constexpr int fields = 4;        ///< dark and light in turn

void fill(double x0, double y0, double x1, double y1, float grey)
{
    glColor4f(grey, grey, grey, 1);
    glRectd(x0, y0, x1, y1);
}

QString lengthText(double metres)
{
    return metres < 1000 ? QString("%1 m").arg(metres) : QString("%1 km").arg(metres / 1000);
}

} // namespace

ScaleInfo::ScaleInfo() = default;
ScaleInfo::~ScaleInfo() = default;

double ScaleInfo::barLength(double metresPerPixel)
{
    // At 3 m per pixel the shortest is 240 m and power is 100; 100 and 200 fall short, so 500 m is
    // taken, about 167 pixels.
    const double shortest = 80 * metresPerPixel;
    const double power = std::pow(10, std::floor(std::log10(shortest)));
    for (const double factor : {1, 2, 5}) {
        if (factor * power >= shortest)
            return factor * power;
    }
    // Reached when five is too short as well: 560 m leads to 1000 m.
    return 10 * power;
}

void ScaleInfo::draw(DispOpenGL *display)
{
    if (!m_texts)
        m_texts = std::make_unique<TextPictures>(QApplication::font());

    const double metresPerPixel = MapPixels(display).metresPerPixel;
    const double metres = barLength(metresPerPixel);
    const double length = std::round(metres / metresPerPixel);

    display->loadPixelProjection();
    glDisable(GL_TEXTURE_2D);
    // A light rim, then a dark ground one pixel smaller on each side. The loop adds just the
    // second and fourth field; the dark fields are the ground showing through.
    fill(barLeft - 2, barBottom - 2, barLeft + length + 2, barBottom + thickness + 2, 1);
    fill(barLeft - 1, barBottom - 1, barLeft + length + 1, barBottom + thickness + 1, 0.15f);
    for (int i = 1; i < fields; i += 2) {
        fill(std::round(barLeft + length * i / fields), barBottom,
             std::round(barLeft + length * (i + 1) / fields), barBottom + thickness, 1);
    }
    m_texts->draw(lengthText(metres), barLeft + length + 6, barBottom + thickness / 2,
                  TextPictures::Left);
}
