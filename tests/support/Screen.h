#pragma once

#include <QScreen>
#include <QTest>
#include <QWidget>

/// What the X server shows in the place of \a widget. grab() paints anew, and so hides a redraw
/// that nobody has asked for.
inline QImage onScreen(const QWidget &widget)
{
    const QPoint corner = widget.mapTo(widget.window(), {});
    return widget.screen()
        ->grabWindow(widget.window()->winId(), corner.x(), corner.y(), widget.width(),
                     widget.height())
        .toImage()
        .convertToFormat(QImage::Format_RGB32);
}

/// Waits until the screen shows what \a widget would paint now. Not for the map views.
inline bool isUpToDateOnScreen(QWidget &widget)
{
    return QTest::qWaitFor([&] {
        return onScreen(widget) == widget.grab().toImage().convertToFormat(QImage::Format_RGB32);
    });
}

/// Of the pixels, from 0 to 1.
inline double shareOf(const QImage &picture, bool (*test)(QRgb))
{
    const QImage plain = picture.convertToFormat(QImage::Format_RGB32);
    const auto *pixels = reinterpret_cast<const QRgb *>(plain.constBits());
    const int count = plain.width() * plain.height();
    return double(std::count_if(pixels, pixels + count, test)) / count;
}

/// The colour that tests give an object to find it again.
inline bool isMagenta(QRgb color)
{
    return qRed(color) > 220 && qGreen(color) < 90 && qBlue(color) > 220;
}
