/*
 * Checks a container's list of names before anything is written, then unpacks the project and its
 * files. The constructor runs open(), which leaves the keys in m_keys, the project's first, and
 * their total size in m_size; writing relies on both and so needs the state Ready. Entries are
 * written piece by piece, with progress reported and a chance to call it off. New files and
 * folders are noted, so that removeNewFiles() can undo them.
 */
#include "HalcyonGui/exchange/ContainerUnpacker.h"

#include "HalcyonGui/exchange/ContainerLayout.h"
#include "platform/SafeFile.h"

using namespace ContainerLayout;

namespace {

bool isBareName(const QString &name)
{
    return !name.isEmpty() && name != "." && name != ".." && !name.contains('/')
           && !name.contains('\\');
}

/// "tour.lft", then "tour.lfz.data/NAME" only.
bool staysInside(const QStringList &keys)
{
    const QString &project = keys.first();
    if (!isBareName(project) || !project.endsWith(".lft", Qt::CaseInsensitive))
        return false;
    // "tour.lft" gives "tour.lfz.data/", as ContainerPacker builds it. The list must not be empty
    // here, which open() sees to.
    const QString folder = project.chopped(1) + 'z' + dataSuffix + '/';
    return std::all_of(keys.begin() + 1, keys.end(), [&](const QString &key) {
        return key.startsWith(folder, Qt::CaseInsensitive) && isBareName(key.mid(folder.size()));
    });
}

/// The most that a project takes which is packed into so many bytes. Equal objects fill a thirtieth
/// of their size; a text of nothing else fills a thousandth, and takes minutes to open.
qint64 largestProject(qint64 containerSize)
{
    // A container of 1,000,000 bytes may hold a project of up to 110,000,000.
    return 10'000'000 + 100 * containerSize;
}

} // namespace

// open() uses m_container, m_keys and m_size, so m_state has to be declared after them: members
// are initialised in the order of declaration.
ContainerUnpacker::ContainerUnpacker(const QString &fileName)
    : m_folder(QFileInfo(fileName).absoluteDir()), m_state(open(fileName))
{
}

ContainerUnpacker::State ContainerUnpacker::open(const QString &fileName)
{
    const std::string path = QFile::encodeName(fileName).toStdString();
    if (!blobVolume::isContainer(path) || !m_container.open(path, blobVolume::Read))
        return Unreadable;
    // Asked before the list is read into memory. An entry above sizeLimit counts as 0 here and
    // ends as Unreadable below.
    if (sizeOf(namesKey) > largestList)
        return Refused;
    const QByteArray names = readEntry(namesKey).value_or(QByteArray());
    m_keys = QString::fromLatin1(names.constData()).split(nameSeparator, Qt::SkipEmptyParts);
    if (m_keys.isEmpty())
        return Unreadable;
    if (!staysInside(m_keys))
        return Refused;
    if (sizeOf(m_keys.first()) > largestProject(QFileInfo(fileName).size()))
        return Unreadable;
    // Starts at the second key, so the project stays first. Keys listed twice are dropped, or
    // their size would count twice.
    std::sort(m_keys.begin() + 1, m_keys.end());
    m_keys.erase(std::unique(m_keys.begin() + 1, m_keys.end()), m_keys.end());
    for (const QString &key : qAsConst(m_keys))
        m_size += sizeOf(key);
    // Reads the project once as a trial, so that damage to it shows before any file is written.
    return readEntry(m_keys.first()) ? Ready : Unreadable;
}

/// 0 for one that can't be unpacked.
int ContainerUnpacker::sizeOf(const QString &key)
{
    const int size = m_container.openEntry(key.toLatin1()) ? m_container.entrySize() : 0;
    return size > sizeLimit ? 0 : std::max(size, 0);
}

std::optional<QByteArray> ContainerUnpacker::readEntry(const QString &key)
{
    // sizeOf() also opens the entry from which read() then takes its bytes.
    const int size = sizeOf(key);
    if (size == 0)
        return std::nullopt;
    QByteArray bytes(size, Qt::Uninitialized);
    return m_container.read(bytes.data(), size) == size ? std::optional(bytes) : std::nullopt;
}

QStringList ContainerUnpacker::filesToReplace() const
{
    QStringList files;
    for (const QString &key : m_keys) {
        if (const QString path = pathOf(key); QFileInfo::exists(path))
            files += path;
    }
    return files;
}

qint64 ContainerUnpacker::neededSpace()
{
    qint64 replaced = 0;
    // An old file counts with no more than its new size: of 5 MB replaced by 3 MB, 3 MB are
    // subtracted. A file that does not exist counts as 0.
    for (const QString &key : qAsConst(m_keys))
        replaced += std::min<qint64>(QFileInfo(pathOf(key)).size(), sizeOf(key));
    return m_size - replaced;
}

bool ContainerUnpacker::extractContainerEntry(const QString &key)
{
    const QFileInfo target(pathOf(key));
    // A link in place of the file or of the data folder would lead the writing elsewhere; such an
    // entry fails like an unreadable one.
    const bool leadsElsewhere =
        target.isSymLink() || (key.contains('/') && QFileInfo(target.path()).isSymLink());
    const auto bytes = leadsElsewhere ? std::nullopt : readEntry(key);
    if (!bytes)
        return false;
    if (!QFileInfo::exists(target.path()))
        m_newFolders += target.path();
    // Has to be asked before write() creates the file. One that was there already is not noted, so
    // removeNewFiles() leaves it.
    const bool isNew = !target.exists();
    if (!m_folder.mkpath(target.path()) || !write(target.filePath(), *bytes))
        return false;
    if (isNew)
        m_newFiles += target.filePath();
    return true;
}

bool ContainerUnpacker::write(const QString &path, const QByteArray &bytes)
{
    constexpr int pieceSize = 16 << 20;
    SafeFile file(path);
    if (!file.open())
        return false;
    // 40 MiB go out in pieces of 16, 16 and 8.
    for (int begin = 0; begin < bytes.size(); begin += pieceSize) {
        const int size = std::min(pieceSize, bytes.size() - begin);
        // The disk is what takes the time; at the end alone, nobody could call it off.
        if (!file.write(bytes.constData() + begin, size) || !file.sync())
            return false;
        m_written += size;
        // Both numbers run over all entries, so this is the share of the whole. The callback calls
        // the work off by returning false.
        m_isCalledOff = m_progress && !m_progress(double(m_written) / double(m_size));
        if (m_isCalledOff)
            return false;
    }
    return file.commit();
}

bool ContainerUnpacker::writeProject()
{
    return extractContainerEntry(m_keys.first());
}

QStringList ContainerUnpacker::writeFiles()
{
    QStringList failed;
    for (const QString &key : m_keys.mid(1)) {
        // A file that could not be packed is named all the same.
        if (m_container.contains(key.toLatin1()) && !extractContainerEntry(key))
            failed += key;
        // The key at which the work was called off is already among the failed ones.
        if (m_isCalledOff)
            break;
    }
    return failed;
}

void ContainerUnpacker::removeNewFiles()
{
    // Files go first, since rmdir() takes only empty folders.
    for (const QString &file : qAsConst(m_newFiles))
        QFile::remove(file);
    for (const QString &folder : qAsConst(m_newFolders))
        QDir().rmdir(folder); // stays when there is something else in it
}
