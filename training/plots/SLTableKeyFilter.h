#pragma once

#include <QMap>
#include <QObject>

class QKeyEvent;

/// Takes the keys that the course editor needs away from its table, and reports their release with
/// the modifiers of their press: who lets Shift go first has still meant it.
class SLTableKeyFilter : public QObject
{
    Q_OBJECT

public:
    explicit SLTableKeyFilter(QObject *table); ///< which becomes its parent

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    void keyEvent(QKeyEvent *e);

private:
    QMap<int, Qt::KeyboardModifiers> m_heldKeys; ///< with those of their press
};
