#include "pdaexport/browser/QtDirectoryBrowser.h"

#include "pdaexport/browser/DeviceItems.h"
#include "pdaexport/browser/HeaderEventFilter.h"
#include "pdaexport/browser/LocalItems.h"
#include "pdaexport/browser/QtDirectoryBrowserAction.h"
#include "platform/DataMedia.h"
#include "platform/device/RapiLoader.h"

#include <QDir>
#include <QHeaderView>
#include <QMenu>

namespace {

using Item = QtDirectoryBrowserItem;

Item *asItem(QTreeWidgetItem *item)
{
    return static_cast<Item *>(item);
}

/// Parents before their children, which \a visit may change.
void visitAll(QTreeWidgetItem &parent, const std::function<void(Item &)> &visit)
{
    for (int i = 0; i < parent.childCount(); ++i) {
        Item &item = *asItem(parent.child(i));
        visit(item);
        visitAll(item, visit);
    }
}

/// The top-level item that lies nearest above \a path, which ends with its separator.
Item *findStart(const QTreeWidget &view, const QString &path, bool isOnDevice)
{
    Item *nearest = nullptr;
    for (int i = 0; i < view.topLevelItemCount(); ++i) {
        Item *item = asItem(view.topLevelItem(i));
        const QString prefix = item->pathOf("*").chopped(1);
        if (item->isOnDevice() == isOnDevice && path.startsWith(prefix, Qt::CaseInsensitive)
            && (!nearest || item->path().size() > nearest->path().size()))
            nearest = item;
    }
    return nearest;
}

} // namespace

QStringList QtDirectoryBrowser::drives()
{
    return QStringList("/") + mountedRemovableVolumes() + mountedDataMedia();
}

QtDirectoryBrowser::QtDirectoryBrowser(QWidget *parent, const char *name)
    : QtDirectoryBrowser(drives(), parent, name)
{
}

QtDirectoryBrowser::QtDirectoryBrowser(const QStringList &startPaths, QWidget *parent,
                                       const char *name)
    : QTreeWidget(parent)
{
    setObjectName(name);
    setIconSize({16, 16});
    setIndentation(14);
    setUniformRowHeights(true);
    setDragDropEnabled(true);
    setupColumns();
    connectItems();
    connect(&m_autoOpenTimer, &QTimer::timeout, this, &QtDirectoryBrowser::openFolder);
    setStartPaths(startPaths);
}

void QtDirectoryBrowser::setupColumns()
{
    const QStringList titles = {
        QObject::tr("Name"),     QObject::tr("Größe"),    QObject::tr("Typ"),
        QObject::tr("Erzeugt"),  QObject::tr("Geändert"), QObject::tr("Letzter Zugriff"),
        QObject::tr("Besitzer"), QObject::tr("Gruppe"),   QObject::tr("Attribute")};
    setHeaderLabels(titles);
    header()->setDefaultSectionSize(60);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    header()->setSectionResizeMode(NameColumn, QHeaderView::Interactive); // names can be very long
    setColumnWidth(NameColumn, 240);
    sortByColumn(NameColumn, Qt::AscendingOrder);
    setSortingEnabled(true);

    m_columnMenu = new QMenu(this);
    for (int column = SizeColumn; column <= LastColumn; ++column) {
        auto *action = new QtDirectoryBrowserAction(this, titles[column], column);
        m_columnMenu->addAction(action);
        hideColumn(column);
        connect(action, &QtDirectoryBrowserAction::dbToggled, this,
                [this](int column, bool on) { QTreeWidget::setColumnHidden(column, !on); });
    }

    auto *filter = new HeaderEventFilter(this);
    header()->viewport()->installEventFilter(filter);
    connect(filter, &HeaderEventFilter::rightButtonPress, this,
            [this](const QPoint &position) { m_columnMenu->exec(position); });
    connect(filter, &HeaderEventFilter::leftButtonPressed, this,
            [this](bool isDown) { m_headerPressed = isDown; });
}

