#pragma once

class QApplication;
class QWidget;
class Win2D;
class Win3D;

/// What the main window knows of a module that takes its place for a while and borrows its map
/// windows.
class HalcyonFacade
{
public:
    HalcyonFacade(QApplication *owner, QWidget *mainWindow)
        : m_owner(owner), m_mainWindow(mainWindow)
    {
    }
    virtual ~HalcyonFacade() = default;

    void setMapWindows(Win2D *win2D, Win3D *win3D) { m_win2D = win2D, m_win3D = win3D; }

    virtual void close() {}
    virtual void startModule() {}

protected:
    QApplication *m_owner;
    QWidget *m_mainWindow;
    Win2D *m_win2D = nullptr;
    Win3D *m_win3D = nullptr;
};
