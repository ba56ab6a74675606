#pragma once

#include <QObject>
#include <QTimer>

/// The heartbeat of the program. While map data arrive it keeps the views drawing; it goes on with
/// a held mouse navigation and has the height under the pointer looked up.
class WMain : public QObject
{
    Q_OBJECT

public:
    /// Loads the height picture. Ends the process with code 1 when there is no terrain or no
    /// height picture.
    WMain();

    void start() { m_timer.start(0); }

public slots:
    void slotIdleAction();

private:
    void refresh3D();
    void refresh2D();

    QTimer m_timer;
    /// Ticks for which a view is still drawn after the last data have come.
    int m_redraws3D = 15, m_redraws2D = 15;
    bool m_isTicking = false;
};
