/*
 * Shows a picture as a textured quad in pixel coordinates. Setting or loading an image only stores
 * it as pending and needs no OpenGL; the next draw() uploads it, picks the filter for the present
 * size and draws. A null image switches drawing off until another one is set.
 */
#include "engine/Simple2D.h"

#include "engine/Gl.h"
#include "engine/GlScope.h"
#include "platform/Paths.h"
#include "resources/pictures/PictureLoader.h"
#include "resources/textures/PixelRatio.h"

#include <algorithm>

namespace {

/// The toolkit reads TIFF only with a plug-in, which need not be there.
QImage readImage(const QString &file)
{
    const std::string name = resolvePath(file.toStdString());
    if (!isTiffName(name))
        return QImage(QString::fromStdString(name));
    const auto picture = loadPictureTopDown(name);
    // Two channels have no matching format here, so they count as unreadable, and loadImage()
    // returns false.
    if (!picture || picture->channels == 2)
        return {};
    const QImage::Format format = picture->channels == 4   ? QImage::Format_RGBA8888
                                  : picture->channels == 3 ? QImage::Format_RGB888
                                                           : QImage::Format_Grayscale8;
    // A QImage made from a pointer only refers to the pixels, which go with the picture at the
    // return. Hence the deep copy.
    return QImage(picture->row(0), picture->width, picture->height, int(picture->rowBytes()),
                  format)
        .copy();
}

} // namespace

Simple2D::~Simple2D()
{
    if (m_texture == 0)
        return;
    const GlScope scope;
    if (scope.isCurrent())
        glDeleteTextures(1, &m_texture);
}

void Simple2D::setImage(const unsigned char *pixels, int width, int height, int channels)
{
    const auto format = channels == 4 ? QImage::Format_RGBA8888 : QImage::Format_RGB888;
    // The row length is given because QImage otherwise expects rows padded to 4 bytes; 5 pixels of
    // 3 channels take 15. Without the copy, an RGBA image would go on using the caller's memory
    // until the upload.
    setImage(QImage(pixels, width, height, width * channels, format).copy());
}

bool Simple2D::loadImage(const QString &file)
{
    const QImage image = readImage(file);
    setImage(image);
    return !image.isNull();
}

void Simple2D::setImage(const QImage &image)
{
    m_hasImage = !image.isNull();
    m_pending = image.convertToFormat(QImage::Format_RGBA8888);
    if (!m_hasImage)
        return;
    // The longer side becomes 1: 200 x 100 pixels give half sizes of 0.5 and 0.25, so setSize(80,
    // 80) shows 80 x 40.
    const double longer = std::max(image.width(), image.height());
    m_halfWidth = image.width() / longer / 2;
    m_halfHeight = image.height() / longer / 2;
}

void Simple2D::upload()
{
    if (m_texture == 0)
        glGenTextures(1, &m_texture);
    glBindTexture(GL_TEXTURE_2D, m_texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, m_pending.width(), m_pending.height(), 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, m_pending.constBits());
    m_longerSide = std::max(m_pending.width(), m_pending.height());
    // The mipmaps of the picture before don't fit the new one; applyFilter() makes them again if
    // needed.
    m_hasMipmaps = false;
    m_pending = {};
}

/// Only a picture that is drawn smaller than it is needs mipmaps.
void Simple2D::applyFilter()
{
    // The smaller scale decides. With a pixel ratio of 2, a size of 100 covers 200 device pixels,
    // so a picture 256 pixels long is reduced and one of 200 is not.
    const bool isReduced = std::min(m_sizeX, m_sizeY) * PixelRatio::current() < m_longerSide;
    if (isReduced && !m_hasMipmaps) {
        glGenerateMipmap(GL_TEXTURE_2D);
        m_hasMipmaps = true;
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    isReduced ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
}

void Simple2D::draw()
{
    if (!m_visible || !m_hasImage)
        return;
    // Both branches leave the texture bound, as applyFilter() works on the bound one.
    if (m_pending.isNull())
        glBindTexture(GL_TEXTURE_2D, m_texture);
    else
        upload();
    applyFilter();

    glEnable(GL_TEXTURE_2D);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glColor4f(1, 1, 1, 1);
    // The matrices act on the corners from the last to the first: scale, turn about the centre,
    // then move to the position.
    glPushMatrix();
    glTranslated(m_x, m_y, 0);
    glRotated(m_rotation, 0, 0, 1);
    glScaled(m_sizeX, m_sizeY, 1);
    glBegin(GL_QUADS);
    for (const auto &[x, y] : {std::pair(0, 0), {1, 0}, {1, 1}, {0, 1}}) {
        // The top row is uploaded first and so lies at t = 0, while y grows upwards; the upper
        // corners (y = 1) get t = 0.
        glTexCoord2i(x, 1 - y);
        glVertex2d((2 * x - 1) * m_halfWidth, (2 * y - 1) * m_halfHeight);
    }
    glEnd();
    glPopMatrix();
}
