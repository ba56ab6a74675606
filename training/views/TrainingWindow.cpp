/*
 * Reports moves and resizes of the window, and moves of its frame, through the same signals.
 * watchFrame() ties a filter to the current parent, so it has to be called again once the window
 * has changed frames.
 */
#include "training/views/TrainingWindow.h"

#include "training/database/SLUser.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/WidgetMoveFilter.h"
#include "training/windows/main/WinVelmontMain.h"

void TrainingWindow::moveEvent(QMoveEvent *e)
{
    emit onMoved(e);
}

void TrainingWindow::resizeEvent(QResizeEvent *e)
{
    emit onResize(e);
}

void TrainingWindow::watchFrame()
{
    // A top-level window has no frame. A filter on the same parent is kept, or each move would be
    // told twice.
    if (isWindow() || (m_moveFilter && m_moveFilter->parent() == parent()))
        return;
    forgetFrame();
    auto *filter = new WidgetMoveFilter(parent());
    connect(filter, qOverload<QMoveEvent *>(&WidgetMoveFilter::moved), this,
            &TrainingWindow::moveEvent);
    m_moveFilter = filter;
}

void TrainingWindow::forgetFrame()
{
    // The filter stays with the old frame as its child; only its connection to this window is cut.
    if (m_moveFilter)
        m_moveFilter->disconnect(this);
    m_moveFilter = nullptr;
}

void TrainingWindow::limitFrame()
{
    if (isWindow())
        return;
    QWidget &frame = *parentWidget();
    const QMargins border = frame.contentsMargins();
    frame.setMinimumSize(minimumSize().grownBy(border));
    // An unlimited maximum plus the border would exceed the largest size the toolkit allows.
    frame.setMaximumSize(
        maximumSize().grownBy(border).boundedTo({QWIDGETSIZE_MAX, QWIDGETSIZE_MAX}));
    frame.setSizePolicy(sizePolicy());
}

std::unique_ptr<SLUser> TrainingWindow::copyOfCurrentUser()
{
    const WinVelmontMain *main = ApplicationProxy::instance()->getMainWindow();
    return main && main->currentUser() ? std::make_unique<SLUser>(*main->currentUser()) : nullptr;
}
