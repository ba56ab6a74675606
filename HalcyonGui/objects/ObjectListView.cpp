#include "HalcyonGui/objects/ObjectListView.h"

#include "HalcyonGui/objects/ObjectDrag.h"
#include "geoobjects/model/GeoObjectManager.h"

#include <QApplication>
#include <QDrag>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMimeData>
#include <QScopedValueRollback>
#include <QTimer>

using Row = ObjectListViewItem;

ObjectListView::ObjectListView(QWidget *parent) : QTreeWidget(parent)
{
    setHeaderLabels({tr("Typ"), tr("Nr."), "", tr("Objektname")});
    setRootIsDecorated(false);
    setUniformRowHeights(true);
    setAllColumnsShowFocus(true);
    setSelectionMode(ExtendedSelection);
    setFocusPolicy(Qt::WheelFocus);
    setDragDropMode(DragOnly);
    setIconSize({16, 16});

    QPalette colors = palette();
    colors.setColor(QPalette::Base, Qt::white);
    colors.setColor(QPalette::AlternateBase, QColor(225, 225, 245));
    setPalette(colors);
    setAlternatingRowColors(true);

    // Sorted by hand: the toolkit's own sorting takes new rows one at a time.
    header()->setSectionsClickable(true);
    header()->setSectionsMovable(false);
    header()->setSortIndicatorShown(true);
    for (int column : {Row::KindColumn, Row::PriorityColumn, Row::VisibleColumn})
        header()->setSectionResizeMode(column, QHeaderView::Fixed);
    setSorting(Row::PriorityColumn, false);
    adjustColumns();

    connect(header(), &QHeaderView::sortIndicatorChanged, this,
            [this](int column, Qt::SortOrder order) {
                setSorting(column, order == Qt::AscendingOrder);
            });
    connect(this, &QTreeWidget::itemClicked, this, &ObjectListView::slotItemClicked);
}

// Rows

ObjectListViewItem *ObjectListView::createItem(GvGeoObject *object)
{
    return m_rows[object] = new Row(object);
}

void ObjectListView::addObject(GvGeoObject *object)
{
    if (!object)
        return;
    Row *row = createItem(object);
    addTopLevelItem(row);
    sortRows();
    setSelected(row, true);
}

void ObjectListView::addObjects(const std::vector<GvGeoObject *> &objects)
{
    QList<QTreeWidgetItem *> rows;
    for (GvGeoObject *object : objects) {
        if (object)
            rows += createItem(object);
    }
    if (rows.isEmpty())
        return;
    addTopLevelItems(rows);
    sortRows();
    setSelected(topLevelItem(0), true);
    adjustColumns();
}

void ObjectListView::syncWithObjects(const std::vector<GvGeoObject *> &objects)
{
    clear();
    addObjects(objects);
}

void ObjectListView::removeObject(GvGeoObject *object)
{
    Row *row = m_rows.take(object);
    if (!row)
        return;
    row->setObject(nullptr);
    if (row == currentItem()) // or the toolkit would go on to its neighbour
        selectionModel()->clearCurrentIndex();
    delete takeTopLevelItem(indexOfTopLevelItem(row)); // it is still asked while it leaves
    emit sigContentChanged();
}

void ObjectListView::removeObjectById(GvGUID id)
{
    removeObject(objectOf(findById(id)));
}

void ObjectListView::forgetObject(GvGeoObject *object)
{
    if (Row *row = m_rows.take(object))
        row->setObject(nullptr);
}

void ObjectListView::clear()
{
    m_rows.clear();
    selectionModel()->reset(); // silently: the objects keep their flags
    QTreeWidget::clear();
}

void ObjectListView::refreshAll()
{
    viewport()->update();
}

void ObjectListView::adjustColumns()
{
    constexpr int padding = 10, sortArrow = 12;
    const auto widthOf = [this](const QString &text) {
        return fontMetrics().horizontalAdvance(text) + padding;
    };
    setColumnWidth(Row::KindColumn, widthOf(headerItem()->text(Row::KindColumn)) + sortArrow);
    setColumnWidth(Row::PriorityColumn,
                   std::max(widthOf(headerItem()->text(Row::PriorityColumn)) + sortArrow,
                            widthOf(QString::number(countItems()))));
    setColumnWidth(Row::VisibleColumn, iconSize().width() + padding);
}

GvGeoObject *ObjectListView::objectOf(const QTreeWidgetItem *row)
{
    return row ? static_cast<const Row *>(row)->getObject() : nullptr;
}

ObjectListViewItem *ObjectListView::findById(GvGUID id) const
{
    return findItem(GeoObjectManager::instance()->findObjectById(id));
}

void ObjectListView::showObject(GvGeoObject *object)
{
    if (Row *row = findItem(object))
        scrollToItem(row);
}

void ObjectListView::slotObjectNameChanged(GvGUID, const QString &)
{
    if (sortColumn() == Row::NameColumn)
        sortAfterClick();
    refreshAll();
}

void ObjectListView::slotItemClicked(QTreeWidgetItem *row, int column)
{
    GvGeoObject *object = objectOf(row);
    if (column != Row::VisibleColumn || !object || !object->getDrawable2D())
        return;
    object->setVisible(!object->isVisible());
    refreshAll();
    emit sigUpdate2D();
    emit sigUpdate3D();
}

// Selection

void ObjectListView::setSelected(QTreeWidgetItem *row, bool select)
{
    if (!row)
        return;
    if (!select) {
        row->setSelected(false);
        return;
    }
    const auto how = selectionMode() == SingleSelection ? QItemSelectionModel::ClearAndSelect
                                                        : QItemSelectionModel::Select;
    setCurrentItem(row, 0, how | QItemSelectionModel::Rows);
}

