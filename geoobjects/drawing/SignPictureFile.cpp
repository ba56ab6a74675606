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

/// Else the colour behind what is transparent, mostly black, would show around it once the picture
/// is drawn smaller.
void multiplyByAlpha(std::vector<unsigned char> &rgba)
{
    for (size_t i = 0; i < rgba.size(); i += 4) {
        for (size_t k = i; k < i + 3; ++k)
            rgba[k] = (unsigned char)((rgba[k] * rgba[i + 3] + 127) / 255);
    }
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
    request.format = PixelFormat::rgba;
    request.width = size ? size : width;
    request.height = size ? size : height;
    SignPictureFile result{width, height, reader->executeRegionRead(request)};
    if (!result.picture.loaded)
        return {};
    if (reader->getKind() != FileKind::tiff) // whose library has done it
        multiplyByAlpha(*result.picture.pixels);
    return result;
}
