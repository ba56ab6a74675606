/*
 * Takes commands out of sight and tells whether a menu has anything left to show, judged by its
 * own visible actions.
 */
#include "HalcyonGui/widgets/Actions.h"

#include <QMenu>

void withdraw(QAction *action)
{
    action->setVisible(false);
    action->setEnabled(false); // or its key would still work
}

bool hasEntries(const QMenu *menu)
{
    const QList<QAction *> actions = menu->actions();
    return std::any_of(actions.begin(), actions.end(), [](const QAction *action) {
        return action->isVisible() && !action->isSeparator();
    });
}
