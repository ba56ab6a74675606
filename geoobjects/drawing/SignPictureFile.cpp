#include "geoobjects/drawing/SignPictureFile.h"

#include "platform/QtPaths.h"
#include "resources/files/CImageFileResource.h"

#include <QFileInfo>

namespace {

constexpr int64_t mostPixels = int64_t(1) << 28;

} // namespace

SignPictureFile SignPictureFile::read(const QString &file, int size)
{
    if (!QFileInfo(resolvePath(file)).isFile()) // a pipe would be waited for
        return {};
    FileOpenOptions options;
    options.fileName = QFile::encodeName(file).toStdString();
    options.stopWhenIdle = true;
    const auto reader = createImageFileResource(options);
    if (!reader || !reader->open(options))
        return {};
    const int width = reader->getWidth(), height = reader->getHeight();
    if (width <= 0 || height <= 0 || int64_t(width) * height > mostPixels)
        return {};

    ImageRegionRequest request;
    request.format = reader->isRGBA() ? PixelFormat::rgba : PixelFormat::rgb;
    request.width = size ? size : width;
    request.height = size ? size : height;
    SignPictureFile result{width, height, reader->executeRegionRead(request)};
    return result.picture.loaded ? result : SignPictureFile();
}
