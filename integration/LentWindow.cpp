/*
 * Takes a map window out of its workspace frame on construction and puts it back on destruction,
 * with the bars it had.
 */
#include "integration/LentWindow.h"

#include <QMainWindow>
#include <QMdiSubWindow>

LentWindow::LentWindow(QMainWindow *window)
    : m_window(window), m_silence(window),
      m_frame(qobject_cast<QMdiSubWindow *>(window->parentWidget())),
      m_wasShown(!window->isHidden()), m_wasMinimized(m_frame->isMinimized())
{
    if (m_wasMinimized)
        m_frame->showNormal();
    m_frame->setWidget(nullptr);

    for (QWidget *bar : window->findChildren<QWidget *>(QString(), Qt::FindDirectChildrenOnly)) {
        const bool isBar =
            bar->inherits("QMenuBar") || bar->inherits("QToolBar") || bar->inherits("QStatusBar");
        // isVisibleTo asks whether the bar would show if the window did. So this works for a
        // hidden window, too, and bars that were switched off before stay off afterwards.
        if (isBar && bar->isVisibleTo(window)) {
            bar->hide();
            m_hiddenBars << bar;
        }
    }
}

LentWindow::~LentWindow()
{
    for (QWidget *bar : m_hiddenBars)
        bar->show();

    // Must be read before setVisible brings up the frame.
    const bool isFrameHidden = m_frame->isHidden();
    m_frame->setWidget(m_window);
    m_window->setVisible(m_wasShown || m_wasMinimized); // which shows the frame, too
    if (m_wasMinimized)
        m_frame->showMinimized();
    if (isFrameHidden)
        m_frame->hide();
}
