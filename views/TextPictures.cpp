/*
 * Paints each text once with QPainter, hands the image to a Simple2D item and draws that item
 * again on later calls. Pictures are kept by text and pixel ratio, so the same text on a denser
 * screen gets a picture of its own.
 */
#include "views/TextPictures.h"

#include "resources/textures/PixelRatio.h"

#include <QFontMetrics>
#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <cmath>

namespace {

// Room for the rim, whose 3.5 wide stroke reaches 1.75 beyond the letters.
constexpr int margin = 3;
constexpr size_t capacity = 300;

QSize sizeOf(const QString &text, const QFontMetrics &metrics)
{
    return {metrics.horizontalAdvance(text) + 2 * margin, metrics.height() + 2 * margin};
}

/// Dark letters with a light rim, so that they can be read on every map.
QImage drawText(const QString &text, const QFont &font)
{
    const QFontMetrics metrics(font);
    QImage image(sizeOf(text, metrics) * PixelRatio::current(), QImage::Format_RGBA8888);
    // The image has more pixels at a higher ratio, but the painter goes on in logical units, as
    // the metrics do.
    image.setDevicePixelRatio(PixelRatio::current());
    image.fill(QColor(255, 255, 255, 0));
    QPainterPath letters;
    letters.addText(margin, metrics.ascent() + margin, font, text);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.strokePath(
        letters, QPen(QColor(255, 255, 255, 220), 3.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.fillPath(letters, QColor(35, 35, 40));
    return image;
}

} // namespace

QSize TextPictures::size(const QString &text) const
{
    return sizeOf(text, QFontMetrics(m_font));
}

void TextPictures::draw(const QString &text, double x, double y, Anchor anchor)
{
    if (text.isEmpty())
        return;
    // Must come before the look-up below, whose reference would dangle if the map were cleared
    // after it.
    if (m_pictures.size() >= capacity)
        m_pictures.clear();
    std::unique_ptr<Picture> &picture = m_pictures[{text, PixelRatio::current()}];
    if (!picture) {
        const QImage image = drawText(text, m_font);
        picture = std::make_unique<Picture>();
        picture->item.setImage(image.constBits(), image.width(), image.height(), 4);
        const QSize pixels = size(text);
        const int longerSide = std::max(pixels.width(), pixels.height());
        picture->item.setSize(longerSide, longerSide);
        picture->width = pixels.width();
    }
    // The item is placed by its centre: a text 40 wide goes to 120 when anchored Left at 100, and
    // to 80 when anchored Right.
    const double shift = anchor == Left ? 0.5 : anchor == Right ? -0.5 : 0;
    picture->item.setPosition(std::round(x + shift * picture->width), std::round(y));
    picture->item.draw();
}
