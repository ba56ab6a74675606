#pragma once

#include <QRect>

class DispOpenGL;
class QPainter;
class QProgressDialog;

/// Draws a display's picture, of any size, with a painter. The picture is made in pieces of the
/// size of the viewport, which a RenderTexture sets while it captures.
class OffscreenAction
{
public:
    virtual ~OffscreenAction() = default;

    /// \a width and \a height are the whole picture's, painted at (\a x, \a y). \a progress may be
    /// null.
    void init(DispOpenGL *display, QPainter *painter, int width, int height, int x, int y,
              QProgressDialog *progress);

    /// After init(): only these pixels are drawn, counted from the picture's upper left corner.
    void setPart(const QRect &part) { m_part = part; }

    /// False when the user cancelled.
    virtual bool render();

protected:
    DispOpenGL *m_display = nullptr;

private:
    void renderPiece(const QRect &part);

    QPainter *m_painter = nullptr;
    int m_width = 0, m_height = 0, m_x = 0, m_y = 0;
    QRect m_part;
    QProgressDialog *m_progress = nullptr;
};
