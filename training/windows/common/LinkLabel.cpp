/*
 * Shows a text as an underlined link and passes its address to openDocument() when it is clicked.
 */
#include "training/windows/common/LinkLabel.h"

#include "platform/OpenDocument.h"

#include <QMouseEvent>

bool shellOpenDocument(const QString &target, int)
{
    return openDocument(target);
}

LinkLabel::LinkLabel(const QString &text, const QString &address, QWidget *parent)
    : QLabel(text, parent), m_address(address)
{
    QFont underlined = font();
    underlined.setUnderline(true);
    setFont(underlined);
    setForegroundRole(QPalette::Link);
    setCursor(Qt::PointingHandCursor);
    setToolTip(address);
}

void LinkLabel::mouseReleaseEvent(QMouseEvent *event)
{
    constexpr int showAsItIs = 5;
    // Letting go outside the label opens nothing, so a press can be taken back by dragging off.
    if (event->button() == Qt::LeftButton && rect().contains(event->pos()))
        shellOpenDocument(m_address, showAsItIs);
}