void ObjectListView::selectAll(bool select)
{
    GeoObjectManager::instance()->selectAll(select);
    if (!select) {
        clearSelection();
        return;
    }
    setSelectionMode(ExtendedSelection);
    selectAll();
}

void ObjectListView::setSingleSelection(bool on)
{
    const bool wasSingle = selectionMode() == SingleSelection;
    setSelectionMode(on ? SingleSelection : ExtendedSelection);
    if (on && !wasSingle)
        selectAll(false);
}

void ObjectListView::selectFromObjects()
{
    // The current row is one that was not selected before, else one that stays so.
    QItemSelection rows;
    QTreeWidgetItem *added = nullptr, *kept = nullptr;
    for (int i = 0; i < countItems(); ++i) {
        QTreeWidgetItem *row = topLevelItem(i);
        if (!objectOf(row) || !objectOf(row)->isSelected())
            continue;
        rows.select(model()->index(i, 0), model()->index(i, Row::NameColumn));
        if (!row->isSelected())
            added = row;
        else if (!kept || row == currentItem())
            kept = row;
    }
    {
        const QScopedValueRollback following(m_selectionToObjects, false);
        selectionModel()->select(rows, QItemSelectionModel::ClearAndSelect);
        if (added || kept)
            setCurrentItem(added ? added : kept, 0, QItemSelectionModel::NoUpdate);
    }
    emit sigSelectionChanged();
}

void ObjectListView::applySelectionToObjects(const QItemSelection &rows, bool selected)
{
    for (const QItemSelectionRange &range : rows) {
        for (int i = range.top(); i <= range.bottom(); ++i) {
            if (GvGeoObject *object = objectOf(topLevelItem(i)))
                object->setSelected(selected);
        }
    }
}

void ObjectListView::selectionChanged(const QItemSelection &selected,
                                      const QItemSelection &deselected)
{
    QTreeWidget::selectionChanged(selected, deselected);
    if (!m_selectionToObjects)
        return;
    applySelectionToObjects(deselected, false);
    applySelectionToObjects(selected, true);
    emit sigSelectionChanged();
}

void ObjectListView::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTreeWidget::currentChanged(current, previous);
    if (m_selectionToObjects && selectionModel()->isSelected(current))
        emit sigSelectionChanged();
}

std::vector<int> ObjectListView::selectedRowNumbers() const
{
    std::vector<int> numbers;
    for (const QItemSelectionRange &range : selectionModel()->selection()) {
        for (int i = range.top(); i <= range.bottom(); ++i)
            numbers.push_back(i);
    }
    std::sort(numbers.begin(), numbers.end());
    numbers.erase(std::unique(numbers.begin(), numbers.end()), numbers.end());
    return numbers;
}

/// Asks the model: while a change is announced, the rows do not know of it yet.
GvGeoObject *ObjectListView::currentSelectedObject() const
{
    return selectionModel()->isSelected(currentIndex()) ? objectOf(currentItem()) : nullptr;
}

QTreeWidgetItem *ObjectListView::firstSelectedItem() const
{
    const std::vector<int> numbers = selectedRowNumbers();
    return numbers.empty() ? nullptr : topLevelItem(numbers.front());
}

std::vector<GvGeoObject *> ObjectListView::selectedObjects() const
{
    std::vector<GvGeoObject *> objects;
    for (int number : selectedRowNumbers()) {
        if (GvGeoObject *object = objectOf(topLevelItem(number)))
            objects.push_back(object);
    }
    return objects;
}

void ObjectListView::mousePressEvent(QMouseEvent *event)
{
    setSelectionMode(ExtendedSelection);
    QTreeWidget::mousePressEvent(event);
}

/// Escape, Delete and Ctrl+A are the window's.
void ObjectListView::keyPressEvent(QKeyEvent *event)
{
    const int key = event->key();
    if (key == Qt::Key_Escape || key == Qt::Key_Delete
        || (key == Qt::Key_A && event->modifiers() == Qt::ControlModifier))
        event->ignore();
    else
        QTreeWidget::keyPressEvent(event);
}

void ObjectListView::startDrag(Qt::DropActions)
{
    auto *drag = new QDrag(this);
    drag->setMimeData(ObjectDrag::make(selectedObjects()).release());
    drag->exec(Qt::CopyAction);
}

// Order

void ObjectListView::setSorting(int column, bool ascending)
{
    {
        const QSignalBlocker quiet(header());
        sortItems(column, ascending ? Qt::AscendingOrder : Qt::DescendingOrder);
    }
    emit enablePrioSorting(column == Row::PriorityColumn);
}

void ObjectListView::sortRows()
{
    sortItems(sortColumn(), header()->sortIndicatorOrder());
}

/// A click on a row ends the typing of a name before it arrives there, and may be a double one: the
/// rows wait for it.
void ObjectListView::sortAfterClick()
{
    if (QGuiApplication::mouseButtons())
        QTimer::singleShot(QApplication::doubleClickInterval(), this,
                           &ObjectListView::sortAfterClick);
    else
        sortRows();
}

void ObjectListView::swapItems(QTreeWidgetItem *a, QTreeWidgetItem *b)
{
    if (!objectOf(a) || !objectOf(b))
        return;
    GeoObjectManager::instance()->swapObjects(objectOf(a), objectOf(b));
    sortRows();
}

void ObjectListView::moveItemTo(QTreeWidgetItem *row, QTreeWidgetItem *target)
{
    if (!objectOf(row) || !objectOf(target))
        return;
    GeoObjectManager::instance()->moveObjectTo(objectOf(row), objectOf(target));
    sortRows();
    if (target != row)
        setSelected(target, false);
    setSelected(row, true);
    scrollToItem(row);
}
