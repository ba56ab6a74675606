#pragma once

#include "core/GvGUID.h"
#include "engine/Camera.h"

#include <QList>
#include <QPointer>
#include <QWidget>
#include <set>

class QMdiSubWindow;

/// The map program steps aside, its windows and all its objects hidden, and comes back as it was.
class MapProgramPause
{
public:
    explicit MapProgramPause(QWidget *mainWindow);

    void showWindows();
    /// Visibility and selection. Call it when the guest has taken its own objects away.
    void restoreObjects();
    /// Both cameras, and which map window is in front. Call it when both are back.
    void restoreViews();

private:
    QWidget *m_mainWindow;
    Qt::WindowStates m_windowState; ///< which a window manager forgets of a hidden window
    QList<QPointer<QWidget>> m_toolWindows;
    QMdiSubWindow *m_frontFrame;
    bool m_quitsWithLastWindow;
    std::set<GvGUID> m_visibleObjects, m_selectedObjects;
    Camera m_camera3D;
    V3D m_camera2D;
};
