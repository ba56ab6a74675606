#pragma once

#include <QAction>

/// The menu entry that switches one column of the directory browser.
class QtDirectoryBrowserAction : public QAction
{
    Q_OBJECT

public:
    QtDirectoryBrowserAction(QObject *parent, const QString &menuText, int column)
        : QAction(menuText, parent)
    {
        setCheckable(true);
        connect(this, &QAction::toggled, this, [=](bool on) { emit dbToggled(column, on); });
    }

signals:
    void dbToggled(int column, bool on);
};
