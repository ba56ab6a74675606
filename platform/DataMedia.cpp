/*
 * Finds mounted folders by reading the kernel's mount table and reports when discs come and go.
 * mountedFolders() parses the table for both public lists. DataMediaWatcher is woken by the
 * kernel, reads the list again in update() and compares it with the one before. Its m_folders only
 * grows, which keeps the numbers in its signals stable.
 */
#include "platform/DataMedia.h"

#include <QFile>
#include <QRegularExpression>
#include <QSocketNotifier>

namespace {

QString mountTable()
{
    return qEnvironmentVariable("AEROLUX_MOUNTS", "/proc/self/mountinfo");
}

/// Blanks and the like stand as "\040" in the table.
QString unescape(const QByteArray &field)
{
    QByteArray text;
    for (int i = 0; i < field.size(); ++i) {
        // Three octal digits follow the backslash: "\040" is 32, a blank.
        if (field[i] == '\\' && i + 3 < field.size()) {
            text += char(field.mid(i + 1, 3).toInt(nullptr, 8));
            i += 3;
        } else {
            text += field[i];
        }
    }
    return QFile::decodeName(text);
}

QStringList mountedFolders(bool discs)
{
    QFile table(mountTable());
    if (!table.open(QIODevice::ReadOnly))
        return {};

    // id parent device root FOLDER options [more ...] - KIND source options
    QStringList folders;
    for (const QByteArray &line : table.readAll().split('\n')) {
        const QList<QByteArray> fields = line.split(' ');
        // The number of fields before the "-" varies, so the kind is looked up from there and not
        // by a fixed place.
        const QByteArray kind = fields.value(fields.indexOf("-") + 1);
        // The size test also drops the empty piece after the last line break.
        if (fields.size() > 5 && (kind == "iso9660" || kind == "udf") == discs)
            folders << unescape(fields[4]);
    }
    return folders;
}

} // namespace

QStringList mountedDataMedia()
{
    return mountedFolders(true);
}

QStringList mountedRemovableVolumes()
{
    return mountedFolders(false).filter(QRegularExpression("^(/run)?/media/"));
}

// Media mounted at the start count as known and are not announced. The notifier listens to the
// kernel's table even when AEROLUX_MOUNTS names another; changes of that one need a call of
// update().
DataMediaWatcher::DataMediaWatcher(QObject *parent)
    : QObject(parent), m_folders(mountedDataMedia()), m_mounted(m_folders)
{
    // The kernel reports a change of its mount table as an exceptional condition of the open file.
    auto *table = new QFile("/proc/self/mountinfo", this);
    if (!table->open(QIODevice::ReadOnly))
        return;
    auto *notifier = new QSocketNotifier(table->handle(), QSocketNotifier::Exception, this);
    connect(notifier, &QSocketNotifier::activated, this, &DataMediaWatcher::update);
}

void DataMediaWatcher::update()
{
    // The new state is stored before any signal goes out, so a nested update() compares with it
    // and reports nothing twice.
    const QStringList before = std::exchange(m_mounted, mountedDataMedia());
    const QStringList now = m_mounted; // a receiver may run the event loop
    for (const QString &folder : before) {
        if (!now.contains(folder))
            emit mediumRemoved(m_folders.indexOf(folder));
    }
    for (const QString &folder : now) {
        if (before.contains(folder))
            continue;
        if (!m_folders.contains(folder))
            m_folders << folder;
        emit mediumInserted(m_folders.indexOf(folder));
    }
}
