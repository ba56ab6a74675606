/*
 * Shows a legend picture in a scrollable window. showLegend() loads the file at each call, and
 * closeEvent() empties the label again, so the picture takes up memory only in between.
 */
#include "HalcyonGui/main/help/WLegend.h"

#include "core/Messages.h"
#include "platform/QtPaths.h"

#include <QLabel>
#include <QScrollArea>
#include <QVBoxLayout>

WLegend::WLegend(QWidget *parent, const QString &caption, const QString &pictureFile)
    : EnhWidget(parent, caption.toUtf8(), Qt::Window), m_pictureFile(pictureFile),
      m_picture(new QLabel)
{
    setWindowTitle(caption);
    auto *view = new QScrollArea;
    view->setFrameShape(QFrame::NoFrame);
    view->setWidget(m_picture);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(view);
    resize(770, 500);
}

void WLegend::showLegend()
{
    constexpr int scrollBarRoom = 20;
    const QImage picture(resolvePath(m_pictureFile), "BMP");
    // This is checked before the label changes, so a failed read leaves an open legend as it was.
    if (picture.isNull()) {
        tellUser(windowTitle(),
                 tr("Die Legende \"%1\" konnte nicht gelesen werden.").arg(m_pictureFile));
        return;
    }
    m_picture->setPixmap(QPixmap::fromImage(picture));
    // The scroll area does not resize its widget, so the label must be given the picture's size.
    m_picture->resize(picture.size());
    // The window can't outgrow the picture: one 800 wide allows 820, with room for the scroll bar.
    setMaximumSize(picture.width() + scrollBarRoom, picture.height());
    showNormal();
    raise();
}

void WLegend::closeEvent(QCloseEvent *event)
{
    m_picture->clear();
    m_picture->resize(0, 0); // it opens at the top again
    EnhWidget::closeEvent(event);
}
