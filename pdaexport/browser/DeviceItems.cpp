/*
 * Provides the tree items for folders and files on a connected device. readChildren() fetches a
 * folder's entries and merges them into the present children, so items that still exist survive a
 * refresh. Each item keeps its entry, from which the time and flag columns are filled, and its
 * path, which is built from the parent's.
 */
#include "pdaexport/browser/DeviceItems.h"

#include "pdaexport/browser/QtDirectoryBrowser.h"
#include "platform/FileName.h"
#include "platform/device/RapiLoader.h"

namespace {

QString timeText(const QDateTime &time)
{
    // An invalid time gives an empty text.
    return time.toString("dd.MM.yyyy hh:mm");
}

// "/Storage/Maps" is turned into a path with backslashes; a name that does not begin with a slash
// stands for the root folder.
QString folderNamedBy(QString name)
{
    name.replace('/', '\\');
    return name.startsWith('\\') ? joinDevicePath(name, {}) : "\\";
}

} // namespace

QtDirectoryBrowserRapiItem::QtDirectoryBrowserRapiItem(QtDirectoryBrowser *view,
                                                       const QString &name, const QString &path)
    : QtDirectoryBrowserItem(view, RapiDevice, name), m_devicePath(path)
{
}

QtDirectoryBrowserRapiItem::QtDirectoryBrowserRapiItem(QtDirectoryBrowserItem *parent, Kind kind,
                                                       const DeviceLink::Entry &entry)
    : QtDirectoryBrowserItem(parent, kind, entry.name), m_devicePath(parent->pathOf(entry.name)),
      m_entry(entry)
{
}

void QtDirectoryBrowserRapiItem::readChildren()
{
    // It starts as an empty list, not as no list: without a connection the children are removed
    // below, whereas a failed listing returns early and keeps them.
    std::optional<std::vector<DeviceLink::Entry>> entries(std::in_place);
    if (browser().connectShownDevice())
        entries =
            RapiLoader::instance()->CeFindAllFiles(path(), browser().displayDirectoriesOnly());
    if (!entries)
        return;

    // Starts with all present children; those found again are taken out, and what remains is
    // deleted.
    auto gone = childrenByName();
    QList<QTreeWidgetItem *> added;
    for (const DeviceLink::Entry &entry : *entries) {
        auto *known = static_cast<QtDirectoryBrowserRapiItem *>(gone.value(entry.name));
        // If a file has become a folder or the reverse, the old item stays in gone and a new one
        // of the right class replaces it.
        if (known && known->isFolder() == entry.isFolder) {
            gone.remove(entry.name);
            known->m_entry = entry;
            known->markAllStale();
        } else if (entry.isFolder) {
            added << new QtDirectoryBrowserItemRapiDirectory(this, entry);
        } else {
            added << new QtDirectoryBrowserItemRapiFile(this, entry);
        }
    }
    // Deleting a tree item also takes it out of its parent, so no separate removal is needed.
    qDeleteAll(gone);
    addChildren(added);
}

QString QtDirectoryBrowserRapiItem::createdText() const
{
    return timeText(m_entry.created);
}

QString QtDirectoryBrowserRapiItem::modifiedText() const
{
    return timeText(m_entry.modified);
}

QString QtDirectoryBrowserRapiItem::readText() const
{
    return timeText(m_entry.read);
}

QString QtDirectoryBrowserRapiItem::flagsText() const
{
    // Read-only goes before hidden: an entry that is both shows "R".
    return m_entry.isReadOnly ? "R" : m_entry.isHidden ? "H" : "";
}

QIcon QtDirectoryBrowserRapiItem::makeIcon(bool open) const
{
    return open ? browser().iconProvider().shellOpenIcon(name(), true, isFolder())
                : browser().iconProvider().shellIcon(name(), true, isFolder());
}

QtDirectoryBrowserItemRapiDevice::QtDirectoryBrowserItemRapiDevice(QtDirectoryBrowser *view,
                                                                   const QString &name)
    : QtDirectoryBrowserRapiItem(view, fileNameOf(name), folderNamedBy(name))
{
}
