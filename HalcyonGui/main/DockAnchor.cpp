#include "HalcyonGui/main/DockAnchor.h"

#include <QDockWidget>
#include <QEvent>

DockAnchor::DockAnchor(QDockWidget *dock, QWidget *workspace)
    : QObject(dock), m_dock(dock), m_workspace(workspace)
{
    for (QWidget *widget : {static_cast<QWidget *>(dock), workspace, workspace->window()})
        widget->installEventFilter(this);
}

void DockAnchor::setHolding(bool on)
{
    m_isHolding = on;
    place();
}

bool DockAnchor::eventFilter(QObject *watched, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (watched != m_dock && (type == QEvent::Move || type == QEvent::Resize))
        place();
    else if (watched == m_dock && type == QEvent::Show)
        place();
    else if (watched == m_dock
             && (type == QEvent::MouseButtonPress || type == QEvent::NonClientAreaMouseButtonPress))
        m_isHolding = false;
    return false;
}

void DockAnchor::place()
{
    constexpr int readOutRoom = 52; // status bar and copyright line
    if (!m_isHolding || !m_dock->isFloating())
        return;
    const QSize size = m_dock->frameSize();
    const int width = m_workspace->width();
    const bool leavesMiddlesFree = 2 * width >= 5 * size.width();
    const int left = leavesMiddlesFree ? (width - size.width()) / 2 : width - size.width();
    m_dock->move(
        m_workspace->mapToGlobal({left, m_workspace->height() - readOutRoom - size.height()}));
}
