#include "HalcyonGui/map/DataSetMenu.h"

#include <QActionGroup>
#include <QCoreApplication>
#include <QMenuBar>

namespace {

/// Both map windows take these texts from the 2D window's translation.
QString translated(const char *text)
{
    return QCoreApplication::translate("Win2D", text);
}

} // namespace

DataSetMenu::DataSetMenu(QMenuBar *bar, const QStringList &names, int selected)
    : QMenu(translated("Karte"), bar), m_group(new QActionGroup(this))
{
    for (const QString &name : names) {
        QAction *action = addAction(translated(name.toUtf8()));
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
    if (QAction *action = actions().value(index))
        action->setChecked(true);
    else if (QAction *current = m_group->checkedAction())
        current->setChecked(false);
}
