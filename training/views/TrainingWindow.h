#pragma once

#include <QMoveEvent>
#include <QPointer>
#include <QResizeEvent>
#include <QWidget>
#include <memory>

class SLUser;

/// A window in the main window's area. It stands in a frame (its parent) and tells the window
/// manager when that is moved or resized.
class TrainingWindow : public QWidget
{
    Q_OBJECT

signals:
    void onResize(QResizeEvent *e);
    void onMoved(QMoveEvent *e);

public slots:
    void moveEvent(QMoveEvent *e) override;

protected:
    TrainingWindow(QWidget *parent, Qt::WindowFlags flags) : QWidget(parent, flags) {}

    void resizeEvent(QResizeEvent *e) override;

    /// From now on the frame's moves count as this window's. Repeating it does no harm.
    void watchFrame();
    void forgetFrame();
    /// The frame takes over this window's size policy and, with room for its border, its limits.
    void limitFrame();

    /// Null when nobody is logged in. A copy, because values still come in after a logout.
    static std::unique_ptr<SLUser> copyOfCurrentUser();

private:
    QPointer<QObject> m_moveFilter;
};
