/*
 * Renders a display's picture in pieces no larger than the current viewport and paints each
 * through a QPainter, so the result can exceed what one framebuffer holds. init() must come before
 * render(), because it stores the pointers render() uses and resets the part to the whole picture;
 * a setPart() therefore belongs between the two. An OpenGL context has to be current, since the
 * pixels are read back from the bound framebuffer.
 */
#include "engine/OffscreenAction.h"

#include "engine/DispOpenGL.h"
#include "engine/Gl.h"

#include <QImage>
#include <QOpenGLContext>
#include <QPainter>
#include <QProgressDialog>

namespace {

QImage readPicture(const QSize &size)
{
    QImage image(size, QImage::Format_RGB888);
    // QImage aligns its RGB888 rows to 4 bytes, so OpenGL must pack them the same way: a row 5
    // pixels wide has 15 bytes and takes 16.
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, size.width(), size.height(), GL_RGB, GL_UNSIGNED_BYTE, image.bits());
    return image.mirrored(); // OpenGL starts with the bottom row
}

/// The dialog lets other windows draw, each with its own context.
void showProgress(QProgressDialog &progress, int value)
{
    QOpenGLContext *context = QOpenGLContext::currentContext();
    QSurface *surface = context->surface();
    GLint buffer = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &buffer);
    // setValue() may process events and so change the current context and framebuffer, which is
    // why both are noted before it and bound again after it.
    progress.setValue(value);
    context->makeCurrent(surface);
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(buffer));
}

} // namespace

void OffscreenAction::init(DispOpenGL *display, QPainter *painter, int width, int height, int x,
                           int y, QProgressDialog *progress)
{
    m_display = display;
    m_painter = painter;
    m_width = width;
    m_height = height;
    m_x = x;
    m_y = y;
    m_part = {0, 0, width, height};
    m_progress = progress;
}

bool OffscreenAction::render()
{
    GLint viewport[4];
    glGetIntegerv(GL_VIEWPORT, viewport);
    const int pieceWidth = std::max(viewport[2], 1), pieceHeight = std::max(viewport[3], 1);
    // In a picture 100 high, a part with y 10 and height 20 starts at 100 - 10 - 20 = 70 from
    // below.
    const QRect wanted(m_part.x(), m_height - m_part.y() - m_part.height(), m_part.width(),
                       m_part.height()); // OpenGL counts from below
    // Rounds up so that a narrower last piece covers the rest: 1000 pixels in pieces of 400 make 3
    // columns, the last 200 wide after the intersection with the wanted part.
    const int columns = (wanted.width() + pieceWidth - 1) / pieceWidth;
    const int rows = (wanted.height() + pieceHeight - 1) / pieceHeight;
    if (m_progress)
        m_progress->setRange(0, columns * rows);

    for (int i = 0; i < columns * rows; ++i) {
        if (m_progress && m_progress->wasCanceled())
            return false;
        const QPoint corner(i % columns * pieceWidth, i / columns * pieceHeight);
        const QRect part =
            QRect(wanted.topLeft() + corner, QSize(pieceWidth, pieceHeight)) & wanted;
        glViewport(0, 0, part.width(), part.height());
        renderPiece(part);
        m_painter->drawImage(m_x + part.x(), m_y + m_height - part.y() - part.height(),
                             readPicture(part.size()));
        if (m_progress)
            showProgress(*m_progress, i + 1);
    }
    glViewport(0, 0, pieceWidth, pieceHeight);
    return true;
}

/// Between the pieces the display has the size of its window, which may change meanwhile.
void OffscreenAction::renderPiece(const QRect &part)
{
    const QSize viewSize(m_display->getWidth(), m_display->getHeight());
    m_display->setSize(m_width, m_height);
    m_display->renderPart(part);
    m_display->setSize(viewSize.width(), viewSize.height());
}
