#include "HalcyonGui/widgets/HeldKeyGuard.h"

#include <QCoreApplication>
#include <QKeyEvent>

HeldKeyGuard::HeldKeyGuard(QObject *parent, const QList<QAction *> &actions)
    : QObject(parent), m_actions(actions)
{
    qApp->installEventFilter(this);
}

bool HeldKeyGuard::eventFilter(QObject *, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (type != QEvent::ShortcutOverride && type != QEvent::KeyPress && type != QEvent::KeyRelease)
        return false;
    const auto &key = static_cast<const QKeyEvent &>(*event);
    if (type == QEvent::KeyRelease) {
        m_releasedKey = key.key();
        m_releaseTime = key.timestamp();
        return false;
    }

    const QKeySequence pressed(key.key() | int(key.modifiers() & ~Qt::KeypadModifier));
    const bool isGuarded =
        std::any_of(m_actions.begin(), m_actions.end(),
                    [&](const QAction *action) { return action->shortcut() == pressed; });
    if (!isGuarded || !isRepeated(key))
        return false;
    event->accept();
    return true;
}

/// A repeat comes as a release and a press at the same moment. Events without a time are made by
/// programs.
bool HeldKeyGuard::isRepeated(const QKeyEvent &press) const
{
    return press.isAutoRepeat()
           || (press.key() == m_releasedKey && press.timestamp() == m_releaseTime
               && m_releaseTime != 0);
}
