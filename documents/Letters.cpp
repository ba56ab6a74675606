#include "documents/Letters.h"

#include <QGuiApplication>
#include <QScreen>

int forLetters(int pixels)
{
    const int quarters = qRound(QGuiApplication::primaryScreen()->logicalDotsPerInch() / 24);
    return pixels * std::max(4, quarters) / 4;
}

QSize forLetters(const QSize &window)
{
    const QSize room = QGuiApplication::primaryScreen()->availableSize() * 0.9; // less its frame
    const QSize grown(forLetters(window.width()), forLetters(window.height()));
    return grown.boundedTo(room.expandedTo(window));
}
