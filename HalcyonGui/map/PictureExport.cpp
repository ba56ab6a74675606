/*
 * Draws a map picture outside the window, adds the caption and puts it on the clipboard or into a
 * file. The window supplies the render function, which normally ends in renderOffscreen(); a null
 * image from it means failure and passes quietly through makePicture() to copy() and save(), since
 * the message has been shown where it failed.
 */
#include "HalcyonGui/map/PictureExport.h"

#include "HalcyonGui/map/MapTexts.h"
#include "documents/FileDialogs.h"
#include "engine/DispOpenGL.h"
#include "engine/OffscreenAction.h"
#include "engine/RenderTexture.h"
#include "platform/WriteFile.h"
#include "resources/textures/GlContext.h"

#include <QAction>
#include <QApplication>
#include <QBuffer>
#include <QClipboard>
#include <QDir>
#include <QMessageBox>
#include <QPainter>

PictureExport::PictureExport(QWidget *window, const QString &fileName, ImageCaption caption,
                             std::function<QImage()> render)
    : m_window(window), m_directory(QDir::currentPath()), m_fileName(fileName), m_caption(caption),
      m_render(std::move(render))
{
}

QImage PictureExport::renderOffscreen(QWidget *window, DispOpenGL *display, OffscreenAction &action)
{
    return renderOffscreen(window, display, action, {display->getWidth(), display->getHeight()});
}

QImage PictureExport::renderOffscreen(QWidget *window, DispOpenGL *display, OffscreenAction &action,
                                      const QSize &size)
{
    const int width = size.width(), height = size.height();
    RenderTexture buffer(width, height);
    // Nothing has been attached to the display yet, so a failure can simply return.
    if (!buffer.Initialize()) {
        QMessageBox::warning(window, mapText(window, MapText::Error),
                             mapText(window, MapText::NoGraphicsMemory));
        return {};
    }

    QImage picture(width, height, QImage::Format_RGB32);
    QPainter painter(&picture);
    // The action gets its painter and size before it is added to the display, as the rendering
    // below draws with them.
    action.init(display, &painter, width, height, 0, 0, nullptr);
    buffer.BeginCapture();
    display->addRenderTarget(&action);
    display->render();
    // The action belongs to the caller and the painter ends with this method, so the display must
    // not keep the target beyond this one picture.
    display->removeRenderTarget(&action);
    buffer.EndCapture();
    return picture;
}

void PictureExport::disableWithoutGraphics(QAction *copyAction, QAction *saveAction,
                                           const QList<QAction *> &printActions)
{
    // The version can only be asked for with a current context, hence this order.
    if (GlContext::ensureCurrent() && getOpenGLVersion() >= 1.3)
        return;
    const auto disable = [](QAction *action, MapText reason) {
        action->setEnabled(false);
        // The parent of the action decides the translation, so actions should be children of their
        // map window.
        action->setToolTip(mapText(action->parent(), reason));
    };
    disable(copyAction, MapText::CopyingDisabled);
    disable(saveAction, MapText::SavingDisabled);
    for (QAction *action : printActions)
        disable(action, MapText::PrintingDisabled);
}

QPixmap PictureExport::makePicture() const
{
    const QImage image = m_render();
    // A failed picture gets no caption; otherwise it could pass for a real one.
    if (image.isNull())
        return {};
    return drawImageCaption(QPixmap::fromImage(image, Qt::ColorOnly | Qt::AvoidDither), m_caption);
}

void PictureExport::copy()
{
    const QPixmap picture = makePicture();
    // After a failure the clipboard keeps what it had.
    if (!picture.isNull())
        QApplication::clipboard()->setPixmap(picture);
}

void PictureExport::save()
{
    const FileToWrite target =
        askForFileToWrite(m_window, mapText(m_window, MapText::ChooseFileName), m_directory,
                          m_fileName.section('.', 0, 0),
                          {{mapText(m_window, MapText::BitmapFilter), ".bmp"},
                           {mapText(m_window, MapText::JpegFilter), ".jpg"}});
    // The dialog was cancelled; asking first spares the rendering in that case.
    if (target.fileName.isEmpty())
        return;

    beginWaitCursor();
    const QPixmap picture = makePicture();
    endWaitCursor();
    if (picture.isNull())
        return;
    // The picture is encoded in memory first, so a failed encoding does not touch an existing
    // file. Type 0 is the first filter in the list above, so the two orders must agree.
    QBuffer bytes;
    if (!picture.save(&bytes, target.type == 0 ? "BMP" : "JPEG")
        || !writeFile(target.fileName, bytes.data())) {
        QMessageBox::warning(m_window, mapText(m_window, MapText::Error),
                             mapText(m_window, MapText::NotSaved));
    }
    // Remembered after a failed write too, so the next attempt starts from the same folder and
    // name.
    m_directory = QFileInfo(target.fileName).path();
    m_fileName = QFileInfo(target.fileName).fileName();
}
