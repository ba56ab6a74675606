#pragma once

#include <QMenu>

class QActionGroup;
class QMenuBar;

/// The menu "Karte" of a map window: one of the installed data sets is in use.
class DataSetMenu : public QMenu
{
    Q_OBJECT

public:
    /// Stands in the menu bar when there is a choice.
    DataSetMenu(QMenuBar *bar, const QStringList &names, int selected);

    void select(int index); ///< ticks it, announces nothing; outside the list: none is ticked

signals:
    void sigSelected(int index); ///< the user chose it

private:
    QActionGroup *m_group;
};
