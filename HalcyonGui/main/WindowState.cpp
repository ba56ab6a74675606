#include "HalcyonGui/main/WindowState.h"

#include "core/XML_File.h"
#include "platform/ScreenPlace.h"

#include <QWidget>
#include <QWindowStateChangeEvent>

namespace {

bool isNormal(Qt::WindowStates state)
{
    return !(state & (Qt::WindowMinimized | Qt::WindowMaximized));
}

/// The toolkit tells the normal place of top-level windows only.
class NormalPlace : public QObject
{
public:
    static constexpr const char *name = "normalPlace";
    using QObject::QObject;

protected:
    bool eventFilter(QObject *frame, QEvent *event) override
    {
        if (event->type() != QEvent::WindowStateChange)
            return false;
        const auto *change = static_cast<QWindowStateChangeEvent *>(event);
        if (!change->isOverride() && isNormal(change->oldState()))
            frame->setProperty(name, static_cast<QWidget *>(frame)->geometry());
        return false;
    }
};

QRect normalPlaceOf(const QWidget *window)
{
    if (isNormal(window->windowState()))
        return window->geometry();
    return window->isWindow() ? window->normalGeometry()
                              : window->property(NormalPlace::name).toRect();
}

} // namespace

void WindowState::watchFrame(QWidget *frame)
{
    frame->installEventFilter(new NormalPlace(frame));
}

WindowState WindowState::of(const QWidget *window)
{
    WindowState state;
    state.place = normalPlaceOf(window);
    state.isVisible = !window->isHidden();
    state.isMinimized = window->isMinimized();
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
