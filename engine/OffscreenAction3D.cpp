/*
 * Draws the 3D picture with its own camera if one is set, and gives the display its former camera
 * back afterwards, also when the user cancelled.
 */
#include "engine/OffscreenAction3D.h"

#include "engine/DispOpenGL.h"

bool OffscreenAction3D::render()
{
    const Camera viewCamera = *m_display->getCamera();
    if (m_camera)
        m_display->setCamera(*m_camera);
    const bool isComplete = OffscreenAction::render();
    m_display->setCamera(viewCamera);
    return isComplete;
}
