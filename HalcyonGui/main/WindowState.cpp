/*
 * Carries the place and show state of a window between widgets and layout files. of() takes them
 * from a window, write() and read() pass them through XML, and the two apply methods restore them.
 * applyPlace() belongs before applyShowState(), because it may end a minimised or maximised state
 * that the latter sets again.
 */
#include "HalcyonGui/main/WindowState.h"

#include "core/XML_File.h"
#include "platform/ScreenPlace.h"

#include <QWidget>

bool WindowState::isNormal(Qt::WindowStates state)
{
    return !(state & (Qt::WindowMinimized | Qt::WindowMaximized));
}

WindowState WindowState::of(const QWidget *window)
{
    WindowState state;
    state.place = isNormal(window->windowState()) ? window->geometry() : window->normalGeometry();
    // isHidden() asks for the window's own state; isVisible() would also be false when just the
    // parent is hidden.
    state.isVisible = !window->isHidden();
    state.isMinimized = window->isMinimized();
    // A minimised window can still carry the maximised flag. It counts as minimised only.
    state.isMaximized = window->isMaximized() && !state.isMinimized;
    return state;
}

WindowState WindowState::read(XML_File &element)
{
    WindowState state;
    const P2D position = element.readP2D("Pos"), size = element.readP2D("Size");
    state.place = {int(position.x), int(position.y), int(size.x), int(size.y)};
    state.isVisible = element.readBool("Visible", true);
    state.isMaximized = element.readBool("Maximized");
    state.isMinimized = element.readBool("Minimized");
    // A minimised entry with a height of 30, say, loses its place, and applyPlace() then leaves
    // the geometry alone.
    if (state.isMinimized && state.place.height() < 60)
        state.place = {}; // older files have that of the title bar
    return state;
}

void WindowState::write(XML_File &element) const
{
    element.writeBool("Visible", isVisible);
    element.writeBool("Maximized", isMaximized);
    element.writeBool("Minimized", isMinimized);
    element.writeP2D("Pos", P2D(place.x(), place.y()));
    element.writeP2D("Size", P2D(place.width(), place.height()));
}

void WindowState::applyPlace(QWidget *window) const
{
    // A top-level window that is maximised and shall be so stays untouched, without a detour
    // through its normal size.
    if (window->isWindow() && window->isMaximized() && isMaximized)
        return;
    // Moving alone would end the state for the toolkit, but not for the window manager.
    if (!isNormal(window->windowState()))
        window->setWindowState(Qt::WindowNoState);
    if (!place.isEmpty())
        window->setGeometry(window->isWindow() ? fitToScreen(place) : place);
}

void WindowState::applyShowState(QWidget *window) const
{
    if (!isVisible)
        window->hide();
    else if (isMaximized)
        window->showMaximized();
    else if (isMinimized)
        window->showMinimized();
    else
        window->showNormal();
}
