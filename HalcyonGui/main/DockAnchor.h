#pragma once

#include <QObject>

class QDockWidget;

/// Keeps a floating dock in the lower right corner of the workspace until the user takes it
/// elsewhere. There it covers no other panel, no tools and no read-outs. The dock owns it.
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
