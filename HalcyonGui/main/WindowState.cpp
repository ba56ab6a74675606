#include "HalcyonGui/main/WindowState.h"

#include "core/XML_File.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

WindowState WindowState::of(const QWidget *window)
{
    WindowState state;
    // A maximised window keeps the place that it goes back to.
    const bool isTopMaximized = window->isWindow() && window->isMaximized();
    state.place = isTopMaximized ? window->normalGeometry() : window->geometry();
    state.isVisible = !window->isHidden();
    state.isMaximized = window->isMaximized();
    state.isMinimized = window->isMinimized();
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
    if (place.isEmpty())
        return;
    // The screen it was on may be gone.
    if (window->isWindow() && !QGuiApplication::screenAt(place.center()))
        window->resize(place.size());
    else
        window->setGeometry(place);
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
