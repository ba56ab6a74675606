/*
 * Helpers around the application and its global views: they finish typing, raise windows, switch
 * the wait cursor, caption pictures and move the 2D and 3D views. The view functions use the
 * global view pointers unchecked, so the views must exist before a call.
 */
#include "HalcyonGui/widgets/GuiFunctions.h"

#include "core/VersionControl.h"
#include "engine/DispOpenGL.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"

#include <QApplication>
#include <QPainter>

// Keeps these functions to one entry on Qt's stack of override cursors: a second begin adds none,
// and a surplus end removes nobody else's.
static bool hasWaitCursor = false;

void finishTyping()
{
    if (QWidget *field = QApplication::focusWidget()) {
        field->clearFocus();
        field->setFocus();
    }
}

void bringToFront(QWidget &window)
{
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    window.show();
    window.raise();
    window.activateWindow();
}

void beginWaitCursor()
{
    if (!hasWaitCursor)
        QApplication::setOverrideCursor(Qt::WaitCursor);
    hasWaitCursor = true;
}

void endWaitCursor()
{
    if (hasWaitCursor)
        QApplication::restoreOverrideCursor();
    hasWaitCursor = false;
}

static QString captionText(ImageCaption caption)
{
    const VersionControl *installation = VersionControl::instance();
    switch (caption) {
    case ImageCaption::DataSet2D:
        return installation->get2DDataSetName();
    case ImageCaption::DataSet3D:
        return installation->get3DDataSetName();
    default:
        return installation->getProductCaption();
    }
}

QPixmap drawImageCaption(QPixmap picture, ImageCaption caption)
{
    const QString text = captionText(caption);
    const QPoint start(10, picture.height() - 10);
    QPainter painter(&picture);
    QFont font = painter.font();
    // The fraction is dropped: 9 points give 12.6 and become 12.
    font.setPointSize(int(font.pointSize() * 1.4));
    painter.setFont(font);

    // Black copies shifted by one pixel form an outline, which keeps the white text readable on
    // bright pictures.
    painter.setPen(Qt::black);
    for (int dy = -1; dy <= 1; ++dy) {
        for (int dx = -1; dx <= 1; ++dx)
            painter.drawText(start + QPoint(dx, dy), text);
    }
    painter.setPen(Qt::white);
    painter.drawText(start, text);
    return picture;
}

bool showPointIn2D(const P2D &position)
{
    const V2D reach(1000, 1000);
    // Position (5000, 3000) gives the area from (4000, 2000) to (6000, 4000).
    g_view2D->zoomToArea(V2D(position) - reach, V2D(position) + reach);
    return true;
}

void center2DOnPoint(const P2D &position)
{
    if (g_view2D->getMapBox().contains(position))
        g_view2D->slotCameraPosition(int(position.x), int(position.y));
}

BBox2D &get2DViewArea(BBox2D &area)
{
    return area = g_view2D->getClippingArea();
}

bool focusPointIn3D(const P3D &point)
{
    const V3D offset(0, -500, 750);
    const P3D eye = point + offset;
    // A copy is changed and then handed to the view as a whole.
    Camera camera = *g_display3D->getCamera();
    camera.setEye(eye);
    // The centre lies one unit from the eye towards the point: the offset is about 901 long, so
    // the step is about (0, 0.55, -0.83).
    camera.setCenter(eye - offset.getNormalized());
    g_view3D->setCamera(camera);
    g_view3D->updateNavigationSpeed();
    return true;
}

P2D get3DEyePosition()
{
    const V3D eye = g_display3D->getCamera()->getEye();
    return {eye.x, eye.y};
}
