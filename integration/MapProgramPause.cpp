/*
 * Hides the main program's windows and objects and notes their state, the cameras and the front
 * map window for the way back. The constructor does all the hiding; nothing returns by itself, as
 * each of the three restoring methods has to be called. Objects are remembered by identifier and
 * tool windows by guarded pointers, so those deleted in between are passed over.
 */
#include "integration/MapProgramPause.h"

#include "HalcyonGui/main/WinHalcyon.h"
#include "engine/DispOpenGL.h"
#include "geoobjects/model/GeoObjectManager.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/WSunlight.h"

#include <QApplication>
#include <QMdiArea>
#include <QMdiSubWindow>

MapProgramPause::MapProgramPause(QWidget *mainWindow)
    : m_mainWindow(mainWindow), m_windowState(mainWindow->windowState()),
      m_frontFrame(mainWindow->findChild<QMdiArea *>()->currentSubWindow()),
      m_quitsWithLastWindow(QApplication::quitOnLastWindowClosed()),
      m_camera3D(*g_view3D->getDisplay()->getCamera()), m_camera2D(g_view2D->getCameraPosition())
{
    // Without the main window, closing any message box could end the program.
    QApplication::setQuitOnLastWindowClosed(false);
    for (QWidget *child : mainWindow->findChildren<QWidget *>()) {
        if (child->isWindow() && child->isVisible()) {
            m_toolWindows << child;
            child->hide();
        }
    }
    mainWindow->hide();

    // The state has to be noted before setVisible(false) overwrites it.
    for (GvGeoObject *object : GeoObjectManager::instance()->getObjects()) {
        if (object->isVisible())
            m_visibleObjects.insert(object->getId());
        if (object->isSelected())
            m_selectedObjects.insert(object->getId());
        object->setVisible(false);
    }
}

void MapProgramPause::showWindows()
{
    m_mainWindow->setWindowState(m_windowState);
    m_mainWindow->show();
    for (QWidget *window : m_toolWindows) {
        if (window && window == g_sunlight)
            g_mainWindow->slotLight(true); // hiding it has released its button
        else if (window)
            window->show();
    }
    // Put back only after the main window is shown, since from here on closing the last window may
    // end the program again.
    QApplication::setQuitOnLastWindowClosed(m_quitsWithLastWindow);
}

void MapProgramPause::restoreObjects()
{
    GeoObjectManager &registry = *GeoObjectManager::instance();
    // An object that isn't in the set, such as one added during the pause, gets hidden.
    for (GvGeoObject *object : registry.getObjects())
        object->setVisible(m_visibleObjects.count(object->getId()));
    registry.sendSigObjectListChanged();
    for (GvGeoObject *object : registry.getObjects())
        object->setSelected(m_selectedObjects.count(object->getId()));
    registry.sendSigSelectionChanged();
}

void MapProgramPause::restoreViews()
{
    // Null when no map window was current; a hidden frame isn't brought to the front.
    if (m_frontFrame && !m_frontFrame->isHidden())
        m_frontFrame->mdiArea()->setActiveSubWindow(m_frontFrame);
    g_view3D->applyCamera(m_camera3D);
    g_view3D->announceCamera();
    g_view2D->moveCamera(m_camera2D); // last: it may have followed the 3D camera
}
