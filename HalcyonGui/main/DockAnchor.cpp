/*
 * Moves the dock to the workspace's lower right corner whenever the dock is shown, or the
 * workspace or its top-level window moves or resizes. A mouse press on the dock ends this until
 * setHolding(true).
 */
#include "HalcyonGui/main/DockAnchor.h"

#include <QDockWidget>
#include <QEvent>
#include <QTimer>

DockAnchor::DockAnchor(QDockWidget *dock, QWidget *workspace)
    : QObject(dock), m_dock(dock), m_workspace(workspace)
{
    // The top-level window is watched too, because moving it sends the workspace inside it no move
    // event.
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
    if (watched == m_dock ? type == QEvent::Show : type == QEvent::Move || type == QEvent::Resize) {
        place();
        // Once more when the window manager has had its say.
        QTimer::singleShot(200, this, &DockAnchor::place);
    } else if (watched == m_dock
               && (type == QEvent::MouseButtonPress
                   || type == QEvent::NonClientAreaMouseButtonPress))
        m_isHolding = false;
    return false;
}

void DockAnchor::place()
{
    constexpr QPoint margin(8, 32); // window frame, status bar
    if (!m_isHolding || !m_dock->isFloating())
        return;
    const QSize size = m_dock->frameSize();
    // A 300x200 dock in a 1000x700 workspace gives (700, 500), less the margin (692, 468).
    const QPoint corner(m_workspace->width() - size.width(), m_workspace->height() - size.height());
    m_dock->move(m_workspace->mapToGlobal(corner - margin));
}
