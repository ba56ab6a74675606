#pragma once

#include "HalcyonGui/widgets/GuiFunctions.h"

#include <QImage>
#include <functional>

class DispOpenGL;
class OffscreenAction;
class QAction;

/// Copies and saves the picture that a map window shows, with the name of the data set in its
/// corner. It remembers folder and name of the last file.
class PictureExport
{
public:
    /// \a render gives no picture when it failed.
    PictureExport(QWidget *window, const QString &fileName, ImageCaption caption,
                  std::function<QImage()> render);

    /// Pictures take an OpenGL that can draw them.
    static void disableWithoutGraphics(QAction *copyAction, QAction *saveAction,
                                       const QList<QAction *> &printActions = {});

    void copy();
    void save();

    /// The display's picture in the size of its view, drawn outside of every window. None, after a
    /// message, when the graphics memory does not allow it.
    static QImage renderOffscreen(QWidget *window, DispOpenGL *display, OffscreenAction &action);
    static QImage renderOffscreen(QWidget *window, DispOpenGL *display, OffscreenAction &action,
                                  const QSize &size);

private:
    QPixmap makePicture() const; ///< null after a failure

    QWidget *m_window;
    QString m_directory, m_fileName;
    ImageCaption m_caption;
    std::function<QImage()> m_render;
};
