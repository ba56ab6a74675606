#include "geoobjects/drawing/SignFont.h"

#include "engine/Gl.h"
#include "mapdata/features/LabelFont.h"
#include "resources/textures/PixelRatio.h"

#include <QGuiApplication>

namespace {

constexpr double em = 128;
constexpr double scale = em / LabelFont::pixelSize;

/// Fonts need an application with a screen; programs that only read projects have none.
LabelFont *getFont()
{
    return qobject_cast<QGuiApplication *>(QCoreApplication::instance()) ? LabelFont::instance()
                                                                         : nullptr;
}

} // namespace

SignFont::Extent SignFont::measure(const std::string &text)
{
    Extent extent;
    LabelFont *font = getFont();
    if (!font)
        return extent;
    if (const double width = font->getWidth(text); width > 0)
        extent.width = float(width * scale);
    extent.height = float(font->getHeight() * scale);
    extent.descent = float(-font->getDescent() * scale);
    return extent;
}

void SignFont::draw(const std::string &text, double pixelsPerUnit)
{
    LabelFont *font = getFont();
    if (!font)
        return;
    // Signs stand at all distances: a few sizes, each twice the one before, have to serve them.
    int size = 12;
    while (size < 96 && size < pixelsPerUnit * em * PixelRatio::current())
        size *= 2;
    glPushMatrix();
    glScaled(scale, scale, 1);
    font->draw(text, size);
    glPopMatrix();
}
