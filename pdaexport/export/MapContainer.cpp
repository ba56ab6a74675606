/*
 * Collects a mobile map in a temporary folder and puts the finished files in place of an older
 * map. Calls run from append to finish, then to moveToParentFolder or a copy out of folder().
 * Version 1 writes through m_pair, the other formats through m_volume; if the folder can't be made
 * both stay null, and append and finish return false.
 */
#include "pdaexport/export/MapContainer.h"

#include "base/blobObject.h"
#include "mapdata/blobVolume.h"
#include "platform/ReplaceFile.h"

#include <QDir>

#include <algorithm>

QStringList MapContainer::fileNames(const QString &name, MapFormat format)
{
    // The .g2g must stay first and the directory last, as moveToParentFolder relies on it.
    QStringList names(name + ".g2g");
    if (format == MapFormat::AppVersion1)
        names << directoryName(name);
    return names;
}

MapContainer::MapContainer(const QString &parentFolder, const QString &name, MapFormat format)
    : m_folder(QDir(parentFolder).filePath(".export-XXXXXX")), m_name(name), m_format(format)
{
    if (!m_folder.isValid())
        return;
    const std::string file = QFile::encodeName(folder() + name + ".g2g").toStdString();
    if (format == MapFormat::AppVersion1) {
        m_pair = std::make_unique<blobObject>(file);
        return;
    }
    m_volume = std::make_unique<blobVolume>(file, blobVolume::Create, blobVolume::NeverCompress);
    m_volume->reserveEntries(1);
}

MapContainer::~MapContainer() = default;

bool MapContainer::isOpen() const
{
    return m_pair ? m_pair->isOpen() : m_volume && m_volume->isOpen();
}

bool MapContainer::append(const void *bytes, size_t size)
{
    if (!isOpen() || size == 0)
        return false;
    return m_pair ? m_pair->append(bytes, int(size), false) >= 0
                  : m_volume->writeEntry(nullptr, bytes, int(size), false, true);
}

bool MapContainer::finish()
{
    if (!m_pair)
        return m_volume && m_volume->close();
    const bool isWritten = m_pair->flush();
    // Lets go of the pair before its directory file is renamed.
    m_pair.reset();
    return isWritten
           && replaceFile(folder() + m_name + ".g2g.blobDir", folder() + directoryName(m_name));
}

bool MapContainer::moveToParentFolder()
{
    const QDir parent = QFileInfo(m_folder.path()).dir();
    const QStringList names = fileNames(m_name, m_format);
    const auto isReady = [&](const QString &name) {
        return isReplaceable(parent.filePath(name)) && syncFile(folder() + name);
    };
    const auto move = [&](const QString &name) {
        return replaceFile(folder() + name, parent.filePath(name));
    };
    // All files are checked and synced before the first one moves, so a failure up to there leaves
    // the older map in place.
    if (!std::all_of(names.begin(), names.end(), isReady) || !move(names.first()))
        return false;
    // An older directory, in either spelling, would be taken for that of the new map.
    QFile::remove(parent.filePath(m_name + ".g2g.blobDir"));
    const bool hasDirectory = names.size() > 1;
    if (hasDirectory && move(names.last()))
        return true;
    // Reached when there is no new directory, which is success, or when its move has failed.
    QFile::remove(parent.filePath(directoryName(m_name)));
    return !hasDirectory;
}
