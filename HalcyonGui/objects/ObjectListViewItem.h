#pragma once

#include <QTreeWidgetItem>

class GvGeoObject;

/// A row of the object list. It keeps no copy of what it shows: every cell asks the object.
class ObjectListViewItem : public QTreeWidgetItem
{
public:
    enum Column { KindColumn, PriorityColumn, VisibleColumn, NameColumn };

    explicit ObjectListViewItem(GvGeoObject *object) : m_object(object) {}

    GvGeoObject *getObject() const { return m_object; } ///< null once it is gone
    void setObject(GvGeoObject *object) { m_object = object; }

    QVariant data(int column, int role) const override;
    /// Kinds and priorities as numbers, names by their code units.
    bool operator<(const QTreeWidgetItem &other) const override;

private:
    GvGeoObject *m_object;
};
