#include "geoobjects/drawing/SignPictureFile.h"

#include "platform/QtPaths.h"
#include "resources/files/CImageFileResource.h"

namespace {

constexpr int64_t mostPixels = int64_t(1) << 28;

/// Some maps only say which other files they are made of. A sign may come from a stranger: it shows
/// one file and reads no other.
bool namesOtherFiles(const std::string &fileName)
{
    const FileKind kind = fileKindFromName(fileName);
    return kind == FileKind::qtf || kind == FileKind::blobpne;
}

} // namespace

SignPictureFile SignPictureFile::read(const QString &file, int size)
{
    FileOpenOptions options;
    options.fileName = QFile::encodeName(file).toStdString();
    if (namesOtherFiles(options.fileName) || !isPlainFile(options.fileName))
        return {};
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
