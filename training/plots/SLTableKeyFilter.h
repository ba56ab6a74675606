#pragma once

#include <QObject>

class QKeyEvent;

/// Takes the keys that the course editor needs away from its table, and reports their release.
class SLTableKeyFilter : public QObject
{
    Q_OBJECT

public:
    explicit SLTableKeyFilter(QObject *table); ///< which becomes its parent

    bool eventFilter(QObject *watched, QEvent *event) override;

signals:
    void keyEvent(QKeyEvent *e);

private:
    bool m_isTabDown = false;
};
