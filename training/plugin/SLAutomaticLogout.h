#pragma once

#include <QObject>
#include <QTimer>

class KeyMapperExecuter;
class QKeyEvent;
class QMouseEvent;
class QWheelEvent;

/// Logs out a user who has walked away, when the settings ask for it. Any input starts the count
/// anew; its last seconds blink in the status line.
class SLAutomaticLogout : public QObject
{
    Q_OBJECT

public:
    SLAutomaticLogout();

    /// Switching it on starts the count. Saying again what it is already changes nothing.
    void setActive(bool on);

public slots:
    void keyEvent(QKeyEvent *) { restart(); }
    void mouseEvent(QMouseEvent *) { restart(); }
    void wheelEvent(QWheelEvent *) { restart(); }
    void panelEvent(KeyMapperExecuter *) { restart(); }
    void timerEvent(); ///< once a second

private:
    using QObject::timerEvent;
    void restart();

    QTimer m_timer{this};
    int m_remaining = 0; ///< seconds
    bool m_isActive = false;
};
