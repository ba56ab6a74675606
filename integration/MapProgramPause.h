#pragma once

#include "core/GvGUID.h"
#include "engine/Camera.h"

#include <QList>
#include <QPointer>
#include <QWidget>
#include <functional>
#include <unordered_set>

class QMdiSubWindow;

/// The map program steps aside, its windows and all its objects hidden, and comes back as it was.
class MapProgramPause
{
public:
    explicit MapProgramPause(QWidget *mainWindow);

    /// Does \a work on the project as it would be now without the guest.
    bool runOnProject(const std::function<bool()> &work);

    void showWindows();
    /// Visibility, selection, and whether the project needs saving. Call it when the guest has
    /// taken its own objects away.
    void restoreObjects();
    /// Both cameras, and which map window is in front. Call it when both are back.
    void restoreViews();

private:
    QWidget *m_mainWindow;
    Qt::WindowStates m_windowState; ///< which a window manager forgets of a hidden window
    QList<QPointer<QWidget>> m_toolWindows;
    QMdiSubWindow *m_frontFrame;
    bool m_quitsWithLastWindow;
    std::unordered_set<GvGUID> m_objects, m_visibleObjects, m_selectedObjects;
    bool m_wasModified;
    Camera m_camera3D;
    V3D m_camera2D;
};
