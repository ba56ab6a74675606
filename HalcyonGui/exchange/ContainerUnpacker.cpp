#include "HalcyonGui/exchange/ContainerUnpacker.h"

#include "HalcyonGui/exchange/ContainerLayout.h"
#include "platform/WriteFile.h"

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
    const QString folder = project.chopped(1) + 'z' + dataSuffix + '/';
    return std::all_of(keys.begin() + 1, keys.end(), [&](const QString &key) {
        return key.startsWith(folder, Qt::CaseInsensitive) && isBareName(key.mid(folder.size()));
    });
}

} // namespace

ContainerUnpacker::ContainerUnpacker(const QString &fileName)
    : m_folder(QFileInfo(fileName).absoluteDir()), m_state(open(fileName))
{
}

ContainerUnpacker::State ContainerUnpacker::open(const QString &fileName)
{
    if (!m_container.open(QFile::encodeName(fileName).toStdString(), blobVolume::Read))
        return Unreadable;
    const QByteArray names = readEntry(namesKey).value_or(QByteArray());
    m_keys = QString::fromLatin1(names.constData()).split(nameSeparator, Qt::SkipEmptyParts);
    if (m_keys.isEmpty())
        return Unreadable;
    if (!staysInside(m_keys))
        return Refused;
    return readEntry(m_keys.first()) ? Ready : Unreadable;
}

std::optional<QByteArray> ContainerUnpacker::readEntry(const QString &key)
{
    const int size = m_container.openEntry(key.toLatin1()) ? m_container.entrySize() : 0;
    if (size < 1 || size > sizeLimit)
        return std::nullopt;
    QByteArray bytes(size, Qt::Uninitialized);
    return m_container.read(bytes.data(), size) == size ? std::optional(bytes) : std::nullopt;
}

bool ContainerUnpacker::wouldReplaceFiles() const
{
    return std::any_of(m_keys.begin(), m_keys.end(),
                       [&](const QString &key) { return QFileInfo::exists(pathOf(key)); });
}

bool ContainerUnpacker::extractContainerEntry(const QString &key)
{
    const QFileInfo target(pathOf(key));
    const bool leadsElsewhere =
        target.isSymLink() || (key.contains('/') && QFileInfo(target.path()).isSymLink());
    const auto bytes = leadsElsewhere ? std::nullopt : readEntry(key);
    return bytes && m_folder.mkpath(target.path()) && writeFile(target.filePath(), *bytes);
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
    }
    return failed;
}
