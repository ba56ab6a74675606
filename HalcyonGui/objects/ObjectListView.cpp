/*
 * Shows the map objects as rows and keeps the selection of both sides in step. User selections run
 * from the rows to the objects through selectionChanged; syncWithObjects and selectFromObjects go
 * the other way and clear m_selectionToObjects meanwhile, so that the change does not echo back.
 * m_rows finds the row of an object and must lose its entry before the object or the row goes.
 * Sorting is started by hand after changes, using the column and direction kept in the header.
 */
#include "HalcyonGui/objects/ObjectListView.h"

#include "HalcyonGui/objects/ObjectDrag.h"
#include "geoobjects/model/GeoObjectManager.h"

#include <QApplication>
#include <QDrag>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMimeData>
#include <QScopedValueRollback>
#include <QScrollBar>
#include <QTimer>
#include <set>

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

    // Connected after the initial setSorting. From here on, a click on a header section sorts
    // through the same method as a call from outside.
    connect(header(), &QHeaderView::sortIndicatorChanged, this,
            [this](int column, Qt::SortOrder order) {
                setSorting(column, order == Qt::AscendingOrder);
            });
    connect(this, &QTreeWidget::itemClicked, this, &ObjectListView::slotItemClicked);
}

// Rows

void ObjectListView::syncWithObjects(const std::vector<GvGeoObject *> &objects)
{
    // Remembered by id, because clear deletes the rows. With rows 1, 2, 3 and 2, 3 selected, new
    // objects 1, 3, 4 select 4 alone, while 1, 3 leave 3 selected. On an empty list every object
    // is new, so the top row is selected.
    std::set<GvGUID> known, selected;
    for (int i = 0; i < countItems(); ++i)
        known.insert(rowAt(i)->getId());
    for (int number : selectedRowNumbers())
        selected.insert(rowAt(number)->getId());
    GvGUID current = currentItem() ? static_cast<Row *>(currentItem())->getId() : 0;
    const int scrolled = verticalScrollBar()->value();

    // Until the end of the method, selection events neither write to the objects nor emit
    // sigSelectionChanged. The objects get their flags from the loop below instead.
    const QScopedValueRollback following(m_selectionToObjects, false);
    clear();
    fill(objects);
    const Row *added = findRow([&](const Row &row) { return known.count(row.getId()) == 0; });
    if (added) {
        current = added->getId();
        selected = {current};
    }
    for (GvGeoObject *object : objects)
        object->setSelected(selected.count(object->getId()));
    const auto isSelected = [&](const Row &row) { return selected.count(row.getId()) > 0; };
    selectRows(isSelected);

    Row *row = findRow([&](const Row &row) { return row.getId() == current; });
    // NoUpdate moves the current row without touching the selection just made. If the former
    // current row is gone, the topmost selected one takes over.
    setCurrentItem(row ? row : findRow(isSelected), 0, QItemSelectionModel::NoUpdate);
    // After an addition the old position is not restored, so the view can stay at the new row.
    if (!added)
        verticalScrollBar()->setValue(scrolled);
}

// Adds all rows in one call and sorts once. The column widths come last because they depend on the
// number of rows.
void ObjectListView::fill(const std::vector<GvGeoObject *> &objects)
{
    QList<QTreeWidgetItem *> rows;
    for (GvGeoObject *object : objects)
        rows += m_rows[object] = new Row(object);
    addTopLevelItems(rows);
    sortRows();
    adjustColumns();
}

template <class Test>
ObjectListViewItem *ObjectListView::findRow(Test test) const
{
    for (int i = 0; i < countItems(); ++i) {
        if (test(*rowAt(i)))
            return rowAt(i);
    }
    return nullptr;
}

// With the map entry taken out and the row emptied, objectOf gives null for that row, and the
// selection methods skip it.
void ObjectListView::forgetObject(GvGeoObject *object)
{
    if (Row *row = m_rows.take(object))
        row->forgetObject();
}

// Deletes the rows, so m_rows is emptied as well and row pointers held elsewhere become invalid.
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
    // The number of rows stands in for the widest priority: with 1000 rows the column has room for
    // four digits even if the header is narrower.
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

// The new name can move a row only when the names decide the order. The repaint comes at once,
// even if the sorting has to wait.
void ObjectListView::slotObjectNameChanged(GvGUID, const QString &)
{
    if (sortColumn() == Row::NameColumn)
        sortAfterClick();
    refreshAll();
}

