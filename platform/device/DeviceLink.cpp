/*
 * Presents a mounted folder as a device with its own backslash paths. find() picks the folder, the
 * constructor records an identity for it and for each other disk mounted directly in it, and
 * isPresent() compares those records with what lies there now. Listing and space queries go
 * through localPath(), which checks a path name by name. When the folder is the card itself, a
 * root that holds just "Storage Card" is put above it.
 */
#include "platform/device/DeviceLink.h"

#include "platform/DataMedia.h"
#include "platform/FileName.h"
#include "platform/InstallValues.h"
#include "platform/QtPaths.h"

#include <QDir>

#include <algorithm>
#include <cstring>
#include <filesystem>

#include <sys/stat.h>
#include <sys/vfs.h>

namespace {

const QString cardName = "Storage Card";

/// The number of the file system that \a path lies on, or of the disk that it stands for. 0 for
/// what is not there.
quint64 deviceNumber(const QString &path, dev_t(stat::*kind) = &stat::st_dev)
{
    struct stat status;
    return ::stat(QFile::encodeName(path), &status) == 0 ? quint64(status.*kind) : 0;
}

/// Stays when a disk is mounted again, which may give it another number. Empty where a file system
/// has no mark of its own.
QString markOfVolume(const QString &path)
{
    const quint64 number = deviceNumber(path);
    const QDir marks("/dev/disk/by-uuid");
    // The entries link to device nodes, which QDir lists only with QDir::System. stat() follows
    // the link, so st_rdev is the number of the disk itself and can be matched with the folder's
    // st_dev.
    for (const QString &mark : marks.entryList(QDir::System | QDir::Files)) {
        if (deviceNumber(marks.filePath(mark), &stat::st_rdev) == number)
            return mark;
    }
    struct statfs volume;
    quint64 mark = 0;
    if (::statfs(QFile::encodeName(path), &volume) == 0)
        std::memcpy(&mark, &volume.f_fsid, sizeof mark);
    // An f_fsid equal to the device number may change with the next mount just as that does, so it
    // is no mark.
    return mark == 0 || mark == number ? QString() : QString::number(mark, 16);
}

/// Tells the disk of \a folder from whatever may take its place: another that is mounted there, or
/// the PC's own below it. Empty for what is not there, and for an empty folder, which may be a
/// mount point that waits for its disk.
QString identityOf(const QString &folder)
{
    if (!QFileInfo(folder).isDir())
        return {};
    // A folder whose parent lies on another file system is a mount point.
    const bool isMounted = deviceNumber(folder) != deviceNumber(folder + "/..");
    if (!isMounted && QDir(folder).isEmpty())
        return {};
    // The prefix keeps the identity from being empty where there is no mark, since empty means not
    // there.
    return (isMounted ? "disk " : "folder on ") + markOfVolume(folder);
}

bool holds(const QString &folder, const QString &name)
{
    return QFileInfo(resolvePath(folder + '/' + name)).isDir();
}

bool holdsNavigator(const QString &folder)
{
    return holds(folder, "RangerPND") || holds(folder, "App/RangerPND");
}

QStringList namesIn(QString path)
{
    // Either slash separates, and empty parts go: "\Storage Card\Maps\" gives "Storage Card" and
    // "Maps".
    return path.replace('/', '\\').split('\\', Qt::SkipEmptyParts);
}

DeviceLink::Entry entryOf(const QFileInfo &file)
{
    // Not every file system records a birth time; the last change then stands in for it.
    const QDateTime born = file.birthTime();
    return {file.fileName(),     file.isDir(),   !file.isWritable(),
            file.isHidden(),     file.size(),    born.isValid() ? born : file.lastModified(),
            file.lastModified(), file.lastRead()};
}

} // namespace

// The initialisers rely on m_folder being declared before m_disks. A "Storage Card" folder rules
// out the view of a lone card, even with the navigator beside it.
DeviceLink::DeviceLink(const QString &folder)
    : m_folder(QDir(folder).absolutePath()), m_disks{{m_folder, identityOf(m_folder)}},
      m_isCardAlone(!holds(folder, cardName) && holdsNavigator(folder))
{
    const auto folders = QDir::Dirs | QDir::NoSymLinks | QDir::NoDotAndDotDot;
    // A card mounted in the folder gets its own record, so pulling out the card alone also makes
    // isPresent() false.
    for (const QString &name : QDir(m_folder).entryList(folders)) {
        if (const QString path = m_folder + '/' + name; isOtherDisk(path))
            m_disks[path] = identityOf(path);
    }
}

