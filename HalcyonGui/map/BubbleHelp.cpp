#include "HalcyonGui/map/BubbleHelp.h"

#include "views/Viewer2D.h"

#include <QTextDocument>
#include <QToolTip>

void BubbleHelp::show(Viewer2D &view, const QString &text)
{
    const QPoint pointer = view.getMousePosition();
    QToolTip::showText(view.mapToGlobal(pointer),
                       Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text, &view,
                       QRect(pointer - QPoint(1, 1), QSize(3, 3)));
}