// Only a click in the bulb column toggles, and only for an object that has something to draw in
// 2D.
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
    // In single mode the new row replaces the selection; otherwise it joins the rows already
    // selected. Deselecting, above, leaves the current row where it is.
    const auto how = selectionMode() == SingleSelection ? QItemSelectionModel::ClearAndSelect
                                                        : QItemSelectionModel::Select;
    setCurrentItem(row, 0, how | QItemSelectionModel::Rows);
}

void ObjectListView::selectAll(bool select)
{
    // The registry comes first, so objects without a row here are reached too.
    GeoObjectManager::instance()->selectAll(select);
    if (!select) {
        clearSelection();
        return;
    }
    // In single mode the toolkit's selectAll does nothing, so the mode has to change before the
    // call.
    setSelectionMode(ExtendedSelection);
    selectAll();
}

// Turning it on again while already in single mode keeps the selected row. The next mouse press in
// the list returns to extended selection.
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
    const auto isSelected = [](const Row &row) {
        return row.getObject() && row.getObject()->isSelected();
    };
    // If A and B are selected with B current, and C is selected elsewhere, C becomes current. If
    // nothing is added, B stays current; if B drops out, the topmost remaining row follows. Of
    // several additions the lowest row wins.
    Row *added = nullptr, *kept = nullptr;
    for (int i = 0; i < countItems(); ++i) {
        Row *row = rowAt(i);
        if (!isSelected(*row))
            continue;
        if (!row->isSelected())
            added = row;
        else if (!kept || row == currentItem())
            kept = row;
    }
    {
        // The block ends before the signal, so a listener that changes the selection reaches the
        // objects again.
        const QScopedValueRollback following(m_selectionToObjects, false);
        selectRows(isSelected);
        if (added || kept)
            setCurrentItem(added ? added : kept, 0, QItemSelectionModel::NoUpdate);
    }
    emit sigSelectionChanged();
}

/// Those that pass the test, and no others.
template <class Test>
void ObjectListView::selectRows(Test test)
{
    // Neighbouring rows are gathered into ranges and applied in one call: rows 1, 2 and 4 give 1
    // to 2 and 4 to 4. The inner loop stops at a row that failed the test, so the outer increment
    // may step over it.
    QItemSelection rows;
    for (int i = 0; i < countItems(); ++i) {
        const int first = i;
        while (i < countItems() && test(*rowAt(i)))
            ++i;
        if (i > first)
            rows.select(model()->index(first, 0), model()->index(i - 1, Row::NameColumn));
    }
    selectionModel()->select(rows, QItemSelectionModel::ClearAndSelect);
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

// During a sync from the objects only the base class is told. Otherwise the objects' flags are
// updated before the signal, so listeners can read them.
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
    // Covers a move between rows that are already selected, where the selection stays the same and
    // selectionChanged is not called.
    if (m_selectionToObjects && selectionModel()->isSelected(current))
        emit sigSelectionChanged();
}

// The model keeps ranges in no order from the top, so the numbers are sorted and repeats removed:
// ranges 5 to 6 and 2 to 2 give 2, 5, 6.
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

// Rows whose object has been forgotten are left out, so the result can be shorter than the number
// of selected rows.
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
    // Set before the base class handles the press, so that Ctrl and Shift already extend the
    // selection with this click.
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
    // The drag takes ownership of the data, hence the release.
    drag->setMimeData(ObjectDrag::make(selectedObjects()).release());
    drag->exec(Qt::CopyAction);
}

// Order

void ObjectListView::setSorting(int column, bool ascending)
{
    {
        // sortItems moves the header's sort indicator, whose signal would call this method again.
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
    // While a button is down the method puts itself off by one double-click interval and then asks
    // again, so that a row does not move away under the click.
    if (QGuiApplication::mouseButtons())
        QTimer::singleShot(QApplication::doubleClickInterval(), this,
                           &ObjectListView::sortAfterClick);
    else
        sortRows();
}

// The manager changes the order of the objects; the rows follow by sorting. Rows without an object
// leave everything as it was.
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
    // Only the target loses its selection. In extended mode other selected rows keep theirs, and
    // the moved row becomes current.
    if (target != row)
        setSelected(target, false);
    setSelected(row, true);
    scrollToItem(row);
}
