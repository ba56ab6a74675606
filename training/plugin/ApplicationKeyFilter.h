#pragma once

#include <QHash>
#include <QObject>
#include <QSet>

class QKeyEvent;
class QMouseEvent;
class QWheelEvent;

/// Sees the keyboard and the mouse of the whole application, wherever the focus is, and consumes
/// nothing. Each of the keys that steer a training gives one press and one release, however long
/// it is held. Typed in a dialog they give nothing, but for the arrow keys in a dialog that has the
/// panel buttons.
class ApplicationKeyFilter : public QObject
{
    Q_OBJECT

public:
    explicit ApplicationKeyFilter(QObject *watched); ///< which becomes its parent

signals:
    // The handle is that of the keyboard: 0.
    void leftPressed(bool press, int handle);
    void rightPressed(bool press, int handle);
    void upPressed(bool press, int handle);
    void downPressed(bool press, int handle);
    void spacePressed(bool press);
    void plusPressed(bool press);
    void minusPressed(bool press);
    void pageUpPressed(bool press);
    void pageDownPressed(bool press);
    void escPressed(bool press);
    void cPressed(bool press);

    void keyEvent(QKeyEvent *e);
    void mouseEvent(QMouseEvent *e);
    void wheelEvent(QWheelEvent *e);

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;

private:
    void noteRelease(const QKeyEvent &release);
    bool endRelease(int key, ulong pressTime);
    void noteKey(int key, bool press);

    QHash<int, ulong> m_releases; ///< the times of those that wait, by key
    QSet<int> m_keysDown;
};
