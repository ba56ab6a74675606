#pragma once

#include "geoobjects/model/GvGeoObject.h"

#include <QTreeWidgetItem>

/// A row of the object list. It keeps no copy of what it shows: every cell asks the object.
class ObjectListViewItem : public QTreeWidgetItem
{
public:
    enum Column { KindColumn, PriorityColumn, VisibleColumn, NameColumn };

    explicit ObjectListViewItem(GvGeoObject *object) : m_object(object), m_id(object->getId()) {}

    GvGeoObject *getObject() const { return m_object; } ///< null once it is gone
    void forgetObject() { m_object = nullptr; }
    GvGUID getId() const { return m_id; } ///< of the object, even when it is gone

    QVariant data(int column, int role) const override;
    /// Kinds and priorities as numbers, names by their code units.
    bool operator<(const QTreeWidgetItem &other) const override;

private:
    GvGeoObject *m_object;
    GvGUID m_id;
};
