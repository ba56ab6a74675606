#include "HalcyonGui/map/BubbleHelp.h"

#include "views/Viewer2D.h"

#include <QApplication>
#include <QTextDocument>
#include <QToolTip>
#include <QWindow>

namespace {

/// The toolkit has one window for all its tool tips, which takes the clicks that hit it.
void letInputThrough()
{
    for (const QWidget *window : QApplication::topLevelWidgets()) {
        if (window->inherits("QTipLabel") && window->windowHandle())
            window->windowHandle()->setFlag(Qt::WindowTransparentForInput);
    }
}

} // namespace

void BubbleHelp::show(Viewer2D &view, const QString &wholeText)
{
    constexpr int longest = 1000;
    const QString text = wholeText.left(longest);
    const QPoint pointer = view.getMousePosition();
    QToolTip::showText(view.mapToGlobal(pointer),
                       Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text) : text, &view,
                       QRect(pointer - QPoint(1, 1), QSize(3, 3)));
    letInputThrough();
}
