/*
 * Looks up curve colours and point symbols by index and paints the pictures for the boxes that
 * offer them. The pictures come from picture(), which gives a paint function a transparent pixmap
 * of 20 by 16 to draw on. The same index leads to a colour and its swatch; in the colour box it is
 * shifted by one.
 */
#include "integration/profile/CurveStyles.h"

#include <QComboBox>
#include <QPainter>

namespace {

// The order matters: swatchColor() counts on yellow at 3 and orange at 4, and GUI_Profile on black
// at 7.
constexpr QRgb colors[CurveStyles::colorCount] = {
    qRgb(255, 0, 0),     qRgb(0, 160, 0),     qRgb(0, 0, 255),     qRgb(240, 230, 0),
    qRgb(255, 150, 0),   qRgb(210, 0, 210),   qRgb(180, 110, 0),   qRgb(0, 0, 0),
    qRgb(255, 100, 100), qRgb(130, 255, 130), qRgb(130, 200, 255), qRgb(255, 100, 255),
};

constexpr QwtSymbol::Style symbols[] = {QwtSymbol::NoSymbol, QwtSymbol::XCross,
                                        QwtSymbol::Ellipse,  QwtSymbol::Diamond,
                                        QwtSymbol::Rect,     QwtSymbol::Triangle};

template <class Paint>
QPixmap picture(Paint paint)
{
    QPixmap result(20, 16);
    result.fill(Qt::transparent);
    QPainter painter(&result);
    paint(painter);
    // The painter has to let go of the pixmap before it is returned.
    painter.end();
    return result;
}

void paintCross(QPainter &painter)
{
    painter.setRenderHint(QPainter::Antialiasing);
    for (const QColor color : {Qt::gray, Qt::red}) {
        painter.setPen(QPen(color, 2));
        painter.drawLine(6, 4, 16, 14);
        painter.drawLine(6, 14, 16, 4);
        // The red cross lands one pixel up and left of the grey one, which remains visible as its
        // shadow.
        painter.translate(-1, -1);
    }
}

/// Two are a little lighter than their curves.
QColor swatchColor(int index)
{
    constexpr int yellow = 3, orange = 4;
    if (index == yellow)
        return {255, 255, 0};
    return index == orange ? QColor(255, 150, 50) : CurveStyles::color(index);
}

} // namespace

QColor CurveStyles::color(int index)
{
    return index >= 0 && index < colorCount ? QColor(colors[index]) : QColor();
}

QPixmap CurveStyles::swatch(int index)
{
    return picture([index](QPainter &painter) {
        painter.setPen(Qt::gray);
        painter.setBrush(swatchColor(index));
        painter.drawRect(3, 1, 13, 13);
    });
}

QwtSymbol::Style CurveStyles::symbol(int marker)
{
    // The cast turns a negative marker into a huge number, so one comparison covers both ends: -1
    // and 6 both give no symbol.
    return size_t(marker) < std::size(symbols) ? symbols[marker] : QwtSymbol::NoSymbol;
}

void CurveStyles::setColorIcons(QComboBox &box)
{
    box.setItemIcon(0, picture(paintCross));
    for (int index = 0; index < colorCount; ++index)
        box.setItemIcon(index + 1, swatch(index));
}

void CurveStyles::setWidthIcons(QComboBox &box)
{
    for (int width = 1; width <= maxWidth; ++width) {
        box.setItemIcon(width - 1, picture([width](QPainter &painter) {
                            // Halving drops the remainder: width 5 fills rows 6 to 10, width 2
                            // rows 7 and 8.
                            painter.fillRect(2, 8 - width / 2, 15, width, Qt::black);
                        }));
    }
}

void CurveStyles::setMarkerIcons(QComboBox &box)
{
    for (int marker = 0; marker < box.count(); ++marker) {
        const QwtSymbol sign(symbol(marker), Qt::NoBrush, QPen(Qt::black), QSize(11, 11));
        box.setItemIcon(
            marker, picture([&](QPainter &painter) { sign.drawSymbol(&painter, QPointF(10, 8)); }));
    }
}
