#pragma once

#include <QList>
#include <QSignalBlocker>

class QMainWindow;
class QMdiSubWindow;
class QWidget;

/// While it lives, a map window has neither a parent nor its bars. Its frame waits in the
/// workspace, so that place, size and state are as before when the window comes back.
class LentWindow
{
public:
    explicit LentWindow(QMainWindow *window);
    ~LentWindow();

private:
    QMainWindow *m_window;
    QSignalBlocker m_silence; ///< the main window would answer its coming and going
    QMdiSubWindow *m_frame;
    QList<QWidget *> m_hiddenBars;
    bool m_wasShown, m_wasMinimized;
};
