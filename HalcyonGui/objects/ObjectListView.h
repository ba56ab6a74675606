#pragma once

#include "HalcyonGui/objects/ObjectListViewItem.h"
#include "core/GvGUID.h"

#include <QTreeWidget>
#include <vector>

/// The table of the map objects: kind, priority, a bulb that shows and hides, and name. Selecting
/// a row selects its object. Null rows and null objects are ignored everywhere.
class ObjectListView : public QTreeWidget
{
    Q_OBJECT

public:
    explicit ObjectListView(QWidget *parent = nullptr);

    // Rows
    /// Makes the rows anew, and settles what is selected now. When there are objects that had no
    /// row before, it is the first of them, alone; else all that was selected and is still there.
    void syncWithObjects(const std::vector<GvGeoObject *> &objects);
    /// The object is going. Its row stays, empty, until the list is brought in step again.
    void forgetObject(GvGeoObject *object);
    void clear();
    void refreshAll(); ///< the objects have changed
    void adjustColumns();

    int countItems() const { return topLevelItemCount(); }
    bool isEmpty() const { return countItems() == 0; }
    static GvGeoObject *objectOf(const QTreeWidgetItem *row);
    ObjectListViewItem *findItem(GvGeoObject *object) const { return m_rows.value(object); }
    ObjectListViewItem *findById(GvGUID id) const;
    void showObject(GvGeoObject *object); ///< scrolls to it

    // Selection
    using QTreeWidget::selectAll;
    void setSelected(QTreeWidgetItem *row, bool select); ///< a selected row becomes current
    /// Going from several rows to a single one deselects all.
    void setSingleSelection(bool on);
    /// Selects the rows of the objects that were selected elsewhere, and no others.
    void selectFromObjects();
    GvGeoObject *currentSelectedObject() const; ///< null unless the current row is selected
    QTreeWidgetItem *firstSelectedItem() const;
    std::vector<GvGeoObject *> selectedObjects() const; ///< from the top down

    // Order
    void setSorting(int column, bool ascending);
    /// Both change the objects' priorities.
    void swapItems(QTreeWidgetItem *a, QTreeWidgetItem *b);
    void moveItemTo(QTreeWidgetItem *row, QTreeWidgetItem *target);

public slots:
    void slotObjectNameChanged(GvGUID id, const QString &name);
    void selectAll(bool select); ///< every object of the registry, too

signals:
    void sigUpdate2D();
    void sigUpdate3D();
    void enablePrioSorting(bool on); ///< whether the rows are sorted by priority now
    /// Other rows are selected, or another of them is current; the objects know it already.
    void sigSelectionChanged();

protected:
    void selectionChanged(const QItemSelection &selected,
                          const QItemSelection &deselected) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    void mousePressEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    /// Offers the names of the selected objects, with tabs between them.
    void startDrag(Qt::DropActions) override;

protected slots:
    void slotItemClicked(QTreeWidgetItem *row, int column);

private:
    void fill(const std::vector<GvGeoObject *> &objects);
    ObjectListViewItem *rowAt(int number) const
    {
        return static_cast<ObjectListViewItem *>(topLevelItem(number));
    }
    template <class Test>
    ObjectListViewItem *findRow(Test test) const; ///< from the top down; null without one
    template <class Test>
    void selectRows(Test test);
    void applySelectionToObjects(const QItemSelection &rows, bool selected);
    std::vector<int> selectedRowNumbers() const;
    void sortRows();
    void sortAfterClick();

    QHash<GvGeoObject *, ObjectListViewItem *> m_rows;
    bool m_selectionToObjects = true; ///< false while the rows follow the objects
};
