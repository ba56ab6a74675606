#pragma once

#include <QMainWindow>

/// What the windows of the 2D map and the 3D terrain have in common: they tell when they come and
/// go, and each can take the other along to its place.
class MapWindow : public QMainWindow
{
    Q_OBJECT

public:
    using QMainWindow::QMainWindow;

    /// While the main window itself is hidden, showing and hiding this one announces nothing.
    void setMainWindowHidden(bool hidden) { m_isMainWindowHidden = hidden; }

signals:
    void visibilityChanged(bool visible);

public slots:
    void slotClose() { hide(); }
    /// Moves the 3D camera over the middle of the 2D map; its height and direction stay.
    void slot2D3D();
    /// Shows the ground under the 3D camera on the 2D map.
    void slot3D2D();

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    bool m_isMainWindowHidden = false;
};
