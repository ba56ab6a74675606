#include "training/plugin/ApplicationKeyFilter.h"

#include "training/plugin/ApplicationProxy.h"
#include "training/plugin/KeyMapperExecuter.h"
#include "training/windows/main/WinVelmontMain.h"

#include <QKeyEvent>
#include <QMouseEvent>
#include <QTimer>
#include <QWheelEvent>

namespace {

const std::pair<int, void (ApplicationKeyFilter::*)(bool, int)> arrowKeys[] = {
    {Qt::Key_Left, &ApplicationKeyFilter::leftPressed},
    {Qt::Key_Up, &ApplicationKeyFilter::upPressed},
    {Qt::Key_Right, &ApplicationKeyFilter::rightPressed},
    {Qt::Key_Down, &ApplicationKeyFilter::downPressed},
};

const std::pair<int, void (ApplicationKeyFilter::*)(bool)> otherKeys[] = {
    {Qt::Key_Space, &ApplicationKeyFilter::spacePressed},
    {Qt::Key_Plus, &ApplicationKeyFilter::plusPressed},
    {Qt::Key_Minus, &ApplicationKeyFilter::minusPressed},
    {Qt::Key_C, &ApplicationKeyFilter::cPressed},
    {Qt::Key_Escape, &ApplicationKeyFilter::escPressed},
    {Qt::Key_PageUp, &ApplicationKeyFilter::pageUpPressed},
    {Qt::Key_PageDown, &ApplicationKeyFilter::pageDownPressed},
};

/// Dialogs, menus and other main windows, such as the host's profile view.
bool keepsItsKeys(const QWidget &window)
{
    if (window.windowType() == Qt::Dialog || window.windowType() == Qt::Popup)
        return true;
    return qobject_cast<const QMainWindow *>(&window) && !window.isFullScreen()
           && &window != ApplicationProxy::instance()->getMainWindow();
}

bool isPanelKeyOf(const QWidget &dialog, int key)
{
    const auto *executer = dialog.findChild<KeyMapperExecuter *>({}, Qt::FindDirectChildrenOnly);
    return executer && executer->isActive()
           && std::any_of(std::begin(arrowKeys), std::end(arrowKeys),
                          [key](const auto &arrow) { return arrow.first == key; });
}

} // namespace

ApplicationKeyFilter::ApplicationKeyFilter(QObject *watched) : QObject(watched)
{
    watched->installEventFilter(this);
}

bool ApplicationKeyFilter::eventFilter(QObject *receiver, QEvent *event)
{
    // Input comes twice: to the system's window, then to the widget in it.
    if (!receiver->isWidgetType())
        return false;

    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
        emit mouseEvent(static_cast<QMouseEvent *>(event));
        break;
    case QEvent::KeyPress:
    case QEvent::KeyRelease: {
        auto *key = static_cast<QKeyEvent *>(event);
        emit keyEvent(key);
        if (key->isAutoRepeat())
            break;
        if (event->type() == QEvent::KeyRelease) {
            noteRelease(*key);
            break;
        }
        if (!endRelease(key->key(), key->timestamp()))
            break;
        // Where a key goes down decides: a release counts only after a press that has.
        const QWidget &window = *static_cast<QWidget *>(receiver)->window();
        if (!keepsItsKeys(window) || isPanelKeyOf(window, key->key()))
            noteKey(key->key(), true);
        break;
    }
    case QEvent::Wheel:
        emit wheelEvent(static_cast<QWheelEvent *>(event));
        break;
    default:
        break;
    }
    return false;
}

/// On X11 a held key is let go and pressed again at the same moment, time after time, and the
/// toolkit marks only some of these as repeats. So a release waits for what comes next.
void ApplicationKeyFilter::noteRelease(const QKeyEvent &release)
{
    constexpr int wait = 30; // ms
    const int key = release.key();
    const ulong time = release.timestamp();
    if (time == 0) // made by a program
        return noteKey(key, false);
    m_releases[key] = time;
    QTimer::singleShot(wait, this, [this, key, time] {
        if (m_releases.value(key) == time)
            endRelease(key, 0);
    });
}

/// False when the key was never let go: it has been pressed again at the moment of its release.
bool ApplicationKeyFilter::endRelease(int key, ulong pressTime)
{
    const ulong releaseTime = m_releases.take(key);
    if (releaseTime == 0)
        return true;
    if (releaseTime == pressTime)
        return false;
    noteKey(key, false);
    return true;
}

void ApplicationKeyFilter::noteKey(int key, bool press)
{
    // An event that a widget leaves to its parents passes here once for each of them.
    if (m_keysDown.contains(key) == press)
        return;
    if (press)
        m_keysDown.insert(key);
    else
        m_keysDown.remove(key);

    for (const auto &[code, signal] : arrowKeys) {
        if (code == key)
            emit(this->*signal)(press, 0);
    }
    for (const auto &[code, signal] : otherKeys) {
        if (code == key)
            emit(this->*signal)(press);
    }
}
