#include "pdaexport/browser/FileCopy.h"

#include "platform/device/RapiLoader.h"

#include <QDir>

namespace {

const QString deviceScheme = "aerolux-device";

QFileInfo infoOf(const FilePlace &place)
{
    return place.isOnDevice ? RapiLoader::instance()->localPath(place.path) : place.path;
}

template <class File, class... Mode>
std::unique_ptr<File> openOnPc(const QString &path, Mode... mode)
{
    auto file = std::make_unique<File>(path);
    return file->open(mode...) ? std::move(file) : nullptr;
}

} // namespace

FilePlace FilePlace::entry(const QString &name) const
{
    return {isOnDevice ? joinDevicePath(path, name) : QDir(path).filePath(name), isOnDevice};
}

bool FilePlace::exists() const
{
    return infoOf(*this).exists();
}

bool FilePlace::canBeWritten() const
{
    return FileCopy().openTarget(*this);
}

bool FilePlace::isSameFile(const FilePlace &other) const
{
    return exists() && infoOf(*this).canonicalFilePath() == infoOf(other).canonicalFilePath();
}

QUrl FilePlace::toUrl() const
{
    if (!isOnDevice)
        return QUrl::fromLocalFile(path);
    QUrl url;
    url.setScheme(deviceScheme);
    url.setPath(QString(path).replace('\\', '/'));
    return url;
}

std::optional<FilePlace> FilePlace::fromUrl(const QUrl &url)
{
    if (url.isLocalFile())
        return FilePlace{url.toLocalFile(), false};
    if (url.scheme() == deviceScheme)
        return FilePlace{url.path().replace('/', '\\'), true};
    return std::nullopt;
}

bool FileCopy::openSource(const FilePlace &source)
{
    if (source.isOnDevice)
        m_source = RapiLoader::instance()->CeOpenFile(source.path);
    else if (QFileInfo(source.path).isFile())
        m_source = openOnPc<QFile>(source.path, QIODevice::ReadOnly);
    return bool(m_source);
}

bool FileCopy::openTarget(const FilePlace &target)
{
    m_target = target.isOnDevice ? RapiLoader::instance()->CeCreateFile(target.path)
                                 : openOnPc<SafeFile>(target.path);
    return bool(m_target);
}

FileCopy::Result FileCopy::copyBlocks(const std::function<bool(int percent)> &goOn)
{
    const qint64 total = m_source->size();
    qint64 copied = 0, count = 0;
    int told = -1;
    char block[blockSize];
    do {
        count = m_source->read(block, blockSize);
        if (count < 0 || !m_target->write(block, count))
            return Failed;
        copied += count;
        const int percent = copied < total ? int(100 * copied / total) : 100;
        if (std::exchange(told, percent) != percent && !goOn(percent))
            return Cancelled;
    } while (count > 0);
    // A source that ends early has lost its medium.
    return copied >= total && m_target->sync() ? Done : Failed;
}
