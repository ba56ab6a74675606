#include "pdaexport/browser/LocalItems.h"

#include "pdaexport/browser/QtDirectoryBrowser.h"

#include <QDateTime>
#include <QDir>

namespace {

QString timeText(const QDateTime &time)
{
    return QLocale().toString(time, QLocale::ShortFormat);
}

bool isRealFolder(const QFileInfo &entry)
{
    return entry.isDir() && !entry.isSymLink();
}

} // namespace

QtDirectoryBrowserLocalItem::QtDirectoryBrowserLocalItem(QtDirectoryBrowser *view,
                                                         const QString &path)
    : QtDirectoryBrowserItem(view, Drive, QDir::cleanPath(path)), m_info(name())
{
}

QtDirectoryBrowserLocalItem::QtDirectoryBrowserLocalItem(QtDirectoryBrowserItem *parent, Kind kind,
                                                         const QFileInfo &info)
    : QtDirectoryBrowserItem(parent, kind, info.fileName()), m_info(info)
{
}

void QtDirectoryBrowserLocalItem::markAllStale()
{
    m_info.refresh();
    QtDirectoryBrowserItem::markAllStale();
}

QtDirectoryBrowserItem *QtDirectoryBrowserLocalItem::findEntry(const QString &name)
{
    const QFileInfo entry(pathOf(name));
    if (isRealFolder(entry) && !childrenByName().contains(name))
        addChild(new QtDirectoryBrowserItemDirectory(this, entry));
    return QtDirectoryBrowserItem::findEntry(name);
}

void QtDirectoryBrowserLocalItem::readChildren()
{
    auto gone = childrenByName();
    QList<QTreeWidgetItem *> added;
    const auto kinds = QDir::Dirs | QDir::Files | QDir::Hidden | QDir::NoDotAndDotDot;
    for (const QFileInfo &entry : QDir(path()).entryInfoList(kinds, QDir::NoSort)) {
        QtDirectoryBrowserItem *known = gone.value(entry.fileName());
        if (known && known->isFolder() == isRealFolder(entry))
            gone.take(entry.fileName())->markAllStale();
        else if (entry.isHidden())
            continue;
        else if (isRealFolder(entry))
            added << new QtDirectoryBrowserItemDirectory(this, entry);
        else if (!browser().displayDirectoriesOnly())
            added << new QtDirectoryBrowserItemFile(this, entry);
    }
    qDeleteAll(gone);
    addChildren(added);
}

QString QtDirectoryBrowserLocalItem::nameText() const
{
    const bool showsTarget = browser().displaySymlinkTargets() && m_info.isSymLink();
    return showsTarget ? name() + " -> " + m_info.symLinkTarget() : name();
}

QString QtDirectoryBrowserLocalItem::createdText() const
{
    const QDateTime born = m_info.birthTime();
    return timeText(born.isValid() ? born : m_info.metadataChangeTime());
}

QString QtDirectoryBrowserLocalItem::modifiedText() const
{
    return timeText(m_info.lastModified());
}

QString QtDirectoryBrowserLocalItem::readText() const
{
    return timeText(m_info.lastRead());
}

QString QtDirectoryBrowserLocalItem::flagsText() const
{
    if (browser().flagStyle() == QtDirectoryBrowser::WindowsStyle)
        return QString(m_info.isWritable() ? "" : "R") + (m_info.isHidden() ? "H" : "");

    QString text;
    for (const QFile::Permission right :
         {QFile::ReadOwner, QFile::WriteOwner, QFile::ExeOwner, QFile::ReadGroup, QFile::WriteGroup,
          QFile::ExeGroup, QFile::ReadOther, QFile::WriteOther, QFile::ExeOther})
        text += m_info.permission(right) ? "rwx"[text.size() % 3] : '-';
    return text;
}

QIcon QtDirectoryBrowserLocalItem::makeIcon(bool open) const
{
    return open ? browser().iconProvider().openFolderPixmap(m_info)
                : browser().iconProvider().pixmap(m_info);
}

QIcon QtDirectoryBrowserItemDevice::makeIcon(bool) const
{
    return browser().iconProvider().icon(QFileIconProvider::Drive);
}

QtDirectoryBrowserItemDirectory::QtDirectoryBrowserItemDirectory(QtDirectoryBrowserItem *parent,
                                                                 const QFileInfo &info)
    : QtDirectoryBrowserLocalItem(parent, Directory, info)
{
    if (!info.isReadable())
        setChildIndicatorPolicy(DontShowIndicatorWhenChildless);
}

QString QtDirectoryBrowserItemFile::sizeText() const
{
    return fileInfo().isSymLink() ? QString() : formatSize(fileInfo().size());
}

QString QtDirectoryBrowserItemFile::typeText() const
{
    return fileInfo().isSymLink() ? QObject::tr("Verknüpfung") : QObject::tr("Datei");
}
