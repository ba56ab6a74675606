#pragma once

#include "resources/pictures/RawPicture.h"

#include <QImage>

/// A copy of a picture with 3 or 4 channels.
inline QImage imageOf(const RawPicture &picture)
{
    return QImage(picture.pixels.data(), picture.width, picture.height, int(picture.rowBytes()),
                  picture.channels == 4 ? QImage::Format_RGBA8888 : QImage::Format_RGB888)
        .copy();
}
