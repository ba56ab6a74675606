/*
 * Builds a menu of checkable entries, at most one of them checked, and reports the position of the
 * one the user triggers.
 */
#include "HalcyonGui/DataSetMenu.h"

#include <QActionGroup>
#include <QMenuBar>

DataSetMenu::DataSetMenu(QMenuBar *bar, const QStringList &names, int selected)
    : QMenu(tr("Karte"), bar), m_group(new QActionGroup(this))
{
    for (const QString &name : names) {
        QAction *action = addAction(tr(name.toUtf8().constData()));
        action->setCheckable(true);
        m_group->addAction(action);
    }
    select(selected);
    if (names.size() > 1)
        bar->addMenu(this);

    connect(m_group, &QActionGroup::triggered, this,
            [this](QAction *action) { emit sigSelected(actions().indexOf(action)); });
}

void DataSetMenu::select(int index)
{
    // value() gives null for an index out of range, such as -1; the checked entry is then cleared.
    if (QAction *action = actions().value(index))
        action->setChecked(true);
    else if (QAction *current = m_group->checkedAction())
        current->setChecked(false);
}
