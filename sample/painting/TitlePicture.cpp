/*
 * Paints a picture from back to front: sky, three ranges of hills and the title. Each range is
 * filled down to the lower edge and so covers the foot of the one behind it.
 */
#include "sample/painting/TitlePicture.h"

#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>

#include <cmath>

namespace {

constexpr int width = 520, height = 320;

void drawSky(QPainter &painter)
{
    QLinearGradient sky(0, 0, 0, height);
    sky.setColorAt(0, QColor(58, 96, 140));
    // This stop lies at 0.6 * 320 = 192, as low as the farthest range can dip: 170 + 14 + 8.
    sky.setColorAt(0.6, QColor(240, 208, 168));
    painter.fillRect(0, 0, width, height, sky);
}

/// One range of hills from edge to edge; \a phase tells the ranges apart.
void drawHills(QPainter &painter, double top, double phase, const QColor &color)
{
    // Starts in the lower left corner and ends in the lower right one; filling closes the path
    // along the bottom. The width must be a multiple of the step of 4 for the crest to reach the
    // right edge.
    QPainterPath hills(QPointF(0, height));
    for (int x = 0; x <= width; x += 4)
        hills.lineTo(x, top + 14 * std::sin(x / 61.0 + phase) + 8 * std::sin(x / 23.0 + 2 * phase));
    hills.lineTo(width, height);
    painter.fillPath(hills, color);
}

} // namespace

QImage drawTitlePicture(const QString &title)
{
    QImage picture(width, height, QImage::Format_RGB32);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    drawSky(painter);
    drawHills(painter, 170, 0.4, QColor(126, 148, 150));
    drawHills(painter, 210, 2.1, QColor(82, 118, 98));
    drawHills(painter, 255, 4.0, QColor(44, 78, 58));

    QFont font("Arial");
    // Pixels rather than points keep the title the same size at any screen resolution.
    font.setPixelSize(30);
    font.setBold(true);
    painter.setFont(font);
    painter.setPen(Qt::white);
    painter.drawText(QRect(24, 20, width - 48, 90), Qt::AlignLeft | Qt::TextWordWrap, title);
    return picture;
}
