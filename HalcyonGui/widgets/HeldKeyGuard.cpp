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
    const bool isShortcut =
        std::any_of(m_actions.begin(), m_actions.end(),
                    [&](const QAction *action) { return action->shortcut() == pressed; });
    const bool isRepeat = isRepeated(key);
    // Shift may be let go first: what is left of Shift+Delete must not delete either.
    m_isGuarded = isShortcut || (isRepeat && m_isGuarded);
    if (!isRepeat || !m_isGuarded)
        return false;
    event->accept();
    return true;
}

/// A repeat comes as a release and a press at the same moment; a remote desktop may need some
/// milliseconds between them. Events without a time are made by programs.
bool HeldKeyGuard::isRepeated(const QKeyEvent &press) const
{
    constexpr ulong fastestHand = 15; // ms
    return press.isAutoRepeat()
           || (press.key() == m_releasedKey && press.timestamp() - m_releaseTime < fastestHand
               && m_releaseTime != 0);
}
