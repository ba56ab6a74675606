#include "views/printing/PagePictures.h"

#include "engine/DispOpenGL.h"
#include "engine/OffscreenAction3D.h"
#include "engine/QuadTreeMediator.h"
#include "engine/RenderTexture.h"
#include "views/Globals.h"
#include "views/Viewer2D.h"
#include "views/WAerolux.h"
#include "views/printing/MapSheet.h"

#include <QPainter>

namespace {

constexpr int largestPiece = 2000; ///< pixels
/// Pixels drawn around a piece and thrown away: OpenGL drops a wide line where its middle leaves.
constexpr int rim = 8;

/// Signs and lines are as large as in a view of 14 cm height, letters a little smaller.
constexpr int viewHeightOnPaper = int(140 * pixelsPerMillimetre), viewHeightOnScreen = 580;

/// \a part of a picture of the size \a whole.
QImage drawPart(DispOpenGL &display, OffscreenAction &action, const QSize &whole, const QRect &part)
{
    const QSize piece = part.size().boundedTo({largestPiece, largestPiece});
    RenderTexture buffer(piece.width() + 2 * rim, piece.height() + 2 * rim);
    QImage picture(part.size(), QImage::Format_RGB32);
    if (picture.isNull() || !buffer.Initialize())
        return {};

    QPainter painter(&picture);
    painter.translate(-part.topLeft());
    action.init(&display, &painter, whole.width(), whole.height(), 0, 0, nullptr);
    buffer.BeginCapture();
    for (int y = part.top(); y <= part.bottom(); y += piece.height()) {
        for (int x = part.left(); x <= part.right(); x += piece.width()) {
            const QRect kept = QRect({x, y}, piece) & part;
            painter.setClipRect(kept);
            action.setPart(kept.adjusted(-rim, -rim, rim, rim));
            action.render();
        }
    }
    return picture;
}

} // namespace

MapPictures::MapPictures(Viewer2D &view) : m_view(view)
{
    printSuspended = true;
    m_view.setTextOverlayVisible(false);
    m_view.setAsyncLoading(false);
    m_view.getDisplay()->addRenderTarget(&m_action);
}

MapPictures::~MapPictures()
{
    m_view.getDisplay()->removeRenderTarget(&m_action);
    m_view.renderNow(); // brings the view's own tiles back
    m_view.setAsyncLoading(true);
    m_view.setTextOverlayVisible(true);
    m_view.update();
    printSuspended = false;
}

QImage MapPictures::draw(const MapSheet &sheet, const QRect &part)
{
    Camera &camera = *m_view.getDisplay()->getCamera();
    const Camera ofView = camera;
    const P3D eye(sheet.centre.x, sheet.centre.y, viewHeightOnPaper * sheet.metresPerPixel() / 2);
    camera.setLookAt(eye, eye - V3D(0, 0, 1), {0, 1, 0});
    camera.setParallelSpan(viewHeightOnPaper);
    m_view.setPageHeight(viewHeightOnScreen);

    const QImage picture = drawPart(*m_view.getDisplay(), m_action, sheet.pixels, part);

    m_view.getDetailProvider()->dropUnusedTiles(); // many pages take no more memory than one
    m_view.setPageHeight(std::nullopt);
    camera = ofView;
    return picture;
}

QImage drawTerrainPicture(WAerolux &view, const Camera &camera, const QSize &size)
{
    OffscreenAction3D action;
    action.setCamera(camera);
    view.getQuadTreeMediator()->setSynchronous(true);
    const QImage picture = drawPart(*view.getDisplay(), action, size, {{}, size});
    view.getQuadTreeMediator()->setSynchronous(false);
    view.update();
    return picture;
}
