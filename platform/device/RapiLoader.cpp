/*
 * Keeps one link to a device and runs the file operations through it. A search may replace the
 * stored link, while connecting only checks that the stored one is present. Operations turn a
 * device path into a local one through link(), which checks the device again at each call, and an
 * empty local path makes them fail. RapiDeviceInfo and ensureDeviceFolder() connect through
 * rapiInit() before they ask anything.
 */
#include "platform/device/RapiLoader.h"

#include "platform/FileName.h"

#include <QDir>

#include <algorithm>

RapiLoader *RapiLoader::instance()
{
    static RapiLoader loader;
    return &loader;
}

bool RapiLoader::searchDevice()
{
    const auto found = m_holds == 0 ? DeviceLink::find(m_link) : std::nullopt;
    // A search that finds nothing, or the same device with the same cards, keeps m_link and the
    // number, so work begun for that device can go on.
    if (found && !(m_link && *m_link == *found)) {
        m_link = found;
        ++m_deviceNumber;
    }
    return CeRapiInitEx();
}

bool RapiLoader::CeRapiInitEx()
{
    m_isConnected = m_link && m_link->isPresent();
    return m_isConnected;
}

const DeviceLink *RapiLoader::link() const
{
    // m_isConnected is only true once m_link is set. It stays true while the device is away, so
    // the link works again when the device is back.
    return m_isConnected && m_link->isPresent() ? &*m_link : nullptr;
}

QString RapiLoader::localPath(const QString &path) const
{
    const DeviceLink *device = link();
    return device ? device->localPath(path) : QString();
}

std::optional<std::vector<DeviceLink::Entry>> RapiLoader::CeFindAllFiles(const QString &folder,
                                                                         bool foldersOnly) const
{
    const DeviceLink *device = link();
    auto entries = device ? device->list(folder) : std::nullopt;
    if (entries && foldersOnly) {
        const auto isFile = [](const DeviceLink::Entry &entry) { return !entry.isFolder; };
        entries->erase(std::remove_if(entries->begin(), entries->end(), isFile), entries->end());
    }
    return entries;
}

RapiLoader::Attribute RapiLoader::CeGetFileAttributes(const QString &path) const
{
    const QFileInfo file(localPath(path));
    // Without a connection the local path is empty, which is neither folder nor file and so
    // Unknown.
    return file.isDir() ? Directory : file.isFile() ? Normal : Unknown;
}

bool RapiLoader::CeCreateDirectory(const QString &path) const
{
    const QString local = localPath(path);
    return !local.isEmpty() && QDir().mkdir(local);
}

bool RapiLoader::CeDeleteFile(const QString &path) const
{
    return CeGetFileAttributes(path) == Normal && QFile::remove(localPath(path));
}

std::unique_ptr<QFile> RapiLoader::CeOpenFile(const QString &path) const
{
    if (CeGetFileAttributes(path) != Normal)
        return nullptr;
    auto file = std::make_unique<QFile>(localPath(path));
    return file->open(QIODevice::ReadOnly) ? std::move(file) : nullptr;
}

std::unique_ptr<SafeFile> RapiLoader::CeCreateFile(const QString &path) const
{
    const QString local = localPath(path);
    // The file need not exist yet, so its attributes aren't asked; its last name must pass one
    // more check than localPath() makes.
    if (local.isEmpty() || !isDeviceFileName(fileNameOf(path)))
        return nullptr;
    auto file = std::make_unique<SafeFile>(local);
    return file->open() ? std::move(file) : nullptr;
}

bool rapiInit(bool connect)
{
    RapiLoader &loader = *RapiLoader::instance();
    return loader.link() || (connect && loader.CeRapiInitEx());
}

void rapiUninit()
{
    RapiLoader::instance()->CeRapiUninit();
}

bool rapiSearch()
{
    return RapiLoader::instance()->searchDevice();
}

RapiDeviceInfo::RapiDeviceInfo()
{
    rapiInit(true);
    if (const DeviceLink *link = RapiLoader::instance()->link())
        storageCards = link->storageCards();
}

bool RapiDeviceInfo::queryFreeSpace(const QString &path, qint64 &freeToCaller, qint64 &totalBytes,
                                    qint64 &totalFree) const
{
    rapiInit(true);
    const DeviceLink *link = RapiLoader::instance()->link();
    const auto space = link ? link->space(path) : std::nullopt;
    if (!space)
        return false;
    freeToCaller = space->available;
    totalBytes = space->total;
    totalFree = space->free;
    return true;
}

bool RapiDeviceInfo::fileExists(const QString &path) const
{
    // Worked out before rapiUninit(), since without a connection each path would be Unknown.
    const bool exists =
        rapiInit(true) && RapiLoader::instance()->CeGetFileAttributes(path) != RapiLoader::Unknown;
    rapiUninit();
    return exists;
}

QString RapiDeviceInfo::navigatorFolder(const QString &name) const
{
    const QString onCard = "\\Storage Card\\RangerPND\\" + name;
    return fileExists(onCard) ? onCard : "\\Storage Card\\App\\RangerPND\\" + name;
}

bool ensureDeviceFolder(const QString &folder)
{
    if (!rapiInit(true))
        return false;
    const RapiLoader &device = *RapiLoader::instance();
    // mkdir() also fails for a folder that exists, so its result is passed over and the attributes
    // are asked again.
    if (device.CeGetFileAttributes(folder) == RapiLoader::Unknown)
        device.CeCreateDirectory(folder);
    return device.CeGetFileAttributes(folder) == RapiLoader::Directory;
}

QString formatStorageSize(quint64 bytes)
{
    if (bytes == 0)
        return "0 B";
    if (bytes < 1024)
        return QString::asprintf("%5d B", int(bytes));
    // 1572864 bytes lie below 1 << 30, so unit is 2, the divisor 1 << 20 and the text " 1.50 MB".
    // Gigabytes are the largest unit: 1 << 40 bytes give "1024.00 GB".
    const int unit = bytes < 1 << 20 ? 1 : bytes < 1 << 30 ? 2 : 3;
    return QString::asprintf("%5.2f %cB", double(bytes) / (1 << 10 * unit), " KMG"[unit]);
}
