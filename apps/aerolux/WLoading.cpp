/*
 * Reads the title picture, centres a frameless window of the same size on the primary screen and
 * paints the picture there unscaled.
 */
#include "apps/aerolux/WLoading.h"

#include "platform/QtPaths.h"

#include <QGuiApplication>
#include <QImageReader>
#include <QPainter>
#include <QScreen>

WLoading::WLoading(const QString &titleFile) : QWidget(nullptr, Qt::Tool | Qt::FramelessWindowHint)
{
    setObjectName("wLoad");
    QImageReader reader(resolvePath(titleFile));
    reader.setDecideFormatFromContent(true);
    m_title = QPixmap::fromImageReader(&reader);
    if (m_title.isNull())
        return;
    resize(m_title.size());
    move(QGuiApplication::primaryScreen()->geometry().center() - rect().center());
    show();
    // Paints at once, without waiting for the event loop to deliver the paint event.
    repaint();
}

void WLoading::paintEvent(QPaintEvent *)
{
    QPainter(this).drawPixmap(0, 0, m_title);
}
