/*
 * Implements the part of a browser row that does not depend on what it stands for; derived classes
 * supply path, texts, icon and children. The view asks through data(), which fills the caches from
 * the virtual functions. setOpen() and refresh() decide when readChildren() runs, with m_isListed
 * telling whether it ever has. The lookups by name see just the children present in the tree and
 * read nothing themselves.
 */
#include "pdaexport/browser/QtDirectoryBrowserItem.h"

#include "pdaexport/browser/QtDirectoryBrowser.h"

// Neither constructor passes the view or parent to QTreeWidgetItem, so a new row is in no tree
// until it is inserted. A folder gets its indicator at once: it has no children yet, and without
// one the user could not open it.
QtDirectoryBrowserItem::QtDirectoryBrowserItem(QtDirectoryBrowser *view, Kind kind,
                                               const QString &name)
    : m_browser(view), m_kind(kind), m_name(name)
{
    if (isFolder())
        setChildIndicatorPolicy(ShowIndicator);
}

QtDirectoryBrowserItem::QtDirectoryBrowserItem(QtDirectoryBrowserItem *parent, Kind kind,
                                               const QString &name)
    : QtDirectoryBrowserItem(parent->m_browser, kind, name)
{
}

QtDirectoryBrowserItem *QtDirectoryBrowserItem::folder()
{
    // Null for a file without a parent row.
    return isFolder() ? this : static_cast<QtDirectoryBrowserItem *>(parent());
}

QString QtDirectoryBrowserItem::pathOf(const QString &name) const
{
    return FilePlace{path(), isOnDevice()}.entry(name).path;
}

QtDirectoryBrowserItem *QtDirectoryBrowserItem::childItem(int index) const
{
    return static_cast<QtDirectoryBrowserItem *>(child(index));
}

QtDirectoryBrowserItem *QtDirectoryBrowserItem::findEntry(const QString &name)
{
    // Two full passes, so that an exact match wins wherever it stands: with "MAP.dat" before
    // "map.dat", a search for "map.dat" returns the second.
    for (const auto sensitivity : {Qt::CaseSensitive, Qt::CaseInsensitive}) {
        for (int i = 0; i < childCount(); ++i) {
            if (childItem(i)->m_name.compare(name, sensitivity) == 0)
                return childItem(i);
        }
    }
    return nullptr;
}

QHash<QString, QtDirectoryBrowserItem *> QtDirectoryBrowserItem::childrenByName() const
{
    QHash<QString, QtDirectoryBrowserItem *> children;
    for (int i = 0; i < childCount(); ++i)
        children.insert(childItem(i)->m_name, childItem(i));
    return children;
}

void QtDirectoryBrowserItem::setOpen(bool open)
{
    // Files are ruled out first, so their m_isOpen stays false. The flags change before anything
    // else is called, so a nested call with the same state returns at once.
    if (!isFolder() || std::exchange(m_isOpen, open) == open)
        return;
    m_icon.reset();
    // Closing keeps the children, and opening again does not read them anew; refresh() does.
    if (open && !std::exchange(m_isListed, true))
        readChildren();
    setExpanded(open);
}

void QtDirectoryBrowserItem::refresh()
{
    // A folder never opened is left alone, since its first opening reads it anyway. Nothing may
    // touch this row after the call.
    if (QtDirectoryBrowserItem *listed = folder(); listed->m_isListed)
        listed->readChildren();
}

QVariant QtDirectoryBrowserItem::data(int column, int role) const
{
    using Item = QtDirectoryBrowserItem;
    // Indexed by column, so the order must match the browser's columns. The calls through these
    // pointers are virtual and reach the overrides.
    static constexpr QString (Item::*textOf[columnCount])()
        const = {&Item::nameText,    &Item::sizeText,     &Item::typeText,
                 &Item::createdText, &Item::modifiedText, &Item::readText,
                 &Item::ownerText,   &Item::groupText,    &Item::flagsText};

    if (role == Qt::DisplayRole && column >= 0 && column < columnCount) {
        // An empty text is cached too: the optional tells "empty" from "not made yet".
        if (!m_texts[column])
            m_texts[column] = (this->*textOf[column])();
        return *m_texts[column];
    }
    if (role == Qt::DecorationRole && column == QtDirectoryBrowser::NameColumn) {
        if (!m_icon)
            m_icon = makeIcon(m_isOpen);
        return *m_icon;
    }
    if (role == Qt::TextAlignmentRole && column == QtDirectoryBrowser::SizeColumn)
        return int(Qt::AlignRight | Qt::AlignVCenter);
    return QTreeWidgetItem::data(column, role);
}

bool QtDirectoryBrowserItem::operator<(const QTreeWidgetItem &item) const
{
    // The cast requires that the rows compared are all of this class.
    const auto &other = static_cast<const QtDirectoryBrowserItem &>(item);
    if (isFolder() != other.isFolder())
        return isFolder();
    return m_name.compare(other.m_name, Qt::CaseInsensitive) < 0;
}

QString QtDirectoryBrowserItem::formatSize(qint64 bytes) const
{
    if (m_browser->sizeStyle() == QtDirectoryBrowser::UnformattedSize)
        return (bytes > 0 ? QString::number(bytes) : QString()).rightJustified(10);
    if (bytes < 1024)
        return QString::asprintf("%5d  B", int(bytes));
    // The unit is the power of 1024: 1536 bytes give unit 1 and "  1.5 KB", 5242880 give unit 2
    // and "  5.0 MB". GB is the largest, so the shift stays at 30 at most.
    const int unit = bytes < 1 << 20 ? 1 : bytes < 1 << 30 ? 2 : 3;
    return QString::asprintf("%5.1f %cB", double(bytes) / (1 << 10 * unit), " KMG"[unit]);
}
