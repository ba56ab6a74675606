#pragma once

#include <QObject>

class QDockWidget;

/// Keeps a floating dock low in the middle of the workspace until the user takes it elsewhere.
/// There it covers no other panel, and of two map windows side by side neither middle, tools nor
/// read-outs. In a narrow workspace it leaves the left one free. The dock owns it.
class DockAnchor : public QObject
{
public:
    DockAnchor(QDockWidget *dock, QWidget *workspace);

    void setHolding(bool on);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void place();

    QDockWidget *m_dock;
    QWidget *m_workspace;
    bool m_isHolding = true;
};
