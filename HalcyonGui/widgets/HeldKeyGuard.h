#pragma once

#include <QAction>
#include <QObject>

class QKeyEvent;

/// Has the shortcut of some actions count once for each time that it is pressed, however long it is
/// held. QAction::setAutoRepeat() does not do: on X11 the toolkit takes many repeats for new
/// presses.
class HeldKeyGuard : public QObject
{
public:
    HeldKeyGuard(QObject *parent, const QList<QAction *> &actions);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool isRepeated(const QKeyEvent &press) const;

    QList<QAction *> m_actions;
    bool m_isGuarded = false; ///< the key that went down last
    int m_releasedKey = 0;
    ulong m_releaseTime = 0;
};
