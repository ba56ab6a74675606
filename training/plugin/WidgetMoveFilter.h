#pragma once

#include <QObject>

class QMoveEvent;
class QResizeEvent;

/// Tells what happens to one widget, and consumes nothing. Each signal comes twice: first without,
/// then with the watched widget as sender.
class WidgetMoveFilter : public QObject
{
    Q_OBJECT

public:
    explicit WidgetMoveFilter(QObject *watched); ///< which becomes its parent

signals:
    void moved(QMoveEvent *e);
    void moved(QObject *sender, QMoveEvent *e);
    void resized(QResizeEvent *e);
    void resized(QObject *sender, QResizeEvent *e);
    void activated(QEvent *e);
    void activated(QObject *sender, QEvent *e);
    void deactivated(QEvent *e);
    void deactivated(QObject *sender, QEvent *e);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
};