void QtDirectoryBrowser::connectItems()
{
    connect(this, &QTreeWidget::itemExpanded, [](auto *item) { asItem(item)->setOpen(true); });
    connect(this, &QTreeWidget::itemCollapsed, [](auto *item) { asItem(item)->setOpen(false); });
    connect(this, &QTreeWidget::itemClicked, this,
            [this](QTreeWidgetItem *item) { emit itemClicked(asItem(item)); });
    connect(this, &QTreeWidget::itemDoubleClicked, this,
            [this](QTreeWidgetItem *item) { emit itemDoubleClicked(asItem(item)); });
    connect(this, &QTreeWidget::itemSelectionChanged, this, [this] {
        if (Item *item = selectedItem())
            emit itemSelected(item);
    });
}

void QtDirectoryBrowser::addMobileDeviceItem(const QString &path)
{
    searchDevice();
    addTopLevelItem(new QtDirectoryBrowserItemRapiDevice(this, path));
}

void QtDirectoryBrowser::searchDevice()
{
    rapiSearch();
    m_shownDevice = RapiLoader::instance()->deviceNumber();
}

bool QtDirectoryBrowser::connectShownDevice() const
{
    return m_shownDevice == RapiLoader::instance()->deviceNumber() && rapiInit(true);
}

void QtDirectoryBrowser::setColumnHidden(int column, bool hidden)
{
    if (QAction *action = m_columnMenu->actions().value(column - SizeColumn))
        action->setChecked(!hidden);
}

void QtDirectoryBrowser::showFileColumns()
{
    for (const Column column : {SizeColumn, TypeColumn, ModifiedColumn, FlagsColumn})
        setColumnHidden(column, false);
}

void QtDirectoryBrowser::openPath(const QString &path)
{
    if (path.isEmpty())
        return;
    visitAll(*invisibleRootItem(), [this](Item &item) {
        if (&item != topLevelItem(0))
            item.setOpen(false);
    });

    const bool isOnDevice = !path.startsWith('/');
    const QChar separator = isOnDevice ? '\\' : '/';
    const QString withoutLinks = isOnDevice ? QString() : QDir(path).canonicalPath();
    const QString wanted = (withoutLinks.isEmpty() ? path : withoutLinks) + separator;
    Item *item = findStart(*this, wanted, isOnDevice);
    if (!item)
        return;
    for (const QString &name :
         wanted.mid(item->path().size()).split(separator, Qt::SkipEmptyParts)) {
        item->setOpen(true);
        scrollToItem(item);
        item = item->findEntry(name);
        if (!item)
            return;
    }
    setCurrentItem(item);
    item->setOpen(true);
    scrollToItem(item, PositionAtCenter);
}

QtDirectoryBrowserItem *QtDirectoryBrowser::selectedItem() const
{
    return asItem(selectedItems().value(0));
}

QtDirectoryBrowserItem *QtDirectoryBrowser::rowAt(const QPoint &position) const
{
    return asItem(itemAt(position));
}

void QtDirectoryBrowser::triggerFilesystemUpdate()
{
    searchDevice();
    // The view would hand the selection of a row that goes to its neighbour.
    const QPersistentModelIndex selected = indexFromItem(selectedItem());
    visitAll(*invisibleRootItem(), [](Item &item) {
        item.markAllStale();
        if (item.isFolder())
            item.refresh();
    });
    if (!selected.isValid())
        clearSelection();
    scheduleDelayedItemsLayout();
}

void QtDirectoryBrowser::setStartPaths(const QStringList &paths)
{
    m_startPaths = paths;
    clear();
    for (const QString &path : paths)
        addTopLevelItem(new QtDirectoryBrowserItemDevice(this, path));
}

void QtDirectoryBrowser::setSizeStyle(SizeStyle style)
{
    m_sizeStyle = style;
    markStale(SizeColumn);
}

void QtDirectoryBrowser::setFlagStyle(FlagStyle style)
{
    m_flagStyle = style;
    markStale(FlagsColumn);
}

void QtDirectoryBrowser::setDragDropEnabled(bool on)
{
    setAcceptDrops(on);
    viewport()->setAcceptDrops(on);
}

void QtDirectoryBrowser::setDisplaySymlinkTargetsEnabled(bool on)
{
    m_displaySymlinkTargets = on;
    markStale(NameColumn);
}

void QtDirectoryBrowser::markStale(int column)
{
    visitAll(*invisibleRootItem(), [column](Item &item) { item.markStale(column); });
    scheduleDelayedItemsLayout();
}