std::optional<DeviceLink> DeviceLink::find(const std::optional<DeviceLink> &last)
{
    QString named = qEnvironmentVariable("AEROLUX_DEVICE");
    if (named.isEmpty())
        named = InstallValues::installed().text(settingKey, settingName);
    if (!named.isEmpty()) {
        const DeviceLink device(named);
        // A named folder that isn't present ends the search; no removable volume is tried instead.
        return device.isPresent() ? std::optional(device) : std::nullopt;
    }

    QStringList volumes = mountedRemovableVolumes();
    if (last && last->isPresent() && volumes.removeOne(last->m_folder))
        volumes.prepend(last->m_folder); // the order changes with each mount
    for (const QString &volume : volumes) {
        // The last device, if still mounted, is asked first, but it wins here only if it holds a
        // card folder or the navigator itself.
        if (holds(volume, cardName) || holdsNavigator(volume))
            return DeviceLink(volume);
    }
    return volumes.isEmpty() ? std::nullopt : std::optional(DeviceLink(volumes.first()));
}

bool DeviceLink::isPresent() const
{
    // An empty record has to fail by itself: a folder that was missing from the start would
    // otherwise match its own absence.
    return std::all_of(m_disks.begin(), m_disks.end(), [](const auto &disk) {
        return !disk.second.isEmpty() && identityOf(disk.first) == disk.second;
    });
}

bool DeviceLink::isOtherDisk(const QString &path) const
{
    const quint64 number = deviceNumber(path);
    // 0 stands for a path that isn't there, which is no other disk.
    return number != 0 && number != deviceNumber(m_folder);
}

bool DeviceLink::isAboveTheCard(const QString &path) const
{
    return m_isCardAlone && namesIn(path).isEmpty();
}

QString DeviceLink::localPath(const QString &path) const
{
    if (path.size() > maxPathLength)
        return {};
    QStringList names = namesIn(path);
    // With a lone card the first name must be the card's, and takeFirst() drops it: "\Storage
    // Card\Maps" becomes "Maps" below m_folder, while "\Maps" is refused. The root "\" has no
    // names and gives m_folder itself.
    if (m_isCardAlone && !names.isEmpty()
        && names.takeFirst().compare(cardName, Qt::CaseInsensitive) != 0)
        return {};

    QString local = m_folder;
    for (const QString &name : names) {
        if (!isPlainFileName(name))
            return {};
        local = resolvePath(local + '/' + name);
        // A link at any level could lead out of the device, so it ends the walk.
        if (QFileInfo(local).isSymLink())
            return {};
    }
    return local;
}

std::optional<std::vector<DeviceLink::Entry>> DeviceLink::list(const QString &folder) const
{
    const QString local = localPath(folder);
    if (local.isEmpty() || !QFileInfo(local).isDir() || !QFileInfo(local).isReadable())
        return std::nullopt;

    std::vector<Entry> entries;
    if (isAboveTheCard(folder)) {
        // The card's folder becomes the root's one entry, renamed because on the PC it bears the
        // name of its mount point.
        entries.push_back(entryOf(QFileInfo(local)));
        entries.back().name = cardName;
        return entries;
    }
    const auto kinds =
        QDir::Dirs | QDir::Files | QDir::Hidden | QDir::NoSymLinks | QDir::NoDotAndDotDot;
    for (const QFileInfo &file : QDir(local).entryInfoList(kinds, QDir::Name)) {
        // Names that localPath() would refuse are not shown.
        if (isPlainFileName(file.fileName()))
            entries.push_back(entryOf(file));
    }
    return entries;
}

std::optional<DeviceLink::Space> DeviceLink::space(const QString &folder) const
{
    const QString local = localPath(folder);
    // A refused path is empty and doesn't exist either. The root above a lone card reports no
    // space, although localPath() maps it to the card's folder.
    if (isAboveTheCard(folder) || !QFileInfo::exists(local))
        return std::nullopt;
    std::error_code error;
    const auto storage = std::filesystem::space(QFile::encodeName(local).toStdString(), error);
    if (error)
        return std::nullopt;
    return Space{qint64(storage.available), qint64(storage.capacity), qint64(storage.free)};
}

QStringList DeviceLink::storageCards() const
{
    QStringList cards;
    for (const Entry &entry : list("\\").value_or(std::vector<Entry>())) {
        // Either sign is enough: a name such as "Storage Card2", or a folder of any name that
        // another disk is mounted on.
        if (entry.isFolder
            && (entry.name.startsWith(cardName, Qt::CaseInsensitive)
                || isOtherDisk(localPath(entry.name))))
            cards << '\\' + entry.name + '\\';
    }
    return cards;
}

QString joinDevicePath(const QString &folder, const QString &name)
{
    return folder.endsWith('\\') ? folder + name : folder + '\\' + name;
}
